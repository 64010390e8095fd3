// Textures. They can be created at any time, also before there is a window.
#pragma once
#include "engine/scene/assets.h"
#include <cstdint>
#include <memory>
#include <vector>

class PageFile;

enum class TextureFormat { Color, Mask };                 // a Mask has one byte a pixel, and is drawn as white with that opacity

enum class TextureRepeat { No, Sideways, Everywhere };

class Texture final : public Asset {
public:
    // `pixels` are rows from top to bottom, not premultiplied. Without them, the texture is a target to draw into.
    static Texture* Create(int width, int height, const void* pixels = nullptr, TextureFormat format = TextureFormat::Color);
    static Texture* OfFile(const std::string& file, int width, int height);   // an atlas page, whose file is read when it is first needed
    ~Texture() override;

    int Width() const { return _width; }
    int Height() const { return _height; }
    int Changes() const { return _changes; }              // grows when its content changes, or has yet to come
    void Write(int x, int y, int width, int height, const void* pixels);   // x and y count from the top left corner
    bool smooth = true;                                   // has to be set before it is first drawn
    TextureRepeat repeat = TextureRepeat::No;

    // Loads it to the graphics card over the next frames, as it will be needed soon. ReadPicturesSoon does so for whole objects.
    void ReadSoon();
    static void ReadSome();                               // loads a piece of the files that ReadSoon asked for. It is called in each frame

    // Frees the graphics memory of files that weren't drawn for so many seconds.
    static void ReleaseUnused(double seconds = 30);

    unsigned Use();                                       // uploads changes and returns the OpenGL name; for engine/draw
private:
    bool IsOnCard() const;
    void CreateOnCard();
    void ReadStrips(int count);                           // loads the next strips of its file
    void Forget();                                        // frees the copy on the graphics card
    int _width = 0, _height = 0;
    TextureFormat _format = TextureFormat::Color;
    std::string _file;
    bool _wasMissed = false;                              // it was drawn while its file was on its way
    std::unique_ptr<PageFile> _reading;                   // it exists while only a part of the file is on the graphics card
    std::vector<uint8_t> _pixels;                         // kept if there is no file, as the system can discard the copy on the graphics card
    int _dirtyTop = 0, _dirtyBottom = 0;                  // the rows between them aren't uploaded yet
    unsigned _name = 0, _context = 0;
    double _lastUse = Infinity;                           // infinite until it is first loaded or drawn
    int _changes = 0;
};

// A texture to which small pictures, such as letters, can be added at any time.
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
