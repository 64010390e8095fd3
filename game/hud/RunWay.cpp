#include "game/hud/RunWay.h"
#include "engine/ui/image.h"
#include "game/core/RunResult.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/hud/NextGoal.h"
#include "game/pet/SpinePetViewUI.h"
#include "game/player/SpineCharacterViewUI.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/UIAnimator.h"

namespace {
constexpr float BeyondRecord = 0.25f;                     // part of the distance by which the road continues after a new record
constexpr float GoalPunchScale = 1.2f, GoalPunchDuration = 0.35f;
}

COMPONENT(RunWay)
void RunWay::Describe(Fields& f) {
    FIELDS(road, runner, doneLine, characterView, petView, gate, recordFlag, eggIcon, cheer, cheerSound, goalGap, flagReach, eggReach);
}

void RunWay::Show(const RunResult& run, const NextGoal& goal) {
    _isProud = run.level.completed || run.IsRecord();
    ShowRunner();
    ShowGoals(run, goal);
    GoTo(0);
}

void RunWay::ShowRunner() {
    auto* player = PlayerManager::Instance.get();
    if (!player) return;
    if (const CharacterData* character = player->GetSelectedCharacterData(); character && characterView) {
        CharacterAssetLoader::Load(character);
        characterView->Initialize(character);
        characterView->SetSkin(player->SelectedCharacterSkin());
        characterView->StopIdleCycle();                   // else the idle cycle would replace the run animation
    }
    const PetData* pet = player->GetSelectedPetData();
    if (!pet || !petView) return;
    petView->Init(pet);
    if (const SkinData* skin = player->SelectedPetSkin()) petView->SetSkin(skin);   // a pet may have none
    petView->PlayRun();
}

// ---- the goals ----

void RunWay::ShowGoals(const RunResult& run, const NextGoal& goal) {
    const bool hasGate = run.level.completed || run.metresToGate;
    const float toGoal = run.metresToGate ? float(*run.metresToGate) : std::max(0.f, run.recordBefore - run.distance);
    const float length = std::max(1.f, run.IsRecord() ? run.distance * (1 + BeyondRecord) : run.distance + toGoal);
    auto placeOf = [&](float metres) { return road->Width() * metres / length; };

    // The runner always stops visibly before a goal that he missed.
    _end = run.metresToGate || toGoal > 0 ? std::min(placeOf(run.distance), road->Width() - goalGap) : placeOf(run.distance);
    _recordPlace = placeOf(run.recordBefore);
    const auto* player = PlayerManager::Instance.get();
    const EggDefinitionSO* egg = player ? player->FindEggDefinition(player->SelectedEggId()) : nullptr;
    _rollsEgg = egg && player->MetresToHatch() == 0.f;
    const bool hatchesAhead = goal.kind == GoalKind::Hatch && goal.metres < toGoal;

    gate->gameObject->SetActive(hasGate);
    recordFlag->gameObject->SetActive(run.recordBefore > 0 || run.IsRecord());
    eggIcon->gameObject->SetActive(_rollsEgg || hatchesAhead);
    if (egg) eggIcon->sprite = egg->eggIcon;
    Place(gate, road->Width());
    if (hatchesAhead) Place(eggIcon->Transform(), std::max(placeOf(run.distance + goal.metres), _end + eggReach));
    _nextGoal = goal.IsEgg() && eggIcon->gameObject->ActiveSelf() ? eggIcon->Transform() : hasGate ? gate.get() : recordFlag.get();
}

void RunWay::Place(const Ref<RectTransform>& mark, float x) { mark->SetAnchoredPosition({x, mark->AnchoredPosition().y}); }

// ---- the runner ----

void RunWay::GoTo(float part) {
    const float x = _end * part;
    Place(runner, x);
    Place(doneLine, x);
    Place(recordFlag, std::max(_recordPlace, _isProud ? x + flagReach : 0));   // he pushes the flag along when he passes it
    if (!_rollsEgg) return;
    Place(eggIcon->Transform(), x - eggReach);
    eggIcon->gameObject->SetLocalRotation(Quat::Angle((_end - x) / (eggIcon->Transform()->Height() / 2) * 180 / Pi));
}

void RunWay::Arrive() {
    GoTo(1);
    if (_isProud) {
        characterView->Celebrate();
        petView->Celebrate();
        cheer->SetActive(true);
        PlaySfx(cheerSound.get());
    } else {
        characterView->CatchBreath();
        petView->PlayIdle();
    }
    StartRoutine(UIAnimator::AnimatePunch(_nextGoal, GoalPunchScale, GoalPunchDuration));
}
