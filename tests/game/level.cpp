// Segments: which comes next, how they chain, their ground, and what stands on them.
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/draw/camera.h"
#include "engine/physics/collider.h"
#include "engine/scene/world.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/LevelItemBase.h"
#include "game/core/PoolManager.h"
#include "game/economy/PlaceableItemSO.h"
#include "game/enemies/EnemyBase.h"
#include "game/hazards/CrateObstacle.h"
#include "game/hazards/DroneObstacle.h"
#include "game/hazards/ScalableSpikes.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSegmentSpawner.h"
#include "game/level/ScrollService.h"
#include "game/level/Scrollable.h"
#include "game/level/SegmentGroundMesh.h"
#include "game/level/SegmentTagSO.h"
#include "game/level/SpawnPointSO.h"
#include "game/modifiers/GameplayModifierSO.h"
#include "game/placeables/PlaceableSpawner.h"
#include "game/platforms/BouncePlatform.h"
#include "game/platforms/TriggeredElevator.h"
#include "game/platforms/VanishingPlatforms.h"
#include "tests/endless.h"
#include "tests/game/setup.h"
#include "tests/game/track.h"
#include "tests/log.h"
#include "tests/test.h"
#include <map>
#include <set>

namespace {
struct LevelTestItem : LevelItemBase { };
COMPONENT(LevelTestItem)

// One-letter segments: b a breather, n and m normal, h, i and j hard, e the empty one, x one that may not follow e.
void LoadLevelTestAssets() {
    static bool loaded = false;
    if (std::exchange(loaded, true)) return;
    Assets::LoadText(R"(
        lt-rest: SegmentTagSO { difficultyTier: 0 }
        lt-normal: SegmentTagSO { difficultyTier: 1 }
        lt-hard: SegmentTagSO { difficultyTier: 2 }
        lt-filler: SegmentTagSO {}
        lt-e { LevelSegment { startPoint: [0 0], endPoint: [20 0], segmentTag: lt-filler } }
        lt-b { LevelSegment { startPoint: [0 0], endPoint: [10 0], segmentTag: lt-rest, minDifficulty: 2 } }
        lt-n { LevelSegment { startPoint: [0 0], endPoint: [10 1], segmentTag: lt-normal } }
        lt-m: lt-n {}
        lt-h { LevelSegment { startPoint: [-5 2], endPoint: [5 0], segmentTag: lt-hard } }
        lt-i: lt-h {}
        lt-j: lt-h {}
        lt-x: lt-n { LevelSegment.cannotFollowTags: [lt-filler lt-hard] }
        lt-pool: SharedSegmentPoolSO {
            emptySegmentPrefab: lt-e
            weightedPool: [[lt-b 1] [lt-n 2] [lt-m 2] [lt-h 6] [lt-i 6] [lt-j 6]]
        }
        lt-surprise: SharedSegmentPoolSO { weightedPool: [[lt-n 1] [lt-m 1] [lt-h 9 once] [lt-b 9 once]] }
        lt-varied: SharedSegmentPoolSO { maxConsecutiveHard: 0  breatherInterval: 0  repeatInterval: 2  weightedPool: [[lt-n 9] [lt-m 1] [lt-h 9]] }
        lt-start: SegmentSequenceSO { items: [[lt-n] [none] [lt-h]] }
        lt-end-1: SegmentSequenceSO { items: [[lt-x] [lt-m]] }
        lt-end-2: SegmentSequenceSO { items: [[lt-b]] }
        lt-sequences: LevelSequencesSO { startupSequences: [lt-start], endingSequences: [lt-end-1 lt-end-2], sharedPool: lt-pool }
        lt-level: LevelConfigSO { sequences: lt-sequences }
        lt-valley { LevelSegment { startPoint: [0 0], endPoint: [30 0], gaps: [{ useCustomY  startX: 14  endX: 18  startY: -2  endY: -1 }] } }
        lt-valleys: LevelConfigSO { sequences { startupSequences: [SegmentSequenceSO { items: [[lt-valley] [lt-n]] }], sharedPool: lt-pool } }
        lt-distances: LevelGeneratorConfigSO { spawnYOffset: -2 }
        lt-item { LevelTestItem {} }
        lt-thing: PlaceableItemSO { itemId: thing  prefab: lt-lift }
        lt-lift { MovingPlatformLinear { pointB: [0 2] } }
        lt-category: SpawnCategorySO {}
        lt-items: SpawnPointSO { category: lt-category, options: [[lt-item 1]] }
        lt-spikes { LevelTestItem {}  ScalableSpikes { spikeCount: 2 } }
        lt-drone { DroneObstacle }
        lt-float { LevelSegment { spawnPoints: [{ config: SpawnPointSO { options: [[lt-drone]] }, movement { linearPointB: [0 3] } }] } }
        lt-strips: SpawnPointSO { category: lt-category, options: [[lt-spikes]] }
        lt-plain-strip { LevelSegment { spawnPoints: [{ config: lt-strips }] } }
        lt-long-strip { LevelSegment { spawnPoints: [{ config: lt-strips, spikesOverrides { overrideSpikeCount, spikeCount: 9 } }] } }
        lt-full { LevelSegment { startPoint: [0 0], endPoint: [20 4], spawnPoints: [
            { config: lt-items, localPosition: [10 1], relativeToGround, pattern { patternType: Line, count: 3, radius: 2 } }
            { config: lt-items, localPosition: [3 7] }
        ] } }
        lt-plank { TilePlatform { defaultLength: 4 }  BoxCollider { size: [3 0.2]  offset: [0.5 0] }  SpriteRenderer { sprite: square }  @face { SpriteRenderer } }
        lt-planks: PlatformConfigSO { prefab: lt-plank  defaultWidth: 4  maxWidth: 6 }
        lt-trap { TilePlatform  FallingPlatform  SpriteRenderer { sprite: square  drawMode: Sliced }  SpriteCutController { cutLeftNorm: 0.5 } }
        lt-traps: PlatformConfigSO { prefab: lt-trap  followSlope: no  defaultWidth: 6 }
        lt-trap-slope { LevelSegment { startPoint: [0 0], endPoint: [9 9], platforms: [
            { config: lt-traps, runtimeOverrides { overrideFalling, fallingDelay: 3 } } { config: lt-traps, followSlope }
        ] } }
        lt-platforms { LevelSegment {
            startPoint: [0 0], endPoint: [20 4]
            platforms: [
                { config: lt-planks, localPosition: [10 2], movement { linearPointB: [0 3] } }
                { config: lt-planks, localPosition: [3 7], relativeToGround: no, widthOverride: 30 }
                { config: lt-planks }
            ]
            spawnPoints: [{ config: lt-items, attachedPlatformIndex: 1, platformOffset: [1 0] }]
        } }
    )", "level-test.txt");
}

char Letter(const Template* segment) { return segment ? segment->name.back() : '-'; }

std::string Play(SegmentSequenceController& controller, int count) {
    std::string played;
    for (int i = 0; i < count; i++) played += Letter(controller.TryGetNext());
    return played;
}

SegmentSequenceController MixedPool(int seed, const char* pool = "lt-pool") {
    LoadLevelTestAssets();
    SegmentSequenceController controller({}, SeededRandom(seed));
    controller.SetMixedPoolFromConfig(Assets::Find<SharedSegmentPoolSO>(pool));
    return controller;
}
}

