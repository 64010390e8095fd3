// Covers the screen while an ad loads: a spinner, a tip, a bar that fills up to the time-out, and a cancel button. On real time.
#pragma once
#include "engine/scene/object.h"
#include <functional>

class Button;
class CanvasGroup;
class Image;
class Text;

class AdLoadingOverlay final : public Component {
public:
    static inline Ref<AdLoadingOverlay> Instance;

    bool IsVisible() const { return _isVisible; }
    void Show(const std::string& customText = "", std::function<void()> onCancel = {});   // ignored while it is visible
    void UpdateStatus(const std::string& text);
    void Hide();                                          // after minDisplayTime at the earliest
    void HideImmediate();                                 // hides it at once, except for the fade

    void Awake() override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);

private:
    void Cancel();
    Routine HideAfter(float seconds);
    Routine FadeOut();

    Ref<GameObject> overlayPanel, loadingSpinner;
    Ref<Text> statusText, tipText;
    Ref<Button> cancelButton;
    Ref<Image> progressBar;                               // fills up over the time-out
    Ref<CanvasGroup> canvasGroup;
    float fadeInDuration = 0.2f, fadeOutDuration = 0.15f, minDisplayTime = 0.5f, timeout = 15;
    bool allowCancel = true, blockRaycast = true;
    // Each is a text or the key of one.
    std::string loadingText = "Loading ad...", timeoutText = "Taking longer than usual...";
    std::vector<std::string> tips{"Thanks for watching!", "Ads help support the game!", "Almost there...", "Loading your reward..."};

    std::function<void()> _onCancel;
    float _shownFor = 0;
    bool _isVisible = false;
    RoutineHandle _fade;
};
