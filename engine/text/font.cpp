#include "engine/text/font.h"
#include "engine/base/log.h"
#include <unordered_map>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_SYNTHESIS_H

namespace {
constexpr int AtlasSize = 1024;
constexpr size_t MostAtlases = 8;                         // beyond this, all are cleared, and only letters still in use are drawn again
constexpr int LargestGlyph = 400;                         // pixels; what is larger is scaled up

FT_Library Library() {
    static FT_Library library = [] { FT_Library l = nullptr; FT_Init_FreeType(&l); return l; }();
    return library;
}

std::vector<std::unique_ptr<TextureAtlas>>& Atlases() { static auto* all = new std::vector<std::unique_ptr<TextureAtlas>>; return *all; }
int atlasVersion = 1;

Rect Store(int width, int height, const uint8_t* pixels, Texture*& texture) {
    Rect uv;
    for (auto& a : Atlases()) if (a->Add(width, height, pixels, uv)) { texture = a->GetTexture(); return uv; }
    auto& fresh = Atlases().emplace_back(std::make_unique<TextureAtlas>(AtlasSize, TextureFormat::Mask));
    fresh->Add(width, height, pixels, uv);
    texture = fresh->GetTexture();
    return uv;
}
}

void Font::DropOldGlyphs() {
    if (Atlases().size() <= MostAtlases) return;
    for (auto& a : Atlases()) delete a->GetTexture();
    Atlases().clear();
    atlasVersion++;
}

struct Font::Letter {
    const Font* font = nullptr;                           // the font that has this letter: the one that was asked, or a fallback
    unsigned index = 0;
    float advance = 0;
};

struct Font::Face {
    FT_Face face = nullptr;
    bool thicken = false, slant = false;                  // imitates a style that has no file
    std::unordered_map<char32_t, Letter> letters;
    std::unordered_map<uint64_t, Glyph> glyphs;
    int version = 0;                                      // the atlasVersion for which the glyphs were drawn
    ~Face() { if (face) FT_Done_Face(face); }
};

ASSET(Font)
void Font::Describe(Fields& f) { FIELDS(regular, bold, italic, fallback); }
Font::Font() = default;
Font::~Font() = default;

Font* Font::Standard() {
    static Ref<Font> standard;
    if (!standard) standard = Assets::Find<Font>("mono");
    return standard.get();
}

Font::Face* Font::Open(int style) const {
    auto& f = _faces[style];
    if (f) return f.get();
    f = std::make_unique<Face>();
    const std::string* files[] = {&regular, &bold, &italic};
    const int have = style & Bold && !bold.empty() ? Bold : style == Italic && !italic.empty() ? Italic : 0;
    f->thicken = (style & ~have) & Bold;
    f->slant = (style & ~have) & Italic;
    std::string path = Assets::Folder() + "/" + *files[have];
    if (FT_New_Face(Library(), path.c_str(), 0, &f->face)) { f->face = nullptr; LogError("the font '" + name + "' can't be read from " + path); }
    return f.get();
}

Font::Letter& Font::Find(char32_t letter, int style) const {
    Face* f = Open(style);
    auto [found, fresh] = f->letters.try_emplace(letter);
    Letter& l = found->second;
    if (!fresh || !f->face) return l;
    l.index = FT_Get_Char_Index(f->face, letter);
    if (!l.index && fallback && fallback.get() != this && fallback->Has(letter)) {
        const Letter& other = fallback->Find(letter, style);
        l = other;
        return l;
    }
    l.font = this;
    if (!FT_Load_Glyph(f->face, l.index, FT_LOAD_NO_SCALE)) l.advance = float(f->face->glyph->metrics.horiAdvance) / float(f->face->units_per_EM);
    return l;
}

float Font::Ascent() const { FT_Face f = Open(0)->face; return f ? float(f->ascender) / float(f->units_per_EM) : 0.8f; }
float Font::LineHeight() const { FT_Face f = Open(0)->face; return f ? float(f->height) / float(f->units_per_EM) : 1.2f; }
float Font::Advance(char32_t letter, int style) const { return Find(letter, style).advance; }
bool Font::Has(char32_t letter) const { FT_Face f = Open(0)->face; return f && FT_Get_Char_Index(f, letter); }

float Font::Kerning(char32_t left, char32_t right, int style) const {
    FT_Face f = Open(style)->face;
    if (!f || !FT_HAS_KERNING(f)) return 0;
    const Letter &a = Find(left, style), &b = Find(right, style);
    FT_Vector move;
    if (a.font != this || b.font != this || FT_Get_Kerning(f, a.index, b.index, FT_KERNING_UNSCALED, &move)) return 0;
    return float(move.x) / float(f->units_per_EM);
}

const Glyph& Font::GetGlyph(char32_t letter, int style, int pixels, int shift) const {
    static const Glyph nothing;
    const Letter& l = Find(letter, style);
    if (!l.font) return nothing;
    if (l.font != this) return l.font->GetGlyph(letter, style, pixels, shift);
    Face* f = Open(style);
    if (f->version != atlasVersion) { f->glyphs.clear(); f->version = atlasVersion; }
    auto [found, fresh] = f->glyphs.try_emplace(uint64_t(l.index) << 32 | uint64_t(pixels) << 2 | uint64_t(shift));
    Glyph& g = found->second;
    if (!fresh) return g;

    int size = std::min(pixels, LargestGlyph);
    FT_Set_Pixel_Sizes(f->face, 0, FT_UInt(size));
    // Hinted vertically only, so that letters keep their widths and positions.
    if (FT_Load_Glyph(f->face, l.index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return g;
    FT_GlyphSlot slot = f->face->glyph;
    if (f->thicken) FT_GlyphSlot_Embolden(slot);
    if (f->slant) FT_GlyphSlot_Oblique(slot);
    FT_Outline_Translate(&slot->outline, shift * 16, 0);  // in 64ths of a pixel
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) || !slot->bitmap.width || !slot->bitmap.rows) return g;

    int width = int(slot->bitmap.width), height = int(slot->bitmap.rows);
    static std::vector<uint8_t> rows;
    rows.resize(size_t(width) * size_t(height));
    for (int y = 0; y < height; y++) std::copy_n(slot->bitmap.buffer + y * slot->bitmap.pitch, width, &rows[size_t(y) * size_t(width)]);
    g.uv = Store(width, height, rows.data(), g.texture);
    float scale = float(pixels) / float(size);
    g.box = {float(slot->bitmap_left) * scale, float(slot->bitmap_top - height) * scale, float(width) * scale, float(height) * scale};
    return g;
}
