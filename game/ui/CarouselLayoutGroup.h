// A flat row of items around the chosen one, which code or buttons turn: smaller, lower and fainter to both sides.
// Its active children are the items.
#pragma once
#include "engine/scene/object.h"

class Button;

class CarouselLayoutGroup final : public Component {
public:
    float itemSpacing = 220;
    float sideScale = 0.75f, sideAlpha = 0.55f;           // items that are one or more from the middle have them
    float yOffset = -40, sideYOffset = -20;
    float centerZ = 0, sideZ = 0;
    float lerpSpeed = 10;                                 // per second
    bool clampToChildren = true;                          // clamps the selection whenever the items change
    bool affectAlpha = true;

    int Count();
    int SelectedIndex() { return Clamped(selectedIndex); }
    void Select(int index) { selectedIndex = Clamped(index); }
    void SetSelectedImmediate(int index);
    void Next() { Select(SelectedIndex() + 1); }
    void Prev() { Select(SelectedIndex() - 1); }

    void OnEnable() override;
    void Update() override;
    void OnChildrenChanged() override { _childrenChanged = true; }
    void Describe(Fields& f);
private:
    int Clamped(int index) { return Clamp(index, 0, std::max(Count() - 1, 0)); }
    void CollectChildren();
    void Layout();

    int selectedIndex = 0;
    std::vector<Ref<GameObject>> _children;
    bool _childrenChanged = false;                        // true: they are collected again before they are next used
    float _smoothIndex = 0;                               // what is in the middle now
};

// On a button that turns such a row.
class CarouselNavButton final : public Component {
public:
    enum class Direction : int { Prev, Next };
    void SetTarget(CarouselLayoutGroup* t) { target = t; }
    void Awake() override;
    void Describe(Fields& f);
private:
    void Turn();
    Direction direction = Direction::Prev;
    Ref<CarouselLayoutGroup> target;
};
inline const char* NamesOf(CarouselNavButton::Direction) { return "Prev, Next"; }
