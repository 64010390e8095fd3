#include "game/profile/PlayerManager.h"
#include "game/core/EventBus.h"
#include "game/core/PlayerEvents.h"
#include "game/core/SingleInstance.h"

void PlayerManager::Describe(Fields& f) { SHOW(_godMode); }
COMPONENT(PlayerManager)

void PlayerManager::Awake() { BecomeInstance(this); }

void PlayerManager::SetGodMode(bool godMode) {
    if (godMode == _godMode) return;
    _godMode = godMode;
    EventBus::Instance().Publish(PlayerEvents::PlayerGodModeChangedEvent{.GodMode = godMode});
}
