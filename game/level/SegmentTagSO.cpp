#include "game/level/SegmentTagSO.h"
#include "engine/draw/sprite.h"

ASSET(SegmentTagSO)
void SegmentTagSO::Describe(Fields& f) { FIELDS(difficultyTier, description, gizmoColor, icon); }
