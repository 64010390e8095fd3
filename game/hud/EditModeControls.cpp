#include "game/hud/EditModeControls.h"
#include "engine/base/time.h"
#include "engine/storage/storage.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Swing.h"
#include "game/core/calls.h"
#include "game/economy/PlaceableInventory.h"
#include "game/editmode/EditModeManager.h"
#include "game/hud/PlaceableHUDPanel.h"
#include "game/hud/PlaceableSlotUI.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"

namespace {
constexpr const char *HasPlacedKey = "EditMode_Placed", *HasDrawnKey = "EditMode_Drawn";
constexpr float TapsPerSecond = 1.2f, TapDepth = 0.18f;   // the hand shrinks by this part
constexpr float WideHole = 5, HoleInSight = 18;           // units: wide enough for a bridge, and near enough to show the hint
constexpr float DrawingPart = 0.7f;                       // part of drawTime; then the hand rests at the end
}

COMPONENT(EditModeControls)
void EditModeControls::Describe(Fields& f) {
    FIELDS(cancelButton, timeRing, timeColor, lateColor, lateTime, tickSound, tapHand, drawHint, drawHand, drawnLine, tapHandTime, drawTime);
}

void EditModeControls::OnEnable() {
    _heard.Add(cancelButton->onClick, this, &EditModeControls::OnCancelClicked);
    if (auto* owned = PlaceableInventory::OfPlayer.get()) _heard.Add(owned->OnPlaceableChanged, this, &EditModeControls::OnPlaceableChanged);
    _heard.Add(EditModeManager::OnPlaced, this, &EditModeControls::OnPlaced);
    _hasPlaced = Preferences::GetInt(HasPlacedKey);
    _hasDrawn = Preferences::GetInt(HasDrawnKey);
}

void EditModeControls::OnPlaceableChanged(const std::string&, int, int change) { if (change > 0) _tapHandUntil = Time::time + tapHandTime; }

bool EditModeControls::IsTimeToPlace() const {
    if (Time::time < _tapHandUntil) return true;
    IRun* run = IRun::Current();
    LevelGenerator* level = LevelGenerator::Instance.get();
    if (!run || !level) return false;
    return std::ranges::any_of(level->SpawnedSegments(), [&](auto& spawned) {
        return spawned.segment && std::ranges::any_of(spawned.segment->gaps, [&](const GapData& gap) {
            const float ahead = spawned.segment->gameObject->ToWorld({gap.Left(), 0, 0}).x - run->PlayerTargetX;
            const auto isInGap = [&](const PlatformData& platform) { return gap.ContainsX(platform.localPosition.x); };
            return gap.Width() >= WideHole && ahead > 0 && ahead < HoleInSight && std::ranges::none_of(spawned.segment->platforms, isInGap);
        });
    });
}

void EditModeControls::OnCancelClicked() { if (EditModeManager::Instance) EditModeManager::Instance->CancelEditing(); }

static void Remember(const char* key, bool& isKnown) { if (!std::exchange(isKnown, true)) Preferences::SetInt(key, 1); }

void EditModeControls::OnPlaced(float length) {
    Remember(HasPlacedKey, _hasPlaced);
    if (length > EditModeManager::Instance->Settings().minPlatformWidth) Remember(HasDrawnKey, _hasDrawn);   // a mere tap places the shortest one
}

void EditModeControls::Update() {
    auto* mode = EditModeManager::Instance.get();
    const bool edits = mode && mode->IsActive();
    const bool draws = edits && mode->Preview()->SupportsStretch();
    cancelButton->gameObject->SetActive(edits);
    tapHand->SetActive(!edits && !_hasPlaced && GetComponent<PlaceableHUDPanel>()->HasUsableSlot() && IsTimeToPlace());
    drawHint->gameObject->SetActive(edits && !(draws ? _hasDrawn : _hasPlaced) && !mode->IsAiming());
    if (edits) ShowTimeLeft(*mode);
    if (tapHand->ActiveSelf()) ShowHowToTap();
    if (drawHint->gameObject->ActiveSelf()) ShowHowToDraw(draws);
}

void EditModeControls::ShowTimeLeft(const EditModeManager& mode) {
    bool late = mode.EditTimeRemaining() <= lateTime;
    timeRing->fillAmount = 1 - mode.EditTimeProgress01();
    timeRing->color = late ? lateColor : timeColor;
    int seconds = int(mode.EditTimeRemaining());
    if (std::exchange(_secondsLeft, seconds) != seconds && late) PlaySfx(tickSound.get());
}

void EditModeControls::ShowHowToTap() {
    float size = 1 - TapDepth * Swing(Time::unscaledTime * TapsPerSecond * 2 * Pi);
    tapHand->SetLocalScale({size, size, 1});
}

// For things that don't stretch, the hand only points at a place.
void EditModeControls::ShowHowToDraw(bool draws) {
    float there = std::min(1.f, float(std::fmod(Time::unscaledTime / drawTime, 1.)) / DrawingPart);
    drawnLine->gameObject->SetActive(draws);
    drawnLine->fillAmount = there;
    drawHand->SetAnchoredPosition({(draws ? there : 0.5f) * drawHint->LocalRect().width, 0});
}
