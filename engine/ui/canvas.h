// A canvas shows the rectangles below it: on the screen, over the finished picture, or somewhere in the world.
#pragma once
#include "engine/draw/renderer.h"
#include "engine/ui/rect.h"

// Overlay and Camera: on the screen, pixel for pixel; what is turned or lies deeper is seen in perspective.
// World: where its object stands, in its sorting layer, for every camera that sees the layer of the object. If `camera` is one of
// them, only that one shows it.
ENUM(CanvasMode, Overlay, Camera, World);
// How many pixels a unit has. Expand: as many as let the reference size fit on the screen. Match: by the width (match 0), by the
// height (1) or between. Constant: always one.
ENUM(CanvasScaling, Expand, Match, Constant);

struct ViewRay { Vec3 from, along; };

class Canvas final : public Component {
public:
    CanvasMode mode = CanvasMode::Overlay;
    Ref<::Camera> camera;                                 // in the World, touches come through this camera. None: the main camera
    int sortingOrder = 0;                                 // canvases with a higher order lie on top
    SortingLayer sortingLayer;                            // only a canvas in the World uses this
    CanvasScaling scaling = CanvasScaling::Expand;        // a canvas in the World ignores this
    Vec2 referenceSize{1920, 1080};
    float match = 0.5f;

    float ScaleFactor() const { return _scale; }          // pixels per unit; 1 in the world
    ViewRay RayThrough(Vec2 screen) const;                // leads from the eye through a pixel
    Vec2 WorldToScreen(Vec3 world) const;                 // tells where a point of the canvas appears on the screen
    static std::span<Canvas* const> All();                // active canvases that no other one contains, from the back to the front

    void Awake() override;
    void OnDestroy() override;
    void Describe(Fields& f);
    void Fit();                                           // fits the canvas to the screen, in every frame
private:
    ::Camera* Eye() const;
    float _scale = 1;
};

// Shows a canvas in the world; the canvas adds it by itself.
class CanvasRenderer final : public Renderer {
public:
    Bounds WorldBounds() const override;
    void Draw(DrawList& list, DrawCall call, const Camera& camera) override;
};

// Fades everything on and below its object, or makes it ignore touches.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable = true;                             // off: buttons and other controls don't react
    bool blocksRaycasts = true;                           // off: touches go through it to what lies behind
    bool ignoreParentGroups = false;
    void SetVisible(bool visible) { alpha = interactable = blocksRaycasts = visible; }   // changes all at once. A hidden group can't be touched

    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);
};

// Hides what reaches beyond its rectangle. A positive padding cuts more off.
class ClipRect final : public Component {
public:
    Edges padding;

    Rect ScreenArea() const;                              // in pixels
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);
};

// Keeps its rectangle, which fills its parent, clear of notches and rounded corners.
class SafeArea final : public Component {
public:
    bool left = true, top = true, right = true;
    // When `bottom` is on, it also stays clear of the home bar. Most screens leave space for that bar, and moving only a part of
    // them would tear them apart.
    bool bottom = false;

    void OnEnable() override;
    void Fit();
    void Describe(Fields& f);
};

// Goes through everything that is visible on a canvas, in the order it is drawn.
class CanvasWalk {
public:
    struct State {
        float alpha = 1;
        bool interactable = true, blocksRaycasts = true;
        std::optional<Rect> clip;                         // in pixels
    };
    virtual ~CanvasWalk() = default;
    void Run(const GameObject* top) { Run(top, State()); }
protected:
    virtual void Visit(const RectTransform& rect, Graphic& graphic, const State& state) = 0;
    static std::span<MeshEffect* const> MeshEffects(const RectTransform& r) { return r._meshEffects; }
private:
    void Run(const GameObject* top, State state);
};
