// Bones that no animation poses: a scarf, a tail, a cable. They hang down, lag behind and stream in the wind.
#pragma once
#include "engine/skeleton/skeleton.h"

class Trail {
public:
    Trail(Skeleton& skeleton, const SkeletonData::Trail& data);
    void Step(float seconds, Vec2 wind);                  // turns the bones. It is called after everything else is posed

private:
    struct Link { Bone* bone; float length; Vec2 end; };   // `end` is in the skeleton's own space
    void Move(float seconds, Vec2 wind);
    void Fasten();                                        // joins the links again, and keeps the length of each
    const SkeletonData::Trail* _data;
    std::vector<Link> _links;
    float _wave = 0;
};
