#include "game/player/SpineCharacterViewBase.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/profile/CharacterData.h"

static constexpr float MinIdleDelay = 0.05f, MinBlinkDelay = 0.5f;   // seconds
static constexpr int HitTrack = 2;
static constexpr float HitMix = 0.03f;

ASSET(SpineViewConfigSO)
void SpineViewConfigSO::Describe(Fields& f) {
    FIELDS(runAnimSpeedMultiplier, minRunAnimTimeScale, maxRunAnimTimeScale, idleMinDelay, idleMaxDelay, returnRunBetweenIdles, autoIdleForUI,
           worldTintProperty, worldBlackProperty, flashUseBlackOverlay, flashColor, flashMinAlpha, flashPulses, flashUseUnscaledTime,
           blinkTrack, blinkMixDuration, blinkAlpha, doubleBlinkChance, doubleBlinkGap);
}
void SpineCharacterViewBase::Describe(Fields& f) { FIELDS(skeletonContainer, viewConfig, jumpDownVelocityThreshold); }

const SpineViewConfigSO& SpineCharacterViewBase::Config() const {
    static const SpineViewConfigSO& plain = *[] {
        auto* c = new SpineViewConfigSO;
        c->autoIdleForUI = false;
        c->flashPulses = 1;
        return c;
    }();
    return viewConfig ? *viewConfig : plain;
}

const CharacterAnimationsSO& SpineCharacterViewBase::Names() const {
    static const CharacterAnimationsSO& none = *[] {
        auto* n = new CharacterAnimationsSO;
        n->run.clear();
        return n;
    }();
    return _names ? *_names : none;
}

// ---- creation ----

void SpineCharacterViewBase::Initialize(const CharacterData* data) {
    if (!data) return Logger::LogWarning("[SpineCharacterViewBase] Initialize called with invalid CharacterData");
    const CharacterVisualsSO* visuals = data->Visuals();
    SkeletonPlayer* skeleton = AcquireSkeleton(visuals);
    if (!skeleton) return Logger::LogError("[SpineCharacterViewBase] No skeleton component found for '" + data->characterName + "'");
    _spine.skeleton = skeleton;
    if (visuals->animations) _names = visuals->animations;
    _idles = _names ? _names->GetEffectiveIdleList(skeleton->data.get()) : std::vector<std::string>();
    _blinks = _names ? _names->GetEffectiveBlinkList(skeleton->data.get()) : std::vector<std::string>();
    if (_names) skeleton->state.defaultMix = std::max(0.f, _names->defaultMix);
    PlayRun();
    OnEnable();
}

void SpineCharacterViewBase::OnEnable() {
    if (!_spine) return;
    if (IdlesByItself()) StartIdleCycle();
    else if (_idling && !_idleRoutine) StartIdleCycle(_idling->shortest, _idling->longest, _idling->returnToRun);   // hiding it has ended the cycle
    StartBlinkOverlay();
}

void SpineCharacterViewBase::OnDisable() {
    StopAllRoutines();
    if (_spine) RestoreColors();
}

// ---- what it does ----

bool SpineCharacterViewBase::IsShown(const std::string& move) const { return !move.empty() && _spine.CurrentAnimation() == move; }
bool SpineCharacterViewBase::IsDashShown() const { return IsShown(Names().dashStart) || IsShown(Names().dashMain); }

void SpineCharacterViewBase::PlayRun() {
    if (_inAir) {                                         // the landing animation comes first; but after a dash in the air it falls
        if (IsDashShown()) PlayJump();
        return;
    }
    if (IsShown(Names().slideEnd)) return;                // the run follows by itself
    _spine.PlayThen(IsDashShown() ? Names().dashStop : "", Names().run);
}

void SpineCharacterViewBase::PlayIdle() {
    if (!_spine) return;
    _inAir = false;
    if (!_idles.empty()) _spine.Play(_idles[0], true);
    else _spine.Freeze();
}

void SpineCharacterViewBase::Celebrate() { _spine.PlayThen(Names().celebrate, _idles.empty() ? "" : _idles[0]); }
void SpineCharacterViewBase::CatchBreath() { if (!_spine.Play(Names().tired, true)) PlayIdle(); }

void SpineCharacterViewBase::PlayDeath() {
    StopBlinkOverlay();
    if (!_idles.empty()) _spine.Play(_idles[0]);
}

void SpineCharacterViewBase::PlayJumpStart() {
    if (!_spine) return;
    bool again = std::exchange(_jumped, true) && !Names().airJumpStart.empty();   // the first jump after running off an edge isn't an air jump
    _inAir = _rising = true;
    if (!_spine.PlayThen(again ? Names().airJumpStart : Names().jumpStart, Names().jumpUp)) _spine.Play(Names().run, true);
}

