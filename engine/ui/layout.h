// Groups that place their children, and what children tell them about their size.
#pragma once
#include "engine/ui/rect.h"

// What an object asks of the group it stands in. A negative value isn't given.
class LayoutElement final : public Component {
public:
    bool ignoreLayout = false;
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;        // its share of room that is left over
    void Describe(Fields& f);
};

class LayoutGroup : public Component {
public:
    Edges padding;
    Align childAlignment = Align::Center;                 // of all children together
    virtual Vec2 PreferredSize(float width) const = 0;
    virtual Vec2 MinSize() const = 0;
    virtual void Arrange() = 0;
    void OnEnable() override;
    void OnDisable() override;
    void Describe(Fields& f);
};

// One after the other. Children keep their own sizes unless the group controls them.
class LineGroup : public LayoutGroup {
public:
    float spacing = 0;
    bool controlWidth = false, controlHeight = false;     // children get their preferred size, or less where room is short
    bool expandWidth = false, expandHeight = false;       // room that is left over is shared out between them
    bool reverse = false;
    Vec2 PreferredSize(float width) const override;
    Vec2 MinSize() const override;
    void Arrange() override;
    void Describe(Fields& f);
protected:
    explicit LineGroup(int axis) : _axis(axis) {}
private:
    int _axis;                                            // 0: a row, 1: a column
};
class Row final : public LineGroup { public: Row() : LineGroup(0) {} };
class Column final : public LineGroup { public: Column() : LineGroup(1) {} };

// Equal cells, filled row by row from the top left.
class Grid final : public LayoutGroup {
public:
    Vec2 cellSize{100, 100}, spacing;
    int columns = 0;                                      // 0: as many as fit
    Vec2 PreferredSize(float width) const override;
    Vec2 MinSize() const override;
    void Arrange() override;
    void Describe(Fields& f);
private:
    int Columns(float width, int count) const;
};

// Makes its rectangle as large as its content wants to be.
class SizeFitter final : public Component {
public:
    bool fitWidth = false, fitHeight = true;
    void OnEnable() override;
    void OnDisable() override;
    void Fit();
    void Describe(Fields& f);
};

struct LayoutSize { float min = 0, preferred = 0, flexible = 0; };
// What an object wants along an axis (0: width, 1: height); a text's height depends on the width it gets.
LayoutSize LayoutSizeOf(const GameObject* object, int axis, float width = Infinity);
