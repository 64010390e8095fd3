#include "game/editmode/EditModeManager.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/platform/screen.h"
#include "engine/ui/pointer.h"
#include "game/camera/CameraManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/ITutorial.h"
#include "game/core/Note.h"
#include "game/core/ServiceLocator.h"
#include "game/core/TimeManager.h"
#include "game/core/Tween.h"
#include "game/core/ViewEdges.h"
#include "game/core/calls.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"
#include "game/run/GameplayManager.h"

namespace {
constexpr const char* TimeFactor = "EditMode";
constexpr float InputCooldownDuration = 0.2f;             // seconds of real time
constexpr float SlowestTime = 0.05f;
constexpr float SpeedUpDuration = 0.25f;                  // real seconds until time runs as usual again
constexpr float OnTheRoad = 0.02f;                        // units above the road's line
}

COMPONENT(EditModeManager)
void EditModeManager::Describe(Fields& f) {
    FIELDS(settings);
    SHOW(_isActive, _selectedPlacementId);
}

void EditModeManager::Awake() {
    Instance = this;
    if (!settings) {
        Logger::LogError("[EditMode] EditModeSettings is null. Edit mode disabled.", Tags::System);
        return SetEnabled(false);
    }
    _timeout.emplace(*settings);
    _grid.emplace(*settings, gameObject);
    _preview.emplace(*this);
    _placement.emplace(*this);
    _credits.OnChanged.Add(this, &EditModeManager::RelayCredits);
    if (IRun* run = IRun::Current()) run->Events.OnGameStarted.Add(this, &EditModeManager::ResetRunCounter);
}

void EditModeManager::OnDisable() {
    if (_isActive) Leave();
    StopRoutine(_speedingUp);
    if (auto* time = TimeManager::Instance.get()) time->RemoveTimeFactor(TimeFactor);
}
void EditModeManager::OnDestroy() { if (_preview) _preview->Cleanup(); }

// ---- what is selected ----

PlaceableItemSO* EditModeManager::GetSelectedItem() const {
    auto* catalog = Catalog();
    return catalog && !_selectedPlacementId.empty() ? catalog->GetById(_selectedPlacementId) : nullptr;
}

const Template* EditModeManager::GetPrefabForSelected() const {
    auto* item = GetSelectedItem();
    return item && item->prefab ? item->prefab.get() : settings ? settings->platformPrefab.get() : nullptr;
}

std::vector<PlaceableItemSO*> EditModeManager::GetAllPlaceableItems() const { return Catalog() ? Catalog()->GetAll() : std::vector<PlaceableItemSO*>(); }

void EditModeManager::SetSelectedPlacementId(const std::string& id) {
    _selectedPlacementId = id;
    if (!_isActive) return;                               // the HUD selects nothing at the end, when a finger may still draw
    _finger.reset();
    _preview->Recreate();
}

EditModeManager::Requirement EditModeManager::GetPlacementRequirement(const Template* prefab) const {
    if (!prefab) return {};
    if (auto own = prefab->Get<PlatformFragmentRequirement>())
        return {own->fragmentItemId.empty() ? _selectedPlacementId : own->fragmentItemId, own->requiredFragmentCount};
    return {_selectedPlacementId, _selectedPlacementId.empty() ? 0 : 1};
}

void EditModeManager::RelayCredits(const std::string& id, int amount) {
    OnRemainingPlacementsChanged(_credits.RemainingPlacements());
    OnPlacementCreditsChanged(id, amount);
}

// ---- entering and leaving ----

float EditModeManager::SlowTime() const { return Clamp(settings->editModeTimeScale, SlowestTime, 1.f); }

// Otherwise nothing placed would help, and a fall moves the camera.
bool EditModeManager::IsPlaying() const {
    auto* run = GameplayManager::Instance.get();
    return run && run->IsPlayerOnRoad();
}

// A hack, a tip or a pause has stopped time: touches belong to it.
bool EditModeManager::IsHeld() const { return TimeManager::Instance && TimeManager::Instance->IsPaused(); }

