// Light that runs in an arc from a portal to where it leads, so that one sees it before one is in it.
#pragma once
#include "engine/scene/component.h"

class LineRenderer;

class PortalBeam final : public Component {
public:
    float height = 1.2f;                                  // of the arc above the straight way, in units
    Ref<GameObject> leadsTo;                              // none: whoever has the portal tells it
    void LeadTo(Vec3 place);
    Vec3 PlaceAt(float x) const;                          // on it, in the world; beyond its ends these
    void Hide();
    void Awake() override;
    void OnEnable() override;
    void Describe(Fields& f);
private:
    Vec3 Along(float part) const;                         // beside the object
    Vec3 _end;
    Ref<LineRenderer> _line;                              // on the same object, with points beside it
};
