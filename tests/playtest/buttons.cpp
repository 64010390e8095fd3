#include "tests/playtest/buttons.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/values.h"

namespace {
bool IsLabelled(GameObject* button, const std::string& label) {
    std::vector<Text*> texts;
    button->GetComponentsInChildren(texts);
    return std::ranges::any_of(texts, [&](Text* t) { return t->Shown() == label; });
}

bool IsBelow(GameObject* o, const std::string& name) {
    while ((o = o->Parent())) if (o->name == name) return true;
    return false;
}
}

Vec2 FindButton(const std::string& name) {
    size_t slash = name.find('/');
    std::string parent = slash == name.npos ? "" : name.substr(0, slash), own = slash == name.npos ? name : name.substr(slash + 1);
    std::string why, others;
    for (auto* handler : FindAll<IClickHandler>()) {
        GameObject* button = dynamic_cast<Component*>(handler)->gameObject;
        RectTransform* rect = RectTransform::Of(button);
        if (!rect) continue;
        Vec2 middle = rect->ScreenPoint();
        Graphic* touched = Pointers::Raycast(middle);
        auto reaches = [&] { return touched && touched->gameObject->IsChildOf(button); };
        bool reached = reaches();
        if ((button->name == own || IsLabelled(button, own)) && (parent.empty() || IsBelow(button, parent))) {
            if (ScrollArea* list = reached ? nullptr : button->GetComponentInParent<ScrollArea>()) {   // a player would scroll to it
                list->Reveal(*rect);
                touched = Pointers::Raycast(middle = rect->ScreenPoint());
                reached = reaches();
            }
            if (reached && handler->CanClick()) return middle;
            why = !handler->CanClick() ? "is disabled" : touched ? "lies behind " + touched->gameObject->name : "is not on the screen";
        }
        if (reached) (others += others.empty() ? "" : ", ") += button->name;
    }
    if (!why.empty()) throw StepFailed("the button '" + name + "' " + why);
    throw StepFailed("there is no button '" + name + "'; there is " + (others.empty() ? "none" : others));
}

std::vector<ButtonInReach> ButtonsInReach() {
    std::vector<ButtonInReach> all;
    for (auto* handler : FindAll<IClickHandler>()) {
        GameObject* button = dynamic_cast<Component*>(handler)->gameObject;
        RectTransform* rect = RectTransform::Of(button);
        if (!rect || !handler->CanClick()) continue;
        Graphic* touched = Pointers::Raycast(rect->ScreenPoint());
        if (touched && touched->gameObject->IsChildOf(button)) all.push_back({button->name, rect->ScreenPoint()});
    }
    return all;
}

void TapWhenReady(Finger& finger, const char* name) {
    GameObject* button = finger.Busy() ? nullptr : FindObject(name);
    if (button && button->GetComponent<Button>()->IsInteractable()) finger.Tap(RectTransform::Of(button)->ScreenPoint());
}
