#include "game/ui/DialogScreen.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/ui/UIManager.h"

static constexpr float PictureHeight = 240;                // canvas units

COMPONENT(DialogScreen)
COMPONENT(DialogBox)
void DialogScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(titleText, messageText, okButton, cancelButton, confirmButton);
}

std::function<void(RectTransform*)> PictureContent(Sprite* picture) {
    if (!picture) return {};
    return [picture = Ref(picture)](RectTransform* area) {
        auto* image = area->gameObject->AddComponent<Image>();
        image->sprite = picture;
        image->preserveAspect = true;
        image->raycastTarget = false;
        area->GetComponent<LayoutElement>()->preferredHeight = PictureHeight;
    };
}

static Text* LabelOf(const Ref<Button>& button) { return button ? button->GetComponentInChildren<Text>(true) : nullptr; }

void DialogScreen::Awake() {
    UIScreen::Awake();
    _ok.button = okButton;
    _cancel.button = cancelButton;
    _confirm.button = confirmButton;
    for (Choice* c : {&_ok, &_cancel, &_confirm}) if (Text* label = LabelOf(c->button)) c->defaultLabel = label->text;
}

template <class... Callbacks> static bool FromTuple(const ScreenArgs& args, DialogArgs& content) {
    auto* given = args.As<std::tuple<std::string, std::string, Callbacks...>>();
    if (given) content = std::apply([](auto&... parts) { return DialogArgs{parts...}; }, *given);   // in the order of its fields
    return given;
}

void DialogScreen::OnOpen(const ScreenArgs& args) {
    using Call = std::function<void()>;
    DialogArgs content;
    if (auto* given = args.As<DialogArgs>()) SetDialog(*given);
    else if (FromTuple<>(args, content) || FromTuple<Call>(args, content) || FromTuple<Call, Call>(args, content) || FromTuple<Call, Call, Call>(args, content))
        SetDialog(content);
}

void DialogScreen::SetDialog(const DialogArgs& a) {
    _answersFrom = Time::realtime + a.AnswerFrom;
    SetText(titleText, a.Title);
    SetText(messageText, a.Message);
    BuildContent(a.ContentBuilder);
    SetChoice(_ok, a.OnOk || (!a.OnConfirm && !a.OnCancel), a.OnOk, a.OkLabel);
    SetChoice(_confirm, bool(a.OnConfirm), a.OnConfirm, a.ConfirmLabel);
    SetChoice(_cancel, bool(a.OnCancel), a.OnCancel, a.CancelLabel);
}

void DialogScreen::SetChoice(Choice& choice, bool visible, const std::function<void()>& callback, const std::optional<std::string>& label) {
    choice.callback = callback;
    if (!choice.button) return;
    choice.button->gameObject->SetActive(visible);
    if (!label || !label->empty()) SetText(LabelOf(choice.button), label ? *label : choice.defaultLabel);
    choice.button->onClick.Clear();
    choice.click = choice.button->onClick.Listen([this, &choice] { Choose(choice); });
}

void DialogScreen::Choose(Choice& choice) {
    if (Time::realtime < _answersFrom) return;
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
