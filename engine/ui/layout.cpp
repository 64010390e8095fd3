/*
 * Sizes and places what is on the canvases, in passes that go from the outside in. A pass lists
 * the fitters and groups, sorts them by depth and runs them: a fitter sizes its own rectangle, a
 * group divides its room among its children. To learn what is wanted they call LayoutSizeOf, which
 * looks the other way, as a nested group answers with the sum or maximum of its own children.
 * PutItem and Fit count what they alter in `changes`, and Run repeats the pass until nothing
 * changes or four are done.
 */
#include "engine/ui/layout.h"
#include "engine/text/font.h"
#include "engine/ui/canvas.h"
#include "engine/ui/particles.h"
#include <algorithm>

namespace {
float Along(const Vec2& v, int axis) { return axis ? v.y : v.x; }
float Around(const Edges& e, int axis) { return axis ? e.top + e.bottom : e.left + e.right; }
// How far an alignment is from the left or the top, 0 to 1.
float Share(Align a, int axis) { return axis ? 1 - PointOf(a).y : PointOf(a).x; }

LayoutSize Sum(const LayoutSize& a, const LayoutSize& b) { return {a.min + b.min, a.preferred + b.preferred, a.flexible + b.flexible}; }
LayoutSize Largest(const LayoutSize& a, const LayoutSize& b) {
    return {std::max(a.min, b.min), std::max(a.preferred, b.preferred), std::max(a.flexible, b.flexible)};
}

int changes = 0;                                          // the number of changes that the current pass has made
constexpr float ScaleStep = 0.02f, SmallestScale = 0.1f;  // both are for the cells of a grid
constexpr float FitSlack = 0.1f;                          // units
}

// ---- requested sizes ----

COMPONENT(LayoutElement)
void LayoutElement::Describe(Fields& f) { FIELDS(ignoreLayout, minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight); }

// The largest request of the enabled groups and graphics counts. A LayoutElement is applied after
// the loop, so it overrides them wherever it stands among the components, but only with values
// that aren't negative.
LayoutSize LayoutSizeOf(const GameObject* object, int axis, float width) {
    LayoutSize size;
    const LayoutElement* element = nullptr;
    for (Component* c : object->Components()) {
        if (!c->Enabled()) continue;
        if (auto* group = As<LayoutGroup>(c)) size = Largest(size, group->Wants(axis, width));
        else if (auto* graphic = As<Graphic>(c)) size.preferred = std::max(size.preferred, Along(graphic->PreferredSize(width), axis));
        else if (auto* e = As<LayoutElement>(c)) element = e;
    }
    if (element) {
        auto take = [](float& to, float given) { if (given >= 0) to = given; };
        take(size.min, axis ? element->minHeight : element->minWidth);
        take(size.preferred, axis ? element->preferredHeight : element->preferredWidth);
        take(size.flexible, axis ? element->flexibleHeight : element->flexibleWidth);
    }
    // A smallest size of 80 with a preferred one of 50 gives 80 for both, so `preferred - min`
    // can't be negative in LineGroup::Arrange.
    size.preferred = std::max(size.preferred, size.min);
    return size;
}

// ---- groups ----

void LayoutGroup::Describe(Fields& f) { FIELDS(padding, childAlignment); }

// Every call refills the same list, so a reference from an earlier call shows the new contents.
// Each group has its own, which allows Arrange to ask nested groups for sizes while it goes
// through its items.
const std::vector<RectTransform*>& LayoutGroup::Items() const {
    _items.clear();
    for (GameObject* child : gameObject->Children()) {
        if (!child->ActiveSelf()) continue;
        auto element = child->GetComponent<LayoutElement>();
        if (element && element->Enabled() && element->ignoreLayout) continue;
        _items.push_back(RectTransform::Need(child));
    }
    return _items;
}

Rect LayoutGroup::Inner() const {
    Vec2 size = RectTransform::Need(gameObject)->Size();
    return {padding.left, padding.top, size.x - padding.left - padding.right, size.y - padding.top - padding.bottom};
}

