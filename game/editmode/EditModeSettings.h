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
    LayerMask blockMask;                                  // layers that block a placement

    // ---- time ----
    bool slowDownInEditMode = true;
    float editModeTimeScale = 0.25f;                      // 0.05 to 1
    bool enableEditTimeout = true;                        // limits one stay in the edit mode
    float editTimeoutDuration = 10;                       // the longest stay in seconds
    bool useUnscaledTimeForTimeout = true;                // when off, the limit counts game time
    bool consumeCreditsOnTimeout = true;                  // reaching the limit costs a unit of the selected item

    // ---- costs ----
    float unitsPerPlaceable = 2;                          // the length that one credit buys
    int minPlaceableCost = 1, maxPlaceableCost = 0;       // the cost of one placement. A maximum of 0 means that there is no upper bound
    int CalculatePlaceableCost(float platformLength) const;

    // ---- placing ----
    bool enableStretchPlacement = true;                   // what can stretch is drawn with a finger
    float minPlatformWidth = 0.5f, maxPlatformWidth = 50;
    bool snapToGrid = true;
    float teleportMinDestinationOffset = 1;               // the exit lies more than that far ahead of the player
    float roadReach = 1.2f;                               // units from the road's line within which a touch means the road

    // ---- how it looks and sounds ----
    Color validColor{0.2f, 1, 0.2f, 0.65f}, invalidColor{1, 0.2f, 0.2f, 0.65f};
    bool showCostLabel = true;
    Ref<Font> costLabelFont;
    float costLabelFontSize = 3;
    Vec2 costLabelOffset{0.5f, 0.8f};                     // the label's distance from the dragged end
    Color costLabelValidColor{0, 1, 0, 1}, costLabelInvalidColor{1, 0, 0, 1};
    Ref<Template> placeEffect;                            // it appears on every stretch that a credit has paid for
    Ref<SoundEventSO> enterSound, leaveSound, refuseSound;

    // ---- the grid ----
    float gridSize = 0.5f;                                // the size of a cell, in units. 0: there are no lines, and nothing snaps to them
    GridColorScheme colorScheme = GridColorScheme::Turquoise;
    Ref<Material> gridMaterial;
    bool showGrid = true;                                 // off: the grid doesn't follow the camera
    float gridLineWidth = 0.02f;
    int gridHalfCells = 40;                               // used if neither fullPlayAreaCoverage nor autoFitToCamera is on
    int majorLineEvery = 4;                               // cells from one strong line to the next, at least 2
    bool adaptMajorLineToPlatform = true;                 // takes the width of the platform instead of majorLineEvery
    bool fullPlayAreaCoverage = true;                     // extends the grid beyond the view, by gridExtendUp and so on
    float gridExtendUp = 20, gridExtendDown = 10, gridExtendLeft = 5, gridExtendRight = 30;
    bool autoFitToCamera = true;                          // without full coverage, the grid fills the view and cameraPadding around it
    float cameraPadding = 1;
    bool updateGridOnCameraMove = true;
    float gridUpdateThreshold = 2;                        // units that the camera may move before the grid follows

    void Describe(Fields& f);
};

// On a placeable's template: what placing it takes.
class PlatformFragmentRequirement final : public Component {
public:
    std::string fragmentItemId;                           // item whose credits are needed; empty: the selected item
    int requiredFragmentCount = 0;                        // above 0: entering the edit mode with it needs at least one credit
    bool consumeOnPlace = true;                           // off: they are only needed, not spent
    bool showInsufficientDialog = true;                   // has no effect: nothing reads it
    void MigrateTo(const PlaceableItemSO* item) const;    // logs what to set on the item instead
    void Describe(Fields& f);
};
