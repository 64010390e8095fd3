#include "tests/playtest/road.h"
#include "engine/base/format.h"
#include "engine/physics/physics.h"
#include "game/core/layers.h"
#include "game/enemies/EnemyBase.h"
#include "game/enemies/EnemyChaseBehavior.h"
#include "game/enemies/EnemyHoverBehavior.h"
#include "game/enemies/ObjectShooter.h"
#include "game/enemies/Projectile.h"
#include "game/hazards/CrateObstacle.h"
#include "game/hazards/DroneObstacle.h"
#include "game/hazards/HoleObstacle.h"
#include "game/hazards/LaserObstacle.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/ObjectMover.h"
#include "game/microgames/HackObstacle.h"
#include "game/pickups/CollectableBase.h"
#include "game/platforms/BouncePlatform.h"
#include "game/platforms/PortalPair.h"
#include "game/platforms/SurfacePlatforms.h"
#include "game/platforms/TriggeredElevator.h"
#include "game/platforms/VanishingPlatforms.h"
#include "game/run/GameplayManager.h"
#include "tests/playtest/values.h"

namespace {
constexpr float Behind = 2, Above = 8, Below = 12;        // units that are seen around the player
constexpr float Beyond = 10;                              // units past the horizon that are seen as well: two dashes farther than a plain run
constexpr size_t MostThings = 512;                        // the most platforms, hazards or pickups at once
constexpr float DeepestFall = 1.5f;                       // units below the road from which a jump still brings one back
constexpr float MayShoot = 1.5f;                          // units that a shot may be ahead of its shooter, when both are met
constexpr float MayReach = 1.9f;                          // units before a drone in which its next bolt may be
constexpr float MayRise = 0.3f;                           // seconds in which a hunter follows a jump

Rect Seen(const Bounds& box, Vec2 feet) { return {box.min.x - feet.x, box.min.y - feet.y, box.Size().x, box.Size().y}; }

// ---- platforms and pads, as an experienced player knows them ----

void Foresee(const Collider& collider, Road::Surface& s, Vec2 feet, float speed) {
    GameObject& o = *collider.gameObject;
    s.path.Foresee(collider);
    if (auto lift = o.GetComponentInParent<TriggeredElevator>()) {
        const float until = std::max(0.f, lift->GetComponent<Collider>()->WorldBounds().min.x - feet.x) / speed;   // the player sets it off
        for (size_t i = 0; i < s.path.places.size(); i++) s.path.places[i] = lift->WayIn(std::max(0.f, Road::Path::Grain * float(i) - until)).xy();
    }
    if (auto falling = o.GetComponent<FallingPlatform>()) s.staysFor = falling->fallDelay;
    if (auto crumbling = o.GetComponent<CrumblingPlatform>()) s.staysFor = crumbling->CarriesFor();
    if (auto glitch = o.GetComponent<GlitchPlatform>()) s.carriesFor = glitch->CarriesFor();
    if (auto bouncer = o.GetComponent<BouncePlatform>()) s.throws = {0, bouncer->jumpForce};
    if (auto trampoline = o.GetComponent<TrampolinePlatform>()) s.throws = {0, trampoline->jumpForce};
    if (auto trampoline = o.GetComponent<Trampoline>()) s.throws = {0, trampoline->bounceVelocity};
    if (auto ice = o.GetComponent<SlipperyPlatform>(); ice && ice->modifyGravityWhileOn) s.gravity = ice->gravityMultiplier;
}

Vec2 ThrownBy(const GameObject& pad) {
    if (auto ramp = pad.GetComponent<BounceDirectional>()) return ramp->Thrown();
    if (auto vent = pad.GetComponent<GravityFlipPlatform>()) return {0, vent->Thrown()};
    if (auto boost = pad.GetComponent<SpeedBoostPad>()) return {boost->boostForce, 0};
    return {};
}

// ---- hazards: one function per kind ----
// Each adds the hazard and returns true, or returns false if the thing is of another kind.

struct Sight {
    const Collider& collider;
    Vec2 feet;                                            // the feet from which the thing is seen
    Rect box;
    ObstacleBase* obstacle;                               // the obstacle to which the thing belongs, or nullptr
};

bool SeeEnemy(const Sight& sight, Road& road) {
    auto enemy = sight.collider.GetComponent<EnemyBase>();
    if (!enemy) return false;
    Vec3 heading;
    float upAndDown = 0, lowest = 0, highest = 0;         // lowest, highest: how far down and up its patrol leads from here, as it may rise below a jump
    if (auto patrol = enemy->GetComponent<EnemyPatrolBehavior>()) {
        heading = patrol->Heading();
        for (const Vec3& point : patrol->Points()) {
            lowest = std::min(lowest, point.y - enemy->gameObject->LocalPosition().y);
            highest = std::max(highest, point.y - enemy->gameObject->LocalPosition().y);
        }
    }
    if (auto hover = enemy->GetComponent<EnemyHoverBehavior>()) upAndDown = hover->verticalAmplitude;
    if (auto chase = enemy->GetComponent<EnemyChaseBehavior>(); chase && chase->IsActivelyChasing()) {
        heading = chase->Heading();
        upAndDown = Length(heading) * MayRise;
    }
    Rect box = sight.box;
    box.y += lowest - upAndDown;
    box.height += highest - lowest + 2 * upAndDown;
    if (enemy->GetComponent<ObjectShooter>()) {
        box.x -= MayShoot;
        box.width += MayShoot;
    }
    road.hazards.push_back({.box = box, .drift = heading.x, .onlyWithoutDash = enemy->destroyableByDash, .object = enemy->gameObject});
    return true;
}

bool SeeShot(const Sight& sight, Road& road) {            // one jump clears it and its shooter
    auto shot = sight.collider.GetComponent<Projectile>();
    if (!shot) return false;
    const float drift = shot->Velocity().x;
    const bool endsFirst = sight.box.x > (road.speed - drift) * shot->TimeLeft();   // before the player meets it
    if (!endsFirst) road.hazards.push_back({.box = sight.box, .drift = drift});
    return true;
}

bool SeeHarmless(const Sight& sight, Road&) {             // a terminal stops the run before it is touched
    return !sight.obstacle || dynamic_cast<HackObstacle*>(sight.obstacle) || dynamic_cast<HoleObstacle*>(sight.obstacle)
        || dynamic_cast<CrateBonusObstacle*>(sight.obstacle);
}

bool SeeTrap(const Sight& sight, Road& road) {
    auto* trap = dynamic_cast<CrateTrapObstacle*>(sight.obstacle);
    if (!trap) return false;
    road.hazards.push_back({.box = sight.box, .onlyForDash = true, .object = trap->gameObject});
    road.hazards.back().path.Foresee(sight.collider);
    return true;
}

bool SeeDrone(const Sight& sight, Road& road) {
    auto* drone = dynamic_cast<DroneObstacle*>(sight.obstacle);
    if (!drone) return false;
    Rect box = sight.box;
    if (drone->bulletPrefab) {
        box.x -= MayReach;
        box.width += MayReach;
    }
    road.hazards.push_back({.box = box, .drift = drone->Heading().x, .object = drone->gameObject});
    road.hazards.back().path.Foresee(sight.collider);
    return true;
}

bool SeeLaser(const Sight& sight, Road& road) {
    auto* laser = dynamic_cast<LaserObstacle*>(sight.obstacle);
    if (!laser) return false;
    for (const Rect& box : {Seen(laser->BeamBounds(), sight.feet), sight.box})
        road.hazards.push_back({.box = box, .laser = laser, .object = laser->gameObject});
    return true;
}

bool SeeObstacle(const Sight& sight, Road& road) {        // hurts when touched
    road.hazards.push_back({.box = sight.box, .object = sight.obstacle->gameObject});
    road.hazards.back().path.Foresee(sight.collider);
    return true;
}

constexpr std::array Kinds = {SeeEnemy, SeeShot, SeeHarmless, SeeTrap, SeeDrone, SeeLaser, SeeObstacle};   // the first that knows a thing
}

