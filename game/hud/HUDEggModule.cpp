#include "game/hud/HUDEggModule.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"

static constexpr float Close = 0.001f;

COMPONENT(HUDEggModule)
void HUDEggModule::Describe(Fields& f) {
    FIELDS(barRoot, fillImage, eggIcon, progressText, readyGlow, readySfx, shakeAngle, shakesPerSecond, smooth, lerpSpeed);
    SHOW(_displayedFill);
}

void HUDEggModule::Initialize() {
    auto* player = PlayerManager::Instance.get();
    const EggDefinitionSO* egg = player && player->HasActiveEgg() ? player->FindEggDefinition(player->SelectedEggId()) : nullptr;
    _active = egg;
    (barRoot ? barRoot.get() : gameObject)->SetActive(_active);
    if (!_active) return;
    const OwnedEggEntry* owned = player->PetProgress().GetEgg(egg->eggId);
    _baseProgress = owned ? owned->progress : 0;
    _requiredValue = egg->Tier().hatchDistance > 0 ? egg->Tier().hatchDistance : 1;
    if (eggIcon && egg->eggIcon) eggIcon->sprite = egg->eggIcon;
    _displayedFill = _baseProgress / _requiredValue;
    _displayedMetres = -1;
    _distance = 0;
    _isReady = false;
    if (readyGlow) readyGlow->SetActive(false);
    if (eggIcon) eggIcon->gameObject->SetLocalRotation({});
    Show();
}

void HUDEggModule::Update() { if (_active) Show(); }

void HUDEggModule::Show() {
    auto* run = GameplayManager::Instance.get();
    if (run) _distance = std::max(_distance, run->GameplayDistance());   // GameplayDistance is 0 again during the level's ending
    const float progress = std::min(_requiredValue, _baseProgress + _distance);
    const float target = progress / _requiredValue;
    _displayedFill += (target - _displayedFill) * Clamp01(Time::unscaledDeltaTime * lerpSpeed);
    if (!smooth || std::abs(target - _displayedFill) < Close) _displayedFill = target;
    if (fillImage) fillImage->fillAmount = _displayedFill;
    const int metres = RoundHalfEven(progress);
    if (progressText && metres != std::exchange(_displayedMetres, metres)) progressText->text = Format("{0}/{1}m", metres, RoundHalfEven(_requiredValue));
    if (progress >= _requiredValue) ShowReady();
}

void HUDEggModule::ShowReady() {
    if (eggIcon) eggIcon->gameObject->SetLocalRotation(Quat::Angle(shakeAngle * float(std::sin(Time::unscaledTime * shakesPerSecond * 2 * Pi))));
    if (std::exchange(_isReady, true)) return;
    if (readyGlow) readyGlow->SetActive(true);
    if (progressText && !progressText->key.empty()) progressText->text.clear();   // now its key is shown
    PlaySfx(readySfx.get());
}
