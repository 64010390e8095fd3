#include "game/powerups/PowerUpManager.h"
#include "game/core/Note.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/economy/UpgradeManager.h"
#include <algorithm>

static constexpr float LongerPerLevel = 0.03f;            // the part of the usual time that a level adds, for an upgrade without a definition

// ---- collecting ----

void PowerUpManager::CollectPowerUp(PowerUpBaseSO* powerUp) {
    if (!powerUp) return;
    Note(Tags::PowerUp, "[Collect] {0} ({1}) - przed: {2}", powerUp->name, powerUp->Id(), GetPowerUpCount(powerUp));
    if (powerUp->IsInstant()) {
        SafeActivateEffect(powerUp);
        return OnPowerUpActivated(powerUp);
    }
    int count = ++HeldOf(powerUp).count;
    if (ForceAutoActivateAll) Note(Tags::PowerUp, "[Collect+Auto] {0} count={1}", powerUp->name, count);
    else Note(Tags::PowerUp, "[Collect] {0} ({1}) - po: {2}", powerUp->name, powerUp->Id(), count);
    OnPowerUpCollected(powerUp);
    OnPowerUpListChanged();
    if (ForceAutoActivateAll) ActivatePowerUp(powerUp);
}

void PowerUpManager::ActivatePowerUp(PowerUpBaseSO* powerUp) {
    if (!powerUp) return;
    Note(Tags::PowerUp, "[Activate] {0} ({1}) - przed: {2}", powerUp->name, powerUp->Id(), GetPowerUpCount(powerUp));
    if (GetPowerUpCount(powerUp) <= 0) return;
    int count = --HeldOf(powerUp).count;
    Note(Tags::PowerUp, "[Activate] {0} ({1}) - po: {2}", powerUp->name, powerUp->Id(), count);
    SafeActivateEffect(powerUp);
    if (count <= 0) OnPowerUpListChanged();
    OnPowerUpActivated(powerUp);
}

// The timer is set first: `Activate` may read it, as the shield does.
void PowerUpManager::SafeActivateEffect(PowerUpBaseSO* powerUp) {
    bool refreshed = false;
    if (!powerUp->IsInstant()) {
        auto* timed = dynamic_cast<TimedPowerUpBaseSO*>(powerUp);
        float seconds = (timed ? timed->Duration() : 0) * UpgradeManager::Multiplier(UpgradeIds::AiCore, LongerPerLevel);
        auto running = std::ranges::find(_active, powerUp, &ActivePowerUp::powerUp);
        refreshed = running != _active.end();
        if (refreshed) running->timer = seconds;
        else _active.push_back({powerUp, seconds});
    }
    Guard("PowerUp Activate error", [&] { powerUp->Activate(_run); });
    if (refreshed) OnPowerUpRefreshed(powerUp);
}

// ---- ending ----

void PowerUpManager::Update(float deltaTime, float realDeltaTime) {
    for (size_t i = 0; i < _active.size();) {             // a handler may end them all
        Ref<PowerUpBaseSO> powerUp = _active[i].powerUp;
        auto* timed = dynamic_cast<TimedPowerUpBaseSO*>(powerUp.get());
        float left = _active[i].timer -= timed && timed->RunsOnRealTime() ? realDeltaTime : deltaTime;
        OnPowerUpTimerChanged(powerUp.get(), left);
        if (i >= _active.size() || _active[i].powerUp != powerUp) return;
        if (left > 0) { i++; continue; }
        _active.erase(_active.begin() + long(i));
        End(powerUp.get());
        if (timed) PlaySfx(timed->endSound.get());
        OnPowerUpDeactivated(powerUp.get());
    }
}

void PowerUpManager::End(PowerUpBaseSO* powerUp) {
    if (powerUp) Guard("PowerUp Deactivate error", [&] { powerUp->Deactivate(_run); });
}

void PowerUpManager::ResetAll() {
    if (_active.empty() && _held.empty()) return;
    _held.clear();
    for (auto& ended : std::exchange(_active, {})) End(ended.powerUp.get());
    OnPowerUpListChanged();
}

// ---- questions ----

const PowerUpManager::ActivePowerUp* PowerUpManager::Running(const PowerUpBaseSO* powerUp) const {
    for (auto& active : _active) if (active.powerUp == powerUp) return &active;
    return nullptr;
}

float PowerUpManager::GetPowerUpTimeLeft(const PowerUpBaseSO* powerUp) const {
    auto* running = Running(powerUp);
    return running ? running->timer : 0;
}

PowerUpManager::Held& PowerUpManager::HeldOf(PowerUpBaseSO* powerUp) {
    for (auto& held : _held) if (held.powerUp == powerUp) return held;
    return _held.emplace_back(Held{powerUp, 0});
}

int PowerUpManager::GetPowerUpCount(const PowerUpBaseSO* powerUp) const {
    for (auto& held : _held) if (held.powerUp == powerUp) return held.count;
    return 0;
}

std::vector<PowerUpBaseSO*> PowerUpManager::GetCollectedPowerUps() const {
    std::vector<PowerUpBaseSO*> waiting;
    for (auto& held : _held) if (held.count > 0) waiting.push_back(held.powerUp.get());
    return waiting;
}
