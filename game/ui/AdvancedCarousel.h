// A row of items that turns around the chosen one, deeper and smaller to both sides. Its active children are the items; they
// are dragged, swiped, tapped or chosen by arrow keys. It runs on real time.
//
//     for (auto* level : levels) Instantiate(node, carousel->gameObject);
//     carousel->Rebuild();
//     carousel->SetSelectedImmediate(current);
//
// A long list only needs the few cards that are in view. Cards that leave the view are reused for other entries:
//
//     carousel->OnDress.Add(this, &Store::Dress);        // (GameObject* card, int index): shows there what has that index
//     carousel->ShowList(int(products.size()), cardPrefab.get());
#pragma once
#include "engine/base/curve.h"
#include "engine/base/event.h"
#include "engine/ui/pointer.h"

class AdvancedCarouselSettings;
class Button;
class CanvasGroup;
class ICarouselChild;
class ICarouselScaleHandler;
class Template;

class AdvancedCarousel final : public Component, public IDragHandler {
public:
    int Count() const { return _count; }
    int SelectedIndex() const { return _selectedIndex; }
    bool IsGliding() const { return _snapActive; }        // true while it moves to the selected item. Those that it passes aren't selected
    void Select(int index);                               // the items glide there
    void SelectRelative(int delta);
    void SetSelectedImmediate(int index);
    void SnapToIndex(int index, bool instant);
    void StayAt(int index);                               // glides there, even if a finger is dragging it: that one loses it
    void ForceStopInertia(bool cancelSnap = true);        // if it was thrown, the item that is nearest now is selected
    void Rebuild();                                       // after its children were made, or what its list shows has changed

    void ShowList(int count, Template* card);             // reuses the cards of an earlier list
    GameObject* CardOf(int index) const;                  // nullptr while it is out of view
    Event<GameObject*, int> OnDress;

    Event<int> OnSelectedChanged, OnCenteredChanged;      // centred: the one that is nearest to the middle now
    Event<int> OnTapped;                                  // also for the item in the middle, where a tap changes nothing
    Event<> OnDragBeginEvent, OnDragEndEvent;
    Event<int> OnSnapStarted, OnSnapComplete;
    Event<> OnSnapCancelled;

    void HandleTap(const GameObject* item);               // called by the items
    bool Stop() override;
    void Awake() override;
    void OnBeginDrag(const PointerEvent& e) override;
    void OnDrag(const PointerEvent& e) override;
    void OnEndDrag(const PointerEvent& e) override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnChildrenChanged() override { _itemsChanged |= !_reordering; }
    void Describe(Fields& f);

private:
    struct ChildInfo {
        Ref<GameObject> object;
        int index = -1;                                   // -1: shows nothing now
        std::vector<Ref<ICarouselChild>> children;        // on it and below it
        Ref<ICarouselScaleHandler> scaleHandler;
        Ref<CanvasGroup> canvasGroup;
    };
    int Clamped(int index) const { return Clamp(index, 0, std::max(Count() - 1, 0)); }
    int SnapIndex() const;                                // where the current index comes to rest
    float SeenIndex() const;                              // what is seen in the middle: the items follow the current index a little later
    float IndicesPerPixel() const;
    void CollectItems();
    ChildInfo ItemOf(GameObject* child, int index);
    int CardsToEachSide() const;
    void DressCards();
    void StepInertia(float deltaTime);
    void Glide();
    void Layout(bool instant);
    void TellCentered();
    void OnActionPressed();
    void Place(const ChildInfo& item, bool instant);
    float OffsetOf(float distance) const;
    void SortByDepth();

    Ref<AdvancedCarouselSettings> settings;
    Ref<Button> actionButton;                             // acts on the item in the middle: the one that is seen there as a finger comes down on it
    std::vector<ChildInfo> _items;                        // for a list, these are its cards
    Ref<Template> _card;                                  // the template for the cards of a list
    int _count = 0;
    std::vector<int> _sortBuffer;
    int _selectedIndex = 0, _lastCenteredIndex = -1;
    float _currentIndex = 0;                              // what is in the middle, also between two items
    float _posAlpha = 0, _rotAlpha = 0, _scaleAlpha = 0;  // share of the remaining way that is covered in this frame
    bool _reordering = false, _itemsChanged = false;      // true: the items are collected again in the next frame

    bool _dragActive = false, _dragExceededDeadZone = false;
    float _dragStartX = 0, _dragStartIndex = 0;
    double _lastDragEndTime = -1;
    bool _inertiaActive = false, _snapActive = false;
    bool _thrown = false;                                 // true from a throw until something is chosen
    float _inertiaVelocity = 0;                           // indices a second
};

struct CarouselLayoutSettings {
    float spacing = 520;                                  // between neighbours, and how far a finger moves them by one
    float lerpSpeed = 6;                                  // how fast everything follows its target, per second
    float maxYRotation = 6;                               // degrees
    float edgeScale = 0.85f, centerScale = 1.08f;
    float maxZOffset = 0;
    int maxVisibleSide = 4;                               // items this far from the middle have the full effect
    Curve depthCurve = Curve::EaseInOut();                // from the edge (0) to the middle (1)
    Curve rotationCurve, spacingCurve, alphaCurve;        // from the middle (0) to the edge (1); without: a straight line, even, opaque
    void Describe(Fields& f);
};
struct CarouselEasingSettings { Curve positionCurve, rotationCurve, scaleCurve; void Describe(Fields& f); };   // over the smoothing
struct CarouselDragSettings {
    bool allowDragSwipe = true;
    float swipeSensitivity = 1;
    float dragDeadZonePixels = 8;                         // how far a drag must go sideways before the items follow, on a canvas of its reference size
    bool selectOnRelease = true, tapToSelect = true;
    void Describe(Fields& f);
};
struct CarouselInertiaSettings {
    bool useInertia = true;
    float initialVelocityScale = 1, deceleration = 6;
    float minVelocity = 0.15f;                            // indices a second: slower ones stop
    bool snapAfterInertia = true;
    void Describe(Fields& f);
};
struct CarouselSnapSettings {
    bool snapOnSelect = true;                             // after a drag without inertia, jumps to the item instead of gliding
    int selectedIndex = 0;                                // selected whenever the carousel is enabled
    float snapThreshold = 0.5f;                           // this far past an item, the next one is chosen
    void Describe(Fields& f);
};
class AdvancedCarouselSettings final : public Asset {
public:
    CarouselLayoutSettings layout;
    CarouselEasingSettings easing;
    CarouselDragSettings drag;
    CarouselInertiaSettings inertia;
    CarouselSnapSettings snap;
    void Describe(Fields& f);
};
