// Turns a valid preview into things in the level, and takes what they cost.
#pragma once
#include "engine/scene/object.h"

class EditModeManager;
class EditModePreviewController;

class EditModePlacementController {
public:
    explicit EditModePlacementController(EditModeManager& manager) : _manager(manager) {}
    bool ConfirmPlacement(const EditModePreviewController& preview);   // false: refused, and the mode goes on
private:
    bool TryConsumeCredits(int cost, const Template& prefab);
    void SetupPlacedObject(GameObject& object, float rightEnd);

    EditModeManager& _manager;
};
