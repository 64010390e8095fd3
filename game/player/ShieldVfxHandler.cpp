#include "game/player/ShieldVfxHandler.h"
#include "game/core/PoolExtensions.h"
#include "game/core/Pulse.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"

ASSET(ShieldVfxConfigSO)
void ShieldVfxConfigSO::Describe(Fields& f) {
    FIELDS(shieldPrefab, breakEffectPrefab, breakEffectDuration, activateSound, breakSound, enableScalePunch, punchScale, punchDuration);
}

void ShieldVfxHandler::Initialize(const PlayerVfxContext& context) {
    _context = context;
    if (!_context.Player) return;
    _context.Player->OnShieldToggled.Add(this, &ShieldVfxHandler::OnShieldToggled);
    _context.Player->OnShieldBreak.Add(this, &ShieldVfxHandler::OnShieldBreak);
}

void ShieldVfxHandler::Cleanup() {
    _context.Stop(_punchRoutine);
    if (_instance) _instance->SetActive(true);            // the pool takes an inactive object for one that was returned already
    VfxSpawner::Return(_instance.get());
    _instance = nullptr;
}

void ShieldVfxHandler::OnShieldToggled(bool enabled) {
    _hasShield = enabled;
    if (enabled || !_hasBubble) Show(enabled);
}

void ShieldVfxHandler::ShowBubble(bool shown) {
    _hasBubble = shown;
    if (_hasShield) return;
    Show(shown);
    if (!shown) OnShieldBreak();
}

void ShieldVfxHandler::Show(bool visible) {
    if (!_config) return;
    _context.Stop(_punchRoutine);
    if (!visible) {
        if (_instance) _instance->SetActive(false);
        return;
    }
    if (!_instance) _instance = VfxSpawner::Spawn(_config->shieldPrefab.get(), _context.VfxParent.get());
    if (_instance) {
        _instance->SetActive(true);
        _instance->SetLocalPosition({});
        _instance->SetLocalRotation({});
        _instance->SetLocalScale({1, 1, 1});
        if (_config->enableScalePunch && _context.CoroutineRunner)
            _punchRoutine = _context.CoroutineRunner->StartRoutine(
                Pulse(_instance, {1, 1, 1}, _config->punchScale, _config->punchDuration, 1, Evenly(), Evenly(), PulseTime::Game));
    }
    PlaySfx(_config->activateSound.get());
}

void ShieldVfxHandler::OnShieldBreak() {
    if (!_config || _hasBubble) return;
    GameObject* shards = VfxSpawner::Spawn(_config->breakEffectPrefab.get(), _context.VfxParent.get());
    if (_config->breakEffectDuration > 0) DespawnPooled(shards, _config->breakEffectDuration);
    PlaySfx(_config->breakSound.get());
}
