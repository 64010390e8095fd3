#include "game/customise/HatchCeremonyScreen.h"
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "engine/input/input.h"
#include "engine/skeleton/graphic.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/pet/SpinePetViewUI.h"
#include "game/profile/PetVisualsSO.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/OptionalParts.h"
#include "game/ui/ScreenNames.h"
#include "game/uifx/Tint.h"

namespace {
constexpr float SmallestScale = 0.0001f;
constexpr float FallbackSwing = 30;                       // radians a second
constexpr float JoltStrength = 22, JoltDuration = 0.35f;  // canvas units; seconds
}

COMPONENT(HatchCeremonyScreen)
void HatchCeremonyScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(stage, eggSpineContainer, petSpineContainer, titleText, promptText, petNameText, collectButton, flashOverlay, eggLight, shakeEffect,
           revealEffect, confettiParticles, inColorOfRarity, shakeSound, crackSound, revealSound, shakePhaseDelay, flashDuration, revealDelay,
           petScaleRevealDuration, fallbackShakeDuration, fallbackShakeIntensity, shakeZoom);
    SHOW(_tapReady);
}

// ---- the life of the screen ----

void HatchCeremonyScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (collectButton) collectButton->onClick.Add(this, &HatchCeremonyScreen::OnCollectClicked);
}

void HatchCeremonyScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    for (auto& part : {shakeEffect, revealEffect, confettiParticles}) SetShown(part, false);
    for (auto& text : {promptText, petNameText}) SetShown(text, false);
    for (auto& container : {eggSpineContainer, petSpineContainer}) SetShown(container, false);
    SetShown(collectButton, false);
    SetShown(eggLight, true);
    if (flashOverlay) flashOverlay->alpha = 0;
    if (stage) stage->gameObject->SetLocalScale({1, 1, 1});
}

void HatchCeremonyScreen::OnOpen(const ScreenArgs& args) {
    auto* given = args.As<HatchCeremonyArgs>();
    if (!given) return Logger::LogError("[HatchCeremony] OnOpen called without valid HatchCeremonyArgs", Tags::UI);
    _args = *given;
    if (!_args.Egg || !_args.Pet) return Logger::LogError("[HatchCeremony] Egg or Pet is null in args", Tags::UI);
    SetUpEgg();
    ShowInColorOfRarity();
    if (titleText) titleText->key = "UI_HATCH_CEREMONY_TITLE";
    SetText(petNameText, _args.Pet->petName);
}

void HatchCeremonyScreen::OnHide(const ScreenArgs& args) {
    AnimatedUIScreen::OnHide(args);
    StopAllRoutines();
    if (_eggSkeleton) Destroy(_eggSkeleton->gameObject);
    if (_petView) Destroy(_petView->gameObject);
    _tapReady = _tapped = false;
    Complete();
    _args = {};
}

void HatchCeremonyScreen::OnCollectClicked() {
    SetShown(collectButton, false);
    Complete();
    HideScreen(ScreenNames::HatchCeremony);
}
void HatchCeremonyScreen::Complete() { if (auto done = std::exchange(_args.OnComplete, nullptr)) done(); }

void HatchCeremonyScreen::SetUpEgg() {
    _eggLook = _args.Egg->LoadVisuals();
    if (!_eggLook || !_eggLook->skeletonData || !eggSpineContainer) return;
    SetShown(eggSpineContainer, true);
    _eggSkeleton = (new GameObject("SkeletonGraphic", eggSpineContainer->gameObject))->AddComponent<SkeletonGraphic>();
    _eggSkeleton->raycastTarget = false;
    if (_eggLook->skeletonUIMaterial) _eggSkeleton->material = _eggLook->skeletonUIMaterial;
    _eggSkeleton->data = _eggLook->skeletonData;
    _eggSkeleton->skins = _eggLook->spineSkinOverrides;
    _eggSkeleton->Rebuild();
    const float scale = std::max(SmallestScale, _eggLook->spineCeremonyScale);
    _eggSkeleton->gameObject->SetLocalScale({scale, scale, scale});
    _eggSkeleton->gameObject->SetLocalPosition({0, _eggLook->spineYOffsetUI});
    _eggSkeleton->state.Play(0, _eggLook->idleAnimation, true);
}

void HatchCeremonyScreen::ShowInColorOfRarity() {
    const Color color = PetRarityHelper::GetColor(_args.Pet->rarity);
    for (auto& top : inColorOfRarity) {
        std::vector<Graphic*> graphics;
        std::vector<ParticleSystem*> particles;
        top->GetComponentsInChildren(graphics, true);
        top->GetComponentsInChildren(particles, true);
        for (Graphic* graphic : graphics) Tint(graphic, color);
        for (ParticleSystem* system : particles) system->startColor = color.WithAlpha(system->startColor.a);
    }
}

