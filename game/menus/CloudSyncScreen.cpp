// Shows how a profile would travel to the cloud: nothing is read or written.
#include "engine/base/time.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/ui/AnimatedUIScreen.h"
#include "game/ui/UIManager.h"

class CloudSyncScreen final : public AnimatedUIScreen {
public:
    void Awake() override {
        AnimatedUIScreen::Awake();
        if (closeButton) closeButton->onClick.Add(this, &CloudSyncScreen::OnCloseClicked);
    }
    void OnShow() override {
        AnimatedUIScreen::OnShow();
        StartCloudSync();
    }
    void Describe(Fields& f) { AnimatedUIScreen::Describe(f); FIELDS(statusText, progressBar, closeButton); SHOW(isSyncing); }
private:
    static constexpr float Speed = 0.5f;                  // ways a second

    void StartCloudSync() {
        isSyncing = true;
        if (closeButton) closeButton->gameObject->SetActive(false);   // it may be shown twice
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
        if (statusText) statusText->text = text;
        if (progressBar) progressBar->SetValue(progress);
    }
    void OnCloseClicked() { if (!isSyncing) UIManager::Instance->CloseTopDialog(); }

    Ref<Text> statusText;
    Ref<Slider> progressBar;
    Ref<Button> closeButton;                              // comes when all is done
    RoutineHandle _sync;
    bool isSyncing = false;
};
COMPONENT(CloudSyncScreen)
