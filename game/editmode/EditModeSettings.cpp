#include "game/editmode/EditModeSettings.h"
#include "engine/text/font.h"
#include "game/core/Note.h"
#include "game/core/SoundEventSO.h"
#include "game/economy/PlaceableItemSO.h"

void EditModeSettings::Describe(Fields& f) {
    FIELDS(platformPrefab, blockMask, slowDownInEditMode, editModeTimeScale, enableEditTimeout, editTimeoutDuration, useUnscaledTimeForTimeout,
           consumeCreditsOnTimeout, unitsPerPlaceable, minPlaceableCost, maxPlaceableCost, enableStretchPlacement, minPlatformWidth, maxPlatformWidth,
           snapToGrid, teleportMinDestinationOffset, roadReach, validColor, invalidColor, showCostLabel, costLabelFont, costLabelFontSize,
           costLabelOffset, costLabelValidColor, costLabelInvalidColor, placeEffect, enterSound, leaveSound, refuseSound);
    FIELDS(gridSize, colorScheme, gridMaterial, showGrid, gridLineWidth, gridHalfCells, majorLineEvery, adaptMajorLineToPlatform, fullPlayAreaCoverage,
           gridExtendUp, gridExtendDown, gridExtendLeft, gridExtendRight, autoFitToCamera, cameraPadding, updateGridOnCameraMove, gridUpdateThreshold);
}
ASSET(EditModeSettings)

// While the road scrolls, a length from line to line of the grid is some millionths too long: that doesn't begin another unit.
static constexpr float Rounding = 0.001f;                 // credits

int EditModeSettings::CalculatePlaceableCost(float platformLength) const {
    if (unitsPerPlaceable <= 0) return minPlaceableCost;
    float credits = std::ceil(platformLength / unitsPerPlaceable - Rounding);
    int cost = std::isfinite(credits) ? std::max(int(credits), minPlaceableCost) : minPlaceableCost;
    return maxPlaceableCost > 0 ? std::min(cost, maxPlaceableCost) : cost;
}

void PlatformFragmentRequirement::MigrateTo(const PlaceableItemSO* item) const {
    if (item) Note("", "[PlatformFragmentRequirement] Migrate '{0}' to PlaceableItemSO. Set itemId='{0}' in the PlaceableItemSO asset.", fragmentItemId);
}
void PlatformFragmentRequirement::Describe(Fields& f) { FIELDS(fragmentItemId, requiredFragmentCount, consumeOnPlace, showInsufficientDialog); }
COMPONENT(PlatformFragmentRequirement)