void LayoutGroup::PutItem(size_t number, RectTransform& item, const Rect& area) {
    _placed.resize(_items.size());                        // an item that was hidden and comes back has to be placed again
    Placed now{item.Id(), area};
    // Returning without raising `changes` is also what lets Run stop early.
    if (_placed[number].id == now.id && _placed[number].area == area) return;
    _placed[number] = now;
    changes++;
    item.SetAnchors(Align::TopLeft);
    item.SetSize({area.width, area.height});
    // The area's y runs down from the top, while the anchored position runs up and is that of the
    // pivot: {10, 20, 100, 40} with the pivot in the middle gives {60, -40}.
    item.SetAnchoredPosition({area.x + area.width * item.Pivot().x, -area.y - area.height * (1 - item.Pivot().y)});
}

// ---- rows and columns ----

COMPONENT(Row)
COMPONENT(Column)
void LineGroup::Describe(Fields& f) {
    FIELDS(spacing);
    LayoutGroup::Describe(f);
    FIELDS(controlWidth, controlHeight, expandWidth, expandHeight);
}

LayoutSize LineGroup::ItemWants(const RectTransform& item, int axis, float width) const {
    LayoutSize size;
    // A child that isn't controlled reports its present size as both smallest and preferred, which
    // leaves nothing to shrink.
    if (axis ? controlHeight : controlWidth) size = LayoutSizeOf(item.gameObject, axis, width);
    else size.min = size.preferred = Along(item.Size(), axis);
    if (axis ? expandHeight : expandWidth) size.flexible = std::max(size.flexible, 1.f);
    return size;
}

LayoutSize LineGroup::Wants(int axis, float width) const {
    LayoutSize all;
    float inner = width - Around(padding, 0);
    auto& items = Items();
    for (auto* item : items) {
        LayoutSize s = ItemWants(*item, axis, inner);
        all = axis == _axis ? Sum(all, s) : Largest(all, s);
    }
    // A column of three items 20 high, with a spacing of 5 and a padding of 10 at the top and
    // bottom, wants 60 + 10 + 20 = 90.
    float extra = Around(padding, axis) + (axis == _axis && !items.empty() ? spacing * float(items.size() - 1) : 0);
    return {all.min + extra, all.preferred + extra, all.flexible};
}

void LineGroup::Arrange() {
    auto& items = Items();
    Rect inner = Inner();
    const Vec2 room{inner.width, inner.height}, start{inner.x, inner.y};
    static std::vector<Rect> areas;
    areas.assign(items.size(), {});

    for (int axis : {0, 1}) {                             // widths first: heights of texts depend on them
        bool control = axis ? controlHeight : controlWidth, along = axis == _axis;
        float available = Along(room, axis);
        auto wants = [&](size_t i) { return ItemWants(*items[i], axis, axis ? areas[i].width : available); };
        LayoutSize all;
        for (size_t i = 0; i < items.size() && along; i++) all = Sum(all, wants(i));
        // Two items that prefer 100 and accept 50, in a room of 150 without gaps: `spare` is -50,
        // `shrink` is 0.5 and both get 75.
        float gaps = items.empty() ? 0 : spacing * float(items.size() - 1), spare = available - gaps - all.preferred;
        // If there isn't enough room, all shrink towards their smallest size by the same ratio.
        float shrink = spare < 0 && all.preferred > all.min ? std::min(1.f, -spare / (all.preferred - all.min)) : 0;
        // With 60 to spare, items with flexible shares of 1 and 2 get 20 and 40 more.
        float each = spare > 0 && all.flexible > 0 ? spare / all.flexible : 0;
        // Room that no flexible child takes up moves the whole line according to the alignment.
        float at = Along(start, axis) + (spare > 0 && all.flexible > 0 ? 0 : std::max(spare, 0.f) * Share(childAlignment, axis));

        for (size_t i = 0; i < items.size(); i++) {
            LayoutSize s = wants(i);
            float slot, size;
            if (along) {
                slot = Lerp(s.preferred, s.min, shrink) + each * s.flexible;
                size = control ? slot : s.preferred;
            } else {
                slot = available;
                // Undoes the step at the end of the loop, as items across the line all start from
                // the same edge.
                at = Along(start, axis);
                // A flexible child fills the room. Others are held between their smallest size and
                // the room, and the smallest size wins: 120 in a room of 100 stays 120 and sticks
                // out.
                size = !control ? s.preferred : s.flexible > 0 ? available : Clamp(s.preferred, s.min, std::max(s.min, available));
            }
            float from = at + (slot - size) * Share(childAlignment, axis);
            if (axis) { areas[i].y = from; areas[i].height = size; } else { areas[i].x = from; areas[i].width = size; }
            at += slot + spacing;
        }
    }
    for (size_t i = 0; i < items.size(); i++) PutItem(i, *items[i], areas[i]);
}

