#include "engine/draw/post.h"
#include "engine/base/time.h"
#include "engine/draw/pass.h"
#include "engine/platform/screen.h"
#include <algorithm>
#include <array>

namespace {
constexpr float BloomStrength = 2.5f;                     // factor for the authored intensity
constexpr int BloomSteps = 6;                             // targets, each half the size of the previous one; the first has a quarter of the picture's

// Scales down to a quarter of the size and keeps only what is brighter than the threshold, with a soft transition.
const char* const Bright = R"(
uniform sampler2D picture;
uniform vec4 values;                // threshold, clamp, pixel size
void main() {
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; i++) {
        vec3 c = min(texture(picture, uv + vec2(i & 1, i >> 1) * 2.0 * values.zw - values.zw).rgb, values.y);
        float light = max(c.r, max(c.g, c.b)), knee = values.x * 0.5;
        float soft = clamp(light - values.x + knee, 0.0, 2.0 * knee);
        sum += c * max(soft * soft / (4.0 * knee + 0.0001), light - values.x) / max(light, 0.0001);
    }
    result = vec4(sum * 0.25, 1.0);
}
)";
const char* const Smaller = R"(
uniform sampler2D picture;
uniform vec4 values;                // unused, unused, pixel size
void main() {
    vec2 d = values.zw;
    result = vec4((texture(picture, uv).rgb * 4.0 + texture(picture, uv + d).rgb + texture(picture, uv - d).rgb
        + texture(picture, uv + vec2(d.x, -d.y)).rgb + texture(picture, uv + vec2(-d.x, d.y)).rgb) / 8.0, 1.0);
}
)";
const char* const Larger = R"(
uniform sampler2D picture, wide;
uniform vec4 values;                // weight of the wide glow, 1 for the better filter, half the size of one of its pixels
void main() {
    vec2 d = values.zw;
    vec3 w = values.y < 0.5 ? texture(wide, uv).rgb
        : (texture(wide, uv + vec2(d.x, d.y)).rgb + texture(wide, uv + vec2(-d.x, d.y)).rgb
        + texture(wide, uv + vec2(d.x, -d.y)).rgb + texture(wide, uv - vec2(d.x, d.y)).rgb) * 0.25;
    result = vec4(mix(texture(picture, uv).rgb, w, values.x), 1.0);
}
)";

enum EffectBit { HasBloom = 1, HasGrade = 2, HasLookup = 4, HasGlitch = 8, HasMix = 16 };   // HasMix: the colour adjustments mix the three channels
const char* const Finish = R"(
uniform sampler2D picture, glow, lookup;
uniform vec4 glowColor, red, green, blue, analog, extra;   // extra: time, digital glitch, weight of the lookup, factor for the picture's values
float Random(vec2 at) { at = fract(at * vec2(123.34, 456.21)); at += dot(at, at + 45.32); return fract(at.x * at.y); }
vec3 Light(vec2 at) {
    vec3 c = texture(picture, at).rgb * extra.w;
#ifdef BLOOM
    c += texture(glow, at).rgb * glowColor.rgb * (1.0 - min(max(c.r, max(c.g, c.b)), 1.0));   // not where the picture is already bright, so that it keeps its colour
#endif
    return c;
}
void main() {
#ifdef GLITCH
    float clock = floor(extra.x * 24.0);
    vec2 at = uv;
    float line = Random(vec2(floor(uv.y * 180.0), clock)) * 2.0 - 1.0;
    at.x += line * step(1.0 - analog.x * 0.9, abs(line)) * analog.x * 0.08;
    at.y = fract(at.y + analog.y * step(0.6, Random(vec2(clock, 3.0))) * (Random(vec2(clock, 7.0)) - 0.5) * 0.4);
    at.x += (Random(vec2(clock, 11.0)) - 0.5) * analog.z * 0.06;
    vec2 cell = floor(at * vec2(14.0, 22.0));
    float block = Random(cell + clock * 1.7);
    if (block < extra.y * 0.35) at = fract(at + (vec2(Random(cell + clock), Random(cell - clock)) - 0.5) * 0.25 * extra.y);
    float drift = analog.w * (0.008 + 0.016 * abs(sin(extra.x * 9.0 + uv.y * 6.0))) + extra.y * 0.004;
    vec3 c = vec3(Light(at + vec2(drift, 0.0)).r, Light(at).g, Light(at - vec2(drift, 0.0)).b);
#else
    vec3 c = Light(uv);
#endif
#ifdef GRADE
#ifdef MIX
    c = red.rgb * c.r + green.rgb * c.g + blue.rgb * c.b + red.a;
#else
    c = c * vec3(red.r, green.g, blue.b) + red.a;
#endif
#endif
#ifdef LOOKUP
    c = clamp(c, 0.0, 1.0);
    float b = c.b * 31.0, low = floor(b);
    vec2 place = vec2((c.r * 31.0 + 0.5) / 1024.0, 1.0 - (c.g * 31.0 + 0.5) / 32.0);
    vec3 table = mix(texture(lookup, place + vec2(low / 32.0, 0.0)).rgb, texture(lookup, place + vec2(min(low + 1.0, 31.0) / 32.0, 0.0)).rgb, b - low);
    c = mix(c, table, extra.z);
#endif
    result = vec4(c, 1.0);
}
)";

