// How the edit mode slows time, what it places and costs, and how its grid looks. One asset for the run.
#pragma once
#include "engine/draw/sprite.h"
#include "engine/scene/assets.h"

class Font;
class PlaceableItemSO;
class SoundEventSO;

ENUM(GridColorScheme, Blue, Purple, Turquoise)

class EditModeSettings final : public Asset {
public:
    Ref<Template> platformPrefab;                         // placed when no item is selected, or when it has no template
    LayerMask blockMask;                                  // what is solid there leaves no room

    // ---- time ----
    bool slowDownInEditMode = true;
    float editModeTimeScale = 0.25f;                      // 0.05 to 1
    bool enableEditTimeout = true;                        // one stay has a limit,
    float editTimeoutDuration = 10;                       // in seconds
    bool useUnscaledTimeForTimeout = true;                // of real time
    bool consumeCreditsOnTimeout = true;                  // which then costs a unit of the selected item

    // ---- costs ----
    float unitsPerPlaceable = 2;                          // of length that one credit buys
    int minPlaceableCost = 1, maxPlaceableCost = 0;       // of one placement; 0: no upper bound
    int CalculatePlaceableCost(float platformLength) const;

    // ---- placing ----
    bool enableStretchPlacement = true;                   // what can stretch is drawn with a finger
    float minPlatformWidth = 0.5f, maxPlatformWidth = 50;
    bool snapToGrid = true;
    float teleportMinDestinationOffset = 1;               // the exit lies more than that far ahead of the player
    float roadReach = 1.2f;                               // so near to the road's line, it is the road that is meant

    // ---- how it looks and sounds ----
    Color validColor{0.2f, 1, 0.2f, 0.65f}, invalidColor{1, 0.2f, 0.2f, 0.65f};
    bool showCostLabel = true;
    Ref<Font> costLabelFont;
    float costLabelFontSize = 3;
    Vec2 costLabelOffset{0.5f, 0.8f};                     // from the end that is drawn
    Color costLabelValidColor{0, 1, 0, 1}, costLabelInvalidColor{1, 0, 0, 1};
    Ref<Template> placeEffect;                            // on every stretch that a credit paid for
    Ref<SoundEventSO> enterSound, leaveSound, refuseSound;

    // ---- the grid ----
    float gridSize = 0.5f;                                // of a cell, in units
    GridColorScheme colorScheme = GridColorScheme::Turquoise;
    Ref<Material> gridMaterial;
    bool showGrid = true;                                 // off: it stays where it was when the camera moves
    float gridLineWidth = 0.02f;
    int gridHalfCells = 40;                               // of a grid that fits nothing
    int majorLineEvery = 4;                               // cells,
    bool adaptMajorLineToPlatform = true;                 // or as many as the platform is wide
    bool fullPlayAreaCoverage = true;                     // reaches that far beyond the view:
    float gridExtendUp = 20, gridExtendDown = 10, gridExtendLeft = 5, gridExtendRight = 30;
    bool autoFitToCamera = true;                          // else this far
    float cameraPadding = 1;
    bool updateGridOnCameraMove = true;
    float gridUpdateThreshold = 2;                        // units that the camera may move before the grid follows

    void Describe(Fields& f);
};

// On a placeable's template: what placing it takes.
class PlatformFragmentRequirement final : public Component {
public:
    std::string fragmentItemId;                           // whose credits are needed; none: the selected item's
    int requiredFragmentCount = 0;                        // to enter the edit mode with it
    bool consumeOnPlace = true;                           // off: they are only needed, not spent
    bool showInsufficientDialog = true;
    void MigrateTo(const PlaceableItemSO* item) const;    // tells an author what to write there instead
    void Describe(Fields& f);
};
