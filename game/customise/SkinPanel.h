// A skin in a list: the chosen one grows and brightens.
#pragma once
#include "game/customise/EntityItemPanel.h"

class SkinPanel final : public EntityItemPanel {
public:
    void SetSelected(bool selected) override { SetSelected(selected, false); }
    void SetSelected(bool selected, bool instant);
private:
    RoutineHandle _growing;
};