std::array<Target, BloomSteps> down, up;
Pass bright, smaller, larger, finish[32];

// Returns the glow, at a quarter of the picture's size.
const Target& MakeBloom(const Target& picture, const PostEffects::Bloom& b) {
    int steps = std::clamp(BloomSteps + 1 - b.skipIterations, 2, BloomSteps);
    const Target* from = &picture;
    for (int i = 0; i < steps; i++) {
        Target& to = down[size_t(i)];
        to.Size(std::max(1, picture.width >> (i + 2)), std::max(1, picture.height >> (i + 2)), Brightness::Any);
        to.Begin();
        Pass& pass = i ? smaller : bright;
        if (!pass.Use("bloom", "", i ? Smaller : Bright)) return down[0];
        pass.Bind("picture", 0, from->texture);
        pass.Set("values", b.threshold * picture.Unit(), b.clamp * picture.Unit(), 1 / float(from->width), 1 / float(from->height));
        Pass::Draw();
        from = &to;
    }
    if (!larger.Use("bloom", "", Larger)) return down[0];
    for (int i = steps - 2; i >= 0; i--) {
        Target& to = up[size_t(i)];
        to.Size(down[size_t(i)].width, down[size_t(i)].height, Brightness::Any);
        to.Begin();
        larger.Bind("picture", 0, down[size_t(i)].texture);
        larger.Bind("wide", 1, from->texture);
        larger.Set("values", b.scatter, b.highQualityFiltering, 0.5f / float(from->width), 0.5f / float(from->height));
        Pass::Draw();
        from = &to;
    }
    return up[0];
}

// All colour adjustments together are a matrix and an offset, computed here once and not per pixel.
void SetGrade(Pass& p, const PostEffects::ColorAdjustments& c) {
    constexpr float Middle = 0.18f;                       // the grey that contrast doesn't change
    const float contrast = 1 + c.contrast / 100, saturation = 1 + c.saturation / 100, light = std::exp2(c.postExposure);
    const float sin = std::sin(c.hueShift * DegToRad), cos = std::cos(c.hueShift * DegToRad);   // rotates colours around the grey axis
    const float own = cos + (1 - cos) / 3, next = (1 - cos) / 3 + sin * 0.57735f, last = (1 - cos) / 3 - sin * 0.57735f;
    auto set = [&](const char* name, float amount, Vec3 turned) {
        const float grey = turned.x * 0.2126f + turned.y * 0.7152f + turned.z * 0.0722f;
        auto part = [&](float v) { return (grey + (v - grey) * saturation) * amount * contrast * light; };
        p.Set(name, part(turned.x), part(turned.y), part(turned.z), Middle * (1 - contrast));
    };
    set("red", c.colorFilter.r, {own, next, last});
    set("green", c.colorFilter.g, {last, own, next});
    set("blue", c.colorFilter.b, {next, last, own});
}

