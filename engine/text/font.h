// Fonts. Their glyphs are drawn into shared textures, once for every size in which they are shown, so they stay sharp.
//
//     mono: Font { regular: fonts/Mono-Regular.ttf  bold: fonts/Mono-Bold.ttf }
#pragma once
#include "engine/draw/texture.h"

struct Glyph {
    Texture* texture = nullptr;                           // nullptr: nothing to draw, like a blank
    Rect uv;                                              // see Sprite
    Rect box;                                             // in pixels, counted from the pen on the baseline
};

class Font final : public Asset {
public:
    Font();
    ~Font() override;
    std::string regular, bold, italic;                    // files under assets/; a missing style is made from the regular one
    Ref<Font> fallback;                                   // used for letters that this one lacks

    static Font* Standard();                              // the asset named `mono`
    static constexpr int Bold = 1, Italic = 2;            // styles, which can be added up

    // These three are parts of the font size.
    float Ascent() const;
    float LineHeight() const;
    float Advance(char32_t letter, int style) const;      // how far the pen moves on
    float Kerning(char32_t left, char32_t right, int style) const;
    bool Has(char32_t letter) const;

    // A letter of that height in pixels, drawn with the pen `shift` quarters of a pixel further right.
    const Glyph& GetGlyph(char32_t letter, int style, int pixels, int shift) const;
    static void DropOldGlyphs();                          // between two frames: clears the textures when there are too many

    void Describe(Fields& f);
private:
    struct Face;
    struct Letter;
    Face* Open(int style) const;
    Letter& Find(char32_t letter, int style) const;
    mutable std::unique_ptr<Face> _faces[4];
};
