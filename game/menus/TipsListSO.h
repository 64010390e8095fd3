// Tips for quiet moments: while something loads, and after a run.
#pragma once
#include "engine/scene/assets.h"

class TipsListSO final : public Asset {
public:
    std::vector<std::string> tipKeys;                     // keys of localised texts
    void Describe(Fields& f);
};

std::string NextTip();                                    // a tip from the content catalogue's list. It is empty if there is none
