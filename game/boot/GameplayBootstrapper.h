// The gameplay scene's entry: wires the run manager to its services and starts the run. The run manager stands before it in the scene.
#pragma once
#include "engine/scene/component.h"

class DebugConfigSO;
class GameplayConfigSO;
class IntroSequence;

class GameplayBootstrapper final : public Component {
public:
    Ref<GameplayConfigSO> gameplayConfig;
    Ref<DebugConfigSO> debugConfig;                       // may be missing
    Ref<IntroSequence> introSequence;                     // none: the first one in the scene
    bool overrideWithDebugConfig = true;                  // DebugGameConfigHolder's configuration, if set, replaces gameplayConfig

    void Awake() override;
    void Describe(Fields& f);
private:
    bool HandlePreload() const;                           // returns true if the managers don't exist yet: then the preloader runs first
};
