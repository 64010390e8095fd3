#include "game/editmode/EditModePreviewController.h"
#include "engine/physics/physics.h"
#include "engine/text/worldtext.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/editmode/EditModeManager.h"
#include "game/placeables/PlaceablePortal.h"
#include "game/platforms/BouncePlatform.h"
#include "game/platforms/TeleportPlatform.h"

namespace {
constexpr float RoomFrom = 0.2f, RoomHeight = 0.3f;       // units above the surface. Lower down, a bridge may lie on the road or overlap it
constexpr int InFront = 30;
}

// ---- what is to be placed ----

bool EditModePreviewController::IsTeleport(const Template* prefab) { return prefab && prefab->Get<TeleportPlatform>(); }
bool EditModePreviewController::HasToWait(const Template* prefab) { return TeleportPlatform::IsCarrying() && IsTeleport(prefab); }

bool EditModePreviewController::IsStretchable(const Template* prefab) {
    if (!prefab) return true;
    if (IsTeleport(prefab) || ToLower(prefab->name).find("tramp") != std::string::npos) return false;
    const GameObject* model = prefab->Prototype();
    return !model->GetComponentInChildren<Trampoline>(true) && !model->GetComponentInChildren<TrampolinePlatform>(true)
        && !model->GetComponentInChildren<PlaceablePortal>(true);
}

void EditModePreviewController::Enter() {
    _supportsStretch = IsStretchable(_manager.GetPrefabForSelected());
    if (!_supportsStretch) Create();                      // a stretchable one is created at the first press
}

void EditModePreviewController::Cleanup() {
    if (_instance) Destroy(_instance.get());
    _instance = nullptr;
    _isDragging = false;
    _currentLength = 0;
    _lastDisplayedCost = -1;
}

// Only a picture and a collider: a copy of the thing itself would already affect the level.
void EditModePreviewController::Create() {
    Cleanup();
    const Template* prefab = _manager.GetPrefabForSelected();
    if (!prefab) return;
    _instance = new GameObject("PlatformPreview");
    _room = _instance->AddComponent<BoxCollider>();
    _room->isTrigger = true;
    _room->SetEnabled(false);                             // only used for overlap tests
    _room->offset = {0, RoomFrom + RoomHeight / 2};

    const GameObject* model = prefab->Prototype();
    auto face = model->GetComponentInChildren<SpriteRenderer>(true);
    auto box = model->GetComponentInChildren<BoxCollider>(true);
    _currentLength = box ? box->size.x : face ? face->LocalBounds().width : 1;
    _room->size = {_currentLength, RoomHeight};
    _foot = box && !_supportsStretch ? std::max(0.f, box->size.y / 2 - box->offset.y) : 0;
    if (!_supportsStretch || !face) return;

    _picture = _instance->AddComponent<SpriteRenderer>();
    _picture->sprite = face->sprite;
    _picture->drawMode = face->drawMode == SpriteDrawMode::Simple ? SpriteDrawMode::Tiled : face->drawMode;
    _picture->size = {_currentLength, face->LocalBounds().height};
    _picture->sortingLayer = "Foreground";
    _picture->order = InFront;

    if (!_manager.Settings().showCostLabel) return;
    auto* label = new GameObject("CostLabel", _instance.get());
    _costLabel = label->AddComponent<WorldText>();
    _costLabel->font = _manager.Settings().costLabelFont;
    _costLabel->size = _manager.Settings().costLabelFontSize;
    _costLabel->bold = true;
    _costLabel->sortingLayer = "UI";
}

// ---- the finger ----

void EditModePreviewController::Press() {
    auto pointer = _manager.PointerWorldPosition();
    if (!pointer || !_supportsStretch || !_manager.Settings().enableStretchPlacement) return;
    if (!_instance) Create();
    _isDragging = true;
    auto start = _manager.Aim(*pointer);
    _dragStart = _dragEnd = start.place;
    _finger = _grip = *pointer;
    _way = _manager.Way();
    _beganOnRoad = start.onRoad;
}

