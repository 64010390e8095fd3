// A canvas shows the rectangles below it: on the screen, over the finished picture, or somewhere in the world.
#pragma once
#include "engine/ui/rect.h"

class Camera;
class DrawList;

// Overlay: on the screen, pixel for pixel. Camera: the same, with that camera's perspective for what is turned or lies deeper.
// World: part of the world, where its object stands, drawn in its sorting order by every camera that sees its layer.
ENUM(CanvasMode, Overlay, Camera, World);
// How many pixels a unit has. Expand: as many as let the reference size fit on the screen. Match: by width (match 0), by height (1)
// or between. Constant: always one.
ENUM(CanvasScaling, Expand, Match, Constant);

class Canvas final : public Component {
public:
    CanvasMode mode = CanvasMode::Overlay;
    Ref<::Camera> camera;                                 // Camera, World: without one, the main camera
    int sortingOrder = 0;                                 // higher ones lie on top
    CanvasScaling scaling = CanvasScaling::Expand;
    Vec2 referenceSize{1920, 1080};
    float match = 0.5f;

    float ScaleFactor() const { return _scale; }          // pixels per unit
    static const std::vector<Canvas*>& All();             // enabled ones, in their order
    ::Camera* SeenBy() const;                             // nullptr: nobody but the screen

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);

    void Fit();                                           // to the screen; the canvas step calls it every frame
private:
    float _scale = 1;
};

// Fades, freezes or frees everything on its object and below.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable = true;                             // off: buttons and other controls don't react
    bool blocksRaycasts = true;                           // off: touches go through it to what lies behind
    bool ignoreParentGroups = false;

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
    bool left = true, top = true, right = true, bottom = true;

    void OnEnable() override;
    void Fit();
    void Describe(Fields& f);
};

// The canvas steps of a frame. engine/frame.cpp calls them.
class CanvasSteps {
public:
    static void Layout();                                 // fits canvases to the screen and lets layout groups place their children
    static void Draw(DrawList& list);                     // those on the screen
};

// Does the layout of everything below an object now, for code that needs its places before the frame ends.
void LayoutNow(GameObject* object);
