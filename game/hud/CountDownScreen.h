// "READY?", "GO!": shown before a stopped run goes on. Its argument is a callback, which is called at the end. On real time.
#pragma once
#include "game/ui/UIScreen.h"

class SoundEventSO;
class Text;

class CountDownScreen final : public UIScreen {
public:
    void OnOpen(const ScreenArgs& args) override;         // called again: restarts, and keeps the callback if no new one is given
    void OnHide(const ScreenArgs& args) override;         // does not run the callback
    void Describe(Fields& f);

private:
    Routine Count();
    void Burst();
    void ShowStage(const std::string& key, const std::string& fallback, const SoundEventSO* sound);

    Ref<Text> countText;
    float readyDuration = 1, goDuration = 0.5f;
    std::string readyKey = "COUNTDOWN_READY", goKey = "COUNTDOWN_GO", readyFallback = "READY?", goFallback = "GO!";
    Ref<SoundEventSO> readySfx, goSfx;
    bool enableAnimations = true;
    float fadeDuration = 0.25f, punchScale = 1.2f, punchDuration = 0.18f;

    std::function<void()> onComplete;
    RoutineHandle countRoutine, _fade, _punch;
};
