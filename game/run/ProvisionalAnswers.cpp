#include "game/run/ProvisionalAnswers.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/scene/world.h"
#include "game/run/ContinueScreenArgs.h"
#include "game/run/GameplayManager.h"
#include "game/ui/IUIManager.h"

namespace {
constexpr float CountdownTime = 1.5f, SummaryTime = 3;    // real seconds

Routine CallAfter(float realSeconds, std::function<void()> call) {
    co_await RealSeconds{realSeconds};
    call();
}

Routine RestartSoon(GameplayManager* run) {
    double end = Time::realtime + SummaryTime;
    do co_await NextFrame(); while (Time::realtime < end && !Input::PointerDown());
    run->RestartLevel();
}

Routine ResumeOnTap(GameplayManager* run) {
    do co_await NextFrame(); while (run->State == GameplayState::Paused && !Input::PointerDown());
    run->ResumeGame();
}
}

void AnswerProvisionally(GameplayManager& run, const char* screenId, const ScreenArgs& args) {
    std::string_view screen = screenId;
    if (screen == "CountDown") run.StartRoutine(CallAfter(CountdownTime, *args.As<std::function<void()>>()));
    if (screen == "Continue") {
        auto& offer = *args.As<ContinueScreenArgs>();
        run.StartRoutine(CallAfter(offer.CountdownTime, offer.OnTimeoutOrCancel));
    }
    if (screen == "PauseMenu") run.StartRoutine(ResumeOnTap(&run));
    if (screen == "Summary") run.StartRoutine(RestartSoon(&run));
    if (screen == "Loading") World::LoadScene(World::SceneName());
}