void SpineCharacterViewBase::PlayJump() {
    if (!_spine) return;
    _inAir = _rising = true;
    if (!_spine.Play(Names().jumpUp, true)) _spine.Play(Names().run, true);
}

void SpineCharacterViewBase::PlaySlide() { if (!_spine.PlayThen(Names().slideStart, Names().slideActive)) _spine.Play(Names().run, true); }

void SpineCharacterViewBase::PlayDash() {
    _rising = true;                                       // so that the fall is shown after the dash
    if (!_spine.PlayThen(Names().dashStart, Names().dashMain)) _spine.Play(Names().run, true);
}

// ---- every frame ----

void SpineCharacterViewBase::SetIsGrounded(bool grounded) {
    if (!_spine) return;
    if (grounded) {
        if (_inAir && !_grounded) _spine.PlayThen(Names().jumpLand, Names().run);
        _inAir = _rising = _jumped = false;
    } else if (_grounded && !_inAir) {
        _inAir = _rising = true;
        if (!IsDashShown() && !_spine.Play(Names().jumpUp, true)) _spine.Play(Names().jumpDown, true);
    }
    _grounded = grounded;
}

void SpineCharacterViewBase::SetIsSliding(bool sliding) {
    if (!_spine || sliding == std::exchange(_sliding, sliding)) return;
    if (sliding) PlaySlide();
    else if (!_inAir && !IsDashShown()) _spine.PlayThen(Names().slideEnd, Names().run);
}

void SpineCharacterViewBase::SetYVelocity(float yVelocity) {
    if (!_inAir || !_rising || yVelocity >= -std::abs(jumpDownVelocityThreshold) || !_spine.Play(Names().jumpDown, true)) return;
    _rising = false;
}

void SpineCharacterViewBase::Update() {
    TrackEntry* entry = _spine.Current();
    if (entry && !entry->Name().empty()) entry->timeScale = FollowsWorldSpeed(*entry) ? RunTimeScale() : 1;
}

bool SpineCharacterViewBase::FollowsWorldSpeed(const TrackEntry& entry) const {
    const CharacterAnimationsSO& n = Names();
    for (auto* name : {&n.run, &n.jumpUp, &n.jumpDown, &n.slideActive, &n.dashMain}) if (entry.Name() == *name) return true;
    return false;
}

float SpineCharacterViewBase::RunTimeScale() const {
    float slowest = Config().minRunAnimTimeScale, fastest = Config().maxRunAnimTimeScale;
    if (_names) {                                         // the wider of the two ranges
        slowest = std::min(slowest, _names->minRunTimeScale);
        fastest = std::max(fastest, _names->maxRunTimeScale);
    }
    return SpineAnimator::WorldPace(slowest, fastest, Config().runAnimSpeedMultiplier);
}

// ---- skins ----

void SpineCharacterViewBase::SetSkin(const SkinData* skin) {
    if (!_spine || !skin || skin->SkinName().empty()) return;
    if (!_spine.SetSkin(skin->SkinName())) return Logger::LogWarning("[SpineCharacterViewBase] Skin '" + skin->SkinName() + "' not found.");
    PlayRun();
}

// ---- idling, and the eyes ----

// Seconds of the game, or in menus of the real time.
static Routine Pause(float seconds, bool unscaled) {
    if (unscaled) co_await RealSeconds{seconds};
    else co_await Seconds{seconds};
}

void SpineCharacterViewBase::StartIdleCycle(std::optional<float> minDelay, std::optional<float> maxDelay, std::optional<bool> returnToRun) {
    StopRoutine(_idleRoutine);
    if (_idles.empty() || !gameObject->ActiveInHierarchy()) return;
    float shortest = std::max(MinIdleDelay, minDelay.value_or(Config().idleMinDelay));
    float longest = std::max(shortest, maxDelay.value_or(Config().idleMaxDelay));
    _idling = {shortest, longest, returnToRun.value_or(Config().returnRunBetweenIdles)};
    _idleRoutine = StartRoutine(IdleCycle(*_idling));
}

void SpineCharacterViewBase::StopIdleCycle() {
    StopRoutine(_idleRoutine);
    _idling.reset();
    PlayRun();
}

