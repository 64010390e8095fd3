#include "game/microgames/IMicroGame.h"

void IMicroGame::StartGame(int seed) {
    timer = 0;
    finished = success = false;
    SeededRandom rng(seed);
    Begin(rng);
}

void IMicroGame::Tick(float unscaledDeltaTime) {
    if (finished) return;
    timer += unscaledDeltaTime;
    Step(unscaledDeltaTime);
    if (timer >= MaxTime()) Finish(WinsAtLimit());
}

float IMicroGame::GetProgress01() const {
    float passed = Clamp01(timer / MaxTime());
    return GetProgressMode() == MicroGameProgressMode::Countdown ? 1 - passed : passed;
}