TEST("the rhythm: a breather after three hard segments or five in all, never two, never the same segment twice") {
    auto controller = MixedPool(7);
    std::string played = Play(controller, 400);
    int hard = 0, sinceBreather = 0;
    for (size_t i = 0; i < played.size(); i++) {
        CHECK(i == 0 || played[i] != played[i - 1]);
        bool due = hard >= 3 || sinceBreather >= 5;       // the only breather doesn't match the difficulty, but is used anyway
        CHECK_EQUAL(played[i] == 'b', due);
        hard = strchr("hij", played[i]) ? hard + 1 : 0;
        sinceBreather = played[i] == 'b' ? 0 : sinceBreather + 1;
    }
    auto again = MixedPool(7), other = MixedPool(8);
    CHECK_EQUAL(Play(again, 400), played);
    CHECK(Play(other, 400) != played);
}

TEST("what a pool holds once comes once in a run, and again in the next") {
    for (int seed = 1; seed <= 3; seed++) {
        auto controller = MixedPool(seed, "lt-surprise");
        const std::string played = Play(controller, 40);
        CHECK_EQUAL(std::ranges::count(played, 'h'), 1);
        CHECK(played.find('b') == 5 && played.rfind('b') == 5);   // too hard to come by chance, but a breather when one is due
    }
}

TEST("a pool can keep a segment away until some others have come, and some of its segments for later in the run") {
    auto varied = MixedPool(1, "lt-varied");
    const std::string played = Play(varied, 40);
    for (size_t i = 2; i < played.size(); i++) CHECK(played[i] != played[i - 1] && played[i] != played[i - 2]);
    CHECK_EQUAL(varied.GetDebugInfo(0).availableEntries, 1);

    SharedSegmentPoolSO pool;
    for (int i = 0; i < 14; i++) {
        const std::string name = "lt-slow-" + std::to_string(i);
        Assets::LoadText(name + " { LevelSegment }", "level-test.txt");
        pool.AddToPool(Assets::Find<Template>(name), 1);
    }
    pool.breatherInterval = 0;
    pool.repeatInterval = 2;
    pool.newInterval = 4;
    SegmentSequenceController slow({}, SeededRandom(1));
    slow.SetMixedPoolFromConfig(&pool);
    std::set<Template*> met;
    std::vector<int> news;                                // when something new came
    for (int i = 0; i < 200; i++) if (met.insert(slow.TryGetNext()).second) news.push_back(i);
    CHECK_EQUAL(met.size(), pool.weightedPool.size());
    for (size_t i = 10; i < news.size(); i++) CHECK(news[i] - news[i - 1] >= 4);   // with ten, there are always eight to choose from
}

