// The states and modes of a run, and the listener for changes.
#pragma once
#include "engine/base/describe.h"

ENUM(GameplayState,
    None,              // nothing runs yet
    Intro,             // the camera shows the level
    PreGame,           // the player waits for the countdown, also after a revive
    Playing,
    EndingApproach,    // the target is reached and the ending segments come
    Paused,
    Continue,          // no lives left: the revive is offered
    Outro,             // the player runs out of the level by itself
    GameOver,
    LevelComplete)

ENUM(GameMode,
    LevelRun,          // a run through the list of levels
    Modifiers,         // a run that begins with a choice of gameplay modifiers
    Endless)           // no target: it only gets harder

class IGameplayStateListener {
public:
    virtual ~IGameplayStateListener() = default;
    virtual void OnGameplayStateChanged(GameplayState newState) = 0;
};
