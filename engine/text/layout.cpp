#include "engine/text/layout.h"
#include "engine/draw/sprite.h"

namespace {
constexpr int LargestShifted = 24;                        // up to this size in pixels, letters are placed on quarters of a pixel, so that gaps look even
constexpr float SpriteSize = 1.1f, SpriteDrop = 0.2f;     // size and position of pictures within a text, in parts of the font size
constexpr float Slack = 1;                                // units by which a text may exceed its room

constexpr char32_t NoBreakSpace = 0xA0;                   // as wide as the usual one, also where the font has none
bool IsBlank(char32_t c) { return c == ' ' || c == '\t'; }
}

ASSET(TextGradient)
void TextGradient::Describe(Fields& f) { FIELDS(topLeft, topRight, bottomLeft, bottomRight); }

// ---- reading ----

TextLayout::Letter TextLayout::NewLetter(char32_t code) const {
    Letter l;
    l.code = code;
    l.style = (_style.bold ? Font::Bold : 0) | (_style.italic ? Font::Italic : 0);
    for (auto& tag : _open) {
        if (tag.name == "b") l.style |= Font::Bold;
        if (tag.name == "i") l.style |= Font::Italic;
        if (tag.color) l.color = tag.color;
        l.scale *= tag.scale;
    }
    return l;
}

// Takes one tag off the text. False when it isn't one: then it is text itself.
bool TextLayout::ReadTag(std::string_view& text) {
    size_t end = text.find('>');
    if (end == text.npos) return false;
    std::string_view tag = text.substr(1, end - 1);
    auto done = [&] { text.remove_prefix(end + 1); return true; };

    if (tag.starts_with('/')) {
        for (size_t i = _open.size(); i-- > 0;) if (_open[i].name == tag.substr(1)) { _open.erase(_open.begin() + long(i)); return done(); }
        return false;
    }
    if (tag == "br") { _letters.push_back(NewLetter('\n')); return done(); }
    size_t split = std::min(tag.find_first_of("= "), tag.size());
    std::string_view name = tag.substr(0, split), value = split < tag.size() ? Trim(tag.substr(split + 1)) : "";
    if (name == "sprite") {
        if (value.starts_with("name=")) value.remove_prefix(5);
        if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
        auto sprite = Assets::Find<Sprite>(value);
        if (!sprite) return false;
        Letter l = NewLetter(0);
        l.sprite = sprite;
        l.advance = l.scale * SpriteSize * (sprite->size.y > 0 ? sprite->size.x / sprite->size.y : 1);
        _letters.push_back(l);
        return done();
    }
    Tag open{name};
    if (name == "color") {
        Data d;
        d.kind = Data::Word;
        d.text = value;
        Color color;
        if (!KindOf(Is<Color>())->parse(&color, d)) return false;
        open.color = color;
    } else if (name == "size") {
        char* stop;
        std::string number(value);
        float v = std::strtof(number.c_str(), &stop);
        if (stop == number.c_str() || !(v > 0) || v > 10000) return false;
        open.scale = *stop == '%' ? v / 100 : v / std::max(_style.size, 1.f);
    } else if ((name != "b" && name != "i") || !value.empty()) return false;
    _open.push_back(open);
    return done();
}

void TextLayout::Parse(std::string_view text) {
    _letters.clear();
    _open.clear();
    const Font* font = _style.font ? _style.font.get() : Font::Standard();
    while (!text.empty()) {
        if (_style.richText && text[0] == '<' && ReadTag(text)) continue;
        char32_t c = NextCharacter(text);
        if (c == '\r') continue;
        if (_style.capitals) c = ToUpper(c);
        Letter l = NewLetter(c);
        if (font && c != '\n') {
            l.advance = l.scale * font->Advance(c == '\t' || c == NoBreakSpace ? ' ' : c, l.style);
            Letter* before = _letters.empty() ? nullptr : &_letters.back();
            if (before && before->code && before->style == l.style) before->advance += l.scale * font->Kerning(before->code, c, l.style);
        }
        _letters.push_back(l);
    }
    _open.clear();                                        // its names pointed into the text
}

// ---- lines ----

