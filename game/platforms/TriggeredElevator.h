// Rides up, or wherever its other end is, when the player enters its trigger, and back again. It carries the player who stands on the
// platform.
#pragma once
#include "engine/scene/object.h"

class SoundEventSO;

class TriggeredElevator final : public Component {
public:
    Ref<GameObject> topPoint, bottomPoint;                // by default, topPoint is 5 units above the start position, and bottomPoint the start position
    float travelTime = 2, waitAtEnds = 0.5f;              // seconds
    bool autoReturn = true;
    bool reTrigger = true;                                // each entry begins the ride anew
    Ref<GameObject> platform;                             // none: this object itself
    Ref<SoundEventSO> moveSound;

    Vec3 WayIn(float seconds) const;                      // how far the platform goes on its way up, from where it is

    void Awake() override;
    void OnEnable() override { _startPlace = platform->LocalPosition(); }
    void OnDisable() override { if (platform) platform->SetLocalPosition(_startPlace); }
    void OnTriggerEnter(Collider& other) override;
    void Describe(Fields& f);
private:
    Routine Ride();
    Routine Travel(Vec3 from, Vec3 to);
    Vec3 PlaceOf(const Ref<GameObject>& stop, Vec3 otherwise) const;
    RoutineHandle _ride;
    Vec3 _startPlace;                                     // in local space, like all positions of the ride, as its parent scrolls
};
