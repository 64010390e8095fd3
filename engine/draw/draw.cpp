#include "engine/draw/draw.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/draw/frustum.h"
#include "engine/draw/gl.h"
#include "engine/draw/pass.h"
#include "engine/draw/post.h"
#include "engine/draw/scene.h"
#include "engine/platform/app.h"
#include "engine/platform/device.h"
#include <algorithm>
#include <map>
#include <optional>
#include <span>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace {
constexpr float ViewSteps = 4096;                         // a camera that comes to rest moves for long, but by less than can be seen

Target world, finished;                                   // finished: the world with post effects, and the screen passes over it
Target* shown = &world;
float (*coveredPart)() = [] { return 0.f; };
bool releasing = false;
DrawList list;
std::optional<Hash> painted;                              // how the picture in `world` looks, if it can be kept
std::vector<ScreenPass>& ScreenPasses() { static auto* passes = new std::vector<ScreenPass>; return *passes; }

// The result is rounded, so that a rotating camera doesn't change the order of objects in one plane.
float Distance(const Matrix& view, bool orthographic, Vec3 at) {
    const float* row = view.m + (orthographic ? 2 : 3);
    float d = row[0] * at.x + row[4] * at.y + row[8] * at.z + (orthographic ? 0 : row[12]);
    return std::round(d * 256) / 256;
}

bool StandsStill() { return Time::deltaTime == 0 && !DrawList::onlyNotesTextures; }

void ListWorld(const Camera& camera, DrawList& list) {
    Matrix view = camera.View();
    Frustum seen(view);
    auto& renderers = VisibleRenderers();
    for (size_t i = 0; i < renderers.size(); i++) {
        Renderer* r = renderers[i];
        if (!r || !r->Alive() || !camera.cullingMask.Has(r->gameObject->layer) || !seen.Touches(r->WorldBounds())) continue;
        DrawCall call;
        call.sort = {r->sortingLayer.index, r->order, Distance(view, camera.orthographic, r->gameObject->Position())};
        call.material = r->material.get();
        call.values = r->block.Empty() ? nullptr : &r->block;
        Guard(r->Type().name.c_str(), [&] { r->Draw(list, call, camera); });
    }
}

