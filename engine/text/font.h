// Typefaces, and their letters as small pictures on shared textures: one for every size they are shown in, so they stay sharp.
#pragma once
#include "engine/draw/texture.h"

struct Glyph {
    Texture* texture = nullptr;                           // nullptr: nothing to draw, like a blank
    Rect uv;                                              // see Sprite
    float x = 0, y = 0, width = 0, height = 0;            // pixels from the pen on the baseline, y up
};

// An entry in a text file under assets/: `mono: Font { regular: fonts/Mono-Regular.ttf  bold: fonts/Mono-Bold.ttf }`.
class Font final : public Asset {
public:
    std::string regular, bold, italic, boldItalic;        // files; a missing style is drawn from the regular one
    Ref<Font> fallback;                                   // asked for letters that this one doesn't have

    static Font* Default();                               // the asset named `mono`

    // All in parts of the font size.
    float Ascent() const;
    float Descent() const;                                // positive
    float LineHeight() const;
    float Advance(char32_t letter, int style) const;      // how far the pen moves on
    float Kerning(char32_t left, char32_t right, int style) const;
    bool Has(char32_t letter) const;

    // A letter as it looks at `pixels` height, the pen standing `shift` quarters of a pixel to the right.
    const Glyph& GetGlyph(char32_t letter, int style, int pixels, int shift) const;

    static constexpr int Bold = 1, Italic = 2;            // styles
    static int Version();                                 // changes when the textures were emptied: glyphs must be asked for again
    ~Font() override;
    void Describe(Fields& f);
private:
    struct Face;
    struct Found { Face* face; unsigned index; const Font* font; int style; };
    Found Find(char32_t letter, int style) const;
    Face* Open(int style) const;
    mutable std::unique_ptr<Face> _faces[4];
};
