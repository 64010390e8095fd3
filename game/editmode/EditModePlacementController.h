// Creates the object that a valid preview shows, and pays for it.
#pragma once
#include "engine/scene/object.h"

class EditModeManager;
class EditModePreviewController;

class EditModePlacementController {
public:
    explicit EditModePlacementController(EditModeManager& manager) : _manager(manager) {}
    bool ConfirmPlacement(const EditModePreviewController& preview);   // returns false if the placement was refused: then the edit mode stays active
private:
    bool TryConsumeCredits(int cost, const Template& prefab);
    void SetupPlacedObject(GameObject& object, float rightEnd);

    EditModeManager& _manager;
};
