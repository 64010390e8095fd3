#include "game/player/SpineAnimator.h"
#include "engine/base/time.h"
#include "game/core/IRun.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"
#include "game/level/SegmentGroundMesh.h"

static constexpr float BelowRoad = 0.4f;                  // farther below the road than the feet get in a step or a short landing
static constexpr float MinBaseSpeed = 0.01f;

bool SpineAnimator::Has(const std::string& animation) const { return skeleton && skeleton->data && skeleton->data->HasAnimation(animation); }

TrackEntry* SpineAnimator::Play(const std::string& animation, bool loop, int track) {
    return skeleton && !animation.empty() ? skeleton->state.Play(track, animation, loop) : nullptr;
}

bool SpineAnimator::PlayThen(const std::string& first, const std::string& loop) {
    if (!Play(first)) return Play(loop, true);
    if (!loop.empty()) skeleton->state.Queue(0, loop, true);
    return true;
}

TrackEntry* SpineAnimator::Current() const { return skeleton ? skeleton->state.Current(0) : nullptr; }

const std::string& SpineAnimator::CurrentAnimation() const {
    static const std::string nothing;
    TrackEntry* entry = Current();
    return entry ? entry->Name() : nothing;
}

void SpineAnimator::Freeze() { if (TrackEntry* entry = Current()) entry->timeScale = 0; }

bool SpineAnimator::SetSkin(const std::string& skin) {
    if (!skeleton || !skeleton->skeleton.SetSkin(skin)) return false;
    skeleton->skeleton.SetSlotsToSetupPose();
    skeleton->Step(0);
    return true;
}

float SpineAnimator::WorldPace(float slowest, float fastest, float factor) {
    IRun* run = IRun::Current();
    float pace = run ? WorldSpeed() / std::max(MinBaseSpeed, run->BaseMoveSpeed) : 1;
    return std::max(slowest, std::min(fastest, pace * factor));
}

void FigureInWorld::Step(SkeletonRenderer& figure, Vec3 feet) {
    static const SortingLayer road = "Default", beforeTheRoad = "Player";
    LevelSegment* segment = LevelGenerator::Instance ? LevelGenerator::Instance->GetSegmentForPosition(feet) : nullptr;
    bool fallen = segment && feet.y < segment->GetFootingY(feet.x) - BelowRoad;
    figure.sortingLayer = fallen ? road : beforeTheRoad;
    figure.order = fallen ? SegmentGroundMesh::OrderInPits : 0;

    // The air moves with the scrolling world.
    Vec2 place = feet.xy(), moved = place - std::exchange(_place, place);
    if (Time::deltaTime > 0) figure.wind = Vec2{-WorldSpeed(), 0} - moved / Time::deltaTime;
}
