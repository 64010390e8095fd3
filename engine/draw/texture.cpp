#include "engine/draw/texture.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/draw/gl.h"
#include <algorithm>
#include <cstring>
#include <future>
#include <unordered_map>
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STBI_NO_FAILURE_STRINGS
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace {
constexpr int Copies = 3;                                 // of a file, each half as large. In even smaller ones the neighbours on a page would mix
constexpr size_t MostRead = 4;                            // files that are being read, or wait for the graphics card: they take memory
constexpr size_t BytesAFrame = 256 << 10;                 // that go to the graphics card ahead of their use

std::vector<Texture*> loadedFiles;                        // on the graphics card
std::vector<Texture*> namedFiles;                         // to be read beside the game
std::unordered_map<Texture*, std::future<std::vector<uint8_t>>> reading;   // begun, and not drawn yet

int BytesPerPixel(TextureFormat format) { return format == TextureFormat::Mask ? 1 : 4; }

// Colours are kept multiplied by their opacity: only so do soft edges stay clean when they are scaled.
void CopyPixels(uint8_t* to, const uint8_t* from, int count, TextureFormat format) {
    if (format == TextureFormat::Mask) { std::memcpy(to, from, size_t(count)); return; }
    for (int i = 0; i < count; i++, to += 4, from += 4) {
        int a = from[3];
        for (int c = 0; c < 3; c++) to[c] = uint8_t((from[c] * a + 127) / 255);
        to[3] = uint8_t(a);
    }
}
}

