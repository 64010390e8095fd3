#include "game/level/SegmentRecycler.h"
#include "game/core/ViewEdges.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"
#include "game/level/Scrollable.h"

namespace { constexpr float Slack = 0.01f; }

void SegmentRecycler::Start() {
    if (!sourceCamera) sourceCamera = Camera::Main();
    if (sourceCamera) _trackCursor = ViewLeftEdge(*sourceCamera);
    for (auto& entry : segments) {
        if (!entry.root) continue;
        entry.scrollable = entry.root->GetComponent<Scrollable>();
        PlaceAtEnd(entry);
    }
}

void SegmentRecycler::Update() {
    Camera* camera = sourceCamera ? sourceCamera.get() : Camera::Main();
    if (!camera) return;
    float left = ViewLeftEdge(*camera) - Slack, distance = ScrolledDistance();
    for (auto& entry : segments) if (entry.root && entry.startX + entry.length - distance < left) PlaceAtEnd(entry);
}

void SegmentRecycler::PlaceAtEnd(SegmentEntry& entry) {
    entry.startX = _trackCursor;
    _trackCursor += std::max(0.f, entry.length);
    float x = entry.startX + entry.localOffsetX;
    if (entry.scrollable) entry.scrollable->SetInitialX(x);
    else entry.root->SetPosition({x, entry.root->Position().y, entry.root->Position().z});
    if (auto segment = entry.root->GetComponent<LevelSegment>()) segment->OnRecycled();
}

COMPONENT(SegmentRecycler)
void SegmentRecycler::SegmentEntry::Describe(Fields& f) { FIELDS(root, length, localOffsetX); }
void SegmentRecycler::Describe(Fields& f) { FIELDS(segments, sourceCamera); }
