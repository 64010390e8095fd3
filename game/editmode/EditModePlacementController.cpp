#include "game/editmode/EditModePlacementController.h"
#include "engine/physics/body.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/VfxSpawner.h"
#include "game/editmode/EditModeManager.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/PlatformBase.h"
#include "game/pickups/AutoDespawnOffscreen.h"
#include "game/placeables/PlaceableBase.h"
#include "game/platforms/TeleportPlatform.h"

bool EditModePlacementController::ConfirmPlacement(const EditModePreviewController& preview) {
    const GameObject* shown = preview.Instance();
    const Template* prefab = _manager.GetPrefabForSelected();   // read first, as spending the last unit of an item ends its selection
    PlaceableItemSO* item = _manager.GetSelectedItem();
    if (!shown || !prefab) return true;
    Vec3 position = shown->Position();
    Quat rotation = shown->Rotation();
    float width = preview.SupportsStretch() ? preview.CurrentLength() : 0;

    bool isTeleport = EditModePreviewController::IsTeleport(prefab);
    IPlayerController* player = IRun::Current() ? IRun::Current()->GetPlayer() : nullptr;
    if (isTeleport && !player) {
        Logger::LogWarning("[EditMode] Cannot place teleport: player not found", Tags::System);
        return true;
    }
    int cost = preview.CurrentCost();
    if (!TryConsumeCredits(cost, *prefab)) return false;

    GameObject* object = Instantiate(prefab, isTeleport ? player->GetBodyCenter() : position, rotation);
    object->name = isTeleport ? "TeleportSource" : "PlacedPlatform";
    auto box = object->GetComponentInChildren<BoxCollider>(true);
    if (width > 0) FitPlatform(*object, width, box ? box->size.x : 0);
    if (auto teleport = object->GetComponent<TeleportPlatform>()) {   // it takes the player at once, and creates its own exit
        teleport->exitOffset = (position - object->Position()).xy();
        teleport->UpdateExitPortalPosition();
    }
    SetupPlacedObject(*object, position.x + width / 2);
    if (auto placed = object->GetComponent<PlaceableBase>()) placed->Initialize(item, true);
    for (int i = 0; i < cost; i++) PlayEffect(_manager.Settings().placeEffect.get(), object->ToWorld({width * ((float(i) + 0.5f) / float(cost) - 0.5f), 0}));
    EditModeManager::OnPlaced(width);
    return true;
}

bool EditModePlacementController::TryConsumeCredits(int cost, const Template& prefab) {
    auto requirement = prefab.Get<PlatformFragmentRequirement>();
    return _manager.Credits().TryConsume(std::string(_manager.SelectedPlacementId()), cost, !requirement || requirement->consumeOnPlace);
}

// Attaches it to the segment below its right end, which leaves the screen last.
void EditModePlacementController::SetupPlacedObject(GameObject& object, float rightEnd) {
    ForEachInChildren<Body>(object, [](Body& body) { body.simulated = true; }, true);
    object.GetOrAddComponent<AutoDespawnOffscreen>();
    _manager.Credits().IncrementPlaced();
    auto* level = LevelGenerator::Instance.get();
    if (auto* segment = level ? level->GetSegmentForPosition({rightEnd, object.Position().y}) : nullptr) segment->Adopt(&object);
}