// ---- looking ----

void Road::Look(Vec2 feet) {
    static const LayerMask Ground{"Ground"}, Platforms{"Platform"}, Pickups{"Pickup"};
    const float length = Behind + Way(Horizon) + Beyond;

    // The ground, column by column, and the line of the road.
    for (float x = ColumnWidth / 2; x < length; x += ColumnWidth) {
        auto& heights = columns.emplace_back();
        heights.fill(-Infinity);
        std::array<RayHit, 4> hits;
        int count = Raycast(feet + Vec2{x - Behind, Above}, {0, -1}, Above + Below, Ground, hits);
        for (int i = 0; i < count; i++) heights[size_t(i)] = hits[size_t(i)].point.y - feet.y;
    }
    for (auto& piece : GameplayManager::Instance->levelGenerator->SpawnedSegments())
        if (piece.segment) pieces.push_back({piece.endX - feet.x, std::min(piece.segment->GetStartPosition().y, piece.segment->GetEndPosition().y) - feet.y});

    std::array<Ref<Collider>, MostThings + 1> found;
    auto search = [&](LayerMask layers) {
        size_t count = size_t(OverlapBox(feet + Vec2{length / 2 - Behind, 0}, {length, Above + Below}, layers, found, Triggers::Include));
        if (count > MostThings) throw StepFailed(Format("the runner sees at most {0} things at once, and here are more: raise MostThings in road.cpp", MostThings));
        return std::span(found).first(count);
    };

    // Platforms, and pads that throw.
    for (auto& platform : search(Platforms)) {
        const Rect box = Seen(platform->WorldBounds(), feet);
        if (platform->isTrigger) {
            Vec2 thrown = ThrownBy(*platform->gameObject);
            if (!(thrown == Vec2{})) pads.push_back({box, thrown});
            if (platform->GetComponent<PortalPair>()) pickups.push_back({.box = box});
            continue;
        }
        Surface& s = surfaces.emplace_back();
        s.left = Vec2{platform->WorldBounds().min.x, platform->WorldBounds().max.y} - feet;
        s.right = platform->WorldBounds().max.xy() - feet;
        if (auto* deck = dynamic_cast<const BoxCollider*>(platform.get())) {
            Vec2 middle = deck->offset + Vec2{0, deck->size.y / 2}, half{deck->size.x / 2, 0};
            s.left = deck->gameObject->ToWorld(middle - half).xy() - feet;
            s.right = deck->gameObject->ToWorld(middle + half).xy() - feet;
        }
        s.collider = platform;
        Foresee(*platform, s, feet, speed);
    }

    // What hurts.
    for (auto& collider : search(DangerousLayers())) {
        const Sight sight{*collider, feet, Seen(collider->WorldBounds(), feet), collider->GetComponentInParent<ObstacleBase>()};
        for (auto see : Kinds) if (see(sight, *this)) break;
    }

    // What can be taken.
    if (!seesPickups) return;
    for (auto& collider : search(Pickups))
        if (auto item = collider->GetComponent<CollectableBase>(); item && !item->IsCollected())
            pickups.push_back({.box = Seen(collider->WorldBounds(), feet), .object = collider->gameObject});
}

