// One kind of effect around the character. The effects controller owns the handlers; each listens to the player by itself.
#pragma once
#include "game/player/ICharacterRuntimeView.h"
#include "game/player/IPlayerController.h"
#include "game/run/RunServices.h"

// What handlers work with. Each keeps its own copy.
struct PlayerVfxContext {
    Ref<IPlayerController> Player;
    Ref<ICharacterRuntimeView> View;                      // may be absent, as the next two services
    std::shared_ptr<IVfxPool> Pool;
    std::shared_ptr<ICameraShakeService> ShakeService;
    Ref<GameObject> VfxParent;                            // under which effects are spawned
    Ref<Component> CoroutineRunner;

    void Shake(ShakeChannel channel, float intensity, float duration) const {
        if (ShakeService && intensity > 0) ShakeService->Shake(channel, intensity, duration);
    }
    void Stop(RoutineHandle& routine) const { if (CoroutineRunner) CoroutineRunner->StopRoutine(routine); }
};

class IPlayerVfxHandler : public Thing {
public:
    virtual void Initialize(const PlayerVfxContext& context) = 0;
    virtual void Cleanup() {}                             // ends and gives back what is running, before it is destroyed
    virtual void Update() {}
};
