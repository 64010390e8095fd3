#include "game/hud/HUDPetModule.h"
#include "engine/base/time.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/rect.h"
#include "game/core/Pulse.h"
#include "game/core/calls.h"
#include "game/pet/PetController.h"
#include "game/pet/PetView.h"
#include "game/ui/UIAnimator.h"

static constexpr float Charged = 0.999f;

COMPONENT(HUDPetModule)
void HUDPetModule::Describe(Fields& f) {
    FIELDS(barRoot, readyIcon, fillImage, petIcon, legacySlider, smooth, flashOnFull, fullColor, lerpSpeed, pulseScale, pulseDuration, pulseLoops, ctaPulseScale, ctaPulseDuration, readySfx);
    SHOW(_target, _wasFull);
}

void HUDPetModule::Awake() {
    if (fillImage) _fill = fillImage;
    else if (legacySlider) {
        legacySlider->SetRange(0, 1);
        if (legacySlider->fillRect) _fill = legacySlider->fillRect->GetComponent<Image>();
    }
    if (_fill) _defaultColor = _fill->color;
    if (!barRoot && legacySlider) barRoot = RectTransform::Of(legacySlider->gameObject);
    if (!barRoot && fillImage) barRoot = RectTransform::Of(fillImage->gameObject->Parent());
    if (barRoot) _defaultScale = barRoot->gameObject->LocalScale();
    ShowCharge(1);                                        // empty until there is a pet
}

void HUDPetModule::TryAttachPet() {
    PetController* pet = PetController::Instance.get();
    if (!pet || pet == _petController.get()) return;
    Cleanup();
    _petController = pet;
    _heard.Add(pet->OnChargeChanged, this, &HUDPetModule::OnChargeChanged);
    _heard.Add(pet->OnSpecialStarted, this, &HUDPetModule::OnSpecialStarted);
    _heard.Add(pet->OnSpecialFinished, this, &HUDPetModule::OnSpecialFinished);

    if (petIcon && pet->View()) petIcon->sprite = pet->View()->GetEvolutionIcon();
    OnChargeChanged(pet->GetChargeNormalized());          // the charge is kept from the last level
    ShowCharge(1);
}

void HUDPetModule::Cleanup() {
    _heard.Clear();
    SetFull(false);
    _petController = nullptr;
}

// ---- the pet's events ----

void HUDPetModule::OnChargeChanged(float value01) {
    if (!fillImage && !legacySlider) return;
    const bool full = value01 >= Charged;
    if (full != _wasFull) {
        SetFull(full);
        if (full) PlaySfx(readySfx.get());
    }
    _from = Lerp(_from, _target, _way);
    _target = Clamp01(value01);
    ShowCharge(smooth ? 0 : 1);
}

void HUDPetModule::OnSpecialFinished() { SetFull(false); }

void HUDPetModule::Update() { if (_way < 1) ShowCharge(std::min(1.f, _way + Time::unscaledDeltaTime * lerpSpeed)); }

void HUDPetModule::ShowCharge(float way) {
    _way = way;
    const float charge = Lerp(_from, _target, _way);
    if (fillImage) fillImage->fillAmount = charge;
    else if (legacySlider) legacySlider->SetValue(charge);
}

// ---- fully charged ----

void HUDPetModule::SetFull(bool full) {
    _wasFull = full;
    const bool flashes = full && flashOnFull;
    if (_fill) _fill->color = flashes ? fullColor : _defaultColor;
    StopRoutine(_barPulse);
    if (barRoot) barRoot->gameObject->SetLocalScale(_defaultScale);
    if (flashes) _barPulse = StartRoutine(PulseBar());
    ShowCTA(full);
}

void HUDPetModule::ShowCTA(bool shown) {
    StopRoutine(_iconPulse);
    if (!readyIcon) return;
    readyIcon->gameObject->SetLocalScale({1, 1, 1});
    readyIcon->gameObject->SetActive(shown);
    if (shown) _iconPulse = StartRoutine(PulseIcon());
}

Routine HUDPetModule::PulseBar() {
    for (int i = 0; barRoot && i < std::max(1, pulseLoops); i++) co_await UIAnimator::AnimatePunch(barRoot, pulseScale, 2 * pulseDuration);
}
Routine HUDPetModule::PulseIcon() {
    while (readyIcon) co_await UIAnimator::AnimatePunch(readyIcon, ctaPulseScale, 2 * std::max(ctaPulseDuration, ShortestHalf));
}
