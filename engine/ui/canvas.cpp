#include "engine/ui/canvas.h"
#include "engine/base/guard.h"
#include "engine/draw/camera.h"
#include "engine/platform/screen.h"
#include "engine/ui/graphic.h"
#include <algorithm>

// ---- canvases ----

COMPONENT(Canvas)
void Canvas::Describe(Fields& f) { FIELDS(mode, camera, sortingOrder, sortingLayer, scaling, referenceSize, match); }

void Canvas::Awake() {
    RectTransform::Need(gameObject)->_canvas = this;
    Fit();
}
void Canvas::OnDestroy() { if (auto* r = RectTransform::Of(gameObject)) if (r->_canvas == this) r->_canvas = nullptr; }

static bool LiesInCanvas(const GameObject* o) {
    while ((o = o->Parent())) if (o->GetComponent<Canvas>()) return true;
    return false;
}

std::span<Canvas* const> Canvas::All() {
    static std::vector<Canvas*> all;
    all.clear();
    for (Component* c : ComponentTypeOf<Canvas>().live) {
        if (!c || !c->Alive() || LiesInCanvas(c->gameObject)) continue;
        auto* canvas = static_cast<Canvas*>(c);
        all.insert(std::upper_bound(all.begin(), all.end(), canvas, [](auto* a, auto* b) { return a->sortingOrder < b->sortingOrder; }), canvas);
    }
    return all;
}

void Canvas::Fit() {
    if (LiesInCanvas(gameObject)) return;                 // a nested canvas keeps its own size
    if (mode == CanvasMode::World) {
        _scale = 1;
        auto* view = gameObject->GetOrAddComponent<CanvasRenderer>();
        view->sortingLayer = sortingLayer;
        view->order = sortingOrder;
        return;
    }
    Vec2 screen = Screen::Size(), ratio{screen.x / std::max(1.f, referenceSize.x), screen.y / std::max(1.f, referenceSize.y)};
    _scale = scaling == CanvasScaling::Constant ? 1
        : scaling == CanvasScaling::Expand ? std::min(ratio.x, ratio.y)
        : std::exp2(Lerp(std::log2(ratio.x), std::log2(ratio.y), Clamp01(match)));
    auto* rect = RectTransform::Need(gameObject);
    rect->SetPivot({0.5f, 0.5f});
    rect->SetSize(screen / _scale);
    gameObject->SetPosition(screen / 2);                  // so that world positions are pixels
    gameObject->SetLocalScale({_scale, _scale, _scale});
}

::Camera* Canvas::Eye() const { return camera ? camera.get() : ::Camera::Main(); }

// The eye's distance from the screen is the screen's height: see ScreenView.
ViewRay Canvas::RayThrough(Vec2 screen) const {
    if (mode != CanvasMode::World) {
        Vec3 eye{Screen::Size() / 2, -float(Screen::height)};
        return {eye, Vec3{screen} - eye};
    }
    ::Camera* eye = Eye();
    if (!eye) return {{screen, -1}, {0, 0, 1}};
    Vec3 from = eye->ScreenToWorld({screen, 0});
    return {from, eye->ScreenToWorld({screen, 1}) - from};
}

Vec2 Canvas::WorldToScreen(Vec3 world) const {
    if (mode == CanvasMode::World) {
        ::Camera* eye = Eye();
        return eye ? eye->WorldToScreen(world).xy() : world.xy();
    }
    Vec2 middle = Screen::Size() / 2;
    float distance = float(Screen::height);
    return middle + (world.xy() - middle) * (distance / std::max(distance + world.z, 1.f));
}

// ---- groups, clips, the safe area ----

COMPONENT(CanvasGroup)
void CanvasGroup::Describe(Fields& f) { FIELDS(alpha, interactable, blocksRaycasts, ignoreParentGroups); }
void CanvasGroup::OnEnable() { RectTransform::Need(gameObject)->_group = this; }
void CanvasGroup::OnDisable() { if (auto* r = RectTransform::Of(gameObject)) if (r->_group == this) r->_group = nullptr; }

COMPONENT(ClipRect)
void ClipRect::Describe(Fields& f) { FIELDS(padding); }
void ClipRect::OnEnable() { RectTransform::Need(gameObject)->_clip = this; }
void ClipRect::OnDisable() { if (auto* r = RectTransform::Of(gameObject)) if (r->_clip == this) r->_clip = nullptr; }

Rect ClipRect::ScreenArea() const {
    auto* rect = RectTransform::Of(gameObject);
    Rect r = rect->LocalRect();
    float width = r.width - padding.left - padding.right, height = r.height - padding.bottom - padding.top;
    return rect->ScreenArea({r.x + padding.left, r.y + padding.bottom, std::max(width, 0.f), std::max(height, 0.f)});
}

COMPONENT(SafeArea)
void SafeArea::Describe(Fields& f) { FIELDS(left, top, right, bottom); }
void SafeArea::OnEnable() { Fit(); }
void SafeArea::Fit() {
    auto* rect = RectTransform::Need(gameObject);
    Canvas* canvas = rect->GetCanvas();
    if (!canvas || canvas->mode == CanvasMode::World) return;
    const Rect& safe = Screen::safeArea;
    float unit = 1 / canvas->ScaleFactor();
    rect->Fill({left ? safe.x * unit : 0, top ? (float(Screen::height) - safe.Top()) * unit : 0,
                right ? (float(Screen::width) - safe.Right()) * unit : 0, bottom ? safe.y * unit : 0});
}

