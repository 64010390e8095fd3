/*
 * Opens and closes a list of options and keeps the chosen number within their range. Open
 * instantiates the list on the canvas, with a toggle for each option. A tap on a toggle goes
 * through Choose, which closes the list before SetValue stores the number, shows its text and
 * calls onValueChanged. `_list` alone tells whether the list is open, and while it is, Update
 * places it anew every frame.
 */
#include "engine/ui/dropdown.h"
#include "engine/input/input.h"
#include "engine/scene/assets.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"

COMPONENT(Dropdown)
void Dropdown::Describe(Fields& f) {
    Control::Describe(f);
    FIELDS(caption, listTemplate, optionTemplate, options, value);
}

void Dropdown::OnEnable() {
    Control::OnEnable();
    value = Fitting(value);
    Show();
}
void Dropdown::OnDisable() {
    Close();
    Control::OnDisable();
}

// With three options, 7 becomes 2. Without options the result is 0, which is no valid index then,
// so Show tests the size.
int Dropdown::Fitting(int number) const { return Clamp(number, 0, std::max(0, int(options.size()) - 1)); }

void Dropdown::SetOptions(std::vector<std::string> texts) {
    // The toggles of an open list hold numbers of the old options. If the value changes below,
    // onValueChanged isn't called.
    Close();
    options = std::move(texts);
    value = Fitting(value);
    Show();
}

void Dropdown::SetValue(int number, bool notify) {
    number = Fitting(number);
    if (number == value) return;
    value = number;
    Show();
    if (notify) onValueChanged(value);
}

void Dropdown::Show() {
    SetText(caption, size_t(value) < options.size() ? options[size_t(value)] : "");
}

// ---- the list ----

void Dropdown::Open() {
    if (IsOpen() || options.empty() || !IsInteractable() || !listTemplate || !optionTemplate) return;
    GameObject* top = nullptr;
    // The loop doesn't stop at the first canvas, so the outermost one is used.
    for (GameObject* o = gameObject; o; o = o->Parent()) if (o->GetComponent<Canvas>()) top = o;
    if (!top) return;
    _list = Instantiate(listTemplate.get(), top);
    _area = _list->GetComponentInChildren<ScrollArea>();
    if (auto around = _list->GetComponent<Button>()) around->onClick.Add(this, &Dropdown::Close);
    for (int i = 0; i < int(options.size()); i++) {
        GameObject* option = Instantiate(optionTemplate.get(), _area->content->gameObject);
        option->GetComponentInChildren<Text>()->text = options[size_t(i)];
        auto toggle = option->GetComponent<Toggle>();
        toggle->Set(i == value, false);
        // The bool is ignored: a tap that turns the chosen option off closes the list too, and
        // SetValue then returns early.
        _taps.push_back(toggle->onValueChanged.Listen([this, i](bool) { Choose(i); }));
    }
    // PlaceList reads the content's height and Reveal needs the finished places, so the order of
    // these three steps matters.
    LayoutNow(_list.get());
    PlaceList();
    _area->Reveal(*RectTransform::Of(_area->content->gameObject->Children()[size_t(value)]));
}

void Dropdown::Close() {
    Destroy(_list.get());
    _list = nullptr;
    _taps.clear();
}

void Dropdown::Choose(int number) {
    Close();
    SetValue(number);
}

void Dropdown::PlaceList() {
    auto* list = RectTransform::Need(_area->gameObject);
    auto* room = RectTransform::Need(list->gameObject->Parent());
    auto* own = RectTransform::Need(gameObject);
    Rect all = room->LocalRect();
    Vec2 low = room->gameObject->ToLocal(own->WorldPoint({0, 0})).xy(), high = room->gameObject->ToLocal(own->WorldPoint({1, 1})).xy();
    float wanted = _area->content->Height(), below = low.y - all.y, above = all.Top() - high.y;
    // Opens upwards only if the options don't fit below and there is more space above. With 200
    // units below, 360 above and 300 wanted, it opens upwards and is 300 high.
    bool down = below >= wanted || below >= above;
    list->SetAnchors(Align::BottomLeft);
    list->SetPivot({0, down ? 1.f : 0.f});
    list->SetSize({high.x - low.x, std::min(wanted, down ? below : above)});
    list->SetAnchoredPosition(Vec2{low.x, down ? low.y : high.y} - Vec2{all.x, all.y});
}

void Dropdown::Update() {
    Control::Update();
    if (!IsOpen()) return;
    PlaceList();                                          // the dropdown may still be moving
    for (const Keystroke& k : Input::Typing()) if (k.key == "Escape") return Close();
}
