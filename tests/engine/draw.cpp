// Drawing without a window, tested by the pixels of a small picture.
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/draw/draw.h"
#include "engine/draw/gl.h"
#include "engine/draw/light.h"
#include "engine/draw/line.h"
#include "engine/draw/mesh.h"
#include "engine/draw/page.h"
#include "engine/draw/particles.h"
#include "engine/draw/post.h"
#include "engine/draw/program.h"
#include "engine/draw/sprite.h"
#include "engine/frame.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/platform/device.h"
#include "engine/scene/world.h"
#include "tests/log.h"
#include "tests/test.h"
#include <filesystem>
#include <fstream>
#include <lz4.h>
#include <utility>

namespace {
constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Black{0, 0, 0, 1};

// A stage of 200 by 100 pixels. The camera stands at z = -10 and sees 10 units of height at z = 0: 10 pixels a unit.
struct Stage {
    Camera* camera;
    Stage() {
        App::Open({.width = 200, .height = 100, .window = false});
        auto* o = new GameObject("Camera");
        camera = o->AddComponent<Camera>();
        o->SetPosition({0, 0, -10});
        camera->fieldOfView = 2 * std::atan(0.5f) * RadToDeg;
        camera->backgroundColor = Black;
    }
    ~Stage() { App::Close(); }
    SpriteRenderer* Add(Vec3 at, float size, Color color, const char* sprite = "square") {
        auto* o = new GameObject("Sprite");
        o->SetPosition(at);
        o->SetLocalScale({size, size, 1});
        auto* r = o->AddComponent<SpriteRenderer>();
        r->sprite = Assets::Find<Sprite>(sprite);
        r->color = color;
        return r;
    }
    Picture Shoot() { RunFrame(0); return ReadPicture(); }
};

std::string Name(Color c) {
    auto on = [](float v) { return v > 0.9f ? '1' : v < 0.1f ? '0' : '?'; };
    return {on(c.r), on(c.g), on(c.b)};
}
}

NATIVE_TEST("what is drawn last: the higher layer, then the higher order, then what is nearer, then the newer") {
    struct Case { const char* layers[2]; int orders[2]; float z[2]; const char* top; };
    for (auto& c : std::initializer_list<Case>{
             {{"Default", "Default"}, {0, 0}, {0, 0}, "010"},
             {{"Default", "Default"}, {0, 0}, {-1, 0}, "100"},
             {{"Default", "Default"}, {0, 1}, {-1, 0}, "010"},
             {{"Foreground", "Background"}, {0, 9}, {0, -1}, "100"}}) {
        Stage stage;
        for (int i = 0; i < 2; i++) {
            auto* r = stage.Add({0, 0, c.z[i]}, 2, i ? Green : Red);
            r->sortingLayer = c.layers[i];
            r->order = c.orders[i];
        }
        CHECK_EQUAL(Name(stage.Shoot().At(100, 50)), c.top);
        World::Clear();
    }
}

namespace {
struct OwnBox final : Renderer {                          // overrides hooks without calling the base's
    int drawn = 0;
    void OnEnable() override {}
    void OnDisable() override {}
    Bounds WorldBounds() const override { return {{-1, -1, 0}, {1, 1, 0}}; }
    void Draw(DrawList&, DrawCall, const Camera&) override { drawn++; }
};
COMPONENT(OwnBox)
}

NATIVE_TEST("renderers come and go, and the rest keeps its order") {
    Stage stage;
    SpriteRenderer* r[3];
    for (int i = 0; i < 3; i++) r[i] = stage.Add({0, 0}, 2, i == 0 ? Red : i == 1 ? Green : Blue);
    auto* own = (new GameObject("Own"))->AddComponent<OwnBox>();
    auto top = [&] { return Name(stage.Shoot().At(100, 50)); };
    CHECK_EQUAL(top(), "001");
    CHECK_EQUAL(own->drawn, 1);
    Destroy(r[0]);
    Destroy(own);
    CHECK_EQUAL(top(), "001");
    r[2]->SetEnabled(false);
    CHECK_EQUAL(top(), "010");
    r[2]->SetEnabled(true);
    r[1]->SetEnabled(false);
    CHECK_EQUAL(top(), "001");
    r[1]->SetEnabled(true);                               // the newest again
    CHECK_EQUAL(top(), "010");
}

