// Turns a few segments that stand in a scene into an endless track: what leaves the view on the left goes to its end.
#pragma once
#include "engine/scene/object.h"

class Camera;
class Scrollable;

class SegmentRecycler : public Component {
public:
    struct SegmentEntry {
        Ref<GameObject> root;
        float length = 20;
        float localOffsetX = 0;                           // offset of the root from the entry's start
        float startX = 0;                                 // the place on the track, at distance 0
        Ref<Scrollable> scrollable;                       // the Scrollable of the root, which may be missing
        void Describe(Fields& f);
    };
    std::vector<SegmentEntry> segments;
    Ref<Camera> sourceCamera;                             // none: the main camera

    void Start() override;
    void Update() override;
    void Describe(Fields& f);

private:
    void PlaceAtEnd(SegmentEntry& entry);
    float _trackCursor = 0;                               // where the next segment goes
};