// ---- from the back to the front ----

void CanvasWalk::Run(const GameObject* o, State state) {
    if (const RectTransform* rect = RectTransform::Of(o)) {
        if (rect->_canvas && !rect->_canvas->Enabled()) return;
        if (const CanvasGroup* g = rect->_group; g && g->Alive()) {
            bool fresh = g->ignoreParentGroups;
            state.alpha = (fresh ? 1 : state.alpha) * g->alpha;
            state.interactable = (fresh || state.interactable) && g->interactable;
            state.blocksRaycasts = (fresh || state.blocksRaycasts) && g->blocksRaycasts;
        }
        for (size_t i = 0; i < rect->_graphics.size(); i++) {
            Graphic* g = rect->_graphics[i];
            if (g->Alive()) Guard(g->Type().name.c_str(), [&] { Visit(*rect, *g, state); });
        }
        if (rect->_clip && rect->_clip->Alive()) {
            Rect area = rect->_clip->ScreenArea();
            if (state.clip) {
                float x = std::max(area.x, state.clip->x), y = std::max(area.y, state.clip->y);
                float right = std::min(area.Right(), state.clip->Right()), top = std::min(area.Top(), state.clip->Top());
                area = {x, y, std::max(0.f, right - x), std::max(0.f, top - y)};
            }
            state.clip = area;
        }
    }
    for (GameObject* child : o->Children()) if (child->ActiveSelf()) Run(child, state);
}

// ---- drawing ----

namespace {
class Painter final : public CanvasWalk {
public:
    Painter(DrawList& list, const DrawCall& call, float atRest, const ::Camera* camera) : _list(list), _call(call), _atRest(atRest), _camera(camera) {}
private:
    void Visit(const RectTransform& rect, Graphic& graphic, const State& state) override {
        Color tint = graphic.tint;
        tint.a *= state.alpha;
        if (tint.a <= 0 || (state.clip && (state.clip->width <= 0 || state.clip->height <= 0))) return;
        if (state.clip) {                                 // a quick test, with room for graphics that draw beyond their rectangle
            Rect r = rect.ScreenArea(rect.LocalRect());
            const Rect& c = *state.clip;
            if (!r.Overlaps({c.x - c.width, c.y - c.height, 3 * c.width, 3 * c.height})) return;
        }
        static FlatMesh mesh;
        mesh.Clear();
        graphic.Build(mesh, Grid(rect));
        if (mesh.vertices.empty()) return;
        for (MeshEffect* e : MeshEffects(rect)) if (e->Alive()) e->ModifyMesh(mesh, graphic);
        if (state.clip && !rect.ScreenArea(Extent(mesh)).Overlaps(*state.clip)) return;   // most rows of a long list

        DrawCall call = _call;
        call.clip = state.clip;
        if (graphic.material) call.material = graphic.material.get();
        if (!graphic.block.Empty()) call.values = &graphic.block;
        mesh.Draw(_list, call, rect.gameObject->World(), tint, rect.LocalRect());
    }

    static Rect Extent(const FlatMesh& mesh) {
        Bounds all;
        for (const DrawVertex& v : mesh.vertices) all.Add(v.position);
        return {all.min.x, all.min.y, all.max.x - all.min.x, all.max.y - all.min.y};
    }

    PixelGrid Grid(const RectTransform& rect) const {
        const Affine& w = rect.gameObject->World();
        float wide = std::hypot(w.m[0], w.m[1], w.m[2]), high = std::hypot(w.m[3], w.m[4], w.m[5]), pixels = 1;
        if (_camera) {
            float distance = _camera->WorldToViewport(w.Position()).z;
            pixels = float(Screen::height) / std::max(_camera->ViewHeight(std::max(distance, _camera->nearPlane)), 1e-6f);
        }
        float scale = std::max(wide, high) * pixels;
        bool aligned = !_camera && w.m[0] == w.m[4] && w.m[0] > 0 && w.m[1] == 0 && w.m[2] == 0 && w.m[3] == 0 && w.m[5] == 0 && w.at[2] == 0;
        return {scale, _camera ? scale : _atRest, aligned, {float(w.at[0]), float(w.at[1])}};
    }

    DrawList& _list;
    const DrawCall& _call;
    float _atRest;
    const ::Camera* _camera;
};

void DrawScreenCanvases(DrawList& list) {
    for (Canvas* c : Canvas::All()) if (c->mode != CanvasMode::World) Painter(list, {}, c->ScaleFactor(), nullptr).Run(c->gameObject);
}
[[maybe_unused]] const bool screenPass = (AddScreenPass(DrawScreenCanvases), true);
}

COMPONENT(CanvasRenderer)
Bounds CanvasRenderer::WorldBounds() const {
    return gameObject->World().Around(RectTransform::Need(gameObject)->LocalRect());
}
void CanvasRenderer::Draw(DrawList& list, DrawCall call, const ::Camera& camera) {
    const ::Camera* own = GetComponent<Canvas>()->camera.get();
    if (own && own != &camera && own->IsActiveAndEnabled() && own->cullingMask.Has(gameObject->layer)) return;
    Painter(list, call, 1, &camera).Run(gameObject);
}