// ---- what is there ----

float Road::FallsOutAt(float x) const {
    for (auto& piece : pieces) if (x <= piece.end) return piece.lowest - DeepestFall;
    return -Infinity;
}

void Road::Path::Foresee(const Collider& thing) {
    auto mover = thing.GetComponentInParent<ObjectMover>();
    if (!mover || !mover->IsActive()) return;
    PathWalk walk = mover->Walk();
    const Vec3 now = walk.Offset();
    for (Vec2& place : places) { place = (walk.Offset() - now).xy(); walk.Advance(Grain); }
}

Vec2 Road::Path::At(float time) const {
    const float step = std::min(time / Grain, float(places.size() - 2));
    return Lerp(places[size_t(step)], places[size_t(step) + 1], step - std::floor(step));
}

float Road::Surface::HeightAt(float x, float time) const {
    Vec2 moved = path.At(time);
    x -= moved.x;
    if (time > carriesFor || x < left.x || x > right.x) return -Infinity;
    return moved.y + Lerp(left.y, right.y, InverseLerp(left.x, right.x, x));
}

float Road::GroundBelow(float x, float from, float margin, float time, const Surface*& surface) const {
    surface = nullptr;
    float ground = SolidBelow(x, from, margin);
    for (auto& s : surfaces) {
        float height = std::min(s.HeightAt(x - margin, time), s.HeightAt(x + margin, time));
        if (height <= from && height > ground) { ground = height; surface = &s; }
    }
    return ground;
}

float Road::SolidBelow(float x, float from, float margin) const {
    float lowest = Infinity;
    for (float at : {x - margin, x + margin}) {
        int column = int((at + Behind) / ColumnWidth);
        float height = -Infinity;
        if (column >= 0 && column < int(columns.size()))
            for (float h : columns[size_t(column)]) if (h <= from) { height = h; break; }
        lowest = std::min(lowest, height);
    }
    return lowest;
}
