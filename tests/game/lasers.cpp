// When a laser burns, how far it reaches, and that a reused one behaves like a new one.
#include "game/core/PoolManager.h"
#include "game/hazards/LaserObstacle.h"
#include "tests/game/track.h"
#include "tests/test.h"

namespace {
struct Beam : Track {
    PoolManager* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    LaserObstacle* laser = nullptr;

    Beam() { Ground(-20, 60); }
    GameObject* Put(const char* name, float x, const LaserSpawnOverrides& changes = {}) {
        GameObject* object = pools->Get(Assets::Find<Template>(name), {x, 0});
        laser = object->GetComponent<LaserObstacle>();
        changes.ApplyTo(*object);
        Frames(1);
        return object;
    }
    std::string Light(double seconds) {                   // one character for each quarter of a second
        std::string seen;
        for (Wait(0.125); seconds > 0; seconds -= 0.25, Wait(0.25)) seen += laser->IsLaserActive() ? '#' : '.';
        return seen;
    }
};
}

TEST("a pulsing laser burns by its cycle, from its phase, whatever it was before") {
    const struct { float phase; const char* light; } cases[] = {{0, "....######....######"}, {0.6f, "####....######....##"}, {0.3f, ".######....######..."}};
    Beam b;
    for (auto& c : cases) {
        GameObject* object = b.Put("laser", 10, {.overrideTiming = true, .overrideStartPhase = true, .startPhase = c.phase});
        CHECK_EQUAL(b.Light(5), c.light);
        b.pools->Return(object);
        object = b.Put("laser", 10);                      // without changes: 1.1 s off, 0.9 s on
        CHECK_EQUAL(b.Light(3), "....####....");
        b.pools->Return(object);
    }
}

TEST("a laser activated by distance starts early enough for the player to see it") {
    Beam b;
    const struct { float ahead; bool burns; } cases[] = {{30, false}, {15, false}, {13.5f, true}, {5, true}, {0, true}, {-3, true}};
    GameObject* mine = b.Put("laser-mine", 40);
    for (auto& c : cases) {
        mine->SetPosition({c.ahead, 0});
        Frames(2);
        CHECK(b.laser->IsLaserActive() == c.burns);
    }
}

TEST("a beam goes its way until something solid stops it, which is not the laser itself") {
    Beam b;
    const struct { Vec2 way; float length, reaches; } cases[] = {{{0, -5}, 20, 1.3f}, {{0, 3}, 4, 4}, {{3, -3}, 20, 1.838f}, {{-2, 0}, 6, 6}};
    for (auto& c : cases) {
        GameObject* object = b.Put("laser", 30, {.overrideDirection = true, .direction = BeamDirection::Custom, .customDirection = c.way,
                                                 .overrideMode = true, .mode = LaserMode::Continuous, .overrideBeamLength = true, .maxBeamLength = c.length});
        Vec3 size = b.laser->BeamBounds().Size() - Vec3{b.laser->beamWidth, b.laser->beamWidth};
        CHECK_NEAR(Length(size.xy()), c.reaches, 0.01);
        b.pools->Return(object);
    }
}

TEST("whoever stands in a beam is hurt when it lights up, and not before") {
    Beam b;
    b.Put("laser", 0);
    Wait(1);
    CHECK_EQUAL(b.run->Lives, 3);
    Wait(0.2);
    CHECK_EQUAL(b.run->Lives, 2);
}
