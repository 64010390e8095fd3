// An arc of light from a portal to its exit, so that the player sees where it leads before he enters it.
#pragma once
#include "engine/scene/component.h"

class LineRenderer;

class PortalBeam final : public Component {
public:
    float height = 1.2f;                                  // how high the arc is above the straight way, in units
    Ref<GameObject> leadsTo;                              // none: the portal calls LeadTo
    void LeadTo(Vec3 place);
    Vec3 PlaceAt(float x) const;                          // a point on the arc in world space. `x` is clamped to its ends
    void Hide();
    void Awake() override;
    void OnEnable() override;
    void Describe(Fields& f);
private:
    Vec3 Along(float part) const;                         // a point on the arc, relative to the object
    Vec3 _end;
    Ref<LineRenderer> _line;                              // the line is on the same object, and its points are in local space
};
