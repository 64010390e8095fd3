// What the player operates on a canvas: buttons, sliders, toggles, scrolling areas. Text fields and dropdowns have their own files.
#pragma once
#include "engine/ui/pointer.h"

// Tints for the graphic in each state, which are multiplied with its own colour.
struct ColorBlock {
    Color normal, highlighted;
    Color pressed{3, 3, 3, 1};                            // lights up, which is seen beside a finger also on a dark graphic
    Color disabled{1, 1, 1, 0.4f};
    float fadeDuration = 0.1f;
    void Describe(Fields& f);
};

class Control : public Component, public IPressHandler, public IHoverHandler {
public:
    bool interactable = true;
    ColorBlock colors;
    Ref<Graphic> target;                                  // the graphic that shows the state; without one, that of the same object
    bool IsInteractable() const;                          // false while a CanvasGroup above disables it

    void OnPointerDown(const PointerEvent& e) override;   // overrides of these have to call them
    void OnPointerUp(const PointerEvent& e) override;
    void OnPointerEnter(const PointerEvent& e) override;
    void OnPointerExit(const PointerEvent& e) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    Color Wanted() const;
    void Show(const Color& tint);
    bool _pressed = false, _hovered = false;
    Color _shown;
};

class Button final : public Control, public IClickHandler {
public:
    Event<> onClick;
    Event<> onPress;                                      // raised as soon as a finger comes down on it. Most buttons wait for the click
    std::string clickSound;
    void Click();                                         // acts as if it had been tapped, unless it isn't interactable

    static inline void (*PlaySound)(const std::string& name) = nullptr;   // the game sets it

    void OnPointerDown(const PointerEvent& e) override;
    bool CanClick() const override { return IsInteractable(); }
    void OnPointerClick(const PointerEvent&) override { Click(); }
    void Describe(Fields& f);
};

class Toggle final : public Control, public IClickHandler {
public:
    Ref<Graphic> checkmark;                               // seen while it is on
    Event<bool> onValueChanged;
    bool IsOn() const { return isOn; }
    void Set(bool on, bool notify = true);

    bool CanClick() const override { return IsInteractable(); }
    void OnPointerClick(const PointerEvent&) override { Set(!isOn); }
    void OnEnable() override;
    void Describe(Fields& f);
private:
    bool isOn = false;
};

class Slider final : public Control, public IDragHandler {
public:
    float minValue = 0, maxValue = 1;
    bool wholeNumbers = false;
    Align direction = Align::Right;                       // the side to which it grows: right, left, top or bottom
    Ref<RectTransform> fillRect, handleRect;              // these are sized and moved inside their parents
    Event<float> onValueChanged;
    float Value() const { return value; }
    float NormalizedValue() const { return InverseLerp(minValue, maxValue, value); }
    void SetValue(float v, bool notify = true);
    void SetRange(float min, float max);

    void OnPointerDown(const PointerEvent& e) override;
    float DragDistance() const override { return 0; }     // it follows the finger at once
    void OnBeginDrag(const PointerEvent&) override {}
    void OnDrag(const PointerEvent& e) override;
    void OnEndDrag(const PointerEvent&) override {}
    void OnEnable() override;
    void Describe(Fields& f);
private:
    void Show();
    void Follow(const PointerEvent& e);
    float value = 0;
};

// A view of larger content, which is dragged or scrolled with the wheel.
class ScrollArea final : public Component, public IDragHandler, public IScrollHandler {
public:
    Ref<RectTransform> content;                           // the content has to be a child of this object
    bool horizontal = false, vertical = true;
    bool inertia = true;
    float deceleration = 0.135f;                          // part of the speed that is left after a second
    float elasticity = 0.1f;                              // seconds that it takes to spring back; 0: it never leaves its bounds
    float wheelSpeed = 80;
    Event<Vec2> onValueChanged;

    Vec2 NormalizedPosition() const;                      // {0, 0} shows the lower left corner, {1, 1} the upper right one
    void Reveal(const RectTransform& item);               // scrolls just far enough to show that part of the content

    bool Stop() override;
    void OnBeginDrag(const PointerEvent& e) override;
    void OnDrag(const PointerEvent& e) override;
    void OnEndDrag(const PointerEvent& e) override;
    void OnScroll(const PointerEvent& e) override;
    void OnDisable() override;
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    Vec2 Gap(Vec2 move) const;
    void MoveBy(Vec2 move);
    Vec2 _velocity, _grab;                                // _grab: the point under the finger. Both are in units of this object
    bool _dragging = false;
};
