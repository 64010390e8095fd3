// What a developer sets for a run before it begins. Changes during a run are in core/DebugModifier.h.
#pragma once
#include "engine/scene/assets.h"

class DebugConfigSO final : public Asset {
public:
    bool InstantWin = false, InstantLose = false, AddCoins = false, AddGems = false, ForceTutorial = false;
    bool UseDebugSlowMo = false;
    float DebugSlowMoScale = 1;                           // 0.01 to 1
    bool ShowPlayerIsGroundedIndicator = true, ShowPetIsGroundedIndicator = true;
    void Describe(Fields& f);
};

class DebugManager {
public:
    explicit DebugManager(DebugConfigSO* config = nullptr) : DebugConfig(config) {}
    Ref<DebugConfigSO> DebugConfig;                       // may be missing

    void ApplyTime() const;                               // sets the slow motion as the run begins
    void ResetFlags();                                    // clears the flags that trigger something once
};
