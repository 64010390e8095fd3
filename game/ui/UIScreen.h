// Every screen of the game derives from this one. The screen manager creates it from its template and drives it.
#pragma once
#include "engine/scene/object.h"
#include "game/core/ScreenArgs.h"

class Button;
class CanvasGroup;
class RectTransform;

class UIScreen : public Component {
public:
    std::string Id;                                       // set by the manager before the first show
    Ref<CanvasGroup> canvasGroup;                         // the one on its own object, added where it is missing
    Ref<Button> closeButton;                              // leads back, or closes the dialog
    bool IsVisible() const;

    // In the order of a screen's life. A class that overrides one of the first three calls it.
    void Awake() override;
    virtual void OnShow();                                // seen and touchable; again when the screen above it closes
    virtual void OnHide(const ScreenArgs& args);          // unseen, but alive
    virtual void OnOpen(const ScreenArgs&) {}             // right after OnShow, with what Show was given
    virtual void OnClose(const ScreenArgs&) {}            // just before it is destroyed
    virtual void OnLanguageChanged() {}                   // while it is seen, for texts that it has put together; those with a key follow by themselves
    virtual RectTransform* CoinsTarget() const { return nullptr; }   // the place to which collected coins fly while this screen is seen
    virtual RectTransform* CardsTarget() const { return nullptr; }   // the place to which new exploit cards fly while this screen is seen
    void Describe(Fields& f);
protected:
    void SetTouchable(bool touchable);
    virtual void OnCloseClicked();
private:
    void FollowLanguage() { if (IsVisible()) OnLanguageChanged(); }
};
