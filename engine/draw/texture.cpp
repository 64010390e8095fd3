#include "engine/draw/texture.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/draw/gl.h"
#include "engine/draw/page.h"
#include "engine/storage/storage.h"
#include <algorithm>
#include <cstring>
#include <fstream>
#include <limits>
#include <lz4.h>

namespace {
constexpr int StripsPerFrame = 4;                         // one MB: a phone takes about 2 ms for it
constexpr int MipLevels = 3;                              // full, half and a quarter of a page's size. In smaller ones, neighbouring pictures would mix
std::vector<Texture*> filesOnCard;                        // these have their pixels on the graphics card, at least in part
std::vector<Texture*> filesToLoad;                        // these wait for ReadSome

int BytesPerPixel(TextureFormat format) { return format == TextureFormat::Mask ? 1 : 4; }

void CopyPixels(uint8_t* to, const uint8_t* from, int count, TextureFormat format) {
    if (format == TextureFormat::Mask) std::memcpy(to, from, size_t(count)); else MultiplyByOpacity(to, from, size_t(count));
}

// Each byte twice: its brightness and its opacity.
const uint8_t* Doubled(const uint8_t* mask, size_t size) {
    static std::vector<uint8_t> pixels;
    pixels.resize(2 * size);
    for (size_t i = 0; i < size; i++) pixels[2 * i] = pixels[2 * i + 1] = mask[i];
    return pixels.data();
}
}

// A page in a file, read strip by strip. What can't be read is transparent.
class PageFile {
public:
    PageFile(const std::string& name, int width, int height) : _name(name), _width(width), _height(height), _file(name, std::ios::binary) {
        ForEachStrip(width, height, [this](int top, int rows) { _strips.push_back({top, rows}); });
    }
    bool AtEnd() const { return _next == _strips.size(); }

    template <class Take> void Read(Take take) {          // passes on the first row of the next strip, the number of its rows and its pixels
        static std::vector<char> packed;
        static std::vector<uint8_t> pixels;
        const auto [top, rows] = _strips[_next++];
        const int size = _width * rows * 4;
        pixels.resize(size_t(size));
        int32_t length = 0;
        _file.read(reinterpret_cast<char*>(&length), sizeof length);
        packed.resize(size_t(Clamp(length, 0, LZ4_compressBound(size))));
        _file.read(packed.data(), std::streamsize(packed.size()));
        if (!_file || LZ4_decompress_safe(packed.data(), reinterpret_cast<char*>(pixels.data()), int(packed.size()), size) != size) Fail(pixels);
        take(top, rows, pixels.data());
    }
private:
    void Fail(std::vector<uint8_t>& pixels) {             // where the next strip begins isn't known, so all that follows is transparent
        std::ranges::fill(pixels, uint8_t(0));
        _file.setstate(std::ios::failbit);
        if (!std::exchange(_failed, true))
            LogError(_name + " can't be read as a page of " + std::to_string(_width) + " by " + std::to_string(_height) + " pixels");
    }
    const std::string _name;
    const int _width, _height;
    std::ifstream _file;
    struct Strip { int top, rows; };
    std::vector<Strip> _strips;
    size_t _next = 0;
    bool _failed = false;
};

static Texture* Nothing() {                               // this is shown for files that haven't come yet
    static Texture* nothing = [] { const uint32_t clear = 0; return Texture::Create(1, 1, &clear); }();
    return nothing;
}

Texture* Texture::Create(int width, int height, const void* pixels, TextureFormat format) {
    auto* t = new Texture;
    t->_width = std::max(1, width);
    t->_height = std::max(1, height);
    t->_format = format;
    if (pixels) t->Write(0, 0, width, height, pixels);
    return t;
}

Texture* Texture::OfFile(const std::string& file, int width, int height) {
    auto* t = new Texture;
    t->_file = file;
    t->_width = width;
    t->_height = height;
    return t;
}

void Texture::ReadSoon() {
    if (IsOnCard()) _lastUse = Time::unscaledTime;        // counts as a use, so that it isn't freed before it is drawn
    else if (!_file.empty() && std::ranges::find(filesToLoad, this) == filesToLoad.end()) filesToLoad.push_back(this);
}

void Texture::ReadSome() {
    std::erase_if(filesToLoad, [](Texture* t) { return t->_file.empty() || (t->IsOnCard() && !t->_reading); });
    auto next = std::ranges::find_if(filesToLoad, [](Texture* t) { return t->_reading || !IsOnItsWay(t->_file); });
    if (next != filesToLoad.end()) (*next)->ReadStrips(StripsPerFrame);
}

bool Texture::IsOnCard() const { return _name && _context == Graphics::context; }

void Texture::Forget() {
    if (IsOnCard() && Graphics::ready) glDeleteTextures(1, &_name);
    _name = 0;
    _reading = nullptr;
}
Texture::~Texture() {
    Forget();
    std::erase(filesOnCard, this);
    std::erase(filesToLoad, this);
}

void Texture::ReleaseUnused(double seconds) {
    std::erase_if(filesOnCard, [seconds](Texture* t) {
        if (Time::unscaledTime - t->_lastUse <= seconds) return false;
        t->Forget();
        return true;
    });
}

