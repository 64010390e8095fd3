// The shield around the character, and how it breaks.
#pragma once
#include "game/core/SoundEventSO.h"
#include "game/player/IPlayerVfxHandler.h"

class ShieldVfxConfigSO final : public Asset {
public:
    Ref<Template> shieldPrefab, breakEffectPrefab;
    float breakEffectDuration = 1;                        // seconds until it is taken away; 0: it stays
    Ref<SoundEventSO> activateSound, breakSound;
    bool enableScalePunch = true;                         // the shield punches when it is shown
    Vec3 punchScale{1.2f, 1.2f, 1};
    float punchDuration = 0.15f;                          // seconds until it is at its largest, and as many back
    void Describe(Fields& f);
};

class ShieldVfxHandler final : public IPlayerVfxHandler {
public:
    explicit ShieldVfxHandler(const ShieldVfxConfigSO* config) : _config(config) {}
    void Initialize(const PlayerVfxContext& context) override;
    void Cleanup() override;
    void ShowBubble(bool shown);                          // also works without a shield. A bubble that is hidden breaks

private:
    void OnShieldToggled(bool enabled);
    void OnShieldBreak();
    void Show(bool visible);

    Ref<const ShieldVfxConfigSO> _config;
    PlayerVfxContext _context;
    Ref<GameObject> _instance;                            // the object stays while it is hidden
    RoutineHandle _punchRoutine;
    bool _hasShield = false, _hasBubble = false;          // the bubble is shown while one of them is true
};