// A line doesn't end within "10 000", before a unit such as "m" or after another word of one letter: "10 000 m w 5 minut".
bool TextLayout::JoinsWords(size_t blank) const {
    auto code = [&](size_t i) { return i < _letters.size() ? _letters[i].code : U' '; };   // also before the first, as i wraps round
    auto ends = [&](size_t i) { return IsBlank(code(i)) || code(i) == '\n'; };
    auto isDigit = [&](size_t i) { return code(i) >= '0' && code(i) <= '9'; };
    auto isLetter = [&](size_t i) { return code(i) >= 'A'; };
    if (isDigit(blank - 1) && (isDigit(blank + 1) || !isLetter(blank + 2))) return true;
    return isLetter(blank - 1) && ends(blank - 2) && !isDigit(blank - 3);
}

// Where a line that begins at `from` ends, how wide it is without blanks at its end, and where the next one begins.
size_t TextLayout::EndOfLine(size_t from, float size, float& width, size_t& next) const {
    float x = 0, room = _style.wrap ? _room.x + 0.01f : Infinity, widthAtBreak = 0;
    size_t lastBreak = 0, nextAtBreak = 0;
    bool breaks = false;
    width = 0;
    for (size_t i = from; i < _letters.size(); i++) {
        const Letter& l = _letters[i];
        if (l.code == '\n') { next = i + 1; return i; }
        if (IsBlank(l.code)) {
            if (i > from && !IsBlank(_letters[i - 1].code)) {
                breaks = !lastBreak || !JoinsWords(i);    // rather there than within a word
                if (breaks) { lastBreak = i; widthAtBreak = width; }
            }
            if (breaks) nextAtBreak = i + 1;
            x += l.advance * size;
            continue;
        }
        x += l.advance * size;
        if (x > room && i > from) {
            if (lastBreak) { width = widthAtBreak; next = nextAtBreak; return lastBreak; }
            next = i;                                     // a word that is longer than the line
            return i;
        }
        width = x;
    }
    next = _letters.size();
    return next;
}

float TextLayout::SmallestSize() const {
    float scale = 1;
    for (auto& l : _letters) if (l.code > ' ') scale = std::min(scale, l.scale);
    return scale * _fontSize;
}

void TextLayout::Place(float size) {
    const Font* font = _style.font ? _style.font.get() : Font::Standard();
    float ascent = font ? font->Ascent() : 0.8f, lineHeight = (font ? font->LineHeight() : 1.2f) * _style.lineSpacing;
    Vec2 share = PointOf(_style.align);
    _fontSize = size;
    _size = {};
    _lines = 0;
    _dots.seen = false;
    _cutOff = false;
    for (auto& l : _letters) l.seen = false;

    float y = 0, lastHeight = 0;
    for (size_t from = 0, next = 0; from < _letters.size(); from = next) {
        float width, scale = 0;
        size_t to = EndOfLine(from, size, width, next);
        for (size_t i = from; i < to; i++) scale = std::max(scale, _letters[i].scale);
        if (scale == 0) scale = from < _letters.size() ? _letters[from].scale : 1;
        float height = lineHeight * scale * size;
        bool cut = _style.overflow != TextOverflow::Overflow;
        if (cut && _lines > 0 && y + size * scale > _room.y + Slack) { _cutOff = true; break; }

        // The last line that fits makes room for the dots.
        bool last = cut && next < _letters.size() && y + height + size * scale > _room.y + Slack;
        bool tooWide = cut && width > _room.x + Slack;
        if (last || tooWide) {
            _cutOff = true;
            _dots = _letters[from];
            _dots.code = 0x2026;
            _dots.seen = _style.overflow == TextOverflow::Ellipsis;
            float dots = _dots.seen && font ? font->Advance(_dots.code, _dots.style) * _dots.scale * size : 0;
            width = 0;
            for (size_t i = from; i < to; i++) width += _letters[i].advance * size;
            while (to > from && (width + dots > _room.x || IsBlank(_letters[to - 1].code))) width -= _letters[--to].advance * size;
            _dots.at = {width, 0};
            width += dots;
        }

        float x = std::isfinite(_room.x) ? (_room.x - width) * share.x : 0, baseline = -(y + ascent * scale * size);
        if (_dots.seen && (last || tooWide)) _dots.at = {x + _dots.at.x, baseline};
        for (size_t i = from; i < to; i++) {
            _letters[i].at = {x, baseline};
            _letters[i].seen = true;
            x += _letters[i].advance * size;
        }
        _size.x = std::max(_size.x, width);
        y += height;
        lastHeight = height - scale * size;
        _lines++;
        if (last) break;
    }
    if (!_letters.empty() && _letters.back().code == '\n') { y += lineHeight * size; _lines++; }
    _size.y = y;
    _cutOff |= _size.x > _room.x + Slack || _size.y - lastHeight > _room.y + Slack;
    if (!std::isfinite(_room.y)) return;
    float down = (_room.y - y) * (1 - share.y);
    for (auto& l : _letters) l.at.y -= down;
    _dots.at.y -= down;
}

