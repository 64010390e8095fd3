#include "engine/draw/batch.h"
#include "engine/base/time.h"
#include "engine/draw/gl.h"
#include "engine/draw/program.h"
#include "engine/platform/screen.h"
#include <bit>
#include <cstddef>

namespace {
struct Buffers { unsigned array = 0, vertices = 0, indices = 0, context = 0; } buffers;

void BindBuffers() {
    if (buffers.context == Graphics::context) { glBindVertexArray(buffers.array); return; }
    buffers.context = Graphics::context;
    glGenVertexArrays(1, &buffers.array);
    glGenBuffers(1, &buffers.vertices);
    glGenBuffers(1, &buffers.indices);
    glBindVertexArray(buffers.array);
    glBindBuffer(GL_ARRAY_BUFFER, buffers.vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers.indices);
    auto part = [](unsigned place, int count, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, GL_FLOAT, GL_FALSE, sizeof(DrawVertex), reinterpret_cast<const void*>(offset));
    };
    part(0, 3, offsetof(DrawVertex, position));
    part(1, 2, offsetof(DrawVertex, uv));
    part(2, 2, offsetof(DrawVertex, across));
    part(3, 4, offsetof(DrawVertex, color));
}

uint32_t Ordered(float v) {                               // turns a number into one that sorts like it
    auto bits = std::bit_cast<uint32_t>(v + 0.f);         // + 0 turns -0 into 0, which must sort alike
    return bits >> 31 ? ~bits : bits | 1u << 31;
}

bool SameValues(const ShaderValues* a, const ShaderValues* b) {
    if (a == b) return true;
    if (!a || !b) return (a ? a : b)->Empty();
    return *a == *b;
}
const ShaderValues::Value* FindValue(const DrawCall& call, ValueName name) {
    if (call.values) if (auto* v = call.values->Find(name)) return v;
    if (call.material) if (auto* v = call.material->values.Find(name)) return v;
    return Shader::Global().Find(name);
}

bool SameLook(const DrawCall& a, const DrawCall& b) {
    return a.texture == b.texture && a.material == b.material && SameValues(a.values, b.values) && a.clip == b.clip
        && ((a.region == b.region && a.area == b.area) || !a.ReadsRegion());
}

void WriteUniform(const Shader::Program::Slot& s, const Color& v) {
    const std::string& type = s.property->type;
    if (type == "float") glUniform1f(s.location, v.r);
    else if (type == "int") glUniform1i(s.location, int(v.r));
    else if (type == "vec2") glUniform2f(s.location, v.r, v.g);
    else if (type == "vec3") glUniform3f(s.location, v.r, v.g, v.b);
    else if (type == "vec4") glUniform4f(s.location, v.r, v.g, v.b, v.a);
}

void BindTexture(int unit, Texture* texture) {
    if (DrawList::onlyNotesTextures) return texture->ReadSoon();
    unsigned name = texture->Use();
    if (unit) glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, name);
    if (unit) glActiveTexture(GL_TEXTURE0);               // all other code relies on the first unit
}

void SetScissor(const std::optional<Rect>& clip, float lowest) {
    const float scale = float(Graphics::width) / float(Screen::width);   // the target may be smaller than the screen
    auto pixel = [&](float v) { return int(std::lround(v * scale)); };
    int left = 0, right = Graphics::width, bottom = Graphics::LowestRow(), top = Graphics::height;
    if (lowest > -1) bottom = std::max(bottom, int(lowest * float(right) + 0.5f * float(top)));
    if (clip) {
        left = pixel(clip->x);
        right = pixel(clip->Right());
        bottom = std::max(bottom, pixel(clip->y));
        top = pixel(clip->Top());
    } else if (bottom == 0) return glDisable(GL_SCISSOR_TEST);
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, std::max(0, right - left), std::max(0, top - bottom));
}

void AddTexture(Hash& look, Texture* texture) {
    if (!texture) return look.Add(0);
    look.Add(texture->Id());
    look.Add(texture->Changes());
    texture->ReadSoon();
}
void AddValues(Hash& look, const ShaderValues& values) {
    for (auto& v : values.All()) {
        look.Add(v.name);
        look.Add(v.number);
        AddTexture(look, v.texture.get());
    }
}