// ---- the ceremony ----

template <class Part> void HatchCeremonyScreen::PopUp(const Ref<Part>& part) {
    if (!part) return;
    part->gameObject->SetActive(true);
    AnimHelper::PopIn(this, part->gameObject);
}

void HatchCeremonyScreen::OnShowCompleted() { if (_args.Egg && _args.Pet) StartRoutine(HatchSequence()); }

void HatchCeremonyScreen::Update() { if (_tapReady && Input::TouchDown()) _tapped = true; }

Routine HatchCeremonyScreen::HatchSequence() {
    co_await RealSeconds{shakePhaseDelay};

    // Wait for a tap.
    SetShown(promptText, true);
    _tapReady = true;
    while (!_tapped) co_await NextFrame();
    _tapReady = false;
    SetShown(promptText, false);

    // The egg shakes, light gathers, and the view zooms in.
    PlaySfx(shakeSound.get());
    SetShown(shakeEffect, true);
    if (stage) AnimHelper::ScaleTo(this, stage->gameObject, Vec3{1, 1, 1} * shakeZoom, fallbackShakeDuration, Ease::InCubic);
    co_await PlayEggAnimation(&EggVisualsSO::shakeAnimation, fallbackShakeDuration);

    // It breaks. A flash hides that the egg is replaced by the pet.
    PlaySfx(crackSound.get());
    co_await PlayEggAnimation(&EggVisualsSO::hatchAnimation, 0);
    Vibrate();
    AnimHelper::UIShake(this, RectTransform::Of(gameObject), JoltStrength, JoltDuration);
    co_await Flash(0, 1);
    for (auto& part : {eggLight, shakeEffect}) SetShown(part, false);
    SetShown(eggSpineContainer, false);
    SetShown(revealEffect, true);
    co_await Flash(1, 0);

    // The pet.
    PlaySfx(revealSound.get());
    co_await RealSeconds{revealDelay};
    if (titleText) titleText->key = "UI_HATCH_CEREMONY_HATCHED_TITLE";
    co_await RevealPet();
    SetShown(confettiParticles, true);
    PopUp(collectButton);
}

Routine HatchCeremonyScreen::PlayEggAnimation(std::string EggVisualsSO::*name, float fallbackDuration) {
    Ref<TrackEntry> entry = _eggSkeleton ? _eggSkeleton->state.Play(0, (*_eggLook).*name) : nullptr;
    if (!entry && fallbackDuration > 0) co_await FallbackShake(fallbackDuration);
    while (entry && !entry->IsComplete()) co_await NextFrame();
}

Routine HatchCeremonyScreen::FallbackShake(float duration) {
    if (!eggSpineContainer) co_return;
    auto swing = [&](float t) {
        const float angle = std::sin(FallbackSwing * t * duration) * fallbackShakeIntensity * (1 + t) * (1 - 0.3f * t);
        eggSpineContainer->gameObject->SetLocalRotation(Quat::Euler({0, 0, angle}));
    };
    co_await TweenSteps(duration, swing);
    eggSpineContainer->gameObject->SetLocalRotation({});
}

Routine HatchCeremonyScreen::Flash(float from, float to) {
    if (!flashOverlay) co_return;
    auto fade = [=, this](float t) { flashOverlay->alpha = Lerp(from, to, Clamp01(t)); };
    co_await TweenSteps(flashDuration / 2, fade);
    flashOverlay->alpha = to;
}

Routine HatchCeremonyScreen::RevealPet() {
    if (!petSpineContainer) co_return;
    SetShown(petSpineContainer, true);
    _petView = (new GameObject("Pet", petSpineContainer->gameObject))->AddComponent<SpinePetViewUI>();
    const float scale = _args.Pet->spineScaleUI;
    _petView->gameObject->SetLocalScale({scale, scale, scale});
    _petView->Init(_args.Pet.get());
    _petView->Celebrate();
    PopUp(petNameText);
    if (stage) AnimHelper::ScaleTo(this, stage->gameObject, {1, 1, 1}, petScaleRevealDuration, Ease::OutCubic);
    const Vec3 size = petSpineContainer->gameObject->LocalScale();
    auto pop = [&](float t) { petSpineContainer->gameObject->SetLocalScale(size * Ease::OutBack(Clamp01(t))); };
    co_await TweenSteps(petScaleRevealDuration, pop);
}
