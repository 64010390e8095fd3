#include "game/level/SegmentTagSO.h"

ASSET(SegmentTagSO)
void SegmentTagSO::Describe(Fields& f) { FIELDS(description, gizmoColor, difficultyTier); }