bool EditModeManager::CanEnter() const {
    if (!IsPlaying() || IsHeld() || EditModePreviewController::HasToWait(GetPrefabForSelected())) return false;
    Requirement needs = GetPlacementRequirement(GetPrefabForSelected());
    if (needs.placementId.empty() || needs.needed <= 0 || GetTotalAvailableCredits(needs.placementId) > 0) return true;
    Note(Tags::Player, "[EditMode] Cannot enter: no credits for '{0}'", needs.placementId);
    return false;
}

void EditModeManager::EnterEditMode() {
    if (!Enabled() || _isActive || !CanEnter()) return;
    _isActive = true;
    _finger.reset();
    _way = 0;
    IRun* run = IRun::Current();
    run->IsEdited = true;
    StopRoutine(_speedingUp);
    if (auto* time = TimeManager::Instance.get(); time && settings->slowDownInEditMode) time->SetTimeFactor(TimeFactor, SlowTime());
    _grid->Show(run->GetPlayer() ? run->GetPlayer()->GetBodyCenter() : Vec3());
    if (auto* cameras = CameraManager::Instance.get()) cameras->SetEditZoom(true);
    _timeout->Reset();
    _preview->Enter();
    PlaySfx(settings->enterSound.get());
    OnEditModeStateChanged(true);
}

void EditModeManager::Leave() {
    _preview->Cleanup();
    _grid->Hide();
    _isActive = false;
    _speedingUp = StartRoutine(SpeedUp());
    _inputCooldownRemaining = InputCooldownDuration;
    if (auto* cameras = CameraManager::Instance.get()) cameras->SetEditZoom(false);
    OnEditModeStateChanged(false);
}

// Gradually, as the player has to get back into the run.
Routine EditModeManager::SpeedUp() {
    Ref<TimeManager> time = TimeManager::Instance;
    if (!time || !settings->slowDownInEditMode) co_return;
    auto step = [&](float part) { time->SetTimeFactor(TimeFactor, Lerp(SlowTime(), 1.f, Clamp01(part))); };
    co_await TweenSteps(SpeedUpDuration, step);
    time->RemoveTimeFactor(TimeFactor);
}

void EditModeManager::CancelEditing() {
    if (!_isActive) return;
    PlaySfx(settings->leaveSound.get());
    Leave();
}

void EditModeManager::ExitEditMode(bool confirmPlacement) {
    if (!_isActive) return;
    if (confirmPlacement && _preview->IsPlacementValid()) ConfirmPlacement();
    else Leave();
}

void EditModeManager::ConfirmPlacement() {
    if (!_preview->IsPlacementValid() || !_placement->ConfirmPlacement(*_preview)) {
        PlaySfx(settings->refuseSound.get());
        return _preview->Recreate();
    }
    Leave();
}

void EditModeManager::RunOut() {
    if (settings->consumeCreditsOnTimeout) _credits.ConsumeForTimeout(std::string(_selectedPlacementId));
    OnEditTimeoutExpired();
    PlaySfx(settings->refuseSound.get());                 // unlike a cancel, it cost something
    if (_isActive) Leave();
}

// ---- the frame ----

void EditModeManager::Update() {
    IRun* run = IRun::Current();
    if (_inputCooldownRemaining > 0) _inputCooldownRemaining -= Time::unscaledDeltaTime;
    const bool isDrawing = _isActive || LetFingerFinish();
    if (run) run->IsEdited = isDrawing || IsInputCooldownActive();
    if (!_isActive) return;

    // the run is over, or has to wait
    if (!IsPlaying() && !(run && run->State == GameplayState::Paused)) return Leave();
    if (auto* lessons = ServiceLocator::Get<ITutorial>(); lessons && lessons->IsShowingTip()) return Leave();   // the tip waits for a swipe of the character
    if (IsHeld()) return _finger.reset();

    if (_timeout->Tick()) return RunOut();
    if (_timeout->IsLimited()) OnEditTimeoutTick(_timeout->TimeRemaining());
    if (WorldMoves()) _way += WorldStep();
    HandlePointer();
}