TEST("sequences: endings first, then the start, then the pool; what may not follow waits for one empty segment only") {
    LogCatcher log("may not follow");
    auto controller = MixedPool(1);
    controller.EnqueueStartup(Assets::Find<SegmentSequenceSO>("lt-start"));
    CHECK_EQUAL(Play(controller, 1), "n");
    controller.PushPriority(Assets::Find<SegmentSequenceSO>("lt-end-2"));
    controller.PushPriority(Assets::Find<SegmentSequenceSO>("lt-end-1"));
    CHECK_EQUAL(Play(controller, 4), "xmbh");
    CHECK(!controller.HasPriority());
    CHECK(!controller.HasStartupRemaining());
    CHECK(!controller.IsContentExhausted());

    controller.PushPriority(Assets::Find<SegmentSequenceSO>("lt-end-1"));
    CHECK_EQUAL(Play(controller, 1), "-");                // x may not follow h
    controller.NotifySegmentSpawned(Assets::Find<Template>("lt-e"));
    int errors = LogErrorCount();
    CHECK_EQUAL(Play(controller, 2), "xm");               // nor e, but it is used anyway: otherwise the level would never end
    CHECK_EQUAL(LogErrorCount() - errors, 1);
    controller.ClearAll();
    CHECK(controller.IsContentExhausted());
    CHECK_EQUAL(controller.LastSpawnedName(), "<none>");
}

TEST("ground pieces between gaps") {
    struct Case { std::vector<GapData> gaps; std::string pieces; } cases[] = {
        {{}, "-10..10 "},
        {{{2, 4}}, "-10..2 4..10 "},
        {{{6, 8}, {4, 2}, {1, 1.005f}}, "-10..2 4..6 8..10 "},
        {{{-12, -8}, {9, 30}}, "-8..9 "},
        {{{-10, 10}}, ""},
        {{{0, 8}, {2, 4}}, "-10..0 8..10 "},              // one inside the other
    };
    for (auto& c : cases) {
        auto* segment = (new GameObject("segment"))->AddComponent<LevelSegment>();
        segment->gaps = c.gaps;
        segment->RefreshAllGroundComponents();
        std::string found;
        std::vector<PolygonCollider*> colliders;
        segment->gameObject->GetComponentsInChildren(colliders);
        for (auto* collider : colliders) {
            auto& path = collider->paths[0];
            found += Shown(path[0].x) + ".." + Shown(path[1].x) + " ";
            CHECK_NEAR(path[0].y - path[3].y, 2, 1e-5);
        }
        CHECK_EQUAL(found, c.pieces);
        CHECK_EQUAL(segment->GetComponentInChildren<SegmentGroundMesh>()->GetMeshStats().triangles, int(2 * colliders.size()));
    }
}

TEST("a gap with own heights ends and begins the ground there, its lower edge counts as footing, and heights are in world space") {
    auto* segment = (new GameObject("segment"))->AddComponent<LevelSegment>();
    segment->startPoint = {0, 0};
    segment->endPoint = {10, 5};
    segment->gaps = {{.startX = 4, .endX = 6, .useCustomY = true, .startY = 1, .endY = 4}};
    segment->gameObject->SetPosition({100, 3});
    std::vector<LevelSegment::GroundPiece> pieces;
    segment->GetGroundPieces(pieces);
    CHECK_EQUAL(pieces.size(), 2u);
    CHECK(pieces[0].right == Vec2(4, 1) && pieces[1].left == Vec2(6, 4));
    for (auto [x, y] : {std::pair(90.f, 3.f), {104.f, 5.f}, {120.f, 8.f}}) CHECK_NEAR(segment->GetYAtX(x), y, 1e-4);
    for (auto [x, y] : {std::pair(90.f, 3.f), {102.f, 3.5f}, {105.f, 4.f}, {108.f, 7.5f}, {120.f, 8.f}}) CHECK_NEAR(segment->GetFootingY(x), y, 1e-4);
}

