#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/draw/gl.h"
#include "engine/draw/program.h"
#include <algorithm>
#include <cstring>
#include <span>

namespace {
const char* const VertexStage = R"(
layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec2 inUv;
layout(location = 2) in vec2 inAcross;
layout(location = 3) in vec4 inColor;
uniform mat4 _View;
uniform vec4 _Color, _Screen, _Time;
uniform float _Unit;
out vec3 position;
out vec2 uv, across, seen;
out vec4 tint;
void main() {
    position = inPosition;
    uv = inUv;
    across = inAcross;
#ifdef OWN_COLOR
    tint = inColor;
#else
    tint = inColor * _Color;
#endif
    tint.a = min(tint.a, 1.0);      // colours may be above 1, opacity not
#ifdef PLAIN
    tint.rgb *= tint.a * _Unit;
#endif
    gl_Position = _View * vec4(inPosition, 1.0);
    seen = gl_Position.xy / gl_Position.w * 0.5 * vec2(1.0, _Screen.y / _Screen.x);
)";                                                      // the shader file's `vertex` values follow

// What shader files can use.
const char* const FragmentStage = R"(
in vec3 position;                   // in the world; in pixels on the screen
in vec2 uv;                         // texture coordinates
in vec2 across;                     // 0 to 1 over the whole object, y up
in vec2 seen;                       // position on the screen, from its middle, in widths of it; exact for what faces the camera
in vec4 tint;                       // the renderer's colour times _Color, unless the file declares its own _Color
uniform sampler2D _MainTex;
uniform vec4 _Region;               // part of the texture with the picture: lower left corner and size
uniform vec4 _Area;                 // x, y, width and height of the object in its own units
uniform vec4 _MainTex_ST;           // scale and offset of the picture
uniform float _Repeats;             // 1 if the texture repeats in both directions
uniform vec4 _Time;                 // in seconds: game time, unscaled time, length of this frame
uniform vec4 _Screen;               // width and height of the target in pixels
uniform float _Unit;                // the value that the target stores for 1: see Target::Unit
out vec4 result;
const float Sharper = -0.5;         // mipmap bias

// Converts positions in the picture (0 to 1, repeating beyond) to texture coordinates, and back.
vec2 Wrapped(vec2 place) { return _Region.xy + (_Repeats > 0.5 ? place : fract(place)) * _Region.zw; }
vec2 Place(vec2 uv) { return (uv - _Region.xy) / _Region.zw; }
// 0.7 is 2 to the power of Sharper, as textureGrad takes no bias.
vec4 RawAt(vec2 place) { return textureGrad(_MainTex, Wrapped(place), dFdx(place) * _Region.zw * 0.7, dFdy(place) * _Region.zw * 0.7); }
vec4 Divided(vec4 c) { return vec4(c.rgb / max(c.a, 0.004), c.a); }
vec4 PictureAt(vec2 place) { return Divided(RawAt(place)); }
vec4 Picture(vec2 uv) { return PictureAt(Place(uv) * _MainTex_ST.xy + _MainTex_ST.zw); }
float Random(vec2 at) { at = fract(at * vec2(123.34, 456.21)); at += dot(at, at + 45.32); return fract(at.x * at.y); }
float Noise(vec2 at) {
    vec2 i = floor(at), f = at - i;
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(Random(i), Random(i + vec2(1, 0)), f.x), mix(Random(i + vec2(0, 1)), Random(i + vec2(1, 1)), f.x), f.y);
}
)";

const char* const PlainSurface = R"(
void main() {
#ifdef SCROLLED
    result = RawAt(Place(uv) * _MainTex_ST.xy + _MainTex_ST.zw) * tint;
#else
    result = texture(_MainTex, uv, Sharper) * tint;
#endif
}
)";
const char* const CustomSurface = R"(
void main() {
    result = Surface();
#ifdef MULTIPLIED
    result.rgb *= _Unit;
#else
    result.a = clamp(result.a, 0.0, 1.0);
    result.rgb *= result.a * _Unit;
#endif
}
)";

constexpr uint32_t ScrolledBit = 1u << 31;