// ---- grids ----

COMPONENT(Grid)
void Grid::Describe(Fields& f) {
    FIELDS(cellSize, spacing, columns);
    LayoutGroup::Describe(f);
}

int Grid::Columns(float width, int count) const {
    if (columns > 0) return columns;
    // Without a limit all items go into one row. An infinite width couldn't be converted to an int
    // below.
    if (!std::isfinite(width)) return std::max(1, count);
    // Cells have one gap fewer than their number, so a gap is added to the width: 320 with cells
    // of 100 and gaps of 10 gives 330 / 110 = 3. The 0.001 keeps rounding from turning that into
    // 2.
    return std::max(1, int((width + spacing.x + 0.001f) / std::max(cellSize.x + spacing.x, 0.001f)));
}

LayoutSize Grid::Wants(int axis, float width) const {
    // No more columns than items, so that a short row doesn't ask for empty cells, but at least 1,
    // as the next line divides by it.
    int count = int(Items().size()), across = std::min(Columns(width - Around(padding, 0), count), std::max(count, 1));
    int down = (count + across - 1) / across;
    float cells = float(axis ? down : across);
    float size = Around(padding, axis) + cells * Along(cellSize, axis) + std::max(0.f, cells - 1) * Along(spacing, axis);
    return {axis ? size : Around(padding, 0) + cellSize.x, size, 0};
}

// The largest scale at which all cells fit. A smaller one leaves space for more columns, too.
float Grid::Scale(Vec2 room, int count) const {
    // Shrinking can add columns and so save rows: four cells of 100 by 100 without gaps, in a room
    // of 210 by 100, need two rows until the scale is about 0.52, where all four fit side by side.
    // At the smallest scale the search ends even if they don't fit.
    float scale = 1;
    auto fits = [&] {
        const int across = Columns(room.x / scale, count), down = (count + across - 1) / across;
        return float(down) * (cellSize.y + spacing.y) - spacing.y <= room.y / scale + FitSlack;
    };
    while (!fits() && scale > SmallestScale) scale -= ScaleStep;
    return scale;
}

void Grid::Arrange() {
    auto& items = Items();
    int count = int(items.size());
    // Without items `across` would be 0, and the division for `down` would fail.
    if (!count) return;
    Rect inner = Inner();
    const float scale = Scale({inner.width, inner.height}, count);
    int across = std::min(Columns(inner.width / scale, count), count), down = (count + across - 1) / across;
    Vec2 cell = cellSize * scale, gap = spacing * scale, step = cell + gap, block = Vec2{step.x * float(across), step.y * float(down)} - gap;
    // The block is aligned as a whole: one of 320 in a room of 500 starts 90 from the left if
    // centred. A last row that isn't full still begins at the block's left edge.
    Vec2 start{inner.x + (inner.width - block.x) * Share(childAlignment, 0), inner.y + (inner.height - block.y) * Share(childAlignment, 1)};
    for (int i = 0; i < count; i++)
        PutItem(size_t(i), *items[size_t(i)], {start.x + step.x * float(i % across), start.y + step.y * float(i / across), cell.x, cell.y});
}