TEST("patterns lay their points out in order") {
    using enum SpawnPatternType;
    struct Case { SpawnPattern pattern; size_t count; Vec2 first, last; } cases[] = {
        {{.patternType = Single, .count = 9}, 1, {0, 0}, {0, 0}},
        {{.patternType = Line, .count = 5, .radius = 2}, 5, {-2, 0}, {2, 0}},
        {{.patternType = Line, .count = 1}, 1, {-1, 0}, {-1, 0}},
        {{.patternType = Line, .count = 0}, 0, {}, {}},
        {{.patternType = Line, .count = 2, .rotation = 90}, 2, {0, -1}, {0, 1}},
        {{.patternType = Circle, .count = 4, .radius = 2}, 4, {2, 0}, {0, -2}},
        {{.patternType = Arc, .count = 3, .radius = 3}, 3, {3, 0}, {-3, 0}},
        {{.patternType = Grid, .gridRows = 2, .gridCols = 3}, 6, {-1, -0.5f}, {1, 0.5f}},
        {{.patternType = Spiral, .count = 4, .radius = 4, .spiralTurns = 1}, 4, {0, 0}, {0, -3}},
        {{.patternType = Arrow}, 52, {-0.3f, 0}, {0, 5}},
        {{.patternType = Text, .text = "i#\n-"}, 20, {-1, 1.5f}, {1, -4.5f}},
        {{.patternType = Wave, .count = 3, .waveFrequency = Pi / 2}, 3, {-1, -1}, {1, 1}},
        {{.patternType = Cross, .count = 8}, 9, {-1, 0}, {0, 1}},
        {{.patternType = Cross, .count = 8, .crossThickness = 1}, 27, {-1, 0}, {-0.5f, 1}},
        {{.patternType = Diamond, .count = 0}, 8, {0, 1}, {-0.5f, 0.5f}},
        {{.patternType = Heart, .radius = 16, .arrowResolution = 1}, 10, {0, 5}, {}},
        {{.patternType = ZigZag, .count = 2}, 2, {-1, 1}, {1, -1}},
        {{.patternType = Random, .count = 5, .randomSeed = 42}, 5, {}, {}},
    };
    for (auto& c : cases) {
        std::vector<Vec3> points;
        c.pattern.GetPatternPositions({100, 0}, {}, points);
        CHECK_EQUAL(points.size(), c.count);
        if (points.size() != c.count || points.empty() || c.pattern.patternType == Random) continue;
        CHECK_NEAR(points.front().x, 100 + c.first.x, 1e-4);
        CHECK_NEAR(points.front().y, c.first.y, 1e-4);
        if (c.pattern.patternType == Heart) continue;
        CHECK_NEAR(points.back().x, 100 + c.last.x, 1e-4);
        CHECK_NEAR(points.back().y, c.last.y, 1e-4);
    }
    SpawnPattern cloud{.patternType = Random, .count = 5, .randomOffset = 1, .randomSeed = 42};
    std::vector<Vec3> points;
    cloud.GetPatternPositions({}, {}, points);
    cloud.GetPatternPositions({}, {}, points);
    for (size_t i = 0; i < 5; i++) CHECK(points[i] == points[i + 5]);
}

TEST("a segment places its items on the slope, gives them back, and shows nothing of its last use") {
    LoadLevelTestAssets();
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    auto full = Assets::Find<Template>("lt-full");
    auto item = Assets::Find<Template>("lt-item");
    auto segment = pool->Get(full, Vec3{})->GetComponent<LevelSegment>();
    int spawned = 0;
    auto token = segment->OnObjectSpawned.Listen([&](GameObject* o) {
        float x[] = {8, 10, 12, 3}, y[] = {3, 3, 3, 7};
        CHECK_NEAR(o->Position().x, x[spawned], 1e-4);
        CHECK_NEAR(o->Position().y, y[spawned], 1e-4);
        spawned++;
    });
    segment->Initialize();
    CHECK_EQUAL(spawned, 4);
    CHECK_EQUAL(pool->GetInUseCount(item), 4);

    GameObject* hidden = nullptr;                         // one is inactive, but still in the segment
    for (auto* child : segment->gameObject->Children()) if (child->GetComponent<LevelTestItem>()) hidden = child;
    hidden->SetActive(false);
    Ref<GameObject> gone = hidden;
    pool->Return(full, segment->gameObject);
    CHECK(!gone);
    CHECK_EQUAL(pool->GetAvailableCount(item), 3);
    CHECK(pool->Get(full, Vec3{}) == segment->gameObject);
    CHECK_EQUAL(segment->Spawner()->SpawnedCount(), 0);
    CHECK(!segment->GetComponentInChildren<LevelTestItem>(true));
}

TEST("platforms come from the pool in the requested width and initial state, and return with the items on them") {
    LoadLevelTestAssets();
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    auto prefab = Assets::Find<Template>("lt-platforms"), plank = Assets::Find<Template>("lt-plank"), item = Assets::Find<Template>("lt-item");
    auto segment = pool->Get(prefab, Vec3{})->GetComponent<LevelSegment>();
    for (int use = 0; use < 2; use++) {
        segment->Initialize();
        const float widths[] = {4, 6, 4};                 // its own, the widest, and its own again
        for (size_t i = 0; i < 3; i++) {
            GameObject* platform = segment->platforms[i].instance.get();
            auto collider = platform->GetComponent<BoxCollider>();
            CHECK_NEAR(collider->size.x, widths[i] * 3 / 4, 1e-4);
            CHECK_NEAR(collider->offset.x, widths[i] / 8, 1e-4);
            CHECK_NEAR(platform->FindChild("face")->LocalScale().x, widths[i] / 4, 1e-4);
            CHECK_NEAR(platform->GetComponent<SpriteRenderer>()->LocalBounds().width, widths[i] / 4, 1e-4);
            CHECK(platform->LocalScale() == Vec3(1, 1, 1));
        }
        GameObject* rising = segment->platforms[0].instance.get();
        CHECK_NEAR(rising->Position().y, 4, 1e-4);        // 2 above the middle of the slope
        CHECK_NEAR(rising->Rotation().AngleZ(), std::atan2(4, 20) * RadToDeg, 1e-3);
        Wait(0.5);
        CHECK_NEAR(rising->Position().y, 5, 0.05);
        CHECK(item && pool->GetInUseCount(item) == 1);
        CHECK_NEAR(segment->platforms[1].instance->GetComponentInChildren<LevelTestItem>()->gameObject->WorldScale().x, 1, 1e-4);
        segment->RefreshPlatforms();
        CHECK_EQUAL(pool->GetInUseCount(item), 0);
        for (float width : {5.f, 6.f}) {
            segment->UpdatePlatformWidth(1, width);
            CHECK_NEAR(segment->platforms[1].instance->FindChild("face")->LocalScale().x, width / 4, 1e-4);
        }

        auto* guest = new GameObject("guest");
        segment->Adopt(guest);
        Ref<GameObject> gone = guest;
        pool->Return(segment->gameObject);
        CHECK(!gone);
        CHECK(pool->GetInUseCount(plank) == 0 && pool->GetInUseCount(item) == 0);
        CHECK_EQUAL(pool->GetTotalCreated(plank), 3);
        CHECK(pool->Get(prefab, Vec3{}) == segment->gameObject);
    }
}

