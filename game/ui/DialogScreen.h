// The general message box: a title, a message, up to three buttons, and room for more.
//
//     DialogArgs args{.Title = Localize("SHOP_BUY_TITLE"), .Message = text};
//     args.OnConfirm = [this] { Buy(); };
//     ShowScreen("Dialog", args);
//
// A tuple does as well: (title, message), then up to three callbacks: confirm, cancel, ok.
#pragma once
#include "engine/base/event.h"
#include "game/ui/UIScreen.h"
#include <optional>

class Button;
class RectTransform;
class Sprite;
class Text;

struct DialogArgs {
    std::string Title, Message;
    std::function<void()> OnConfirm, OnCancel, OnOk;      // each shows its button; without any, there is an OK button
    std::optional<std::string> ConfirmLabel, CancelLabel, OkLabel;
    std::function<void(RectTransform*)> ContentBuilder;   // fills an area above the message
    float AnswerFrom = 0.25f;                             // real seconds: earlier taps were meant for the previous dialog
};

std::function<void(RectTransform*)> PictureContent(Sprite* picture);   // a ContentBuilder

class DialogScreen : public UIScreen {
public:
    void SetDialog(const DialogArgs& content);

    void Awake() override;
    void OnOpen(const ScreenArgs& args) override;
    void Describe(Fields& f);
private:
    struct Choice {                                       // one of the three buttons
        Ref<Button> button;
        std::string defaultLabel;                         // as the template has it; empty when it has a key
        std::function<void()> callback;
        EventToken click;
    };
    void SetChoice(Choice& choice, bool visible, const std::function<void()>& callback, const std::optional<std::string>& label);
    void Choose(Choice& choice);
    void BuildContent(const std::function<void(RectTransform*)>& builder);

    Ref<Text> titleText, messageText;
    Ref<Button> okButton, cancelButton, confirmButton;
    Choice _ok, _cancel, _confirm;
    double _answersFrom = 0;                              // in real seconds
    Ref<RectTransform> _customContentContainer;
};

class DialogBox final : public DialogScreen {};
