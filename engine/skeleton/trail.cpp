#include "engine/skeleton/trail.h"

namespace {
constexpr float StepTime = 1 / 120.f;                     // the longest step, in seconds. A frame is divided into such steps
constexpr float WavesPerUnit = 0.45f, WaveDelay = 0.22f;  // WaveDelay is the delay from link to link
constexpr float SharpestBend = 55;                        // degrees between two links
}

Trail::Trail(Skeleton& skeleton, const SkeletonData::Trail& data) : _data(&data) {
    for (int i : data.bones) {
        Bone* bone = skeleton.Bones()[size_t(i)].get();
        float length = skeleton.Data()->Bones()[size_t(i)].length;
        _links.push_back({bone, length, bone->ToWorld({length, 0})});
    }
}

void Trail::Step(float seconds, Vec2 wind) {
    int steps = int(std::ceil(seconds / StepTime));
    for (int i = 0; i < steps; i++) Move(seconds / float(steps), wind);
    if (!steps) Fasten();

    float before = 0;
    Vec2 start = _links[0].bone->WorldPosition();
    for (Link& link : _links) {
        Vec2 way = link.end - start;
        float angle = std::atan2(way.y, way.x) * RadToDeg;
        link.bone->angle = &link == &_links[0] ? link.bone->ToLocalAngle(angle) : angle - before;
        before = angle;
        start = link.end;
    }
}

// The links have no inertia: they move with the air.
void Trail::Move(float seconds, Vec2 wind) {
    _wave += Length(wind) * WavesPerUnit * seconds;
    for (size_t i = 0; i < _links.size(); i++) {
        float wave = std::sin((_wave - WaveDelay * float(i)) * 2 * Pi) * _data->flutter;
        Vec2 air = wind + Vec2{-wind.y, wind.x} * wave + Vec2{0, -_data->weight};
        _links[i].end = _links[i].end + air * seconds;
    }
    Fasten();
}

void Trail::Fasten() {
    Vec2 start = _links[0].bone->WorldPosition();
    float before = 0;
    for (Link& link : _links) {
        Vec2 way = link.end - start;
        float angle = std::atan2(way.y, way.x);
        if (&link != &_links[0]) angle = before + Clamp(std::remainder(angle - before, 2 * Pi), -SharpestBend * DegToRad, SharpestBend * DegToRad);
        link.end = start = start + Vec2{std::cos(angle), std::sin(angle)} * link.length;
        before = angle;
    }
}
