// Lines of rich text: <color=#RRGGBB[AA]>, <b>, <i>, <size=80%>, each ended by </...>, and <sprite name="icon_coin">, <br>.
// What isn't one of these stays as it is written.
#pragma once
#include "engine/base/align.h"
#include "engine/draw/flat.h"
#include "engine/text/font.h"
#include <optional>

class Sprite;

// Truncate: what doesn't fit is left out. Ellipsis: three dots take its place.
ENUM(TextOverflow, Overflow, Truncate, Ellipsis);

// Colours for the corners of each letter, which are multiplied with the text's own.
class TextGradient final : public Asset {
public:
    Color topLeft, topRight, bottomLeft, bottomRight;
    void Describe(Fields& f);
};

struct TextStyle {
    Ref<Font> font;
    float size = 32;                                      // in units of the canvas
    bool autoSize = false;                                // the largest from minSize to `size` that fits
    float minSize = 14;
    Align align = Align::TopLeft;
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Overflow;
    bool bold = false, italic = false, capitals = false, richText = true;
    float lineSpacing = 1;                                // a factor for the font's own spacing
    bool operator==(const TextStyle&) const = default;
};

// The size for which letters are rasterized, in pixels per unit. While a text grows or shrinks they are scaled, and rasterized
// again when its size is steady or much larger.
class SharpSize {
public:
    float Follow(const PixelGrid& grid);
private:
    float _size = 0, _last = 0;
};

// The position of each letter. Computed again only when the text, its style or its room changes.
class TextLayout {
public:
    void Update(const std::string& text, const TextStyle& style, Vec2 room);   // with an infinite room, it only measures

    int Length() const { return int(_letters.size()); }   // characters without their tags; a sprite counts as one
    std::string Plain() const;                            // the text without its tags
    Vec2 Size() const { return _size; }                   // the size of the block of lines
    int Lines() const { return _lines; }
    bool CutOff() const { return _cutOff; }               // something was left out, or reaches beyond the room
    float FontSize() const { return _fontSize; }          // the size that was chosen, between the style's minSize and its size
    float SmallestSize() const;                           // the size of its smallest letter, as some may have a size of their own
    float CaretAt(int character) const;                   // how far from the left of the room a caret before it stands, on its line

    struct Look {
        Color color;
        const TextGradient* gradient = nullptr;
        int visible = -1;                                 // only so many characters are shown; -1 shows all
        float sharpAt = 1;                                // pixels per unit for which the letters are rasterized: see SharpSize
    };
    void Build(FlatMesh& mesh, Vec2 corner, const PixelGrid& grid, const Look& look) const;   // corner: the upper left of the room

private:
    struct Letter {
        char32_t code = 0;                                // 0: a sprite
        int style = 0;
        float scale = 1;                                  // a factor for the font size
        float advance = 0;                                // in parts of the font size
        std::optional<Color> color;
        Ref<Sprite> sprite;
        bool seen = false;
        Vec2 at;                                          // the pen on the baseline, counted from the upper left of the room
    };
    struct Tag { std::string_view name; std::optional<Color> color; float scale = 1; };
    void Parse(std::string_view text);
    bool ReadTag(std::string_view& text);
    Letter NewLetter(char32_t code) const;                // in the style of the open tags
    void Place(float size);
    bool JoinsWords(size_t blank) const;
    size_t EndOfLine(size_t from, float size, float& width, size_t& next) const;

    std::string _text;
    TextStyle _style;
    Vec2 _room{-1, -1}, _size;
    std::vector<Letter> _letters;
    std::vector<Tag> _open;                               // the tags that are open while the text is read
    Letter _dots;                                         // the letter at the end of a line that is cut off
    int _lines = 0;
    float _fontSize = 0;
    bool _cutOff = false;
};