std::vector<std::string_view> Words(std::string_view line, const char* between = " \t\r;") {
    std::vector<std::string_view> words;
    for (size_t i = 0; i < line.size();) {
        size_t from = line.find_first_not_of(between, i);
        if (from == line.npos) break;
        i = std::min(line.find_first_of(between, from), line.size());
        words.push_back(line.substr(from, i - from));
    }
    return words;
}

Color Numbers(std::string_view text) {                    // "vec4(1.0, 0.5, 0.2, 1.0)"
    Color c{0, 0, 0, 0};
    float* to = &c.r;
    std::string s(text.substr(text.find('(') == text.npos ? 0 : text.find('(') + 1));
    for (char* at = s.data(); *at && to < &c.r + 4;) {
        char* end;
        float v = std::strtof(at, &end);
        if (end == at) at++; else { *to++ = v; at = end; }
    }
    return c;
}

std::vector<Shader*>& Shaders() { static auto* all = new std::vector<Shader*>; return *all; }
}

unsigned BeginProgram(const std::string& name, const std::string& vertex, const std::string& fragment) {
    const std::string head = "#version 300 es\n// " + name + "\nprecision highp float;\n";   // the name shows up in graphics debuggers and in ./bench --shaders
    const unsigned program = glCreateProgram();
    for (auto& [kind, source] : {std::pair(GL_VERTEX_SHADER, head + vertex), std::pair(GL_FRAGMENT_SHADER, head + fragment)}) {
        const unsigned stage = glCreateShader(GLenum(kind));
        const char* text = source.c_str();
        glShaderSource(stage, 1, &text, nullptr);
        glCompileShader(stage);
        glAttachShader(program, stage);
        glDeleteShader(stage);                            // goes with the program
    }
    glLinkProgram(program);
    return program;
}

unsigned FinishProgram(const std::string& name, unsigned program) {
    int good, count;
    unsigned stages[2];
    char log[2000];
    std::string faults;
    glGetProgramiv(program, GL_LINK_STATUS, &good);       // waits for the driver
    if (good) return program;
    if (!glIsProgram(program)) return 0;                  // the phone took back its graphics: what was asked of it is gone
    glGetAttachedShaders(program, 2, &count, stages);
    for (unsigned stage : stages) {
        glGetShaderInfoLog(stage, sizeof log, nullptr, log);
        faults += log;
    }
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    LogError("the shader '" + name + "' doesn't compile: " + faults + log);
    glDeleteProgram(program);
    return 0;
}

Texture* WhiteTexture() {
    static Texture* white = [] { const uint32_t dot = ~0u; auto* t = Texture::Create(1, 1, &dot); t->name = "white"; return t; }();
    return white;
}

// ---- shaders ----

Shader::Shader() = default;
Shader::~Shader() = default;