void PaintWorld(const Camera& camera, DrawList& list) {
    if (camera.clear) {
        Color c = camera.backgroundColor * Graphics::unit;
        glClearColor(c.r, c.g, c.b, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    list.Draw(camera.PictureView());
}
}

// The first use of a shader can delay a frame. So every loaded shader is compiled and used in advance, one per frame and for a single
// pixel: with all combinations of its keywords, as objects switch them during a run. The first frame doesn't wait for any.
static void WarmUpNextShader() {
    static Material* look = Material::Create();
    if (Time::frameCount <= 1 || DrawList::onlyNotesTextures || Pass::WarmUpNext() || !Shader::NextToWarmUp(*look)) return;
    DrawCall call;
    call.material = look;
    call.clip = Rect{0, 0, 1, 1};
    Vec2 corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    DrawVertex* v = list.AddQuads(call, 1);
    for (int i = 0; i < 4; i++) v[i].position = corners[i];
    list.Draw(ScreenView(1, 1));
}

void AddScreenPass(ScreenPass pass) {
    auto& passes = ScreenPasses();
    if (std::find(passes.begin(), passes.end(), pass) == passes.end()) passes.push_back(pass);
}

void SetCoverSource(float (*part)()) { coveredPart = part; }

static Hash LookOf(std::span<Camera* const> cameras, std::span<const DrawList> seen) {
    Hash look;
    look.Add(Graphics::covered);
    AddLightsLook(look);
    for (size_t i = 0; i < cameras.size(); i++) {
        Matrix view = cameras[i]->PictureView();
        for (float& v : view.m) v = std::round(v * ViewSteps);
        look.Add(view);
        look.Add(cameras[i]->clear);
        look.Add(cameras[i]->backgroundColor);
        seen[i].AddLook(look);
    }
    return look;
}

// Keeps the picture of the world if it still shows what these cameras see, and returns whether it had to be painted. While time stands
// still, as behind a pause menu, it can mostly be kept, and painting it again in each frame would heat a phone as much as a run. While
// time goes on, comparing isn't worth its time.
static bool PaintOrKeepWorld(std::span<Camera* const> cameras, std::span<DrawList> seen, Brightness brightness) {
    auto scaled = [](int size) { return std::max(1, int(float(size) * PostEffects::Current().worldScale)); };
    const bool isEmpty = world.Size(scaled(Screen::width), scaled(Screen::height), brightness);
    const bool isLit = ListLights();
    for (size_t i = 0; i < cameras.size(); i++) ListWorld(*cameras[i], seen[i]);
    const auto look = StandsStill() ? std::optional(LookOf(cameras, seen)) : std::nullopt, last = std::exchange(painted, look);
    if (look && look == last && !isEmpty) return false;

    Graphics::worlds++;
    if (isLit) PaintLights(world);
    world.Begin();
    WarmUpNextShader();
    if (cameras.empty() || !cameras[0]->clear) { glClearColor(0, 0, 0, 1); glClear(GL_COLOR_BUFFER_BIT); }
    for (size_t i = 0; i < cameras.size(); i++) PaintWorld(*cameras[i], seen[i]);
    if (isLit) ShineLights();
    return true;
}

static void DrawCameras(float covered) {
    static std::vector<Camera*> cameras;                  // those of the world first
    static std::vector<DrawList> seen;                    // what each of them sees
    cameras.clear();
    for (Component* c : ComponentTypeOf<Camera>().live) {
        if (!c || !c->Alive()) continue;
        auto* camera = static_cast<Camera*>(c);
        auto before = [](auto* a, auto* b) { return std::pair(!a->postEffects, a->depth) < std::pair(!b->postEffects, b->depth); };
        cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, before), camera);
    }
    if (seen.size() < cameras.size()) seen.resize(cameras.size());
    const std::span inWorld(cameras.begin(), std::ranges::find_if(cameras, [](Camera* c) { return !c->postEffects; }));

    Graphics::covered = covered;
    const bool effects = WantsPostEffects(), apart = effects || StandsStill();   // apart: what is drawn over the world doesn't spoil its picture
    const bool isNew = PaintOrKeepWorld(inWorld, seen, effects ? Brightness::UpTo2 : Brightness::UpTo1);
    if (!isNew) {
        finished.Begin();
        WarmUpNextShader();                               // the post effects paint over it
    }
    if (apart) DrawPostEffects(world, isNew, finished);
    shown = apart ? &finished : &world;
    for (size_t i = inWorld.size(); i < cameras.size(); i++) { ListWorld(*cameras[i], seen[i]); PaintWorld(*cameras[i], seen[i]); }
    for (DrawList& list : seen) list.Clear();
    Graphics::covered = 0;
}

static void DrawPicture() {
    const float covered = coveredPart();
    if (covered >= 1) {
        shown = &finished;
        finished.Size(Screen::width, Screen::height);
        finished.Begin();
        WarmUpNextShader();
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    } else DrawCameras(covered);

    Matrix screen = ScreenView(float(Screen::width), float(Screen::height));
    for (size_t i = 0; i < ScreenPasses().size(); i++) {
        Guard("a screen pass", [&] { ScreenPasses()[i](list); });
        list.Draw(screen);
    }
}

void ReleaseUnseenTextures() { releasing = true; }

void DrawFrame(bool anew) {
    if (!Graphics::ready) return;
    if (anew) painted.reset();
    Texture::ReadSome();
    if (std::exchange(releasing, false)) {                // first, so that old and new ones don't take memory at the same time
        DrawList::onlyNotesTextures = true;
        DrawPicture();
        DrawList::onlyNotesTextures = false;
        Texture::ReleaseUnused(0);
    }
    DrawPicture();
    if (!App::HasWindow()) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, shown->frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const GLenum filter = shown->width == Screen::width ? GL_NEAREST : GL_LINEAR;   // see Target
    glBlitFramebuffer(0, 0, shown->width, shown->height, 0, 0, Screen::width, Screen::height, GL_COLOR_BUFFER_BIT, filter);
    App::Show();
}