TEST("a platform leans as all of its kind, unless it says so itself, and its values reach each of its components") {
    LoadLevelTestAssets();
    LevelSegment* segment = Instantiate(Assets::Find<Template>("lt-trap-slope"))->GetComponent<LevelSegment>();
    segment->Initialize();
    for (size_t i : {0, 1}) CHECK_NEAR(segment->platforms[i].instance->Rotation().AngleZ(), 45 * float(i), 1e-3);
    CHECK_EQUAL(segment->platforms[0].instance->GetComponent<FallingPlatform>()->fallDelay, 3.f);
    CHECK_NEAR(segment->platforms[0].instance->GetComponent<SpriteRenderer>()->block.GetFloat("_RightPos"), 3, 1e-4);   // cut for its own width
}

TEST("changes that a spawn point makes to an item are reset at its next use") {
    LoadLevelTestAssets();
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    auto strip = Assets::Find<Template>("lt-spikes");
    int lengths[3], i = 0;
    for (auto* name : {"lt-plain-strip", "lt-long-strip", "lt-plain-strip"}) {
        auto segment = pool->Get(Assets::Find<Template>(name), Vec3{})->GetComponent<LevelSegment>();
        segment->Initialize();
        lengths[i++] = segment->GetComponentInChildren<ScalableSpikes>()->spikeCount;
        pool->Return(segment->gameObject);
    }
    CHECK_EQUAL(lengths[0], 2);
    CHECK_EQUAL(lengths[1], 9);
    CHECK_EQUAL(lengths[2], 2);
    CHECK_EQUAL(pool->GetTotalCreated(strip), 1);
}

TEST("a hazard that stands still by itself takes the path of its spawn point") {
    LoadLevelTestAssets();
    auto segment = Instantiate(Assets::Find<Template>("lt-float"))->GetComponent<LevelSegment>();
    segment->Initialize();
    GameObject* drone = segment->GetComponentInChildren<DroneObstacle>()->gameObject;
    const float start = drone->Position().y;
    Wait(1);
    CHECK_NEAR(drone->Position().y - start, 2, 0.1);
}

TEST("the generator chains segments end to start, ends the level when asked, and can restart") {
    LogCatcher log("may not follow");
    LoadLevelTestAssets();
    (new GameObject("camera"))->AddComponent<Camera>();
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    auto* generator = (new GameObject("run"))->AddComponent<LevelGenerator>();
    generator->Initialize(Assets::Find<LevelGeneratorConfigSO>("lt-distances"), Assets::Find<LevelConfigSO>("lt-level"), 5);
    auto letters = [&] {
        std::string all;
        Vec3 end{0, -2};                                  // the first starts at the player, at the level's height
        for (auto& data : generator->SpawnedSegments()) {
            CHECK(Length(data.segment->GetStartPosition() - end) < 1e-4f);
            end = data.segment->GetEndPosition();
            CHECK_NEAR(data.endX, end.x, 1e-4);
            all += Letter(data.prefab.get());
        }
        return all;
    };
    generator->ForceForwardCoverage();
    std::string first = letters();
    CHECK_EQUAL(first.size(), 6u);                        // 60 units ahead
    CHECK_EQUAL(first.substr(0, 2), "nh");
    CHECK(generator->GetSegmentForPosition({14, 0}) == generator->SpawnedSegments()[1].segment);
    CHECK(generator->GetSegmentForPosition({-50, 0}) == generator->SpawnedSegments()[0].segment);
    GameObject* placed = (new GameObject)->AddComponent<PlaceableSpawner>()->Spawn(Assets::Find<PlaceableItemSO>("lt-thing"), {14, 0});
    CHECK(placed->Parent() == generator->SpawnedSegments()[1].segment->gameObject);   // it scrolls with the road
    Frames(1);
    CHECK_EQUAL(placed->Position().x, 14.f);              // and moves where it was placed

    int ending = 0;
    auto token = generator->OnSegmentSpawned.Listen([&](GameObject*) { ending += generator->IsSpawningEndingSegment; });
    generator->TriggerEndingSequences();
    generator->ForceForwardCoverage();
    std::string ended = letters();
    CHECK(ended.ends_with("xmb"));
    CHECK_EQUAL(ending, 3);

    int removed = 0;
    auto token2 = generator->OnSegmentRemoved.Listen([&](GameObject*) { removed++; });
    generator->ResetLevel();
    CHECK_EQUAL(removed, int(ended.size()));
    CHECK_EQUAL(letters().substr(0, 2), "nh");
    CHECK_EQUAL(pool->GetTotalCreated(Assets::Find<Template>("lt-x")), 1);
}