void WriteFour(int place, float a, float b, float c, float d) { if (place >= 0) glUniform4f(place, a, b, c, d); }

// Makes a program the current one, and sends it what is the same for all calls of a list.
void Begin(const Shader::Program& p, const Matrix& view) {
    glUseProgram(p.name);
    glUniformMatrix4fv(p.view, 1, GL_FALSE, view.m);
    constexpr double Wrap = 3600;                         // in seconds: single precision needs small numbers
    WriteFour(p.time, float(std::fmod(Time::time, Wrap)), float(std::fmod(Time::unscaledTime, Wrap)), Time::deltaTime, 0);
    glUniform1f(p.unit, Graphics::unit);
    WriteFour(p.screen, float(Graphics::width), float(Graphics::height), 0, 0);
}

// Sets shader, textures, uniforms, blending and scissor. False if the shader doesn't compile.
// `current` is the program that the list has used last.
bool SetLook(const DrawCall& call, const Matrix& view, const Shader::Program*& current) {
    static const std::vector<std::string> none;
    const Material* material = call.material;
    Shader* shader = material && material->shader ? material->shader.get() : Shader::Plain();
    const auto* scroll = FindValue(call, "_MainTex_ST");
    auto& p = shader->Use(material ? material->keywords : none, scroll);
    if (!p.name) return false;
    if (current != &p) Begin(p, view);
    current = &p;

    Texture* replacement = call.Replacement();
    Texture* texture = replacement ? replacement : call.texture ? call.texture : WhiteTexture();
    BindTexture(0, texture);
    const auto* tint = p.color >= 0 ? FindValue(call, "_Color") : nullptr;
    Color color = tint ? tint->number : Color{};
    WriteFour(p.color, color.r, color.g, color.b, color.a);
    WriteFour(p.region, call.region.x, call.region.y, call.region.width, call.region.height);
    WriteFour(p.area, call.area.x, call.area.y, call.area.width, call.area.height);
    const Color moved = scroll ? scroll->number : Color{1, 1, 0, 0};
    WriteFour(p.scroll, moved.r, moved.g, moved.b, moved.a);
    if (p.repeats >= 0) glUniform1f(p.repeats, texture->repeat == TextureRepeat::Everywhere);

    for (auto& slot : p.slots) {
        const auto* v = FindValue(call, slot.property->name);
        if (slot.unit) { BindTexture(slot.unit, v && v->texture ? v->texture.get() : WhiteTexture()); continue; }
        const Color& number = v ? v->number : slot.property->standard;
        if (slot.written && slot.last == number) continue;
        slot.written = true;
        slot.last = number;
        WriteUniform(slot, number);
    }
    glBlendFunc(GL_ONE, material && material->blend == BlendMode::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    SetScissor(call.clip, material ? material->lowest : -1);
    return true;
}
}

Texture* DrawCall::Replacement() const {
    const auto* other = FindValue(*this, "_MainTex");
    return other ? other->texture.get() : nullptr;
}

bool DrawCall::ReadsRegion() const {
    return (material && material->shader && material->shader->ReadsRegion()) || FindValue(*this, "_MainTex_ST");
}

DrawVertex* DrawList::AddItem(const DrawCall& call, int vertices, Item item) {
    item.firstVertex = uint32_t(_vertices.size());
    _vertices.resize(_vertices.size() + size_t(vertices));
    if (_calls.empty() || !SameLook(_calls.back(), call)) _calls.push_back(call);
    item.call = uint32_t(_calls.size() - 1);
    uint64_t place = uint64_t(uint32_t(call.sort.layer) ^ 1u << 31) << 32 | (uint32_t(call.sort.order) ^ 1u << 31);
    _places.push_back({place, uint64_t(~Ordered(call.sort.depth)) << 32 | _items.size()});
    _items.push_back(item);
    return _vertices.data() + item.firstVertex;
}

DrawList::Mesh DrawList::Add(const DrawCall& call, int vertices, int indices) {
    size_t first = _indices.size();
    _indices.resize(first + size_t(indices));
    return {AddItem(call, vertices, {.firstIndex = uint32_t(first), .indexCount = uint32_t(indices)}), _indices.data() + first};
}

