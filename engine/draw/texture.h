// Pictures on the graphics card. They may be made at any time, also before there is a window.
#pragma once
#include "engine/scene/assets.h"
#include <cstdint>
#include <vector>

enum class TextureFormat { Color, Mask };                 // Mask: one byte a pixel that is drawn as white of that opacity

enum class TextureRepeat { No, Sideways, Everywhere };

class Texture final : public Asset {
public:
    // Rows from top to bottom; colours not multiplied by their opacity. Without pixels it is to be drawn into.
    static Texture* Create(int width, int height, const void* pixels = nullptr, TextureFormat format = TextureFormat::Color);
    static Texture* OfFile(const std::string& file, int width, int height);   // a page of that size, read when it is needed
    ~Texture() override;

    int Width() const { return _width; }
    int Height() const { return _height; }
    void Write(int x, int y, int width, int height, const void* pixels);   // from the top left corner
    bool smooth = true;                                   // set it before it is first drawn
    TextureRepeat repeat = TextureRepeat::No;

    // Call it when the texture will be drawn soon: it is uploaded to the graphics card in one of the next frames.
    void ReadSoon();
    static void PrepareNamedFile();                       // uploads one of them; called in each frame that is drawn

    // Removes textures from the graphics card that weren't drawn for this long and can be read from their file again.
    static void ReleaseUnused(double seconds = 30);

    unsigned Use();                                       // its name on the graphics card, brought up to date; for engine/draw
private:
    bool IsOnCard() const;
    void CreateOnCard();
    void LoadFile();
    void Forget();                                        // the graphics card's copy
    int _width = 0, _height = 0;
    TextureFormat _format = TextureFormat::Color;
    std::string _file;
    std::vector<uint8_t> _pixels;                         // kept when there is no file: the system may take the graphics card's copy away
    int _dirtyTop = 0, _dirtyBottom = 0;                  // rows that the graphics card doesn't have yet
    unsigned _name = 0, _context = 0;
    double _lastUse = Infinity;                           // Infinity before its first use
};

// Many small pictures on one texture, added at any time: letters, for instance.
class TextureAtlas {
public:
    explicit TextureAtlas(int size = 1024, TextureFormat format = TextureFormat::Color);
    bool Add(int width, int height, const void* pixels, Rect& uv);   // false when it is full. uv: see Sprite
    Texture* GetTexture() const { return _texture.get(); }
private:
    struct Shelf { int y, height, x; };
    std::vector<Shelf> _shelves;
    Ref<Texture> _texture;
};