TEST("a template and its sprite may share a name") {
    Assets::LoadText("circle { SpriteRenderer { sprite: circle, color: #f00 } }", "test.txt");
    auto* o = Instantiate(Assets::Find<Template>("circle"));
    CHECK(o->GetComponent<SpriteRenderer>()->sprite == Assets::Find<Sprite>("circle"));
}

NATIVE_TEST("a perspective camera puts things where its conversions say") {
    Stage stage;
    Vec3 at{3, -2, 10};                                   // twice as far away: half as large
    stage.Add(at, 2, Red);
    Vec3 pixel = stage.camera->WorldToScreen(at);
    CHECK_NEAR(pixel.x, 115, 0.01);
    CHECK_NEAR(pixel.y, 40, 0.01);
    CHECK_NEAR(pixel.z, 20, 0.001);
    Vec3 back = stage.camera->ScreenToWorld(pixel);
    CHECK_NEAR(Length(back - at), 0, 0.001);
    CHECK(stage.camera->WorldToViewport({0, 0, -12}).z < 0);
    Picture p = stage.Shoot();
    CHECK_EQUAL(Name(p.At(111, 36)), "100");
    CHECK_EQUAL(Name(p.At(118, 43)), "100");
    CHECK_EQUAL(Name(p.At(108, 40)), "000");
    CHECK_EQUAL(Name(p.At(121, 40)), "000");

    stage.camera->mirrored = true;                        // turns the picture over, and nothing else
    CHECK_EQUAL(Name(stage.Shoot().At(84, 40)), "100");
    CHECK_NEAR(stage.camera->WorldToScreen(at).x, 115, 0.01);
    CHECK_NEAR(stage.camera->SeenAt(at).x, 85, 0.01);
}

NATIVE_TEST("nine-slicing keeps the edges, tiling keeps the size") {
    Stage stage;
    uint32_t pixels[9];                                   // a red frame, 1 pixel wide, around a green middle
    for (int i = 0; i < 9; i++) pixels[i] = i == 4 ? 0xff00ff00 : 0xff0000ff;
    auto* r = stage.Add({0, 0}, 1, {});
    Ref<Texture> texture = Texture::Create(3, 3, pixels);
    texture->smooth = false;
    Ref<Sprite> sprite = Sprite::Create(texture.get(), 1);
    r->sprite = sprite;
    r->size = {12, 6};
    for (auto mode : {SpriteDrawMode::Sliced, SpriteDrawMode::Tiled}) {
        r->drawMode = mode;
        sprite->border = mode == SpriteDrawMode::Sliced ? Sprite::Border{1, 1, 1, 1} : Sprite::Border{};
        Picture p = stage.Shoot();                        // it covers 40 to 160 and 20 to 80
        std::string row;
        for (int x = 45; x < 160; x += 10) row += Name(p.At(x, 35)) == "010" ? 'g' : 'r';
        CHECK_EQUAL(row, mode == SpriteDrawMode::Sliced ? "rggggggggggr" : "rgrrgrrgrrgr");
    }
    delete sprite.get();
    delete texture.get();
}

NATIVE_TEST("the texture of a line runs along it") {
    Stage stage;
    const uint32_t pixels[2] = {0xff0000ff, 0xff00ff00};  // red, then green
    const std::unique_ptr<Texture> texture(Texture::Create(2, 1, pixels));
    texture->smooth = false;
    auto* line = (new GameObject("line"))->AddComponent<LineRenderer>();
    line->SetPoints({{-4, 0}, {4, 0}});
    line->width = 4;
    line->texture = texture.get();
    auto look = [&] { Picture p = stage.Shoot(); return Name(p.At(80, 50)) + " " + Name(p.At(120, 50)); };
    CHECK_EQUAL(look(), "100 010");
    line->block.SetVector("_MainTex_ST", Color{1, 1, 0.5f, 0});
    CHECK_EQUAL(look(), "010 100");
}

