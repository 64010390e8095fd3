#include "game/core/SegmentSequenceSO.h"

ASSET(SegmentSequenceSO)
void SequenceItem::Describe(Fields& f) { FIELDS(segmentPrefab); }
void SegmentSequenceSO::Describe(Fields& f) { FIELDS(items); }