// ---- targets ----

static bool CanDrawInto(GLenum format) {                  // the current target has it. The driver is asked once, as it takes long
    static std::map<std::pair<unsigned, GLenum>, bool> answers;
    auto [answer, isNew] = answers.try_emplace({Graphics::context, format});
    if (isNew) answer->second = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    return answer->second;
}

bool Target::Size(int w, int h, Brightness wanted) {
    const float fit = std::min(1.f, float(Device::maxTextureSize) / float(std::max(w, h)));
    w = int(float(w) * fit);
    h = int(float(h) * fit);
    if (context == Graphics::context && width == w && height == h && brightness == wanted) return false;
    Free();
    width = w;
    height = h;
    brightness = wanted;
    context = Graphics::context;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    constexpr struct { Brightness holds; GLenum format; } Formats[] = {   // the first that the device can draw into
        {Brightness::UpTo2, GL_RGB10_A2}, {Brightness::Any, GL_R11F_G11F_B10F}, {Brightness::Any, GL_RGBA16F}, {Brightness::UpTo1, GL_RGBA8}};
    for (auto [holds, format] : Formats) {
        if (holds != wanted && holds != Brightness::UpTo1) continue;
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, format, w, h);
        for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
        for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        if (format == GL_RGBA8 || CanDrawInto(format)) break;
        glDeleteTextures(1, &texture);
    }
    return true;
}

void Target::Begin() const {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, width, height);
    Graphics::width = width;
    Graphics::height = height;
    Graphics::unit = Unit();
    const GLenum color = GL_COLOR_ATTACHMENT0;
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &color);
}

void Target::Free() {
    if (context == Graphics::context && frame) { glDeleteFramebuffers(1, &frame); glDeleteTextures(1, &texture); }
    *this = {};
}

// ---- reading the result ----

static bool HavePicture() {
    if (shown->context != Graphics::context) DrawFrame();
    return Graphics::ready;
}

Picture ReadPicture() {
    Picture p;
    if (!HavePicture()) return p;
    p.width = shown->width;
    p.height = shown->height;
    size_t row = size_t(p.width) * 4;
    std::vector<uint8_t> upward(row * size_t(p.height));
    p.pixels.resize(upward.size());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, shown->frame);
    glReadPixels(0, 0, p.width, p.height, GL_RGBA, GL_UNSIGNED_BYTE, upward.data());
    for (size_t y = 0; y < size_t(p.height); y++) std::copy_n(&upward[y * row], row, &p.pixels[(size_t(p.height) - 1 - y) * row]);
    for (size_t i = 3; i < p.pixels.size(); i += 4) p.pixels[i] = 255;
    return p;
}

Texture* CaptureFrame() {                                 // flipped, as textures start with the top row
    if (!HavePicture()) return Texture::Create(1, 1);
    auto* t = Texture::Create(shown->width, shown->height);
    Target copy;
    glGenFramebuffers(1, &copy.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy.frame);
    glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, t->Use(), 0);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, shown->frame);
    glBlitFramebuffer(0, 0, shown->width, shown->height, 0, shown->height, shown->width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glDeleteFramebuffers(1, &copy.frame);
    return t;
}

Color Picture::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
    const uint8_t* p = &pixels[(size_t(height - 1 - y) * size_t(width) + size_t(x)) * 4];
    return Color{float(p[0]), float(p[1]), float(p[2]), float(p[3])} * (1 / 255.f);
}

bool Picture::SavePng(const std::string& file) const {
    if (!pixels.empty() && stbi_write_png(file.c_str(), width, height, 4, pixels.data(), width * 4)) return true;
    LogError("the picture can't be written to " + file);
    return false;
}