NATIVE_TEST("a texture from a file is whole when it is drawn, however much of it was loaded before; what is damaged is transparent") {
    constexpr int Width = 256, Height = 1280;             // its upper half is green, and the lower one red
    const auto file = std::filesystem::temp_directory_path() / "bitsprint-page-test";
    std::ofstream out(file, std::ios::binary);
    ForEachStrip(Width, Height, [&](int top, int rows) {
        std::vector<uint32_t> pixels;
        for (int i = 0; i < Width * rows; i++) pixels.push_back(top + i / Width < Height / 2 ? 0xff00ff00 : 0xff0000ff);
        std::vector<char> packed(size_t(LZ4_compressBound(int(pixels.size() * 4))));
        const int32_t length = LZ4_compress_default(reinterpret_cast<char*>(pixels.data()), packed.data(), int(pixels.size() * 4), int(packed.size()));
        out.write(reinterpret_cast<const char*>(&length), sizeof length).write(packed.data(), length);
    });
    out.close();

    auto look = [&](int framesBefore) {
        Stage stage;
        Ref<Texture> texture = Texture::OfFile(file, Width, Height);
        Ref<Sprite> sprite = Sprite::Create(texture.get(), Height / 10.f);   // as high as the stage
        for (int i = 0; i < framesBefore; i++) { texture->ReadSoon(); RunFrame(0); }
        stage.Add({0, 0}, 1, {})->sprite = sprite;
        Picture p = stage.Shoot();
        delete sprite.get();
        delete texture.get();
        return Name(p.At(100, 80)) + " " + Name(p.At(100, 20));
    };
    for (int framesBefore : {0, 1, 9}) CHECK_EQUAL(look(framesBefore), "010 100");
    LogCatcher log;
    std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    CHECK_EQUAL(look(1), "010 000");
    CHECK_EQUAL(log.said, file.string() + " can't be read as a page of 256 by 1280 pixels\n");
    std::filesystem::resize_file(file, 0);                // still on its way
    log.said.clear();
    CHECK_EQUAL(look(1), "000 000");
    CHECK_EQUAL(log.said, file.string() + " is drawn before it has come\n");
    std::filesystem::remove(file);
}

NATIVE_TEST("a renderer's own values win over its material, and a shared material shows on all") {
    Stage stage;
    Shader* shader = Shader::FromText("test", "uniform vec4 _Paint = vec4(0.0, 0.0, 1.0, 1.0);\n#pragma keywords _WHITE_ON\n"
        "vec4 Surface() {\n#ifdef _WHITE_ON\n return vec4(1.0);\n#endif\n return _Paint; }");
    Ref<Material> shared = Material::Create(shader);
    SpriteRenderer* r[3];
    for (int i = 0; i < 3; i++) { r[i] = stage.Add({float(i * 4 - 4), 0}, 2, {}); r[i]->material = shared; }
    auto look = [&] { Picture p = stage.Shoot(); return Name(p.At(60, 50)) + " " + Name(p.At(100, 50)) + " " + Name(p.At(140, 50)); };
    CHECK_EQUAL(look(), "001 001 001");
    shared->SetColor("_Paint", Red);
    r[1]->block.SetColor("_Paint", Green);
    CHECK_EQUAL(look(), "100 010 100");
    r[2]->OwnMaterial()->SetKeyword("_WHITE_ON", true);
    r[1]->block.Clear();
    CHECK_EQUAL(look(), "100 100 111");
    CHECK(shared->HasProperty("_Paint"));
    CHECK(shared->HasProperty("_Color"));
    CHECK(!shared->HasProperty("_Other"));
    CHECK(!Shader::Find("Not/There"));
    delete shared.get();
    delete shader;
}

