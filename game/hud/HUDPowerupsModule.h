// An icon for every power-up that is held or active. Icons are kept for the next time.
#pragma once
#include "engine/scene/object.h"
#include <unordered_map>

class PowerUpBaseSO;
class PowerUpIconView;
class Sprite;

class HUDPowerupsModule final : public Component {
public:
    void ShowPowerup(PowerUpBaseSO* powerUp, float duration, int count);
    void UpdateCount(PowerUpBaseSO* powerUp, int count);
    void ResetTimer(PowerUpBaseSO* powerUp, float duration);
    void SetTimer(PowerUpBaseSO* powerUp, float timeLeft);
    void Cleanup();

    void OnDestroy() override { Cleanup(); }
    void Describe(Fields& f);

private:
    PowerUpIconView* CreateIcon(Sprite* sprite);
    PowerUpIconView* Find(PowerUpBaseSO* powerUp) const;  // nullptr for one that was never shown

    Ref<GameObject> container;
    Ref<Template> iconTemplate;
    std::unordered_map<Ref<PowerUpBaseSO>, Ref<PowerUpIconView>> _icons;
};