void EditModeManager::HandlePointer() {
    const Touch* finger = ChooseFinger();
    _pointer = finger ? finger->position : Input::PointerPosition();
    const bool onRoad = !Pointers::IsOverUI(_pointer), isHeld = finger && !finger->up;
    if (finger && finger->down) _preview->Press();
    _preview->Tick(isHeld);
    _grid->Tick(_way);
    bool aims = finger && _preview->Instance();
    _grid->Mark(aims ? std::optional(_preview->DragEnd()) : std::nullopt, _preview->IsPlacementValid() ? settings->validColor : settings->invalidColor);

    if (finger && !isHeld) {
        _finger.reset();
        if (onRoad && !finger->lost) ConfirmPlacement();
        else _preview->Recreate();
    } else if (Input::MouseUp(MouseButton::Right) || Input::KeyDown("Escape")) CancelEditing();
}

// The newest finger on the road draws, unless another one has begun to: so a resting thumb hinders nobody, and spoils nothing.
const Touch* EditModeManager::ChooseFinger() {
    const Touch* finger = nullptr;
    auto hasDrawn = [](const Touch& t) { return Length(t.position - t.start) > Pointers::DragDistance(); };
    for (const Touch& touch : Input::Touches()) {
        if (finger && finger->up) break;
        const bool takesOver = touch.down && !(finger && hasDrawn(*finger)) && !Pointers::IsOverUI(touch.start);
        if (takesOver) _finger = touch.id;
        if (touch.id == _finger) finger = &touch;
    }
    return finger;
}

// The edit mode may end under the finger that draws: lifting it is no swipe. Others play on. Returns false once it has finished.
bool EditModeManager::LetFingerFinish() {
    const auto touches = Input::Touches();
    const auto finger = std::ranges::find_if(touches, [this](const Touch& t) { return t.id == _finger && !t.down; });
    const bool isDown = finger != touches.end(), isLifted = isDown && finger->up;
    if (!isDown || isLifted) _finger.reset();
    return isLifted || (isDown && touches.size() == 1);
}

// ---- where the finger points ----

std::optional<Vec3> EditModeManager::PointerWorldPosition() const {
    Camera* camera = RunCamera();
    if (!camera) return std::nullopt;
    Vec2 pointer = _pointer;
    if (camera->mirrored) pointer.x = float(Screen::width) - pointer.x;
    Vec3 place = camera->ScreenToWorld({pointer.x, pointer.y, std::abs(camera->gameObject->Position().z)});
    return Vec3{place.x, place.y, 0};
}

Vec3 EditModeManager::SnapToGrid(Vec3 place) const {
    if (!settings || !settings->snapToGrid || settings->gridSize <= 0.001f) return place;
    float cell = settings->gridSize;
    return {float(RoundHalfEven(place.x / cell)) * cell, float(RoundHalfEven(place.y / cell)) * cell, place.z};
}

// Snaps to the grid, which scrolls with the road, and to the road or a deck, whichever is nearer. A finger in the ground means the road.
EditModeManager::Target EditModeManager::Aim(Vec3 place, bool alongRoad) const {
    Vec3 snapped = SnapToGrid({place.x + _way, place.y, place.z});
    snapped.x -= _way;
    auto* level = LevelGenerator::Instance.get();
    auto* segment = level ? level->GetSegmentForPosition(snapped) : nullptr;
    if (!segment) return {snapped};
    const float reach = settings->roadReach, road = segment->GetFootingY(snapped.x);
    const bool overGround = !segment->IsInGap(segment->gameObject->ToLocal(snapped).x);
    const float below = alongRoad || overGround ? Infinity : reach;
    std::optional<float> surface;
    if (place.y <= road + reach && place.y >= road - below) surface = road;
    std::array<RayHit, 4> decks;
    const int count = Raycast({snapped.x, place.y + reach}, {0, -1}, 2 * reach, LayerMask{"Platform"}, decks);
    for (const RayHit& deck : std::span(decks).first(size_t(count)))
        if (!surface || std::abs(deck.point.y - place.y) < std::abs(*surface - place.y)) surface = deck.point.y;
    return surface ? Target{{snapped.x, *surface + OnTheRoad, snapped.z}, true} : Target{snapped};
}
