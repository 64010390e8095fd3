// The place of an object on the canvas: a rectangle, anchored to the rectangle of its parent. Units are those of the canvas, y up.
//
//     panel { fill }                                        as large as its parent
//     panel { fill: [70 60 70 60] }                         the same, but for margins: left, top, right, bottom
//     panel { at: [top-left 20 -20]  size: [420 110] }      its top left corner lies there, counted from the parent's
//     panel { fill: [0 0 0 -]  size: [0 80] }               a bar along the top: a side marked - is free, and the size decides
//
// The object's local position is relative to the anchor. `pivot` (0 to 1) is the point of the rectangle that lies there, and
// the centre of rotation and scaling; `at` uses one point for both, unless another pivot is written after it.
#pragma once
#include "engine/base/align.h"
#include "engine/base/event.h"
#include "engine/scene/object.h"

class CanvasGroup;
class Canvas;
class ClipRect;
class Graphic;
class MeshEffect;

class RectTransform final : public Component {
public:
    static RectTransform* Of(const GameObject* object);   // nullptr without one
    static RectTransform* Need(GameObject* object);       // adds a missing one

    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);                  // points of the parent (0 to 1) to which the corners are anchored
    void SetAnchors(Vec2 point) { SetAnchors(point, point); }
    void SetAnchors(Align point) { SetAnchors(PointOf(point)); }
    Vec2 Pivot() const { return _pivot; }
    void SetPivot(Vec2 pivot);
    Vec2 AnchoredPosition() const { return gameObject->LocalPosition().xy(); }
    void SetAnchoredPosition(Vec2 p) { gameObject->SetLocalPosition({p, gameObject->LocalPosition().z}); }
    Vec2 SizeDelta() const { return _sizeDelta; }         // the size, less the size of the parent's part between the anchors
    void SetSizeDelta(Vec2 delta);

    Vec2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    void SetSize(Vec2 size);                              // works with any anchors
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }
    void Fill(Edges margins = {});                        // fills the parent, except for the margins
    void SetOffsets(Vec2 min, Vec2 max);                  // places the corners relative to their anchors
    Vec2 OffsetMin() const { return AnchoredPosition() - _sizeDelta * _pivot; }
    Vec2 OffsetMax() const { return AnchoredPosition() + _sizeDelta * (Vec2{1, 1} - _pivot); }

    Rect LocalRect() const;                               // around the pivot
    // Where one of its points is: {0, 0} is the lower left corner, {0.5, 0.5} the middle.
    Vec3 WorldPoint(Vec2 point = {0.5f, 0.5f}) const;

    // ---- screen (pixels, y up) and canvas ----
    bool ScreenToLocal(Vec2 screen, Vec2& local) const;   // relative to the pivot; false when the rectangle is seen edge-on
    Vec2 LocalToScreen(Vec2 local) const;
    Vec2 ScreenPoint(Vec2 point = {0.5f, 0.5f}) const;    // where one of its points is seen
    Rect ScreenArea(const Rect& local) const;             // the rectangle around what is seen of a part of it
    bool ContainsScreenPoint(Vec2 screen) const;
    Canvas* GetCanvas() const;                            // the nearest at or above it, or nullptr

    Event<> OnSizeChanged;
    // While one of these exists, rectangles are placed without raising OnSizeChanged. It is raised afterwards, so that its
    // handlers may create, destroy and lay out objects.
    struct Placing { Placing(); ~Placing(); };

    void Awake() override;
    void OnParentChanged() override;
    void Describe(Fields& f);

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class CanvasWalk;
    friend class ClipRect;
    friend class Graphic;
    friend class MeshEffect;
    void Place() const;                                   // according to the anchors and the parent's size
    void PlaceChildren() const;
    bool ReadAt(const Data& d);
    bool ReadFill(const Data& d);
    void Hold(int axis, float anchorMin, float anchorMax, float pivot, float position, float delta);

    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f}, _sizeDelta{100, 100};
    mutable Vec2 _size;
    mutable bool _placed = false, _resized = false;       // _resized: OnSizeChanged is still to come

    // Components of the same object that the canvas needs every frame. They register while they are enabled.
    Canvas* _canvas = nullptr;
    CanvasGroup* _group = nullptr;
    ClipRect* _clip = nullptr;
    std::vector<Graphic*> _graphics;
    std::vector<MeshEffect*> _meshEffects;
};

// Where a point of the world, as the main camera sees it, lies in a rectangle: counted from its pivot.
Vec2 WorldToLocal(Vec3 world, const RectTransform& rect);