NATIVE_TEST("a texture that replaces a sprite's own is shown whole") {
    Stage stage;
    const std::unique_ptr<Texture> flag(Texture::Create(2, 1, "\xff\0\0\xff\0\xff\0\xff"));
    stage.Add({}, 8, {})->block.SetTexture("_MainTex", flag.get());
    const Picture p = stage.Shoot();
    CHECK_EQUAL(Name(p.At(65, 50)) + " " + Name(p.At(135, 50)), "100 010");
}

NATIVE_TEST("faults in a shader file name their line, and a vertex value without '=' is 0") {
    Stage stage;
    const std::string surface = "\nvec4 Surface() { return vec4(deep, 1.0, 0.0, 1.0); }";
    struct Case { std::string text; const char *said, *seen; };
    for (auto& c : std::initializer_list<Case>{
             {"\nvertex float deep position.z;" + surface, "line 2: expected 'vertex float deep = VALUE;'", "010"},
             {"\nvertex float deep = Noise(uv);" + surface, "0:2(", "000"},
             {"\n\nvertex float deep = 1.0 +\n    2.0;" + surface, "0:3(", "000"},
             {"uniform float _Near;\nuniform flaot _Far;\nvertex float deep = 0.0;" + surface, "0:2(", "000"},
             {"vertex float deep = 0.0;\n\n" + surface + " oops", "0:4(", "000"},
             {"#pragma keywords _RED_ON _BLUE_ON\n#ifdef _RED_ON\n#elif defined(_BLU_ON)\n#endif\nvertex float deep = 0.0;" + surface,
                 "line 3: '#pragma keywords' has no '_BLU_ON'; did you mean '_BLUE_ON'?", "010"}}) {
        LogCatcher log;
        std::unique_ptr<Shader> shader(Shader::FromText("faulty", c.text));
        std::unique_ptr<Material> material(Material::Create(shader.get()));
        auto* r = stage.Add({0, 0}, 2, {});
        r->material = material.get();
        CHECK_EQUAL(Name(stage.Shoot().At(100, 50)), c.seen);
        CHECK(log.said.find(c.said) != log.said.npos);
        Destroy(r->gameObject);
    }
}

NATIVE_TEST("a value or keyword that a shader doesn't know is reported with its line") {
    const auto folder = std::filesystem::temp_directory_path() / "paints";
    std::filesystem::create_directories(folder / "shaders");
    std::ofstream(folder / "shaders" / "Paint.glsl") << "#pragma keywords _WET_ON\nuniform float _Gloss = 0.5;\nvec4 Surface() { return tint * _Gloss; }\n";
    Assets::LoadFolder(folder);
    Assets::LoadText(R"(paint: Material { shader: Paint
        values { _Gloss: 1  _Color: #fff  _MainTex_ST: [2 1 0 0] }
        keywords: [_WET_ON] }
    dry-paint: paint {
        values { _Color: #000
                 _Glos: 0 }
        keywords: [_WET_ON
                   _DRY] }
    no-paint: Material { shader: Pain  values { _Gloss: 1 } }
    plain-paint: Material { values { _Shine: 1 } }
    door { SpriteRenderer { block { _Gloss: 1  _Rust: 1 }  material: paint } }
    bare-door { SpriteRenderer { block { _Rust: 1 } } }
)", "paints.txt");
    LogCatcher log;
    for (const char* name : {"paint", "dry-paint", "no-paint", "plain-paint", "door", "bare-door"}) CHECK(Assets::Find(name));
    CHECK_EQUAL(log.said, "paints.txt:6: the shader Paint has no value '_Glos'; did you mean '_Gloss'?\n"
        "paints.txt:8: the shader Paint has no keyword '_DRY'; it has _WET_ON\n"
        "paints.txt:9: there is no Shader named 'Pain'; did you mean 'Paint'?\n"
        "paints.txt:10: the shader Sprites/Default has no value '_Shine'; it has _Color, _MainTex, _MainTex_ST\n"
        "paints.txt:11: the shader Paint has no value '_Rust'; it has _Gloss, _Color, _MainTex, _MainTex_ST\n"
        "paints.txt:12: the shader Sprites/Default has no value '_Rust'; it has _Color, _MainTex, _MainTex_ST\n");
    CHECK_EQUAL(Assets::Find<Material>("dry-paint")->GetFloat("_Gloss"), 1);   // the rest is loaded
}

