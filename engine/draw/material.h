// How a surface is drawn: a shader, its values and the blending with what is behind.
//
//     laser: Material { shader: Laser/Beam  blend: Additive  values { _Color: #f22  _Intensity: 2 } }
//
// There are three levels: the shared material, a renderer's private copy of it, and a renderer's own values, which override both.
#pragma once
#include "engine/draw/texture.h"
#include <memory>

// The name of a shader value, hashed at compile time.
struct ValueName {
    uint32_t id;
    constexpr ValueName(const char* s) : ValueName(std::string_view(s)) {}
    ValueName(const std::string& s) : ValueName(std::string_view(s)) {}
    constexpr ValueName(std::string_view s) : id(2166136261u) { for (char c : s) id = (id ^ uint8_t(c)) * 16777619u; }
    constexpr bool operator==(const ValueName&) const = default;
};

// Named values for a shader. Every shader has "_Color", a tint, and "_MainTex", which replaces the texture.
class ShaderValues {
public:
    void SetFloat(ValueName name, float v) { Put(name, {v, 0, 0, 0}); }
    void SetInt(ValueName name, int v) { Put(name, {float(v), 0, 0, 0}); }
    void SetVector(ValueName name, Color v) { Put(name, v); }                       // sets any four numbers
    void SetVector(ValueName name, Vec3 v) { Put(name, {v.x, v.y, v.z, 0}); }
    void SetColor(ValueName name, Color v) { Put(name, v); }                        // may be above 1
    void SetTexture(ValueName name, Texture* texture);
    float GetFloat(ValueName name, float otherwise = 0) const { auto* v = Find(name); return v ? v->number.r : otherwise; }
    Color GetColor(ValueName name, Color otherwise = {}) const { auto* v = Find(name); return v ? v->number : otherwise; }
    Texture* GetTexture(ValueName name) const { auto* v = Find(name); return v ? v->texture.get() : nullptr; }
    bool Has(ValueName name) const { return Find(name); }
    bool Empty() const { return _values.empty(); }
    void Clear() { _values.clear(); }
    bool operator==(const ShaderValues& o) const { return _values == o._values; }

    struct Value {
        ValueName name;
        Color number;
        Ref<Texture> texture;
        bool operator==(const Value&) const = default;
    };
    const Value* Find(ValueName name) const { for (auto& v : _values) if (v.name == name) return &v; return nullptr; }
    const std::vector<Value>& All() const { return _values; }
private:
    void Put(ValueName name, Color v);
    std::vector<Value> _values;
};
const Kind* KindOf(Is<ShaderValues>);

class Material;

// A file assets/shaders/NAME.glsl that computes the colour of a pixel:
//
//     #pragma keywords _EDGE_ON
//     uniform float _Cutoff = 0.5;                       with its default
//     vertex float deep = position.z * 0.1;              computed per vertex and interpolated, which is far cheaper
//     vec4 Surface() { return Picture(uv) * tint; }      not premultiplied,
//                                                        unless the file says #define MULTIPLIED
//
// A `vertex` value takes a single line, which #ifdef doesn't affect. It can use the file's numbers, _Time, _Screen, position, uv, across,
// seen, the `vertex` values above it and the functions of GLSL, but no other functions and no textures.
// The top of engine/draw/shader.cpp lists what else such a file can use.
class Shader final : public Asset {
public:
    static Shader* Find(std::string_view name);           // "UI/ColorGradeSprite"; nullptr when there is none
    static Shader* FromText(const std::string& name, std::string_view text);
    static Shader* Plain();                               // "Sprites/Default": texture times colour
    static ShaderValues& Global();                        // values for all shaders, which materials and renderers can override
    bool HasProperty(ValueName name) const { return FindProperty(name); }
    std::vector<std::string_view> Properties() const;     // the names, with those that every shader has
    const std::vector<std::string>& Keywords() const { return _keywords; }
    bool ReadsRegion() const { return _readsRegion; }     // if false, all parts of a texture can be drawn in one call
    bool MovesInPauses() const { return _movesInPauses; } // true if its text reads the unscaled time
    Shader();
    ~Shader() override;

    struct Property { ValueName name; std::string text, type; Color standard; };
    const Property* FindProperty(ValueName name) const;
    struct Program;
    Program& Use(const std::vector<std::string>& keywords, bool scrolled);   // compiled on first use; for engine/draw
    Program& Begin(const std::vector<std::string>& keywords, bool scrolled = false);   // begins to compile it, so that its first use needn't wait
    // Finds a combination of a shader's keywords that wasn't used yet and needn't be waited for, and puts it into `look`.
    static bool NextToWarmUp(Material& look);
private:
    bool HasOwnColor() const;
    Program* Find(uint32_t keywords) const;               // nullptr: not compiled yet
    std::string _source, _vertexDeclarations, _vertexValues;
    bool _readsRegion = false, _movesInPauses = false;
    std::vector<std::string> _keywords;
    std::vector<Property> _properties;
    std::vector<std::unique_ptr<Program>> _programs;      // one for each set of keywords in use
};

ENUM(BlendMode, Normal, Additive);

class Material final : public Asset {                     // DrawList::AddLook has to know each field that changes the picture
public:
    static Material* Create(Shader* shader = nullptr);    // null: Shader::Plain
    Material* Copy() const;                               // the caller has to delete it

    Ref<Shader> shader;
    BlendMode blend = BlendMode::Normal;
    ShaderValues values;
    std::vector<std::string> keywords;
    float lowest = -1;                                    // hides what is below this height, which counts from the middle of the screen, in widths of the screen

    void SetFloat(ValueName name, float v) { values.SetFloat(name, v); }
    void SetInt(ValueName name, int v) { values.SetInt(name, v); }
    void SetVector(ValueName name, Color v) { values.SetVector(name, v); }
    void SetColor(ValueName name, Color v) { values.SetColor(name, v); }
    void SetTexture(ValueName name, Texture* t) { values.SetTexture(name, t); }
    float GetFloat(ValueName name) const { return Get(name).r; }       // the shader's default if it isn't set
    Color GetColor(ValueName name) const { return Get(name); }
    bool HasProperty(ValueName name) const;
    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const;
    void SetTextureScale(Vec2 scale);                     // repeats the main texture this often
    // For what is drawn with it: reports names in its `block` that the shader doesn't know. Without a material, that is the plain one.
    static void CheckBlock(const Material* material, const Data& text, Loader& loader);
    void OnValidate() override;
    void Describe(Fields& f);
private:
    Color Get(ValueName name) const;                      // the shader's default if it isn't set
};

// A renderer's or graphic's private copy of its material, deleted together with it.
class OwnedMaterial {
public:
    ~OwnedMaterial() { delete _copy.get(); }
    Material* Of(Ref<Material>& material);                // replaces a shared material by a copy
private:
    Ref<Material> _copy;
};
