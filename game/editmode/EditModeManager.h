// During a run the player slows time down, places something that he owns in the level, and runs on. This class decides when that
// may begin and when it ends, and passes the touches on; its parts show the preview, place the thing and count the credits.
//
//     EditModeManager::Instance->SetSelectedPlacementId("platform");
//     EditModeManager::Instance->EnterEditMode();
#pragma once
#include "engine/base/event.h"
#include "game/editmode/EditModeCreditsController.h"
#include "game/editmode/EditModeGridController.h"
#include "game/editmode/EditModePlacementController.h"
#include "game/editmode/EditModePreviewController.h"
#include "game/editmode/EditModeTimeoutController.h"
#include <optional>

class PlaceableItemSO;
struct Touch;

class EditModeManager final : public Component {
public:
    static inline Ref<EditModeManager> Instance;          // it belongs to the current run, and may be empty

    // ---- the mode ----
    void EnterEditMode();                                 // has no effect while the run takes no input, or if the player owns none of the selected item
    void ExitEditMode(bool confirmPlacement);             // with confirmPlacement, what is shown is placed, if it can be
    void FinishEditing() { ExitEditMode(false); }
    void CancelEditing();
    bool IsActive() const { return _isActive; }
    bool IsPlaying() const;                               // false where the run doesn't let the player build, as during a fall
    bool IsAiming() const { return _finger.has_value(); } // true while a finger is on the road
    bool IsInputCooldownActive() const { return _inputCooldownRemaining > 0; }
    float EditTimeRemaining() const { return _timeout ? _timeout->TimeRemaining() : std::numeric_limits<float>::max(); }
    float EditTimeProgress01() const { return _timeout ? _timeout->TimeProgress01() : 0; }

    // ---- what is placed ----
    void SetSelectedPlacementId(const std::string& id);
    const std::string& SelectedPlacementId() const { return _selectedPlacementId; }
    PlaceableItemSO* GetSelectedItem() const;             // may be nullptr, like GetPrefabForSelected()
    const Template* GetPrefabForSelected() const;
    PlaceableCatalogSO* Catalog() const { return _credits.Catalog(); }
    std::vector<PlaceableItemSO*> GetAllPlaceableItems() const;
    struct Requirement { std::string placementId; int needed = 0; };
    Requirement GetPlacementRequirement(const Template* prefab) const;

    // ---- what it costs ----
    EditModeCreditsController& Credits() { return _credits; }
    int GetTotalAvailableCredits(const std::string& id) const { return _credits.GetCredits(id); }
    int GetPlacementCredits(const std::string& id) const { return _credits.GetCredits(id); }
    int RemainingPlacements() const { return _credits.RemainingPlacements(); }
    void AddPlacementCredits(int amount) { _credits.AddCredits(amount); }
    void AddPlacementCredits(const std::string& id, int amount) { _credits.AddCredits(id, amount); }
    void ResetRunCounter() { _credits.Reset(); }          // has to be called when a run begins

    Event<bool> OnEditModeStateChanged;                   // passes true when the mode is entered
    Event<int> OnRemainingPlacementsChanged;
    Event<const std::string&, int> OnPlacementCreditsChanged;
    Event<float> OnEditTimeoutTick;                       // passes the seconds that are left
    Event<> OnEditTimeoutExpired;
    static inline Event<float> OnPlaced;                  // passes the length of what was drawn, or 0 for things that aren't drawn

    // ---- for its parts ----
    const EditModeSettings& Settings() const { return *settings; }
    const EditModePreviewController* Preview() const { return _preview ? &*_preview : nullptr; }
    std::optional<Vec3> PointerWorldPosition() const;     // a place in the plane of the game
    Vec3 SnapToGrid(Vec3 place) const;
    struct Target { Vec3 place; bool onRoad = false; };
    Target Aim(Vec3 place, bool alongRoad = false) const; // where the thing goes if the finger is at `place`. `alongRoad` says that the drag began on the road
    float Way() const { return _way; }                    // how far the road has scrolled since the mode was entered: the grid moves along

    void Awake() override;
    void Update() override;
    void OnDisable() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    bool IsHeld() const;
    bool CanEnter() const;
    float SlowTime() const;
    void HandlePointer();
    const Touch* ChooseFinger();
    bool LetFingerFinish();
    void ConfirmPlacement();
    void RunOut();
    void Leave();
    Routine SpeedUp();
    void RelayCredits(const std::string& id, int amount);

    Ref<EditModeSettings> settings;
    EditModeCreditsController _credits;
    std::optional<EditModeTimeoutController> _timeout;    // these exist if there are settings
    std::optional<EditModeGridController> _grid;
    std::optional<EditModePreviewController> _preview;
    std::optional<EditModePlacementController> _placement;

    std::string _selectedPlacementId;
    bool _isActive = false;
    std::optional<int> _finger;                           // the one that draws. It went down on the road, not on a button
    Vec2 _pointer;                                        // where it is on the screen, or the mouse
    float _inputCooldownRemaining = 0;                    // real seconds after the end in which swipes are ignored
    float _way = 0;
    RoutineHandle _speedingUp;
};