static bool clipping = false;
static void DrawClipped(DrawList& list) {
    if (!clipping) return;
    DrawCall call;
    call.clip = Rect{50, 0, 50, 100};
    DrawVertex* v = list.AddQuads(call, 1);
    v[0].position = {0, 0}; v[1].position = {200, 0}; v[2].position = {200, 10}; v[3].position = {0, 10};
}

NATIVE_TEST("screen passes count in pixels, and clip") {
    Stage stage;
    AddScreenPass(DrawClipped);
    clipping = true;
    Picture p = stage.Shoot();
    CHECK_EQUAL(Name(p.At(49, 5)) + Name(p.At(50, 9)) + Name(p.At(99, 0)) + Name(p.At(100, 5)) + Name(p.At(75, 10)), "000111111000000");
    Ref<Texture> copy = CaptureFrame();
    CHECK_EQUAL(copy->Width(), 200);
    App::Resize(200, 50);                                 // another device, same context
    p = stage.Shoot();
    CHECK_EQUAL(p.height, 50);
    CHECK_EQUAL(Name(p.At(75, 5)), "111");
    const int most = std::exchange(Device::maxTextureSize, 100);   // less than the window: painted at half the size
    p = stage.Shoot();
    CHECK_EQUAL(p.width, 100);
    CHECK_EQUAL(p.height, 25);
    CHECK_EQUAL(Name(p.At(24, 2)) + Name(p.At(25, 4)) + Name(p.At(49, 0)) + Name(p.At(50, 2)) + Name(p.At(37, 5)), "000111111000000");
    Device::maxTextureSize = most;
    clipping = false;
    delete copy.get();
}

NATIVE_TEST("bright things glow only while bloom is on, and the glow stays where they are") {
    Stage stage;
    stage.Add({-5, 2}, 1, Color{3, 3, 3, 1});
    CHECK(stage.Shoot().At(57, 70).g < 0.01f);
    PostEffects::Current().bloom.on = true;
    Picture p = stage.Shoot();
    PostEffects::Current().bloom.clamp = 1;
    Picture clamped = stage.Shoot();
    PostEffects::Current() = {};
    CHECK(p.At(57, 70).g > 0.05f);
    CHECK(p.At(57, 30).g < p.At(57, 70).g / 2);
    CHECK(clamped.At(57, 70).g < p.At(57, 70).g / 2);
}

