// Shows how a profile would travel to the cloud: nothing is read or written.
#include "engine/base/time.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/ui/AnimatedUIScreen.h"

class CloudSyncScreen final : public AnimatedUIScreen {
public:
    void OnShow() override {
        AnimatedUIScreen::OnShow();
        StartCloudSync();
    }
    void Describe(Fields& f) { AnimatedUIScreen::Describe(f); FIELDS(statusText, progressBar); SHOW(isSyncing); }
private:
    static constexpr float Speed = 0.5f;                  // share of the bar per second

    void StartCloudSync() {
        isSyncing = true;
        if (closeButton) closeButton->gameObject->SetActive(false);   // until all is done
        SetStatus(Localize("CLOUD_STARTING"), 0);
        StopRoutine(_sync);
        _sync = StartRoutine(Sync());
    }
    Routine Sync() {
        for (float part = 0; part < 1; co_await NextFrame()) {
            part += Time::unscaledDeltaTime * Speed;
            SetStatus(LocalizeFormat("CLOUD_UNDER_WAY", RoundHalfEven(part * 100)), part);
        }
        SetStatus(Localize("CLOUD_DONE"), 1);
        isSyncing = false;
        if (closeButton) closeButton->gameObject->SetActive(true);
    }
    void SetStatus(const std::string& text, float progress) {
        SetText(statusText, text);
        if (progressBar) progressBar->SetValue(progress);
    }

    Ref<Text> statusText;
    Ref<Slider> progressBar;
    RoutineHandle _sync;
    bool isSyncing = false;
};
COMPONENT(CloudSyncScreen)
