// Tips for quiet moments: while something loads, and after a run.
#pragma once
#include "engine/scene/assets.h"

class TipsListSO final : public Asset {
public:
    std::vector<std::string> tipKeys;                     // of localised texts
    void Describe(Fields& f);
};

std::string NextTip();                                    // from the content catalogue's list; empty when there is none
