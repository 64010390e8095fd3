/*
 * Lays out a string and writes it as a mesh. One cached layout serves drawing and another serves
 * measuring, so asking for a preferred size does not disturb what is drawn. Both are brought up to
 * date on demand from the current fields.
 */
#include "engine/ui/text.h"

COMPONENT(Text)
void Text::Describe(Fields& f) {
    FIELDS(text, key, size, font);
    Graphic::Describe(f);
    FIELDS(autoSize, minSize, align, wrap, overflow, bold, italic, capitals, richText, lineSpacing, gradient, maxVisibleCharacters);
}

TextStyle Text::Style() const {
    return {font, size, autoSize, minSize, align, wrap, overflow, bold, italic, capitals, richText, lineSpacing};
}

const TextLayout& Text::Layout() const {
    _layout.Update(Shown(), Style(), Transform()->Size());
    return _layout;
}

// Measures the text at its full `size` and with unlimited height. With shrinking or cutting off
// left on, the answer would depend on the very box that is being sized.
Vec2 Text::PreferredSize(float width) const {
    TextStyle style = Style();
    style.autoSize = false;
    style.overflow = TextOverflow::Overflow;
    _measure.Update(Shown(), style, {width, Infinity});
    Vec2 size = _measure.Size();
    return {std::ceil(size.x), size.y};                   // rounding must not wrap the line
}

void Text::Build(FlatMesh& mesh, const PixelGrid& grid) {
    if (color.a <= 0) return;
    Rect area = Transform()->LocalRect();
    Layout().Build(mesh, {area.x, area.Top()}, grid, {color, gradient.get(), maxVisibleCharacters, _sharp.Follow(grid)});
}