Texture* Texture::Create(int width, int height, const void* pixels, TextureFormat format) {
    auto* t = new Texture;
    t->_width = std::max(1, width);
    t->_height = std::max(1, height);
    t->_format = format;
    t->_pixels.resize(size_t(t->_width) * size_t(t->_height) * size_t(BytesPerPixel(format)));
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

static int Half(int size) { return std::max(1, size / 2); }

static void Shrink(uint8_t* to, const uint8_t* from, int width, int height) {
    for (int y = 0; y < Half(height); y++) for (int x = 0; x < Half(width); x++) {
        int right = std::min(2 * x + 1, width - 1), below = std::min(2 * y + 1, height - 1);
        auto at = [&](int column, int row) { return from + (size_t(row) * size_t(width) + size_t(column)) * 4; };
        const uint8_t *a = at(2 * x, 2 * y), *b = at(right, 2 * y), *c = at(2 * x, below), *d = at(right, below);
        for (int i = 0; i < 4; i++) *to++ = uint8_t((a[i] + b[i] + c[i] + d[i] + 2) / 4);
    }
}

// All copies, the largest first. On any thread.
static std::vector<uint8_t> PixelsOf(const std::string& file, int width, int height) {
    int w, h, parts;
    stbi_uc* pixels = stbi_load(file.c_str(), &w, &h, &parts, 4);
    size_t size = 0;
    for (int i = 0, x = width, y = height; i < Copies; i++, x = Half(x), y = Half(y)) size += size_t(x) * size_t(y) * 4;
    std::vector<uint8_t> result(size);
    if (!pixels || w != width || h != height)
        LogError(file + " can't be read as a picture of " + std::to_string(width) + " by " + std::to_string(height));
    else CopyPixels(result.data(), pixels, width * height, TextureFormat::Color);
    stbi_image_free(pixels);
    uint8_t* copy = result.data();
    for (int i = 1, x = width, y = height; i < Copies; i++, x = Half(x), y = Half(y)) {
        uint8_t* next = copy + size_t(x) * size_t(y) * 4;
        Shrink(next, copy, x, y);
        copy = next;
    }
    return result;
}

void Texture::ReadSoon() {
    if (_file.empty() || _name || reading.contains(this)) return;
    auto waiting = std::ranges::find(namedFiles, this);
    if (waiting == namedFiles.end()) namedFiles.push_back(this);
    else std::rotate(namedFiles.begin(), waiting, waiting + 1);   // named again by what comes next: it is needed first
}

void Texture::PrepareNamedFiles() {
    std::erase_if(namedFiles, [](Texture* t) {
        if (t->_name || t->_file.empty()) return true;
        if (reading.size() >= MostRead) return false;
        reading[t] = std::async(std::launch::async, PixelsOf, t->_file, t->_width, t->_height);
        return true;
    });

    static Ref<Texture> next;                             // on its way to the graphics card
    if (!next || !next->_unsent || !next->IsOnCard()) {
        auto read = std::ranges::find_if(reading, [](auto& r) { return r.second.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
        if (read == reading.end()) return;
        next = read->first;
        next->BeginFile();
    }
    next->SendRows(BytesAFrame);
}

void Texture::ReadFile() {
    auto begun = reading.extract(this);
    _pixels = begun ? begun.mapped().get() : PixelsOf(_file, _width, _height);
}

bool Texture::IsOnCard() const { return _name && _context == Graphics::context; }

void Texture::Forget() {
    if (IsOnCard() && Graphics::ready) glDeleteTextures(1, &_name);
    _name = 0;
    _unsent = 0;
    if (!_file.empty()) std::vector<uint8_t>().swap(_pixels);   // can be read again
}
Texture::~Texture() {
    Forget();
    std::erase(loadedFiles, this);
    std::erase(namedFiles, this);
    reading.erase(this);
}

void Texture::ReleaseUnused(double seconds) {
    std::erase_if(loadedFiles, [seconds](Texture* t) {
        bool drawn = t->_lastUse < Infinity;
        if (drawn ? Time::unscaledTime - t->_lastUse <= seconds : seconds > 0) return false;
        t->Forget();
        return true;
    });
}

void Texture::Write(int x, int y, int width, int height, const void* pixels) {
    if (!_file.empty()) {                                 // it no longer shows what the file does
        Forget();
        ReadFile();
        _file.clear();
    }
    int left = std::max(0, x), right = std::min(_width, x + width), bytes = BytesPerPixel(_format);
    int top = std::max(0, y), bottom = std::min(_height, y + height);
    if (left >= right || top >= bottom) return;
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

// ---- files ----

void Texture::BeginFile() {
    ReadFile();
    _unsent = _pixels.size();
    CreateOnCard();
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, Copies - 1);
    for (int i = 0, w = _width, h = _height; i < Copies; i++, w = Half(w), h = Half(h))
        glTexImage2D(GL_TEXTURE_2D, i, GL_RGBA8, w, h, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    if (std::ranges::find(loadedFiles, this) == loadedFiles.end()) loadedFiles.push_back(this);
}

// The next rows of one copy; at least one.
void Texture::SendRows(size_t bytes) {
    size_t sent = _pixels.size() - _unsent, start = 0;
    int copy = 0, w = _width, h = _height;
    while (sent >= start + size_t(w) * size_t(h) * 4) {
        start += size_t(w) * size_t(h) * 4;
        copy++;
        w = Half(w);
        h = Half(h);
    }
    size_t row = size_t(w) * 4;
    int top = int((sent - start) / row), rows = int(std::clamp(bytes / row, size_t(1), size_t(h - top)));
    glBindTexture(GL_TEXTURE_2D, _name);
    glTexSubImage2D(GL_TEXTURE_2D, copy, 0, top, w, rows, GL_RGBA, GL_UNSIGNED_BYTE, &_pixels[sent]);
    _unsent -= row * size_t(rows);
    if (!_unsent) std::vector<uint8_t>().swap(_pixels);   // can be read again
}

// ---- drawing ----

unsigned Texture::Use() {
    _lastUse = Time::unscaledTime;
    bool fresh = !IsOnCard();
    if (!fresh && !_unsent && _dirtyTop == _dirtyBottom) return _name;
    if (!_file.empty()) {
        if (fresh) BeginFile();
        while (_unsent) SendRows(_unsent);
        return _name;
    }
    GLenum format = _format == TextureFormat::Mask ? GL_RED : GL_RGBA;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (fresh) {
        CreateOnCard();
        if (_format == TextureFormat::Mask)
            for (GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
        glTexImage2D(GL_TEXTURE_2D, 0, _format == TextureFormat::Mask ? GL_R8 : GL_RGBA8, _width, _height, 0, format, GL_UNSIGNED_BYTE,
                     _pixels.data());
    } else {
        glBindTexture(GL_TEXTURE_2D, _name);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _dirtyTop, _width, _dirtyBottom - _dirtyTop, format, GL_UNSIGNED_BYTE,
                        &_pixels[size_t(_dirtyTop) * size_t(_width) * size_t(BytesPerPixel(_format))]);
    }
    _dirtyTop = _dirtyBottom = 0;
    return _name;
}

// ---- atlas ----

TextureAtlas::TextureAtlas(int size, TextureFormat format) : _texture(Texture::Create(size, size, nullptr, format)) {}

bool TextureAtlas::Add(int width, int height, const void* pixels, Rect& uv) {
    constexpr int Gap = 1;                                // clear pixels between neighbours, so that soft scaling doesn't mix them
    int size = _texture->Width();
    if (width + 2 * Gap > size) return false;
    Shelf* best = nullptr;                                // the lowest shelf that is high enough and not far too high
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
