// Lines of rich text: <color=#RRGGBB[AA]>, <#RRGGBB>, <b>, <i>, <size=80%>, <sprite name="icon_coin">, <br>, each ended by </...>.
// What isn't one of these stays as it is written.
#pragma once
#include "engine/base/align.h"
#include "engine/text/font.h"

class Sprite;
class FlatMesh;

// Truncate: lines that don't fit are left out. Ellipsis: the last that fits ends with three dots.
ENUM(TextOverflow, Overflow, Truncate, Ellipsis);

// Colours of the corners of each letter, times the text's own.
class TextGradient final : public Asset {
public:
    Color topLeft, topRight, bottomLeft, bottomRight;
    void Describe(Fields& f);
};

struct TextStyle {
    Ref<Font> font;
    float size = 32;                                      // in units of the canvas
    bool autoSize = false;                                // the largest size from minSize to `size` that fits
    float minSize = 14;
    Align align = Align::TopLeft;
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Overflow;
    bool bold = false, italic = false, richText = true;
    float lineSpacing = 1;                                // times the font's own
    float letterSpacing = 0;                              // added between letters, in parts of the size
    bool operator==(const TextStyle&) const = default;
};

// Where each letter stands. Laid out anew only when the text, its style or its room changes.
class TextLayout {
public:
    struct Letter {
        char32_t code;                                    // 0: a sprite
        float x, y, size;                                 // the pen on the baseline, from the upper left corner of the room; y up
        Color color;
        bool ownColor;
        int style;
        const Font* font;
        Sprite* sprite;
    };

    void Update(const std::string& text, const TextStyle& style, Vec2 room);
    Vec2 Measure(const std::string& text, const TextStyle& style, float width);   // what it would take, at its full size

    int Length() const { return _length; }                // characters without their tags; a sprite counts as one
    const std::string& Parsed() const { return _parsed; } // the text without its tags
    Vec2 Size() const { return _size; }                   // of the block of lines
    int Lines() const { return _lines; }
    bool CutOff() const { return _cutOff; }               // something had to be left out, or stands beyond the room
    float FontSize() const { return _fontSize; }          // the one that was chosen

    struct Look { Color color; const TextGradient* gradient = nullptr; int visible = -1; };   // visible: only that many characters
    void Build(FlatMesh& mesh, Vec2 corner, float pixels, const Look& look) const;   // corner: the upper left of the room

private:
    struct Word;
    void Parse(const std::string& text, const TextStyle& style);
    void Place(const TextStyle& style, float size, Vec2 room);

    std::string _text, _parsed;
    TextStyle _style;
    Vec2 _room{-1, -1}, _size;
    std::vector<Letter> _source, _letters;                // as written, with sizes in parts of the font size; and placed
    int _length = 0, _lines = 0;
    float _fontSize = 0;
    bool _cutOff = false;
};

std::string StripTags(const std::string& text);