TEST("a sequence that is queued in the middle of a level is placed at once, and isn't taken for the ending") {
    LoadLevelTestAssets();
    (new GameObject("camera"))->AddComponent<Camera>();
    (new GameObject("pool"))->AddComponent<PoolManager>();
    auto* generator = (new GameObject("run"))->AddComponent<LevelGenerator>();
    generator->Initialize(Assets::Find<LevelGeneratorConfigSO>("lt-distances"), Assets::Find<LevelConfigSO>("lt-level"), 5);
    generator->ForceForwardCoverage();
    std::string added;
    auto token = generator->OnSegmentSpawned.Listen([&](GameObject* segment) {
        added += Letter(segment->SourceTemplate());
        CHECK(!generator->IsSpawningEndingSegment);
    });
    generator->QueuePrioritySequence(Assets::Find<SegmentSequenceSO>("lt-start"));
    generator->ForceForwardCoverage();
    CHECK_EQUAL(added, "nh");
}

TEST("the lowest ground between two places may be in a valley between them") {
    LoadLevelTestAssets();
    (new GameObject("camera"))->AddComponent<Camera>();
    (new GameObject("pool"))->AddComponent<PoolManager>();
    auto* generator = (new GameObject("run"))->AddComponent<LevelGenerator>();
    generator->Initialize(Assets::Find<LevelGeneratorConfigSO>("lt-distances"), Assets::Find<LevelConfigSO>("lt-valleys"), 1);
    generator->ForceForwardCoverage();                    // from a height of -2
    struct { float from, to, lowest; } cases[] = {
        {0, 7, -3}, {7, 30, -4}, {10, 40, -4}, {15, 17, -4}, {17, 20, -4}, {18.5f, 30, -3 + 0.5f / 12}, {30, 35, -2}, {-9, -1, Infinity}};
    for (auto& c : cases) CHECK_NEAR(generator->LowestGround(c.from, c.to), c.lowest, 1e-4);
}

TEST("the scrolled distance reports every hundred units once, and only the last of several passed in one step") {
    auto* scroll = (new GameObject("run"))->AddComponent<ScrollService>();
    scroll->Initialize(8);
    std::string heard;
    auto milestones = scroll->OnDistanceMilestone.Listen([&](float d) { heard += Shown(d) + " "; });
    auto speeds = scroll->OnSpeedChanged.Listen([&](float s) { heard += "speed " + Shown(s) + " "; });
    scroll->AddDistance(99);
    scroll->AddDistance(2);
    scroll->AddDistance(319);
    scroll->AddDistance(-500);
    CHECK_EQUAL(scroll->Distance(), 0.f);
    scroll->AddDistance(150);
    scroll->ResetDistance();
    scroll->AddDistance(150);
    scroll->SetSpeed(8);
    scroll->SetSpeed(-3);
    CHECK_EQUAL(heard, "100 400 100 speed 0 ");
}

TEST("a reused piece of foreground stands at its new height") {
    auto* piece = new GameObject("piece");
    piece->SetPosition({10, 5});
    auto* scrollable = piece->AddComponent<Scrollable>();
    scrollable->Update();
    piece->SetActive(false);
    piece->SetPosition({30, 2});
    piece->SetActive(true);
    scrollable->SetInitialX(30);
    scrollable->Update();
    CHECK(piece->Position() == Vec3(30, 2));
}

