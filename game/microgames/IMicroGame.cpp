#include "game/microgames/IMicroGame.h"
#include "engine/base/time.h"

void IMicroGame::StartGame(int seed) {
    timer = 0;
    finished = success = false;
    startedAt = Time::unscaledTime;
    SeededRandom rng(seed);
    Begin(rng);
}

void IMicroGame::OnHidden() {
    startedAt = std::max(startedAt, Time::unscaledTime - TimeToSee);
    OnPress(false);                                       // a finger that was down may leave the glass unnoticed
}

void IMicroGame::Tick(float unscaledDeltaTime) {
    if (finished) return;
    timer += unscaledDeltaTime;
    Step(unscaledDeltaTime);
    if (timer >= MaxTime()) Finish(WinsAtLimit());
}

int IMicroGame::StepsDone() const {
    const MicroGamePicture picture = GetPicture();
    int done = 0;
    if (picture.finger != MicroGamePicture::Sign::None) for (int i = 0; i < picture.steps; i++) done += GetStep(i).lit;
    return done;
}

float IMicroGame::GetProgress01() const { return GetProgressMode() == MicroGameProgressMode::Countdown ? TimeLeft01() : 1 - TimeLeft01(); }
