#include "game/platforms/PortalBeam.h"
#include "engine/draw/line.h"
#include "engine/scene/object.h"

static constexpr int Points = 17;

COMPONENT(PortalBeam)
void PortalBeam::Describe(Fields& f) { FIELDS(height, leadsTo); }

void PortalBeam::Awake() { _line = GetComponent<LineRenderer>(); }
void PortalBeam::OnEnable() { if (leadsTo) LeadTo(leadsTo->Position()); }

Vec3 PortalBeam::Along(float part) const { return _end * part + Vec3{0, 4 * height * part * (1 - part)}; }

void PortalBeam::LeadTo(Vec3 place) {
    _end = gameObject->ToLocal(place);
    if (!_line) return;
    _line->worldSpace = false;
    _line->points.resize(Points);
    for (int i = 0; i < Points; i++) _line->points[size_t(i)] = Along(float(i) / (Points - 1));
    _line->SetEnabled(true);
}

Vec3 PortalBeam::PlaceAt(float x) const { return gameObject->ToWorld(Along(InverseLerp(0, _end.x, gameObject->ToLocal({x, 0}).x))); }

void PortalBeam::Hide() { if (_line) _line->SetEnabled(false); }
