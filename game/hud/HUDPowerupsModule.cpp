#include "game/hud/HUDPowerupsModule.h"
#include "engine/draw/sprite.h"
#include "game/core/Logger.h"
#include "game/hud/PowerUpIconView.h"
#include "game/powerups/PowerUpBaseSO.h"

COMPONENT(HUDPowerupsModule)
void HUDPowerupsModule::Describe(Fields& f) { FIELDS(container, iconTemplate); }

PowerUpIconView* HUDPowerupsModule::Find(PowerUpBaseSO* powerUp) const {
    auto known = _icons.find(powerUp);
    return known == _icons.end() ? nullptr : known->second.get();
}

PowerUpIconView* HUDPowerupsModule::CreateIcon(Sprite* sprite) {
    if (!container || !iconTemplate) return nullptr;
    GameObject* object = Instantiate(iconTemplate.get(), container.get());
    auto icon = object->GetComponent<PowerUpIconView>();
    if (!icon) {
        Logger::LogWarning("[HUDPowerupsModule] The icon template has no PowerUpIconView.", Tags::UI);
        Destroy(object);
        return nullptr;
    }
    icon->SetIcon(sprite);
    return icon;
}

void HUDPowerupsModule::ShowPowerup(PowerUpBaseSO* powerUp, float duration, int count) {
    if (!powerUp) return;
    PowerUpIconView* icon = Find(powerUp);
    if (!icon) icon = CreateIcon(powerUp->icon.get());
    if (!icon) return;
    _icons[powerUp] = icon;
    icon->SetDuration(duration);
    icon->SetCount(count);
    icon->gameObject->SetActive(true);
}

void HUDPowerupsModule::UpdateCount(PowerUpBaseSO* powerUp, int count) {
    PowerUpIconView* icon = Find(powerUp);
    if (!icon) return;
    icon->SetCount(count);
    if (count < 1) icon->gameObject->SetActive(false);
}

void HUDPowerupsModule::ResetTimer(PowerUpBaseSO* powerUp, float duration) { if (auto* icon = Find(powerUp)) icon->SetDuration(duration); }

void HUDPowerupsModule::SetTimer(PowerUpBaseSO* powerUp, float timeLeft) {
    PowerUpIconView* icon = Find(powerUp);
    if (!icon) return;
    icon->SetTimeLeft(timeLeft);
    if (timeLeft <= 0) icon->gameObject->SetActive(false);
}

void HUDPowerupsModule::Cleanup() {
    for (auto& [powerUp, icon] : _icons) if (icon) Destroy(icon->gameObject);
    _icons.clear();
}
