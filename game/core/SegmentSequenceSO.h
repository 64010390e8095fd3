// Segments of road that are played one after another, for a level or for a rule that needs a road of its own.
#pragma once
#include "engine/scene/assets.h"

struct SequenceItem {
    Ref<Template> segmentPrefab;                          // an item without one is skipped
    void Describe(Fields& f);
};

class SegmentSequenceSO : public Asset {
public:
    std::vector<SequenceItem> items;
    void Describe(Fields& f);
};
