// The player's profile.
#pragma once
#include "engine/scene/component.h"

class CurrencyManager;

class PlayerManager : public Component {
public:
    static inline Ref<PlayerManager> Instance;

    Ref<CurrencyManager> currencyManager;                 // the player's wallet; none before the profile is there

    bool GodMode() const { return _godMode; }             // for developers: the player can't be hurt
    void SetGodMode(bool godMode);

    void Awake() override;
    void Describe(Fields& f);
private:
    bool _godMode = false;
};