TEST("the real segments give time to react: room at both ends, holes that a jump carries over, one thing at a time") {
    UseGameAssets();
    constexpr float Room = 7, Between = 9, EasyHole = 4, WidestHole = 6, EasyDifficulty = 1;
    constexpr float HoleForJumpAndDash = 10, MasterDifficulty = 1.5f;
    constexpr float HighestStep = 3, OneThing = 1.5f, OneSlide = 1.6f, FartherByHeight = 0.5f;
    int seen = 0;
    std::map<Template*, float> widest;                    // the widest hole that a piece may have, in the level where that is least
    for (auto* level : Assets::FindAll<LevelConfigSO>()) {
        if (!level->SharedPool() || !level->difficultyProfile) continue;
        auto meet = [&](Template* piece, float difficulty) {
            const float hole = difficulty < EasyDifficulty ? EasyHole : difficulty < MasterDifficulty ? WidestHole : HoleForJumpAndDash;
            auto known = widest.emplace(piece, hole * level->speed).first;
            known->second = std::min(known->second, hole * level->speed);   // jumps get longer with the speed
        };
        for (auto& entry : level->SharedPool()->weightedPool) {
            if (auto* piece = dynamic_cast<Template*>(entry.item.get())) meet(piece, piece->Get<LevelSegment>()->minDifficulty);
            if (auto* sequence = dynamic_cast<SegmentSequenceSO*>(entry.item.get()))   // which may be the first thing in the level
                for (auto& item : sequence->items) meet(item.segmentPrefab.get(), level->difficultyProfile->min);
        }
        if (auto* easy = level->sequences->easySequence.get()) for (auto& item : easy->items) meet(item.segmentPrefab.get(), 0);
    }
    for (auto [prefab, widestHole] : widest) {
        auto segment = prefab->Get<LevelSegment>();
        if (!segment || !segment->segmentTag) continue;
        seen++;
        struct Hole { float left, right, drop = 0; };
        std::vector<Hole> holes;
        std::vector<std::pair<float, float>> dangers;
        for (auto& gap : segment->gaps) {
            float left = gap.Left(), height = 0;
            for (auto& platform : segment->platforms) {       // platforms over a gap divide it, and a teleport across closes it
                float half = platform.GetEffectiveWidth() / 2, at = platform.localPosition.x;
                auto& leads = platform.runtimeOverrides;
                if (leads && leads->overrideTeleport && at < gap.Left() && at + leads->teleportOffset.x > gap.Right()) left = gap.Right();
                if (at < gap.Left() || at > gap.Right() || platform.localPosition.y > HighestStep) continue;
                holes.push_back({left, at - half});
                left = at + half;
                if (auto ferry = platform.GetPrefab()->Get<TriggeredElevator>(); ferry && ferry->topPoint) left += ferry->topPoint->LocalPosition().x;
                height = platform.localPosition.y;
            }
            holes.push_back({left, gap.Right(), std::max(0.f, height)});
        }
        auto isBehindTrampoline = [&](float left) {           // which throws the player over the hole
            return std::ranges::any_of(segment->platforms, [&](const PlatformData& platform) {
                const float behind = left - platform.localPosition.x - platform.GetEffectiveWidth() / 2;
                return platform.GetPrefab()->Get<TrampolinePlatform>() && behind >= 0 && behind < Room;
            });
        };
        for (auto [left, right, drop] : holes) {
            if (right - left < 0.1f) continue;
            if (!isBehindTrampoline(left)) dangers.push_back({left, right});
            if (right - left > widestHole + drop * FartherByHeight + 0.01f) FAIL(prefab->name + " has too wide a hole");
        }
        for (auto& point : segment->spawnPoints)
            if (point.config->GetCategory() == "Obstacles" && !point.config->options[0].prefab->Get<CrateObstacle>())
                dangers.push_back({point.localPosition.x - 0.5f, point.localPosition.x + 0.5f});
        std::sort(dangers.begin(), dangers.end());
        float free = segment->startPoint.x, least = Room;
        for (auto [left, right] : dangers) {
            if (left - free < least && (free == segment->startPoint.x || left - free > OneThing)) FAIL(prefab->name + " leaves no time before " + Shown(left));
            free = right;
            least = segment->segmentTag->difficultyTier >= 2 ? Room : Between;
        }
        if (segment->endPoint.x - free < Room) FAIL(prefab->name + " leaves no time behind " + Shown(free));

        std::vector<float> barriers;
        for (auto& point : segment->spawnPoints) if (point.config->name == "barriers") barriers.push_back(point.localPosition.x);
        std::ranges::sort(barriers);
        for (size_t i = 1; i < barriers.size(); i++)
            if (float apart = barriers[i] - barriers[i - 1]; apart > OneSlide + 0.01f && apart < Room)
                FAIL(prefab->name + " leaves hardly time to slide under the barriers at " + Shown(barriers[i]));
    }
    CHECK(seen >= 15);
}

namespace {
enum class Leap { Clears, Falls, Hurts };

// Jumps over each hole of a piece of road. `takeOff`: units from the hole's first edge, negative before it.
Leap LeapOver(const char* piece, float speed, float takeOff, float secondsBefore, bool withEnemies) {
    Track t;
    (new GameObject("scroll"))->AddComponent<ScrollService>()->Initialize(speed);
    auto segment = (new GameObject("pool"))->AddComponent<PoolManager>()->Get(Assets::Find<Template>(piece), Vec3{})->GetComponent<LevelSegment>();
    segment->Initialize();
    t.Ground(-40, 0)->SetParent(segment->gameObject);
    for (auto* item : segment->gameObject->Children()) if (item->GetComponent<EnemyBase>()) item->SetActive(withEnemies);
    bool hurt = false;
    auto token = t.run->Events.OnLifeLost.Listen([&] { hurt = true; });
    size_t jumps = 0;
    for (float way = -speed * secondsBefore; way < segment->endPoint.x; way += speed * float(Frame)) {
        segment->gameObject->SetPosition({-way, 0});
        Frames(1);
        if (jumps < segment->gaps.size() && way >= segment->gaps[jumps].Left() + takeOff) { t.Swipe<SwipeUpEvent>(); jumps++; }
        if (hurt) return Leap::Hurts;
        if (t.FeetY() < -1) return Leap::Falls;
    }
    return t.told.find("double") == std::string::npos ? Leap::Clears : Leap::Falls;   // only a second jump has saved him
}
}