// The preview lies on the road and scrolls with it.
void EditModePreviewController::Tick(bool held) {
    if (!_instance) return;
    float step = _manager.Way() - std::exchange(_way, _manager.Way());   // 0 in the frame of the press
    _dragStart.x -= step;
    _dragEnd.x -= step;
    auto pointer = _manager.PointerWorldPosition();
    _grip.x -= step;
    if (pointer && (held || !_supportsStretch)) {
        // While the finger rests, the dragged end scrolls with the road, or the bridge would grow by itself.
        _grip = _supportsStretch ? _grip + *pointer - _finger : *pointer;
        _finger = *pointer;
        auto target = _manager.Aim(_grip, _isDragging && _beganOnRoad);
        _dragEnd = target.place;
        _endsOnRoad = target.onRoad;
        if (target.onRoad) _dragEnd.y += _foot;
    }
    if (_supportsStretch) ApplyStretch();
    else _instance->SetPosition(_dragEnd);
    Validate();
    if (_picture) _picture->color = Tint();
    ShowCost();
}

void EditModePreviewController::ApplyStretch() {
    const EditModeSettings& settings = _manager.Settings();
    Vec2 way = (_dragEnd - _dragStart).xy();
    if (way.x < 0) way = way * -1;                        // drawn backwards, its upper side still has to point up
    _currentLength = Clamp(Length(way), settings.minPlatformWidth, settings.maxPlatformWidth);
    _instance->SetPosition((_dragStart + _dragEnd) / 2);
    _instance->SetRotation(Quat::Angle(AngleOf(way)));
    if (_picture) _picture->size.x = _currentLength;
    _room->size.x = _currentLength;
}

// ---- can it stand there? ----

int EditModePreviewController::CurrentCost() const { return _currentLength > 0 ? _manager.Settings().CalculatePlaceableCost(_currentLength) : 1; }

void EditModePreviewController::Validate() {
    const EditModeSettings& settings = _manager.Settings();
    Ref<Collider> found[1];
    LayerMask blocking = settings.blockMask;
    // Between two heights of the road, the edge of the higher one may rise out of a bridge: the player gets over it.
    if (_isDragging && _beganOnRoad && _endsOnRoad) blocking.bits &= ~LayerMask{"Ground"}.bits;
    _hasCollision = Overlap(*_room, blocking, found) > 0;

    bool isTeleport = IsTeleport(_manager.GetPrefabForSelected());
    auto* player = IRun::Current() ? IRun::Current()->GetPlayer() : nullptr;
    _isTeleportValid = !isTeleport || !player || (!TeleportPlatform::IsCarrying() && _instance->Position().x > player->SceneObject()->Position().x + settings.teleportMinDestinationOffset);

    const std::string& id = _manager.SelectedPlacementId();
    _hasEnoughCredits = isTeleport || id.empty() || _manager.GetTotalAvailableCredits(id) >= CurrentCost();
}

Color EditModePreviewController::Tint() const {
    if (!IsPlacementValid()) return _manager.Settings().invalidColor;
    auto* item = _manager.GetSelectedItem();
    return item && item->previewTint.a > 0 ? item->previewTint : _manager.Settings().validColor;
}

void EditModePreviewController::ShowCost() {
    if (!_costLabel) return;
    const EditModeSettings& settings = _manager.Settings();
    _costLabel->gameObject->SetActive(_isDragging);
    _costLabel->gameObject->SetPosition(_dragEnd + Vec3(settings.costLabelOffset));
    _costLabel->gameObject->SetRotation({});
    _costLabel->color = _hasEnoughCredits ? settings.costLabelValidColor : settings.costLabelInvalidColor;
    if (std::exchange(_lastDisplayedCost, CurrentCost()) != CurrentCost()) _costLabel->text = std::to_string(CurrentCost());
}
