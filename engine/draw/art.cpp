// Finds sprites and textures by name: a few built-in shapes, and the drawings on the atlas pages that the build makes.
#include "engine/base/data.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/draw/program.h"
#include "engine/draw/sprite.h"
#include "engine/storage/storage.h"
#include <algorithm>
#include <unordered_map>

namespace {
// The built-in shapes share one small texture, so that they can be drawn in one call.
void AddBuiltIns(std::unordered_map<std::string, Sprite*>& sprites) {
    constexpr int Size = 256, Square = 16, Dot = 64;
    std::vector<uint8_t> pixels(size_t(Size) * (Size + Dot) * 4, 255);
    auto paint = [&](int left, int top, int size, auto opacity) {
        for (int y = 0; y < size; y++) for (int x = 0; x < size; x++) {
            float edge = float(size) / 2, away = std::hypot(float(x) + 0.5f - edge, float(y) + 0.5f - edge);
            pixels[(size_t(top + y) * Size + size_t(left + x)) * 4 + 3] = uint8_t(std::lround(255 * Clamp01(opacity(away, edge))));
        }
    };
    paint(0, 0, Size, [](float r, float edge) { return edge - 1 - r + 0.5f; });
    paint(0, Size, Dot, [](float r, float edge) { return SmoothStep(Clamp01(1 - r / (edge - 1))); });
    Texture* texture = Texture::Create(Size, Size + Dot, pixels.data());
    texture->name = "shapes";
    auto add = [&](const char* name, int left, int top, int size, int margin) {
        auto* s = Sprite::Create(texture, float(size - 2 * margin));
        float w = float(texture->Width()), h = float(texture->Height());
        s->name = name;
        s->size = {float(size - 2 * margin), float(size - 2 * margin)};
        s->drawn = {0, 0, s->size.x, s->size.y};
        s->uv = {float(left + margin) / w, float(top + size - margin) / h, s->size.x / w, -s->size.y / h};
        sprites[name] = s;
    };
    add("circle", 0, 0, Size, 1);
    add("soft-dot", 0, Size, Dot, 1);
    add("square", Dot + 4, Size + 4, Square, 1);
}

// The words and numbers of a text, read like a stream's, but ten times as fast.
class WordReader {
public:
    explicit WordReader(std::string text) : _text(std::move(text)) {}
    template <class T> WordReader& operator>>(T& to) {
        const size_t from = std::min(_text.find_first_not_of(Blanks, _at), _text.size());
        _at = std::min(_text.find_first_of(Blanks, from), _text.size());
        const std::string word = _text.substr(from, _at - from);
        double number = 0;
        if constexpr (std::is_arithmetic_v<T>) { _good &= ParseNumber(word, number); to = T(number); }
        else { _good &= !word.empty(); to = word; }
        return *this;
    }
    explicit operator bool() const { return _good; }
private:
    static constexpr const char* Blanks = " \n";
    const std::string _text;
    size_t _at = 0;
    bool _good = true;
};

// Reads the list that the build makes of the drawings: see WriteIndex in tools/art/main.cpp.
void AddDrawings(std::unordered_map<std::string, Sprite*>& sprites) {
    std::string folder = BakedFolder() + "/art/", kind, name;
    std::vector<Texture*> pages;
    WordReader in(ReadWholeFile(folder + "index").value_or(""));
    while (in >> kind >> name) {
        if (kind == "page") {
            int width, height, repeat;
            in >> width >> height >> repeat;
            auto* t = Texture::OfFile(folder + name, width, height);
            t->name = name.substr(0, name.rfind('.'));
            t->repeat = TextureRepeat(repeat);
            pages.push_back(t);
            continue;
        }
        auto* s = new Sprite;
        s->name = name;
        size_t page;
        Rect at;
        in >> page >> at.x >> at.y >> at.width >> at.height >> s->size.x >> s->size.y >> s->drawn.x >> s->drawn.y >> s->drawn.width >> s->drawn.height
           >> s->pixelsPerUnit >> s->pivot.x >> s->pivot.y >> s->border.left >> s->border.bottom >> s->border.right >> s->border.top;
        if (!in || page >= pages.size()) { LogError(folder + "index is damaged"); delete s; return; }
        float w = float(pages[page]->Width()), h = float(pages[page]->Height());
        s->texture = pages[page];
        s->uv = {at.x / w, at.Top() / h, at.width / w, -at.height / h};
        sprites[name] = s;
    }
}

const std::unordered_map<std::string, Sprite*>& Sprites() {
    static const auto& all = *[] {
        auto* sprites = new std::unordered_map<std::string, Sprite*>;
        AddBuiltIns(*sprites);
        AddDrawings(*sprites);
        return sprites;
    }();
    return all;
}

Asset* FindSprite(std::string_view name) {
    auto found = Sprites().find(std::string(name));
    return found == Sprites().end() ? nullptr : found->second;
}
Asset* FindTexture(std::string_view name) {               // finds a drawing that has a page of its own
    if (name == "white") return WhiteTexture();
    auto* sprite = static_cast<Sprite*>(FindSprite(name));
    return sprite && sprite->texture->name == name ? sprite->texture.get() : nullptr;
}
std::vector<std::string> SpriteNames() {
    std::vector<std::string> names;
    for (auto& [name, _] : Sprites()) names.push_back(name);
    std::ranges::sort(names);
    return names;
}
[[maybe_unused]] const bool artSources = (Assets::AddSource({FindSprite, SpriteNames}), Assets::AddSource({FindTexture, SpriteNames}), true);
}