TEST("what looks out of holes hits nobody whose jump clears them, whenever it comes up") {
    for (float speed : {14.3f, 15.5f}) {                  // when endless runs first meet such holes, and at the end
        int clear = 0;
        for (float takeOff : {-9.f, -8.5f, -8.f, -7.5f, -7.f, 0.3f, 0.6f, 0.9f}) {
            if (LeapOver("whack-a-bug", speed, takeOff, 0.3f, false) != Leap::Clears) continue;
            clear++;
            for (float before = 0.3f; before < 1.3f; before += 0.1f)
                if (LeapOver("whack-a-bug", speed, takeOff, before, true) == Leap::Hurts)
                    FAIL("at speed " + Shown(speed) + ", a jump " + Shown(takeOff) + " units from the edge is hit, " + Shown(before) + " s after the piece appeared");
        }
        CHECK(clear >= 3);
    }
}

TEST("every segment is used by some level or changed rule, and has the platforms that its items stand on") {
    UseGameAssets();
    std::set<const Asset*> met;
    for (auto* level : Assets::FindAll<LevelConfigSO>()) {
        met.insert(level->EmptySegmentPrefab());
        if (level->sequences) for (Template* piece : level->sequences->AllSegments()) met.insert(piece);
    }
    for (auto* rule : Assets::FindAll<GameplayModifierSO>())
        if (auto* road = dynamic_cast<SegmentSequenceSO*>(rule->road.get())) for (auto& item : road->items) met.insert(item.segmentPrefab.get());
    for (auto* piece : Assets::FindAll<Template>()) {
        auto segment = piece->Get<LevelSegment>();
        if (!segment || !segment->segmentTag) continue;
        if (!met.count(piece)) FAIL(piece->name + " is in no level");
        for (auto& point : segment->spawnPoints)
            if (!point.HasValidPlatformAttachment(*segment)) FAIL(piece->name + " has no " + point.GetDisplayName());
    }
    CHECK(met.size() >= 45);
}

TEST("no piece of road is in two entries of a level's pool, as it would come twice running") {
    UseGameAssets();
    for (auto& info : Assets::Find<GameContentCatalogSO>("GameContentCatalog")->levelList->levels) {
        std::set<const Template*> met;
        for (auto& entry : info->levelConfig->SharedPool()->weightedPool) {
            SharedSegmentPoolSO part;
            part.weightedPool = {entry};
            std::set<const Template*> pieces;             // a sequence may come back to one
            for (Template* piece : part.AllSegments()) pieces.insert(piece);
            for (auto* piece : pieces) if (!met.insert(piece).second) FAIL(info->Id() + " has " + piece->name + " in two entries of its pool");
        }
    }
}

TEST("a level offers something to do however long it gets: after its sequences, its pool has enough segments at every difficulty") {
    UseGameAssets();
    constexpr int FewestTasks = 4;                        // so that none is repeated at once, or every other time
    int seen = 0;
    for (auto* level : Assets::FindAll<LevelConfigSO>()) {
        auto* pool = level->SharedPool();
        if (!pool || pool->weightedPool.empty() || !level->difficultyProfile) continue;
        seen++;
        for (float difficulty = 0; difficulty <= level->difficultyProfile->max; difficulty += 0.1f) {   // from 0, as beginners have their own curve
            int tasks = 0, breathers = 0;
            for (auto& entry : pool->weightedPool) {
                if (entry.once) continue;
                auto* piece = dynamic_cast<Template*>(entry.item.get());
                auto segment = piece ? piece->Get<LevelSegment>() : nullptr;
                if (!segment || difficulty < segment->minDifficulty || difficulty > segment->maxDifficulty) continue;
                (SegmentSequenceController::IsBreatherPrefab(piece) ? breathers : tasks)++;
            }
            if (tasks >= FewestTasks && breathers > 0) continue;
            FAIL(Format("at difficulty {0:F1}, {1} goes on with {2} pieces and {3} breathers", difficulty, level->name, tasks, breathers));
            break;
        }
    }
    CHECK(seen >= 12);
}

TEST("an endless run stays new: after five minutes, few pieces come again soon, and some are met for the first time") {
    UseGameAssets();
    constexpr float Early = 300, End = 600, Soon = 120, LongestHunt = 40;   // seconds. LongestHunt is without a breather
    constexpr int Runs = 3, FewestNew = 15;
    constexpr float MostAgain = 0.25f;
    std::set<const LevelConfigSO*> worlds;
    for (auto& info : Assets::Find<GameContentCatalogSO>("GameContentCatalog")->levelList->levels) worlds.insert(info->levelConfig->endless.get());
    CHECK_EQUAL(worlds.size(), 3u);
    for (auto* world : worlds) {
        int late = 0, again = 0, fresh = 0;
        for (int seed = 1; seed <= Runs; seed++) {
            float breather = 0;
            for (auto& piece : EndlessRoad(*world, seed, End)) {
                if (piece.IsBreather()) breather = piece.time;
                if (piece.time - breather > LongestHunt) FAIL(world->name + " has no breather before " + piece.segment->name);
                if (piece.time < Early) continue;
                late++;
                again += piece.since <= Soon;
                fresh += piece.IsNew();
            }
        }
        const float share = float(again) / float(late);
        if (share > MostAgain) FAIL(Format("{0} repeats {1:P0} of its pieces within two minutes", world->name, share));
        if (fresh < FewestNew * Runs) FAIL(Format("{0} has {1} new pieces in {2} runs", world->name, fresh, Runs));
    }
}