DrawVertex* DrawList::AddQuads(const DrawCall& call, int quads) {
    return AddItem(call, quads * 4, {.firstIndex = Quads, .indexCount = uint32_t(quads) * 6});
}

void DrawList::Draw(const Matrix& view) {
    if (_items.empty() || !Graphics::ready) return Clear();
    auto before = [](const Place& a, const Place& b) { return a.place != b.place ? a.place < b.place : a.rest < b.rest; };
    if (!std::is_sorted(_places.begin(), _places.end(), before)) std::sort(_places.begin(), _places.end(), before);
    size_t indices = 0;
    for (const Item& item : _items) indices += item.indexCount;
    if (_sorted.size() < indices) _sorted.resize(indices);   // never shrinks, so that it needn't grow again
    uint32_t* sorted = _sorted.data();
    for (auto& p : _places) {
        const Item& item = _items[uint32_t(p.rest)];
        uint32_t v = item.firstVertex;
        if (item.firstIndex == Quads) {
            for (uint32_t i = 0; i < item.indexCount; i += 6, v += 4)
                for (uint32_t corner : {0, 1, 2, 0, 2, 3}) *sorted++ = v + corner;
        } else {
            for (uint32_t i = 0; i < item.indexCount; i++) *sorted++ = v + _indices[item.firstIndex + i];
        }
    }
    BindBuffers();
    glBindBuffer(GL_ARRAY_BUFFER, buffers.vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_vertices.size() * sizeof(DrawVertex)), _vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices * sizeof(uint32_t)), _sorted.data(), GL_STREAM_DRAW);
    glEnable(GL_BLEND);

    size_t drawn = 0;
    const Shader::Program* program = nullptr;
    for (size_t from = 0; from < _places.size();) {
        uint32_t first = _items[uint32_t(_places[from].rest)].call;
        const DrawCall& call = _calls[first];
        size_t count = 0, to = from;
        while (to < _places.size()) {
            const Item& next = _items[uint32_t(_places[to].rest)];
            if (next.call != first && !SameLook(call, _calls[next.call])) break;
            count += next.indexCount;
            to++;
        }
        if (count && SetLook(call, view, program) && !onlyNotesTextures) glDrawElements(GL_TRIANGLES, int(count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(drawn * sizeof(uint32_t)));
        drawn += count;
        from = to;
    }
    glDisable(GL_SCISSOR_TEST);
    glBindVertexArray(0);
    Clear();
}

void DrawList::AddLook(Hash& look) const {
    look.Add(_vertices);
    look.Add(_indices);
    look.Add(_items);
    look.Add(_places);
    AddValues(look, Shader::Global());
    for (const DrawCall& call : _calls) {
        AddTexture(look, call.texture);
        look.Add(call.region);
        look.Add(call.area);
        look.Add(call.clip.has_value());
        look.Add(call.clip.value_or(Rect{}));
        if (call.values) AddValues(look, *call.values);
        const Material* m = call.material;
        if (!m) continue;
        look.Add(m->shader.Id());
        for (auto& keyword : m->keywords) look.Add(ValueName(keyword));
        AddValues(look, m->values);
        look.Add(m->blend);
        look.Add(m->lowest);
        if (m->shader && m->shader->MovesInPauses()) look.Add(Time::unscaledTime);
    }
}

void DrawList::Clear() {
    _vertices.clear();
    _indices.clear();
    _items.clear();
    _calls.clear();
    _places.clear();
}

Matrix ScreenView(float width, float height) {
    // The distance of the eye is the height of the screen, so that rotated panels look natural.
    float distance = height, n = 0.01f * distance, f = 100 * distance;
    Matrix m{};
    m.m[0] = 2 * distance / width;
    m.m[5] = 2 * distance / height;
    m.m[8] = 0;
    m.m[10] = (f + n) / (f - n);
    m.m[11] = 1;
    m.m[12] = -distance;                                  // the eye is in front of the middle of the screen
    m.m[13] = -distance;
    m.m[14] = distance * (f + n) / (f - n) - 2 * f * n / (f - n);
    m.m[15] = distance;
    return m;
}
