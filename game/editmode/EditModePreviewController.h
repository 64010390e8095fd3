// Shows what would be placed, and whether that is valid. Stretchable things are drawn with a finger, from one point of the road to
// another; anything else goes where the finger points, and only the grid is highlighted there.
#pragma once
#include "engine/physics/collider.h"
#include "engine/draw/sprite.h"

class EditModeManager;
class WorldText;

class EditModePreviewController {
public:
    explicit EditModePreviewController(EditModeManager& manager) : _manager(manager) {}

    void Enter();                                         // begins placing the selected item
    void Recreate() { Cleanup(); Enter(); }
    void Cleanup();
    void Press();                                         // the finger goes down on the road
    void Tick(bool held);

    static bool IsStretchable(const Template* prefab);
    static bool IsTeleport(const Template* prefab);
    static bool HasToWait(const Template* prefab);        // a teleport does while another one carries the player
    bool SupportsStretch() const { return _supportsStretch; }
    bool IsDragging() const { return _isDragging; }
    bool IsPlacementValid() const { return _instance && !_hasCollision && _hasEnoughCredits && _isTeleportValid; }
    GameObject* Instance() const { return _instance.get(); }
    Vec3 DragStart() const { return _dragStart; }
    Vec3 DragEnd() const { return _dragEnd; }
    float CurrentLength() const { return _currentLength; }
    int CurrentCost() const;
private:
    void Create();
    void ApplyStretch();
    void Validate();
    void ShowCost();
    Color Tint() const;

    EditModeManager& _manager;
    Ref<GameObject> _instance;
    Ref<SpriteRenderer> _picture;
    Ref<BoxCollider> _room;                               // space that has to be free, just above its surface
    Ref<WorldText> _costLabel;
    bool _supportsStretch = false, _isDragging = false, _beganOnRoad = false, _endsOnRoad = false;
    bool _hasCollision = false, _hasEnoughCredits = false, _isTeleportValid = true;
    float _currentLength = 0;
    float _foot = 0;                                      // the distance from the thing's origin down to its lower edge
    Vec3 _dragStart, _dragEnd;
    float _way = 0;                                       // how far the road had scrolled when they were placed
    Vec3 _finger, _grip;                                  // _finger: where it points. _grip: the end that it drags, before snapping
    int _lastDisplayedCost = -1;
};
