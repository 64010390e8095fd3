// One kind of effect around the character. The effects controller owns the handlers; each listens to the player by itself.
#pragma once
#include "game/core/IPlayerController.h"
#include "game/player/ICharacterRuntimeView.h"

// What handlers work with. Each keeps its own copy.
struct PlayerVfxContext {
    Ref<IPlayerController> Player;
    Ref<ICharacterRuntimeView> View;                      // may be absent
    Ref<GameObject> VfxParent;                            // the parent of the effects
    Ref<Component> CoroutineRunner;

    void Stop(RoutineHandle& routine) const { if (CoroutineRunner) CoroutineRunner->StopRoutine(routine); }
};

class IPlayerVfxHandler : public Thing {
public:
    virtual void Initialize(const PlayerVfxContext& context) = 0;
    virtual void Cleanup() {}                             // stops running effects; called before it is destroyed
    virtual void Update() {}
};
