// Keeps its object, which shows notices, where it covers nothing that the player needs now.
#pragma once
#include "engine/scene/component.h"

class NoticePlace final : public Component {
public:
    void Update() override;
    void Describe(Fields& f);
private:
    bool MayMove() const;

    Ref<GameObject> inRun, besideTopBar, elsewhere;       // the object with the notices fills one of them
    double _rightUntil = 0;                               // in real seconds: when it was last in the right one
};
