#include "game/run/CollapseChaser.h"
#include "game/core/DebugModifier.h"
#include "game/core/IPlayerController.h"
#include "game/level/GameDifficultyManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/powerups/PowerUps.h"
#include "game/run/GameplayManager.h"
#include "game/run/SpeedController.h"

ASSET(CollapseConfigSO)

static constexpr const char* SlowKey = "CollapseHitSlow";
static constexpr float InvincibleGap = 0.1f;              // how far above the death gap the wall waits for an invincible player

// How much faster the world scrolls for a dash or an overclock. The wall ignores this, so the player gets away from it.
static float Rush(const GameplayManager& run) {
    float rush = 1;
    for (const char* key : {DashSpeedKey, OverclockPowerUpSO::SourceKey})
        if (float factor = run.SpeedMultiplier(key); factor > 0) rush *= factor;
    return rush;
}

// How fast the world would scroll without a rush, and without the slowdown after a hit.
static float SpeedByItself(const GameplayManager& run) {
    float slow = run.SpeedMultiplier(SlowKey);
    return run.GlobalMoveSpeed() / Rush(run) / (slow > 0 ? slow : 1);
}

void CollapseConfigSO::Describe(Fields& f) {
    FIELDS(chaseSpeed, worldPace, startingGap, maxGap, startDelay, hitSlowMultiplier, hitSlowDuration, fallSlowMultiplier, fallSlowDuration,
           warningGap, criticalGap, deathGap, visualPrefab);
}

void CollapseChaser::Describe(Fields& f) {
    SHOW(_gap, _collapseDistance, _startDelayTimer, _hitSlowTimer, _started, _active, _hitSlowActive, _isWarning, _isCritical, _hasGivenUp);
}

static float SpeedFactor() { return GameDifficultyManager::Instance ? GameDifficultyManager::Instance->CollapseSpeedMultiplier() : 1; }
float CollapseChaser::EffectiveChaseSpeed() const {
    return DebugModifier::Instance().CollapseChaseSpeedOverride.value_or((_cfg ? _cfg->chaseSpeed : 7) * SpeedFactor());
}
float CollapseChaser::ReferenceStartingGap() const {
    if (auto chosen = DebugModifier::Instance().CollapseStartingGapOverride) return *chosen;
    auto difficulty = GameDifficultyManager::Instance;
    return (_cfg ? _cfg->startingGap : 15) * (difficulty ? difficulty->CollapseStartGapMultiplier() : 1);
}
float CollapseChaser::NormalizedGap() const {
    float reference = ReferenceStartingGap();
    return reference > 0 ? Clamp01(_gap / reference) : 0;
}
bool CollapseChaser::IsSwitchedOff() { return !DebugModifier::Instance().CollapseEnabledOverride.value_or(true); }
float CollapseChaser::CollapseWorldX() const { return (GameplayManager::Instance ? GameplayManager::Instance->PlayerTargetX : 0) - _gap; }

void CollapseChaser::Begin(float initialScrollDistance) {
    if (!_cfg) return;
    Reset();
    SetGap(ReferenceStartingGap(), initialScrollDistance);
    _lastGap = _gap;
    _prevScrollDistance = initialScrollDistance;
    _startDelayTimer = _cfg->startDelay;
    _started = true;
}

void CollapseChaser::Reset() {
    if (auto run = GameplayManager::Instance; run && _hitSlowActive) run->RemoveSpeedMultiplier(SlowKey);
    _gap = _lastGap = _collapseDistance = _prevScrollDistance = _startDelayTimer = _hitSlowTimer = 0;
    _started = _active = _hitSlowActive = _isWarning = _isCritical = _hasGivenUp = false;
}

void CollapseChaser::SetGap(float gap, float scrollDistance) {
    _gap = gap;
    _collapseDistance = scrollDistance - gap;
}

void CollapseChaser::Tick(float dt, float scrollDistance) {
    if (!_cfg || !_started) return;
    auto run = GameplayManager::Instance;

    if (_hitSlowActive && (_hitSlowTimer -= dt) <= 0) {   // the world gets its speed back without a wall as well
        _hitSlowActive = false;
        _hitSlowTimer = 0;
        if (run) run->RemoveSpeedMultiplier(SlowKey);
    }
    float advance = scrollDistance - std::exchange(_prevScrollDistance, scrollDistance);
    if (IsSwitchedOff() || (!_active && (_startDelayTimer -= dt) > 0)) {
        _collapseDistance += advance;                     // a wall that waits keeps its distance
        return;
    }
    _active = true;

    // It keeps pace with the world, but not with what a rush adds to the scrolling.
    if (run) advance /= Rush(*run);
    float pace = EffectiveChaseSpeed();
    if (run && !DebugModifier::Instance().CollapseChaseSpeedOverride) {
        const float world = SpeedByItself(*run);
        if (GameplayModifierManager::Active(GameplayModifierType::NoDash)) pace = world;   // without dashes nobody could win distance back
        else pace = std::max(pace, _cfg->worldPace * SpeedFactor() * world);
    }
    if (!_hasGivenUp) _collapseDistance += std::max(pace * dt, advance);
    _gap = scrollDistance - _collapseDistance;
    if (!_hasGivenUp && _cfg->maxGap > 0 && _gap > _cfg->maxGap) SetGap(_cfg->maxGap, scrollDistance);

    if (std::floor(_gap) != std::floor(_lastGap)) OnGapChanged.Raise(_gap);
    _lastGap = _gap;
    bool warning = _gap <= _cfg->warningGap, critical = _gap <= _cfg->criticalGap;
    if (warning != std::exchange(_isWarning, warning)) OnWarningChanged.Raise(warning);
    if (critical != std::exchange(_isCritical, critical)) OnCriticalChanged.Raise(critical);

    if (_gap > _cfg->deathGap) return;
    IPlayerController* player = run ? run->GetPlayer() : nullptr;
    if (player && player->IsInvincible()) return SetGap(_cfg->deathGap + InvincibleGap, scrollDistance);
    _active = false;
    OnPlayerCaught.Raise();
}

void CollapseChaser::OnPlayerHit() {
    if (!_cfg || !_active || _hitSlowActive) return;
    auto& debug = DebugModifier::Instance();
    Slow(debug.CollapseHitSlowMultiplierOverride.value_or(_cfg->hitSlowMultiplier),
         debug.CollapseHitSlowDurationOverride.value_or(_cfg->hitSlowDuration));
}
void CollapseChaser::OnPlayerFall() {
    if (!_cfg || !_active) return;
    auto& debug = DebugModifier::Instance();
    Slow(debug.CollapseFallSlowMultiplierOverride.value_or(_cfg->fallSlowMultiplier),
         debug.CollapseFallSlowDurationOverride.value_or(_cfg->fallSlowDuration));
}
void CollapseChaser::Slow(float multiplier, float duration) {
    _hitSlowTimer = duration;
    _hitSlowActive = true;
    if (auto run = GameplayManager::Instance) run->SetSpeedMultiplier(SlowKey, multiplier);
}