void Texture::Write(int x, int y, int width, int height, const void* pixels) {
    if (!_file.empty()) {                                 // from now on the texture differs from its file
        Forget();
        for (PageFile page(_file, _width, _height); !page.AtEnd();) page.Read([&](int, int rows, const uint8_t* pixels) {
            _pixels.insert(_pixels.end(), pixels, pixels + size_t(_width) * size_t(rows) * 4);
        });
        _file.clear();
    }
    int left = std::max(0, x), right = std::min(_width, x + width), bytes = BytesPerPixel(_format);
    int top = std::max(0, y), bottom = std::min(_height, y + height);
    if (left >= right || top >= bottom) return;
    _changes++;
    _pixels.resize(size_t(_width) * size_t(_height) * size_t(bytes));
    for (int row = top; row < bottom; row++) {
        auto* from = static_cast<const uint8_t*>(pixels) + (size_t(row - y) * size_t(width) + size_t(left - x)) * size_t(bytes);
        CopyPixels(&_pixels[(size_t(row) * size_t(_width) + size_t(left)) * size_t(bytes)], from, right - left, _format);
    }
    if (_dirtyTop == _dirtyBottom) { _dirtyTop = top; _dirtyBottom = bottom; }
    _dirtyTop = std::min(_dirtyTop, top);
    _dirtyBottom = std::max(_dirtyBottom, bottom);
}

void Texture::CreateOnCard() {
    _context = Graphics::context;
    glGenTextures(1, &_name);
    glBindTexture(GL_TEXTURE_2D, _name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, !_file.empty() ? GL_LINEAR_MIPMAP_LINEAR : smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, repeat != TextureRepeat::No ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, repeat == TextureRepeat::Everywhere ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

void Texture::ReadStrips(int count) {
    if (!IsOnCard()) {
        _lastUse = Time::unscaledTime;                    // counts as a use, as it may be loaded before it is drawn
        CreateOnCard();
        glTexStorage2D(GL_TEXTURE_2D, MipLevels, GL_RGBA8, _width, _height);
        _reading = std::make_unique<PageFile>(_file, _width, _height);
        if (std::ranges::find(filesOnCard, this) == filesOnCard.end()) filesOnCard.push_back(this);
    }
    if (!_reading) return;
    glBindTexture(GL_TEXTURE_2D, _name);
    for (; count > 0 && !_reading->AtEnd(); count--) _reading->Read([this](int top, int rows, const uint8_t* pixels) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, top, _width, rows, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    });
    if (!_reading->AtEnd()) return;
    glGenerateMipmap(GL_TEXTURE_2D);
    _reading = nullptr;
}

// ---- drawing ----

unsigned Texture::Use() {
    _lastUse = Time::unscaledTime;
    bool fresh = !IsOnCard();
    if (!fresh && !_reading && _dirtyTop == _dirtyBottom) return _name;
    if (!_file.empty()) {
        if (fresh && IsOnItsWay(_file)) {
            if (!std::exchange(_wasMissed, true)) Log(LogKind::Info, _file + " is drawn before it has come");
            _changes++;
            return Nothing()->Use();
        }
        ReadStrips(std::numeric_limits<int>::max());
        return _name;
    }
    const bool mask = _format == TextureFormat::Mask, doubled = mask && Graphics::isRemote;
    const GLenum format = doubled ? GL_LUMINANCE_ALPHA : mask ? GL_RED : GL_RGBA;
    if (fresh) {
        CreateOnCard();
        if (mask && !doubled)
            for (GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
        glTexImage2D(GL_TEXTURE_2D, 0, doubled ? GL_LUMINANCE_ALPHA : mask ? GL_R8 : GL_RGBA8, _width, _height, 0, format, GL_UNSIGNED_BYTE, nullptr);
        _dirtyTop = 0;
        _dirtyBottom = _pixels.empty() ? 0 : _height;
    } else glBindTexture(GL_TEXTURE_2D, _name);
    if (const int rows = std::exchange(_dirtyBottom, 0) - _dirtyTop; rows > 0) {
        const size_t row = size_t(_width) * size_t(BytesPerPixel(_format));
        const uint8_t* pixels = &_pixels[size_t(_dirtyTop) * row];
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _dirtyTop, _width, rows, format, GL_UNSIGNED_BYTE, doubled ? Doubled(pixels, row * size_t(rows)) : pixels);
    }
    _dirtyTop = 0;
    return _name;
}

// ---- atlas ----

TextureAtlas::TextureAtlas(int size, TextureFormat format) : _texture(Texture::Create(size, size, nullptr, format)) {}

bool TextureAtlas::Add(int width, int height, const void* pixels, Rect& uv) {
    constexpr int Gap = 1;                                // transparent pixels between neighbours, so that scaling doesn't mix them
    int size = _texture->Width();
    if (width + 2 * Gap > size) return false;
    Shelf* best = nullptr;                                // the lowest shelf that is high enough, but not much too high
    for (auto& s : _shelves) {
        bool fits = height <= s.height && s.height <= height + height / 4 + 2 && s.x + width + Gap <= size;
        if (fits && (!best || s.height < best->height)) best = &s;
    }
    if (!best) {
        int y = _shelves.empty() ? Gap : _shelves.back().y + _shelves.back().height + Gap;
        if (y + height + Gap > size) return false;
        best = &_shelves.emplace_back(Shelf{y, height, Gap});
    }
    _texture->Write(best->x, best->y, width, height, pixels);
    float unit = 1 / float(size);
    uv = {float(best->x) * unit, float(best->y + height) * unit, float(width) * unit, -float(height) * unit};
    best->x += width + Gap;
    return true;
}
