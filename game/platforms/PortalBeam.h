// An arc of light from a portal to its exit, so that the player sees where it leads before he enters it.
#pragma once
#include "engine/scene/component.h"

class LineRenderer;

class PortalBeam final : public Component {
public:
    float height = 1.2f;                                  // of the arc above the straight way, in units
    Ref<GameObject> leadsTo;                              // none: the portal calls LeadTo
    void LeadTo(Vec3 place);
    Vec3 PlaceAt(float x) const;                          // point on the arc in world space, clamped to its ends
    void Hide();
    void Awake() override;
    void OnEnable() override;
    void Describe(Fields& f);
private:
    Vec3 Along(float part) const;                         // relative to the object
    Vec3 _end;
    Ref<LineRenderer> _line;                              // on the same object, with points in local space
};
