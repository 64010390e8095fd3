// Plays a sound unless the same caller has played one just before.
#pragma once
#include "engine/base/time.h"
#include "game/core/calls.h"

struct PlayerSfxHelper {
    static constexpr double MinInterval = 0.04;           // seconds
    static void Play(const SoundEventSO* sound, double& lastTime) {
        if (!sound || Time::time - lastTime < MinInterval) return;
        PlaySfx(sound);
        lastTime = Time::time;
    }
};