Shader* Shader::FromText(const std::string& name, std::string_view text) {
    auto* s = new Shader;
    s->name = name;
    auto complain = [&](int line, const std::string& what) { LogError("the shader '" + name + "', line " + std::to_string(line) + ": " + what); };
    std::vector<std::pair<int, std::string_view>> asked;  // line and name of the keywords in #ifdef and its like
    // Each line of the file becomes one line in each of three texts, so that the compiler's errors name the file's lines.
    for (int number = 1; !text.empty(); number++) {
        size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        std::string surface(line), declared, computed;
        auto code = line.substr(0, line.find("//"));
        auto words = Words(code);
        if (words.size() > 2 && words[0] == "#pragma" && words[1] == "keywords") {
            for (size_t i = 2; i < words.size(); i++) s->_keywords.emplace_back(words[i]);
            surface.clear();
        } else if (words.size() > 2 && words[0] == "uniform") {
            std::string_view type = words[1], property = words[2].substr(0, words[2].find('='));
            size_t value = code.find('=');
            s->_properties.push_back({property, std::string(property), std::string(type), value == code.npos ? Color{0, 0, 0, 0} : Numbers(code.substr(value + 1))});
            bool known = property == "_MainTex" || property == "_MainTex_ST";   // declared for every shader
            surface = known ? "" : "uniform " + std::string(type) + " " + std::string(property) + ";";
            if (property != "_Color") declared = surface;
        } else if (words.size() > 2 && words[0] == "vertex") {
            const std::string type(words[1]), variable(words[2].substr(0, words[2].find_first_of("=(")));
            const size_t value = code.find('=');
            if (value == code.npos)
                complain(number, "expected 'vertex " + type + " " + variable + " = VALUE;', found no '='");
            surface = "in " + type + " " + variable + ";";
            declared = "out " + type + " " + variable + ";";
            computed = variable + (value == code.npos ? " = " + type + "(0)" : std::string(code.substr(value))) + ";";
        } else if (words.size() > 1 && (words[0].starts_with("#if") || words[0] == "#elif")) {
            for (auto word : Words(code, " \t\r()!&|")) if (word[0] == '_') asked.emplace_back(number, word);
        }
        s->_source += surface + "\n";
        s->_vertexDeclarations += declared + "\n";
        s->_vertexValues += computed + "\n";
        for (const char* reader : {"_Region", "_Area", "Picture", "Place", "RawAt", "Wrapped"}) s->_readsRegion |= code.find(reader) != code.npos;
        s->_movesInPauses |= code.find("_Time.y") != code.npos;
    }
    for (auto& [line, keyword] : asked)
        if (!std::ranges::count(s->_keywords, keyword)) complain(line, "'#pragma keywords' has no '" + std::string(keyword) + "'" + WhatFits(keyword, s->_keywords));
    return s;
}

Shader* Shader::Plain() {
    static Shader* plain = [] { auto* s = new Shader; s->name = "Sprites/Default"; return s; }();
    return plain;
}

Shader* Shader::Find(std::string_view name) {
    if (name == "Sprites/Default" || name == "UI/Default") return Plain();
    for (Shader* s : Shaders()) if (s->name == name) return s->_source.empty() ? nullptr : s;
    auto text = ReadWholeFile(Assets::Folder() + "/shaders/" + std::string(name) + ".glsl");
    Shader* s = FromText(std::string(name), text.value_or(""));
    Shaders().push_back(s);                               // also a missing one, so that it isn't searched again
    return text ? s : nullptr;
}

ShaderValues& Shader::Global() { static auto* values = new ShaderValues; return *values; }

static std::span<const Shader::Property> CommonProperties() {   // every shader has them
    static const Shader::Property common[] = {{"_Color", "_Color", "vec4", {}}, {"_MainTex", "_MainTex", "sampler2D", {}}, {"_MainTex_ST", "_MainTex_ST", "vec4", {1, 1, 0, 0}}};
    return common;
}

const Shader::Property* Shader::FindProperty(ValueName wanted) const {
    for (auto& p : _properties) if (p.name == wanted) return &p;
    for (auto& p : CommonProperties()) if (p.name == wanted) return &p;
    return nullptr;
}

std::vector<std::string_view> Shader::Properties() const {
    std::vector<std::string_view> names;
    for (auto& p : _properties) names.push_back(p.text);
    for (auto& p : CommonProperties()) if (!std::ranges::count(names, p.text)) names.push_back(p.text);
    return names;
}

Shader::Program* Shader::Find(uint32_t keywords) const {
    for (auto& p : _programs) if (p->keywords == keywords && p->context == Graphics::context) return p.get();
    return nullptr;
}

static bool CanAskDriver() {                              // tells whether the driver says that it has finished, without waiting for that
    static const bool can = std::strstr(reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS)), "parallel_shader_compile");
    return can;
}
bool CompilesAside() { return Graphics::ready && (Graphics::isRemote || CanAskDriver()); }

bool IsCompiled(unsigned program, int begun) {
    constexpr GLenum CompletionStatus = 0x91B1;
    constexpr int Patience = 10;                          // frames
    int done = Time::frameCount - begun >= Patience;
    if (CanAskDriver()) glGetProgramiv(program, CompletionStatus, &done);
    return done;
}

