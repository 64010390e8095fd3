#include "game/microgames/HackObstacle.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/VfxSpawner.h"
#include "game/microgames/MicroGameManager.h"
#include "game/platforms/TeleportPlatform.h"
#include "game/run/GameplayManager.h"

static constexpr float LastMoment = 2;                    // units from a player who is placing something

COMPONENT(HackObstacle)
void HackObstacle::Describe(Fields& f) {
    FIELDS(triggerDistance, launchMode, specificMicroGameId, weightedMicroGames, fallbackToAny, hackedEffect);
    SHOW(_started);
}

void HackObstacle::Awake() {
    ObstacleBase::Awake();
    MicroGameManager::PrepareScreen();
}

void HackObstacle::Update() {
    auto* run = GameplayManager::Instance.get();
    auto* player = run && run->IsPlayerOnRoad() ? run->GetPlayer() : nullptr;
    if (_started || !player || player->IsRunOutActive()) return;
    const float ahead = gameObject->Position().x - player->SceneObject()->Position().x;
    const float reach = run->IsEdited ? std::min(LastMoment, triggerDistance) : triggerDistance;   // he may be placing a teleport past it
    if (ahead < 0 || ahead > reach || TeleportPlatform::IsCarrying()) return;
    _started = true;
    StartMicroGame();
}

void HackObstacle::StartMicroGame() {
    auto* games = MicroGameManager::Instance.get();
    if (!games) return Finish(false);
    auto finished = [self = Ref(this)](const IMicroGame& game) { if (self) self->Finish(game.Success()); };
    std::string id = specificMicroGameId;
    if (launchMode == HackLaunchMode::WeightedList) id = games->PickWeightedId(weightedMicroGames);
    bool launched = launchMode == HackLaunchMode::RandomAllRegistered ? games->TryLaunchRandom(finished) : !id.empty() && games->Launch(id, finished);
    if (launched) return;
    if (fallbackToAny) games->TryLaunchRandom(finished);
    else Finish(false);
}

void HackObstacle::Finish(bool won) {
    if (won) {
        PlayEffect(hackedEffect.get(), gameObject->Position());
        Destroy(gameObject);
    } else if (IRun::Current() && IRun::Current()->GetPlayer()) OnPlayerHit(IRun::Current()->GetPlayer()->SceneObject());
}

void HackObstacle::OnPlayerHit(GameObject* player) { if (auto* p = ControllerOf(player)) p->OnHit("hack"); }
