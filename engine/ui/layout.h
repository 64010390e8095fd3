// Groups that place their children, and the sizes that children request.
#pragma once
#include "engine/ui/rect.h"

// The sizes that an object requests from its layout group, instead of those of its graphics. Negative: not set.
class LayoutElement final : public Component {
public:
    bool ignoreLayout = false;
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;        // its share of room that is left over
    void Describe(Fields& f);
};

struct LayoutSize { float min = 0, preferred = 0, flexible = 0; };
// What an object wants along an axis (0: width, 1: height). A text's height depends on the width it gets.
LayoutSize LayoutSizeOf(const GameObject* object, int axis, float width = Infinity);

// Moves its children only when the result differs from the last one: in between, they may be animated.
class LayoutGroup : public Component {
public:
    Edges padding;
    Align childAlignment = Align::Center;                 // where all children together lie in the rectangle

    virtual LayoutSize Wants(int axis, float width) const = 0;
    virtual void Arrange() = 0;
    void OnDisable() override { _placed.clear(); }
    void Describe(Fields& f);
protected:
    const std::vector<RectTransform*>& Items() const;     // the children that take part
    void PutItem(size_t number, RectTransform& item, const Rect& area);   // `area` is counted from the upper left corner, with y down
    Rect Inner() const;                                   // the rectangle without the padding, counted like PutItem's area
private:
    struct Placed { uint64_t id; Rect area; };
    std::vector<Placed> _placed;
    mutable std::vector<RectTransform*> _items;
};

// One after the other. Children keep their own sizes unless the group controls them.
class LineGroup : public LayoutGroup {
public:
    float spacing = 0;
    bool controlWidth = false, controlHeight = false;     // children get the size they want, or less where space is short
    bool expandWidth = false, expandHeight = false;       // space that is left over is shared out between the children
    LayoutSize Wants(int axis, float width) const override;
    void Arrange() override;
    void Describe(Fields& f);
protected:
    explicit LineGroup(int axis) : _axis(axis) {}
private:
    LayoutSize ItemWants(const RectTransform& item, int axis, float width) const;
    int _axis;                                            // 0: a row, 1: a column
};
class Row final : public LineGroup { public: Row() : LineGroup(0) {} };
class Column final : public LineGroup { public: Column() : LineGroup(1) {} };

// Equal cells, filled row by row from the top left. If they don't all fit, they shrink.
class Grid final : public LayoutGroup {
public:
    Vec2 cellSize{100, 100}, spacing;
    int columns = 0;                                      // with 0, there are as many as fit
    LayoutSize Wants(int axis, float width) const override;
    void Arrange() override;
    void Describe(Fields& f);
private:
    int Columns(float width, int count) const;
    float Scale(Vec2 room, int count) const;
};

// Makes its rectangle as large as its content wants to be.
class SizeFitter final : public Component {
public:
    bool fitWidth = false, fitHeight = true;
    void Fit();
    void Describe(Fields& f);
};

void LayoutCanvases();                                    // engine/frame.cpp calls it before drawing
void LayoutNow(GameObject* object);                       // places what is below an object at once, for code that needs the result