bool Shader::NextToWarmUp(Material& look) {
    bool begun = false;
    for (Shader* s : Shaders()) for (uint32_t bits = 0; bits < 1u << s->_keywords.size() && !s->_source.empty(); bits++) {
        const Program* p = s->Find(bits);
        if (p ? p->finished || !IsCompiled(p->name, p->begun) : begun) continue;
        look.shader = s;
        look.keywords.clear();
        for (size_t i = 0; i < s->_keywords.size(); i++) if (bits >> i & 1) look.keywords.push_back(s->_keywords[i]);
        if (p || !CompilesAside()) return true;
        s->Begin(look.keywords);                          // one in each frame
        begun = true;
    }
    return false;
}

Shader::Program& Shader::Begin(const std::vector<std::string>& keywords, bool scrolled) {
    bool plain = this == Plain();
    uint32_t bits = plain && scrolled ? ScrolledBit : 0;
    for (auto& k : keywords) for (size_t i = 0; i < _keywords.size(); i++) if (_keywords[i] == k) bits |= 1u << i;
    if (Program* p = Find(bits)) return *p;

    std::erase_if(_programs, [](auto& p) { return p->context != Graphics::context; });
    auto& p = *_programs.emplace_back(std::make_unique<Program>());
    std::string defines;
    p.title = name;
    for (size_t i = 0; i < _keywords.size(); i++) {
        if (!(bits >> i & 1)) continue;
        defines += "#define " + _keywords[i] + "\n";
        p.title += " " + _keywords[i];
    }
    if (plain) defines += "#define PLAIN\n";
    if (bits & ScrolledBit) defines += "#define SCROLLED\n";
    if (HasOwnColor()) defines += "#define OWN_COLOR\n";
    std::string body = plain ? PlainSurface : "#line 1\n" + _source + CustomSurface;
    p.keywords = bits;
    p.context = Graphics::context;
    p.begun = int(Time::frameCount);
    p.name = BeginProgram(p.title, defines + "#line 1\n" + _vertexDeclarations + VertexStage + "#line 1\n" + _vertexValues + "}", defines + FragmentStage + body);
    return p;
}

bool Shader::HasOwnColor() const { return std::ranges::any_of(_properties, [](auto& p) { return p.text == "_Color"; }); }

Shader::Program& Shader::Use(const std::vector<std::string>& keywords, bool scrolled) {
    Program& p = Begin(keywords, scrolled);
    if (std::exchange(p.finished, true)) return p;
    p.name = FinishProgram(p.title, p.name);
    if (!p.name) return p;
    auto at = [&](const char* uniform) { return glGetUniformLocation(p.name, uniform); };
    p.view = at("_View"); p.region = at("_Region"); p.area = at("_Area"); p.scroll = at("_MainTex_ST");
    p.repeats = at("_Repeats"); p.time = at("_Time"); p.screen = at("_Screen"); p.unit = at("_Unit");
    if (!HasOwnColor()) p.color = at("_Color");
    glUseProgram(p.name);
    glUniform1i(at("_MainTex"), 0);
    int unit = 0;
    for (auto& property : _properties) {
        int location = at(property.text.c_str());
        if (location < 0 || property.text == "_MainTex" || property.text == "_MainTex_ST") continue;
        bool texture = property.type == "sampler2D";
        p.slots.push_back({&property, location, texture ? ++unit : 0, {}, false});
        if (texture) glUniform1i(location, unit);
    }
    return p;
}

// ---- values and materials ----

void ShaderValues::Put(ValueName name, Color number) {
    for (auto& v : _values) if (v.name == name) { v.number = number; return; }
    _values.push_back({name, number, nullptr});
}
void ShaderValues::SetTexture(ValueName name, Texture* texture) {
    for (auto& v : _values) if (v.name == name) { v.texture = texture; return; }
    _values.push_back({name, {}, texture});
}

const Kind* KindOf(Is<ShaderValues>) {
    static const Kind k = CustomKind<ShaderValues>("shader values: { _Name: 0.5  _Other: a-colour  _Third: [1 2 3 4]  _Tex: a-texture }",
        [](ShaderValues& values, const Data& d) {
            if (d.kind != Data::Record) return false;
            for (auto& [word, item] : d.items) {
                std::string_view name = word;
                Color c{0, 0, 0, 0};
                bool isNumbers = item.kind == Data::List ? item.Numbers({&c.r, 4}, 1) : item.Number(c.r) || KindOf(Is<Color>())->parse(&c, item);
                if (isNumbers) values.SetVector(name, c);
                else if (auto texture = Assets::Find<Texture>(item.text)) values.SetTexture(name, texture);
                else return false;
            }
            return true;
        },
        [](const ShaderValues& values) { return std::to_string(values.All().size()) + " values"; });
    return &k;
}