NATIVE_TEST("while time stands still, the world is painted only when it looks different") {
    Stage stage;
    PostEffects& effects = PostEffects::Current();
    std::unique_ptr<Texture> texture(Texture::Create(1, 1, "\xff\xff\xff\xff"));
    std::unique_ptr<Material> material(Material::Create());
    auto* r = stage.Add({-5, 2}, 2, Color{3, 3, 3, 1});
    r->material = material.get();
    r->block.SetTexture("_MainTex", texture.get());
    effects.bloom.on = true;
    const struct { const char* what; std::function<void()> act; } Changes[] = {
        {"it moves", [&] { r->gameObject->SetPosition({-4, 2}); }},
        {"its colour", [&] { r->color.r = 0.2f; }},
        {"a value of its material", [&] { material->SetColor("_Color", Green); }},
        {"a value of its own", [&] { r->block.SetColor("_Color", Blue); }},
        {"its texture", [&] { texture->Write(0, 0, 1, 1, "\x80\x80\x80\xff"); }},
        {"a second object", [&] { stage.Add({5, 2}, 1, Red); }},
        {"the camera", [&] { stage.camera->gameObject->SetPosition({1, 0, -10}); }},
        {"the background", [&] { stage.camera->backgroundColor = Blue; }},
        {"a light", [&] {
            auto* night = (new GameObject("Night"))->AddComponent<Light>();
            night->lightType = LightType::Global;
            night->intensity = 0.5f;
        }},
        {"the glow", [&] { effects.bloom.intensity = 3; effects.bloom.threshold = 0.2f; }},
        {"the resolution", [&] { effects.worldScale = 0.5f; }},
        {"no post effects", [&] { effects = {}; }},
        {"the size of the screen", [&] { App::Resize(200, 80); }},
        {"lost graphics", [&] { App::Close(); App::Open({.width = 200, .height = 100, .window = false}); }}};
    for (auto& change : Changes) {
        const Picture before = stage.Shoot();
        const int64_t painted = Graphics::worlds;
        CHECK(stage.Shoot().pixels == before.pixels);
        CHECK_EQUAL(Graphics::worlds, painted);           // nothing had changed
        change.act();
        const Picture seen = stage.Shoot();
        DrawFrame(true);
        if (seen.pixels == before.pixels || seen.pixels != ReadPicture().pixels) FAIL(std::string("not seen: ") + change.what);
    }

    std::unique_ptr<Shader> shader(Shader::FromText("clock", "vec4 Surface() { return vec4(fract(_Time.y), 0.0, 0.0, 1.0); }"));
    material->shader = shader.get();                      // one that goes on while the game is paused
    int64_t painted = Graphics::worlds;
    for (int i = 0; i < 3; i++) { Time::unscaledTime += 0.1; stage.Shoot(); }
    CHECK_EQUAL(Graphics::worlds, painted + 3);
}

TEST("a burst flies, fades and is over") {
    auto* o = new GameObject("Sparks");
    auto* p = o->AddComponent<ParticleSystem>();
    p->loop = false; p->rate = 0; p->duration = 0.5f; p->lifetime = 1; p->maxParticles = 8;
    p->bursts = {{0.1f, 6}, {0.3f, 6}};
    int most = 0, frames = 0;
    for (; p->IsPlaying() && frames < 100; frames++) { RunFrame(0.05); most = std::max(most, p->ParticleCount()); }
    CHECK_EQUAL(most, 8);
    CHECK_NEAR(frames, 26, 2);                            // the last ones start at 0.3 s and last for one more
}

TEST("more particles than the limit fill it, and the rest is dropped") {
    auto* p = (new GameObject("Sparks"))->AddComponent<ParticleSystem>();
    p->rate = 1e12f; p->maxParticles = 8;
    p->Simulate(0.1f);
    CHECK_EQUAL(p->ParticleCount(), 8);
    p->Clear();
    p->rate = 10;                                         // particles dropped before aren't made up for
    p->Simulate(0.5f);
    CHECK_NEAR(p->ParticleCount(), 5, 1);
}

TEST("particles in the world stay behind on a road that scrolls; others move with their object") {
    ParticleSystem::worldMotion = {-10, 0};
    for (bool worldSpace : {true, false}) {
        auto* o = new GameObject("Dust");
        auto* p = o->AddComponent<ParticleSystem>();
        p->worldSpace = worldSpace; p->rate = 0; p->speed = 0; p->shapeSize = {};
        p->Emit(1);
        for (int i = 0; i < 10; i++) RunFrame(0.02);
        o->SetPosition({5, 0});
        CHECK_NEAR(p->WorldBounds().Center().x, worldSpace ? -2 : 5, 0.01);
        Destroy(o);
    }
    ParticleSystem::worldMotion = {};
}