std::string DefinesOf(int parts) {
    std::string defines;
    const char* const Names[] = {"BLOOM", "GRADE", "LOOKUP", "GLITCH", "MIX"};
    for (int i = 0; i < 5; i++) if (parts >> i & 1) defines += std::string("#define ") + Names[i] + "\n";
    return defines;
}

void DrawFinish(int parts, const Target& picture, const Target* glow, const PostEffects& e) {
    Pass& p = finish[parts];
    if (!p.Use("post effects", p.context == Graphics::context ? "" : DefinesOf(parts), Finish)) return;
    p.Bind("picture", 0, picture.texture);
    if (glow) p.Bind("glow", 1, glow->texture);
    if (parts & HasLookup) p.Bind("lookup", 2, e.colorLookup.texture->Use());
    const float weight = Clamp01(e.glitchWeight);
    p.Set("glowColor", e.bloom.tint * (e.bloom.intensity * BloomStrength / picture.Unit()));
    if (parts & HasGrade) SetGrade(p, e.colorAdjustments);
    const auto& a = e.analogGlitch;
    if (a.on) p.Set("analog", a.scanLineJitter * weight, a.verticalJump * weight, a.horizontalShake * weight, a.colorDrift * weight);
    else p.Set("analog", 0);
    p.Set("extra", float(std::fmod(Time::unscaledTime, 100)), e.digitalGlitch.on ? e.digitalGlitch.intensity * weight : 0, e.colorLookup.contribution, 1 / picture.Unit());
    Pass::Draw();
}
}

PostEffects& PostEffects::Current() { static auto* current = new PostEffects; return *current; }

static int PartsOf(const PostEffects& e) {                // the EffectBits of all effects that change the picture
    const auto& a = e.analogGlitch;
    bool analog = a.on && a.scanLineJitter + a.verticalJump + a.horizontalShake + a.colorDrift > 0;
    bool digital = e.digitalGlitch.on && e.digitalGlitch.intensity > 0;
    int parts = 0;
    if (e.bloom.on && !e.sparing && e.bloom.intensity > 0.001f) parts |= HasBloom;
    if (const auto& c = e.colorAdjustments; c.on) parts |= c.hueShift != 0 || c.saturation != 0 ? HasGrade | HasMix : HasGrade;
    if (e.colorLookup.on && e.colorLookup.texture && e.colorLookup.contribution > 0.001f) parts |= HasLookup;
    if (e.glitchWeight > 0 && (analog || digital)) parts |= HasGlitch;
    return parts;
}

void PostEffects::CompileSoon() const {
    if (!CompilesAside()) return;
    const int parts = PartsOf(*this);
    if (parts & HasBloom) {
        bright.Begin("bloom", "", Bright);
        smaller.Begin("bloom", "", Smaller);
        larger.Begin("bloom", "", Larger);
    }
    for (int each : {parts, parts | HasGlitch}) finish[each].Begin("post effects", DefinesOf(each), Finish);
}

bool WantsPostEffects() { return PartsOf(PostEffects::Current()) || PostEffects::Current().worldScale < 1; }

void DrawPostEffects(const Target& picture, bool isNew, Target& to) {
    static const Target* glow = nullptr;                  // that of a picture that stays the same is kept
    static PostEffects::Bloom made;
    const PostEffects& e = PostEffects::Current();
    int parts = PartsOf(e);
    glDisable(GL_BLEND);
    if (isNew || !(made == e.bloom)) glow = nullptr;
    if (parts & HasBloom && !glow) {
        glow = &MakeBloom(picture, e.bloom);
        made = e.bloom;
    }
    to.Size(Screen::width, Screen::height);
    to.Begin();
    if (finish[parts | HasGlitch].context != Graphics::context) {   // compiled in advance, as the first hit of a run needs it at once
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, 0, 1, 1);
        DrawFinish(parts | HasGlitch, picture, glow, e);
    }
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, Graphics::LowestRow(), to.width, to.height);
    DrawFinish(parts, picture, glow, e);
    glDisable(GL_SCISSOR_TEST);
}