static const Shader& ShaderOf(const Material& m) { return m.shader ? *m.shader.get() : *Shader::Plain(); }
static void CheckValues(const Shader& shader, const Data* text, Loader& loader) {
    if (!text) return;
    const auto names = shader.Properties();
    for (auto& [name, value] : text->items)
        if (!std::ranges::count(names, name)) loader.Complain(value, "the shader " + shader.name + " has no value '" + name + "'" + WhatFits(name, names));
}

ASSET(Material)
void Material::Describe(Fields& f) {
    FIELDS(shader, blend, values, keywords, lowest);
    f.Check([](const void* m, const Data& text, Loader& loader) {
        auto& material = *static_cast<const Material*>(m);
        if (!material.shader && text.Find("shader")) return;   // its name is wrong, which has been reported
        const Shader& shader = ShaderOf(material);
        CheckValues(shader, text.Find("values"), loader);
        if (auto* keywords = text.Find("keywords")) for (auto& [_, word] : keywords->items)
            if (!std::ranges::count(shader.Keywords(), word.text)) loader.Complain(word, "the shader " + shader.name + " has no keyword '" + word.text + "'" + WhatFits(word.text, shader.Keywords()));
    });
}
void Material::CheckBlock(const Material* material, const Data& text, Loader& loader) {
    if (!material && text.Find("material")) return;       // its name is wrong, which has been reported
    CheckValues(material ? ShaderOf(*material) : *Shader::Plain(), text.Find("block"), loader);
}
void Material::OnValidate() { if (shader && CompilesAside()) shader->Begin(keywords); }   // before it is needed

Material* Material::Create(Shader* shader) {
    auto* m = new Material;
    m->shader = shader;
    return m;
}
Material* Material::Copy() const {
    auto* m = new Material;
    m->name = name;
    m->shader = shader;
    m->blend = blend;
    m->values = values;
    m->keywords = keywords;
    m->lowest = lowest;
    return m;
}

Material* OwnedMaterial::Of(Ref<Material>& material) {
    if (_copy && material == _copy) return _copy.get();
    Material* copy = material ? material->Copy() : Material::Create();
    delete _copy.get();
    _copy = copy;
    material = copy;
    return copy;
}

bool Material::HasProperty(ValueName property) const { return ShaderOf(*this).HasProperty(property); }
Color Material::Get(ValueName property) const {
    if (auto* v = values.Find(property)) return v->number;
    auto* p = ShaderOf(*this).FindProperty(property);
    return p ? p->standard : Color{0, 0, 0, 0};
}
void Material::SetKeyword(std::string_view keyword, bool on) {
    if (HasKeyword(keyword) == on) return;
    if (on) keywords.emplace_back(keyword); else std::erase(keywords, keyword);
}
bool Material::HasKeyword(std::string_view keyword) const { return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end(); }
void Material::SetTextureScale(Vec2 s) {
    Color st = values.GetColor("_MainTex_ST", {1, 1, 0, 0});
    values.SetVector("_MainTex_ST", Color{s.x, s.y, st.b, st.a});
}

// ---- shaders and materials by name ----

static Asset* FindShader(std::string_view name) { return Shader::Find(name); }
static std::vector<std::string> ShaderNames() { return FilesBelow(Assets::Folder() + "/shaders"); }
static Asset* FindMaterial(std::string_view name) {
    if (name != "additive") return nullptr;
    static Material* additive = [] { auto* m = Material::Create(); m->name = "additive"; m->blend = BlendMode::Additive; return m; }();
    return additive;
}
static std::vector<std::string> MaterialNames() { return {"additive"}; }
[[maybe_unused]] static const bool drawingSources = (Assets::AddSource({FindMaterial, MaterialNames}), Assets::AddSource({FindShader, ShaderNames}), true);