void TextLayout::Update(const std::string& text, const TextStyle& style, Vec2 room) {
    bool same = text == _text && style == _style;
    if (same && room == _room) return;
    _room = room;
    if (!same) {
        _text = text;
        _style = style;
        Parse(_text);
    }
    Place(style.size);
    if (!style.autoSize || !_cutOff) return;
    float low = std::min(style.minSize, style.size), high = style.size;
    for (int i = 0; i < 7; i++) {                         // binary search for the largest size that fits
        float middle = (low + high) / 2;
        Place(middle);
        (_cutOff ? high : low) = middle;
    }
    Place(low);
}

float TextLayout::CaretAt(int character) const {
    if (_letters.empty()) return _room.x * PointOf(_style.align).x;
    if (size_t(character) < _letters.size()) return _letters[size_t(character)].at.x;
    return _letters.back().at.x + _letters.back().advance * _fontSize;
}

// ---- drawing ----

float SharpSize::Follow(const PixelGrid& grid) {
    constexpr float MuchLarger = 1.25f, Least = 0.01f;
    if (!_size) _size = std::max(grid.scale, grid.atRest);
    else if (grid.scale > Least && (grid.scale == _last || grid.scale > _size * MuchLarger)) _size = grid.scale;
    _last = grid.scale;
    return _size;
}

void TextLayout::Build(FlatMesh& mesh, Vec2 corner, const PixelGrid& grid, const Look& look) const {
    const Font* font = _style.font ? _style.font.get() : Font::Standard();
    if (!font) return;
    float unit = 1 / look.sharpAt;
    bool snap = grid.aligned && std::abs(grid.scale - look.sharpAt) < 0.001f * look.sharpAt;
    // The text as a whole moves by whole pixels, so that its letters keep their distances.
    Vec2 start = corner * look.sharpAt;
    if (snap) start = Vec2{std::round(grid.origin.x + start.x), std::round(grid.origin.y + start.y)} - grid.origin;

    auto add = [&](const Letter& l) {
        if (!l.seen) return;
        Color color = l.color ? l.color->WithAlpha(l.color->a * look.color.a) : look.color;
        float size = l.scale * _fontSize;
        if (l.sprite) {
            float high = SpriteSize * size, drop = SpriteDrop * size;
            AddSprite(mesh, *l.sprite, {corner.x + l.at.x, corner.y + l.at.y - drop, l.advance * _fontSize, high}, {}, Color{1, 1, 1, color.a});
            return;
        }
        int pixels = std::max(1, int(std::lround(size * look.sharpAt))), shift = 0;
        Vec2 pen = l.at * look.sharpAt;
        if (snap) {
            pen.y = std::round(pen.y);
            float quarters = std::round(pen.x * 4);
            if (pixels <= LargestShifted) {
                pen.x = std::floor(quarters / 4);
                shift = int(quarters - pen.x * 4);
            } else pen.x = std::round(pen.x);
        }
        const Glyph& g = font->GetGlyph(l.code, l.style, pixels, shift);
        if (!g.texture) return;
        size_t first = mesh.vertices.size();
        Vec2 low = (start + pen + Vec2{g.box.x, g.box.y}) * unit;
        mesh.AddQuad(g.texture, {low.x, low.y, g.box.width * unit, g.box.height * unit}, g.uv, color);
        if (!look.gradient) return;
        const Color corners[] = {look.gradient->bottomLeft, look.gradient->bottomRight, look.gradient->topRight, look.gradient->topLeft};
        for (size_t i = 0; i < 4; i++) mesh.vertices[first + i].color = color * corners[i];
    };
    size_t count = look.visible < 0 ? _letters.size() : std::min(_letters.size(), size_t(look.visible));
    for (size_t i = 0; i < count; i++) add(_letters[i]);
    if (count == _letters.size()) add(_dots);
}

std::string TextLayout::Plain() const {
    std::string out;
    for (auto& l : _letters) if (l.code) AppendCharacter(out, l.code);
    return out;
}