Routine SpineCharacterViewBase::IdleCycle(IdlePauses pauses) {
    auto hasEnded = [this] { TrackEntry* now = _spine.Current(); return !now || now->loop || now->IsComplete(); };
    while (true) {
        co_await Pause(Random::Range(pauses.shortest, pauses.longest), _spine.skeleton->unscaledTime);
        co_await Until(hasEnded);                         // it may be celebrating
        if (_idles.empty()) co_return;                    // it shows another character by now
        _spine.Play(NextIdle(_idles, _names->idleMode, _idleState));
        co_await Until(hasEnded);
        if (pauses.returnToRun) PlayRun();
    }
}

void SpineCharacterViewBase::StartBlinkOverlay() {
    StopRoutine(_eyesRoutine);                            // the character before this one may have had blinks
    if (_blinks.empty() || !gameObject->ActiveInHierarchy()) return;
    float shortest = std::max(MinBlinkDelay, _names->blinkMinDelay);
    _eyesRoutine = StartRoutine(BlinkNowAndThen(shortest, std::max(shortest, _names->blinkMaxDelay)));
}

void SpineCharacterViewBase::StopBlinkOverlay() {
    StopRoutine(_eyesRoutine);
    if (_spine) _spine.skeleton->state.Clear(Config().blinkTrack);
}

void SpineCharacterViewBase::PlayOver(int track, const std::string& animation, float weight, float mixDuration) {
    TrackEntry* entry = _spine.Play(animation, false, track);
    if (!entry) return;
    entry->alpha = weight;
    entry->mixDuration = mixDuration;
    _spine.skeleton->state.QueueFadeOut(track, mixDuration);
}

void SpineCharacterViewBase::BlinkOnce() {
    const std::string& blink = _blinks[size_t(Random::Range(0, int(_blinks.size())))];
    PlayOver(Config().blinkTrack, blink, Config().blinkAlpha, Config().blinkMixDuration);
}

Routine SpineCharacterViewBase::BlinkNowAndThen(float minDelay, float maxDelay) {
    while (true) {
        float r = Random::Value();                        // short pauses are more frequent
        co_await Pause(minDelay + r * r * (maxDelay - minDelay), _spine.skeleton->unscaledTime);
        BlinkOnce();
        if (Random::Value() >= Config().doubleBlinkChance) continue;
        co_await Pause(Config().doubleBlinkGap, _spine.skeleton->unscaledTime);
        BlinkOnce();
    }
}

// ---- hits ----

void SpineCharacterViewBase::Flinch() { if (_spine) PlayOver(HitTrack, Names().hit, 1, HitMix); }

void SpineCharacterViewBase::Flash(const FlashEffectConfigSO* config) {
    static const FlashEffectConfigSO& plain = *new FlashEffectConfigSO;
    if (!_spine) return;
    if (_flashRoutine) EndFlash();                        // else the new one would take the colour of this moment for the character's own
    StopRoutine(_flashRoutine);
    _flashRoutine = StartRoutine(FlashOnce(config ? config : &plain));
}

Routine SpineCharacterViewBase::FlashOnce(Ref<const FlashEffectConfigSO> flash) {
    PlaySfx(flash->flashSound.get());
    BeginFlash(*flash);
    float total = std::max(0.0001f, flash->duration), pulses = float(std::max(1, Config().flashPulses));
    auto step = [&](float part) {
        part = Clamp01(part);
        float envelope = flash->curve.Empty() ? 1 : flash->curve.Evaluate(part);
        ShowFlash(Clamp01(envelope * std::abs(std::sin(part * Pi * pulses)) * flash->amount));
    };
    co_await TweenSteps(total, step, Config().flashUseUnscaledTime);
    EndFlash();
}

void SpineCharacterViewBase::StartAlphaBlink(float duration, float blinkAlpha, float interval) {
    if (!_spine) return;
    StopRoutine(_blinkRoutine);
    _blinkRoutine = StartRoutine(BlinkFor(duration, Clamp01(blinkAlpha), interval));
}

Routine SpineCharacterViewBase::BlinkFor(float duration, float alpha, float interval) {
    bool faded = false;
    for (float timer = 0; timer < duration; timer += interval) {
        faded = !faded;
        ShowAlpha(faded ? alpha : 1);
        co_await Pause(interval, Config().flashUseUnscaledTime);
    }
    RestoreColors();
}

void SpineCharacterViewBase::StopAlphaBlinkImmediate() {
    StopRoutine(_blinkRoutine);
    if (_spine) RestoreColors();
}

ASSET(FlashEffectConfigSO)
void FlashEffectConfigSO::Describe(Fields& f) { FIELDS(duration, color, amount, curve, flashSound, blinkAlpha, blinkInterval); }
