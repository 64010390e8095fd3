#include "game/profile/PlayerManager.h"
#include "engine/scene/object.h"
#include "game/core/EventBus.h"
#include "game/core/PlayerEvents.h"

void PlayerManager::Describe(Fields& f) { SHOW(_godMode); }
COMPONENT(PlayerManager)

void PlayerManager::Awake() {
    if (Instance) return Destroy(gameObject);
    Instance = this;
    gameObject->surviveSceneLoads = true;
}

void PlayerManager::OnDestroy() { if (Instance == this) Instance = nullptr; }

void PlayerManager::SetGodMode(bool godMode) {
    if (godMode == _godMode) return;
    _godMode = godMode;
    EventBus::Instance().Publish(PlayerEvents::PlayerGodModeChangedEvent{.GodMode = godMode});
}