TEST("fingers, mouse and keys as a frame sees them") {
    Input::SetTouchscreen(true);
    Input::FeedTouch(7, {10, 20}, true);
    CHECK(!Input::PointerDown());                         // takes effect in the next frame
    RunFrame(0);
    CHECK(Input::PointerDown() && Input::PointerHeld());
    Input::FeedTouch(7, {60, 20}, true);
    Input::FeedTouch(8, {99, 99}, true);                  // only the first finger is the pointer
    RunFrame(0);
    CHECK(!Input::PointerDown());
    CHECK(Input::PointerHeld());
    CHECK_EQUAL(Input::PointerPosition(), Vec2(60, 20));
    CHECK_EQUAL(Input::Touches().size(), 2u);
    Input::FeedTouch(7, {70, 20}, false);
    Input::FeedMouse(MouseButton::Left, true);            // nor is the mouse, where there is a touchscreen
    RunFrame(0);
    CHECK(Input::PointerUp());
    CHECK(!Input::PointerHeld());
    CHECK(!Input::PointerDown());
    CHECK_EQUAL(Input::PointerPosition(), Vec2(70, 20));
    Input::Release();
    RunFrame(0);
    RunFrame(0);
    CHECK(Input::Touches().empty() && !Input::MouseHeld(MouseButton::Left));

    Input::SetTouchscreen(false);
    Input::FeedMouse({5, 6});
    Input::FeedMouse(MouseButton::Left, true);
    Input::FeedKey("Escape", true);
    RunFrame(0);
    CHECK(Input::PointerDown());
    CHECK_EQUAL(Input::PointerPosition(), Vec2(5, 6));
    CHECK(Input::KeyDown("escape"));
    Input::Release();
    RunFrame(0);
    CHECK(Input::PointerUp() && Input::KeyUp("Escape"));
    RunFrame(0);
    CHECK(!Input::KeyUp("Escape") && !Input::PointerUp());
}

NATIVE_TEST("in the dark only what a light reaches shows") {
    Stage stage;
    stage.Add({0, 0}, 20, {});
    auto* night = (new GameObject("Night"))->AddComponent<Light>();
    night->lightType = LightType::Global;
    night->intensity = 0.05f;
    auto* o = new GameObject("Lamp");
    o->SetPosition({5, 0});
    auto* lamp = o->AddComponent<Light>();
    lamp->innerRadius = 1;
    lamp->outerRadius = 3;
    Picture p = stage.Shoot();
    CHECK_NEAR(p.At(60, 50).g, 0.05, 0.01);
    CHECK(p.At(150, 50).g > 0.98f);
    CHECK(p.At(170, 50).g < 0.9f && p.At(170, 50).g > 0.1f);
}

NATIVE_TEST("every shader of the game compiles, with and without its keywords") {
    Stage stage;
    int errors = LogErrorCount(), shaders = 0;
    for (auto& f : std::filesystem::recursive_directory_iterator(App::FindAssets() + "/shaders")) {
        if (f.path().extension() != ".glsl") continue;
        std::unique_ptr<Shader> shader(Shader::FromText(f.path().string(), ReadWholeFile(f.path()).value()));
        shader->Use({}, false);
        shader->Use(shader->Keywords(), false);
        shaders++;
    }
    CHECK(shaders > 0);
    CHECK_EQUAL(LogErrorCount(), errors);
}

NATIVE_TEST("a picture whose clear margin was cut away stays in its place, flipped as well") {
    Stage stage;
    auto* r = stage.Add({0, 0}, 1, Red);
    Ref<Sprite> corner = Sprite::Create(WhiteTexture(), 1);
    corner->size = {4, 4};
    corner->drawn = {3, 0, 1, 1};                         // only its lower right pixel is left
    r->sprite = corner;
    auto look = [&] { Picture p = stage.Shoot(); return Name(p.At(115, 35)) + " " + Name(p.At(85, 35)) + " " + Name(p.At(85, 65)); };
    CHECK_EQUAL(look(), "100 000 000");
    r->flipX = true;
    CHECK_EQUAL(look(), "000 100 000");
    r->flipY = true;
    CHECK_EQUAL(look(), "000 000 100");
    r->drawMode = SpriteDrawMode::Tiled;
    r->flipX = r->flipY = false;
    r->size = {4, 8};
    CHECK_EQUAL(look(), "000 000 000");                   // the second row begins at 0
    CHECK_EQUAL(Name(stage.Shoot().At(115, 55)), "100");
    delete corner.get();
}