// ---- fitters ----

COMPONENT(SizeFitter)
void SizeFitter::Describe(Fields& f) { FIELDS(fitWidth, fitHeight); }
void SizeFitter::Fit() {
    auto* rect = RectTransform::Need(gameObject);
    Vec2 before = rect->Size();
    // Width first, as the height of a text is then asked for the width it has just got.
    if (fitWidth) rect->SetWidth(LayoutSizeOf(gameObject, 0).preferred);
    if (fitHeight) rect->SetHeight(LayoutSizeOf(gameObject, 1, rect->Width()).preferred);
    if (!(rect->Size() == before)) changes++;
}

// ---- the step of a frame ----

namespace {
struct Step { int depth; Component* part; bool group; };
std::vector<Step> steps;

template <class T> void Collect() {
    for (Component* c : ComponentTypeOf<T>().live) {
        if (!c || !c->Alive()) continue;
        int depth = 0;
        for (const GameObject* o = c->gameObject; o; o = o->Parent()) depth++;
        steps.push_back({depth, c, !std::is_same_v<T, SizeFitter>});
    }
}

void CollectBelow(const GameObject* object, int depth) {  // also components that aren't enabled yet: a screen may call it in Awake
    for (Component* c : object->Components()) {
        if (!c->Enabled()) continue;
        bool group = As<LayoutGroup>(c);
        if (group || As<SizeFitter>(c)) steps.push_back({depth, c, group});
    }
    for (const GameObject* child : object->Children()) if (child->ActiveSelf()) CollectBelow(child, depth + 1);
}

void CollectSteps(const GameObject* top) {
    steps.clear();
    // Depths count from `top` here and from the root in Collect, which is no matter, as they are
    // compared only within one list.
    if (top) CollectBelow(top, 0);
    else {
        Collect<SizeFitter>();
        Collect<Row>();
        Collect<Column>();
        Collect<Grid>();
    }
    // From the outside in, as what is inside depends on the room it gets; a fitter before the group on its own object.
    std::sort(steps.begin(), steps.end(), [](auto& a, auto& b) {
        // False sorts before true, which puts the fitter first, so that the group divides the size
        // it has just been given. The Id settles the rest, as std::sort doesn't keep the order of
        // equals.
        return std::tuple(a.depth, a.group, a.part->Id()) < std::tuple(b.depth, b.group, b.part->Id());
    });
}

bool Pass(const GameObject* top) {                        // whether something changed
    RectTransform::Placing quiet;
    CollectSteps(top);
    changes = 0;
    for (auto& s : steps) {
        if (s.group) static_cast<LayoutGroup*>(s.part)->Arrange();
        else static_cast<SizeFitter*>(s.part)->Fit();
    }
    return changes;
}

void Run(const GameObject* top) {
    constexpr int MostPasses = 4;                         // inner groups may change a size that outer ones were placed by
    // A layout that has settled costs one pass. What still changes in the fourth is left to the
    // next call.
    for (int pass = 0; pass < MostPasses && Pass(top);) pass++;
}
}

void LayoutCanvases() {
    Font::DropOldGlyphs();
    ParticleGraphic::AddMissing();
    {
        RectTransform::Placing quiet;
        for (Component* c : ComponentTypeOf<Canvas>().live) if (c && c->Alive()) static_cast<Canvas*>(c)->Fit();
        for (Component* c : ComponentTypeOf<SafeArea>().live) if (c && c->Alive()) static_cast<SafeArea*>(c)->Fit();
    }
    Run(nullptr);
}

// Includes the fitter and group on the object itself. Null would lay out everything, as in
// LayoutCanvases.
void LayoutNow(GameObject* object) { Run(object); }
