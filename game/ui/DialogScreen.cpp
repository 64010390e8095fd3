#include "game/ui/DialogScreen.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/ui/UIManager.h"

COMPONENT(DialogScreen)
COMPONENT(DialogBox)
void DialogScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(titleText, messageText, okButton, cancelButton, confirmButton);
}

static Text* LabelOf(const Ref<Button>& button) { return button ? button->GetComponentInChildren<Text>(true) : nullptr; }

void DialogScreen::Awake() {
    UIScreen::Awake();
    _ok.button = okButton;
    _cancel.button = cancelButton;
    _confirm.button = confirmButton;
    for (Choice* c : {&_ok, &_cancel, &_confirm}) if (Text* label = LabelOf(c->button)) c->defaultLabel = label->text;
}

void DialogScreen::OnOpen(const ScreenArgs& args) {
    using S = std::string;
    using F = std::function<void()>;
    if (auto* a = args.As<DialogArgs>()) SetDialog(*a);
    else if (auto* two = args.As<std::tuple<S, S>>()) SetDialog({std::get<0>(*two), std::get<1>(*two)});
    else if (auto* three = args.As<std::tuple<S, S, F>>()) SetDialog({std::get<0>(*three), std::get<1>(*three), std::get<2>(*three)});
    else if (auto* four = args.As<std::tuple<S, S, F, F>>()) SetDialog({std::get<0>(*four), std::get<1>(*four), std::get<2>(*four), std::get<3>(*four)});
    else if (auto* five = args.As<std::tuple<S, S, F, F, F>>())
        SetDialog({std::get<0>(*five), std::get<1>(*five), std::get<2>(*five), std::get<3>(*five), std::get<4>(*five)});
}

void DialogScreen::SetDialog(const DialogArgs& a) {
    if (titleText) titleText->text = a.Title;
    if (messageText) messageText->text = a.Message;
    BuildContent(a.ContentBuilder);
    SetChoice(_ok, a.OnOk || (!a.OnConfirm && !a.OnCancel), a.OnOk, a.OkLabel);
    SetChoice(_confirm, bool(a.OnConfirm), a.OnConfirm, a.ConfirmLabel);
    SetChoice(_cancel, bool(a.OnCancel), a.OnCancel, a.CancelLabel);
}

void DialogScreen::SetChoice(Choice& choice, bool visible, const std::function<void()>& callback, const std::optional<std::string>& label) {
    choice.callback = callback;
    if (!choice.button) return;
    choice.button->gameObject->SetActive(visible);
    if (Text* shown = LabelOf(choice.button); shown && (!label || !label->empty())) shown->text = label ? *label : choice.defaultLabel;
    choice.button->onClick.Clear();
    choice.click = choice.button->onClick.Listen([this, &choice] { Choose(choice); });
}

void DialogScreen::Choose(Choice& choice) {
    auto callback = choice.callback;                      // closing may clear it
    if (UIManager::Instance) UIManager::Instance->CloseTopDialog();
    if (callback) callback();
}

void DialogScreen::BuildContent(const std::function<void(RectTransform*)>& builder) {
    if (_customContentContainer) Destroy(_customContentContainer->gameObject);
    _customContentContainer = nullptr;
    if (!builder) return;
    Text* neighbour = messageText ? messageText.get() : titleText.get();
    GameObject* parent = neighbour ? neighbour->gameObject->Parent() : nullptr;
    auto* content = new GameObject("CustomContent", parent);
    auto* rect = content->AddComponent<RectTransform>();
    rect->SetAnchors({0, 0.5f}, {1, 0.5f});
    rect->SetSizeDelta({0, 100});
    if (parent) {
        if (messageText) content->SetSiblingIndex(messageText->gameObject->SiblingIndex());
        content->AddComponent<LayoutElement>()->flexibleWidth = 1;
        content->AddComponent<SizeFitter>();
    }
    _customContentContainer = rect;
    builder(rect);
}
