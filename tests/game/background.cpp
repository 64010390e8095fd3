// What lies behind the level, and the camera's intro and outro.
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "game/core/PoolManager.h"
#include "game/core/TimeManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/ScrollService.h"
#include "game/level/background/BackgroundLooper.h"
#include "game/level/background/BackgroundManager.h"
#include "game/level/background/ForegroundSpawner.h"
#include "game/level/background/ParallaxBackground.h"
#include "game/level/background/TiledBackgroundLayer.h"
#include "game/player/PlayerVfxController.h"
#include "game/run/GameplayManager.h"
#include "game/run/IntroSequence.h"
#include "game/run/OutroSequence.h"
#include "game/worldfx/PostProcessingController.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
// A run whose world passes at 30 units a second before a camera at the origin.
struct Stage {
    GameObject* object = new GameObject("run");
    GameplayManager* run = object->AddComponent<GameplayManager>();
    BackgroundManager* backdrop = object->AddComponent<BackgroundManager>();
    Camera* camera = (new GameObject("eye"))->AddComponent<Camera>();
    Stage() {
        camera->gameObject->SetPosition({0, 0, -10});
        run->scrollService = object->AddComponent<ScrollService>();
        run->scrollService->Initialize(30);
        run->State = GameplayState::Playing;
    }
    ~Stage() { Destroy(object); Destroy(camera->gameObject); }
};
}

TEST("a strip's pictures go to its other end when they have left the view, however far away they stand") {
    Assets::LoadText(R"(
        bg-picture { SpriteRenderer { sprite: square } }
        bg-strip { @strip { position: [0 0 40]  BackgroundLooper {}
            @a: bg-picture { position: [-60 0]  scale: [30 1] }  @b: bg-picture { position: [-30 0]  scale: [30 1] }
            @c: bg-picture { position: [0 0]  scale: [30 1] }    @d: bg-picture { position: [30 0]  scale: [30 1] }
            @e: bg-picture { position: [60 0]  scale: [30 1] } } }
    )", "background-test.txt");
    Stage s;
    s.backdrop->Apply(Assets::Find<Template>("bg-strip"));
    GameObject* strip = s.backdrop->CurrentInstance()->FindChild("strip");
    int wrapped = 0;
    for (int frame = 0; frame < 400; frame++) {
        std::vector<float> before;
        for (auto* o : strip->Children()) before.push_back(o->Position().x);
        Frames(1);
        float left = Infinity, right = -Infinity;
        for (size_t i = 0; i < before.size(); i++) {
            float x = strip->Children()[i]->Position().x;
            left = std::min(left, x);
            right = std::max(right, x + 30);
            if (x <= before[i]) continue;
            wrapped++;
            CHECK(s.camera->WorldToViewport({before[i] + 30, 0, 40}).x < 0);
        }
        CHECK_NEAR(right - left, 150, 0.01);
    }
    CHECK(wrapped >= 5);
}

TEST("of a strip, only what is out of view is switched off, also when the camera draws back while the world stands still") {
    Stage s;
    s.backdrop->Initialize(Assets::Create<BackgroundManagerConfigSO>("culling"));
    Strip strip;
    for (int i = 0; i < 9; i++) {
        auto* picture = new GameObject("picture", s.object);
        picture->SetPosition({float(i) * 30 - 90, 0, 40});
        picture->SetLocalScale({30, 1, 1});
        picture->AddComponent<SpriteRenderer>()->sprite = Assets::Find<Sprite>("square");
        strip.push_back(picture);
    }
    s.backdrop->RegisterLoopingLayer(strip, 1, 30);
    int missing = 0, off = 0;
    for (int frame = 0; frame < 400; frame++) {
        const bool stands = frame % 5 == 0;
        s.run->State = stands ? GameplayState::Continue : GameplayState::Playing;
        s.camera->gameObject->SetPosition({0, 0, stands ? -30.f : -10.f});
        Frames(1);
        for (auto& element : strip) {
            const SpriteRenderer* picture = element->GetComponent<SpriteRenderer>();
            if (picture->Enabled()) continue;
            off++;
            const Bounds area = picture->WorldBounds();
            missing += s.camera->WorldToViewport(area.min).x < 1 && s.camera->WorldToViewport(area.max).x > 0;
        }
    }
    CHECK_EQUAL(missing, 0);
    CHECK(off > 0);
}

TEST("every backdrop reaches both edges of the picture, also when the camera has stepped back for a high jump") {
    UseGameAssets();
    constexpr float Farthest = 22.7f;                     // from a piece of road that is seen from afar
    for (const char* world : {"city-backdrop", "vault-backdrop", "core-backdrop"}) {
        Stage s;
        s.camera->fieldOfView = 70;
        s.camera->fieldOfViewIsHorizontal = true;
        s.camera->gameObject->SetPosition({5, 2, -Farthest});
        s.backdrop->Apply(Assets::Find<Template>(world));
        std::vector<BackgroundLooper*> strips;
        s.backdrop->CurrentInstance()->GetComponentsInChildren(strips);
        CHECK(strips.size() >= 4);
        for (int frame = 0; frame < 500; frame++) {
            Frames(1);
            for (auto* strip : strips) {
                float left = Infinity, right = -Infinity;
                for (auto& element : strip->backgrounds) {
                    const Bounds area = element->GetComponent<SpriteRenderer>()->WorldBounds();
                    left = std::min(left, s.camera->WorldToViewport(area.min).x);
                    right = std::max(right, s.camera->WorldToViewport(area.max).x);
                }
                if (left <= 0 && right >= 1) continue;
                FAIL(std::string(world) + ": " + strip->gameObject->name + " doesn't fill the picture");
                return;
            }
        }
    }
}

TEST("the world stands still at the end of a level, and as soon as time does") {
    Stage s;
    s.run->levelGenerator = s.object->AddComponent<LevelGenerator>();
    s.run->levelGenerator->SetEnabled(false);             // it has no level to build
    auto way = [&](int frames) {
        float before = s.run->scrollService->Distance();
        Frames(frames);
        return s.run->scrollService->Distance() - before;
    };
    CHECK_NEAR(way(16), 7.5, 0.1);
    s.run->levelGenerator->SetFreezeScrolling(true);
    CHECK_EQUAL(way(5), 0.f);
    s.run->levelGenerator->SetFreezeScrolling(false);
    Time::timeScale = 0;
    CHECK_EQUAL(way(5), 0.f);
    Time::timeScale = 0.5f;
    CHECK_NEAR(way(16), 3.75, 0.1);
    Time::timeScale = 1;
}

TEST("a tiled layer's picture runs through it and stays one picture after any distance") {
    Stage s;
    auto* object = new GameObject("sky");
    auto* face = object->AddComponent<SpriteRenderer>();
    face->sprite = Assets::Find<Sprite>("square");
    auto* layer = object->AddComponent<TiledBackgroundLayer>();   // the square is one unit wide
    for (auto [way, offset] : {std::pair(0.4f, 0.2f), std::pair(1.4f, 0.9f), std::pair(0.6f, 0.2f), std::pair(1.6f, 1.f)}) {
        layer->UpdateScroll(way);
        CHECK_NEAR(layer->CurrentOffset().x, offset, 1e-5);
    }
    layer->atlasColumns = 0;
    layer->ApplyAtlas();
    CHECK_EQUAL(layer->atlasColumns, 1);

    face->drawMode = SpriteDrawMode::Tiled;
    s.camera->orthographic = true;
    float width = 10 * s.camera->Aspect() * 1.2f + 4;
    for (auto [size, fitted] : {std::pair(Vec2{100, 30}, Vec2{width, 14}), std::pair(Vec2{15, 8}, Vec2{15, 8})}) {
        face->size = size;
        layer->FitToCamera();
        CHECK_NEAR(face->size.x, fitted.x, 0.01);
        CHECK_NEAR(face->size.y, fitted.y, 0.01);
    }
    Destroy(object);

    Assets::LoadText("bg-plain { SpriteRenderer { sprite: square }  TiledBackgroundLayer { createMaterialInstance: no } }", "background-test.txt");
    GameObject* plain = Instantiate(Assets::Find<Template>("bg-plain"));
    plain->GetComponent<TiledBackgroundLayer>()->UpdateScroll(0.4f);
    CHECK_NEAR(plain->GetComponent<SpriteRenderer>()->block.GetColor("_MainTex_ST").b, 0.2, 1e-5);   // any material can scroll
    Destroy(plain);

    auto* blank = (new GameObject("blank"))->AddComponent<TiledBackgroundLayer>();
    CHECK(!blank->Enabled());
    blank->UpdateScroll(1);
    CHECK_EQUAL(blank->CurrentOffset().x, 0);
    Destroy(blank->gameObject);
}

TEST("props pass in front at the height where they were placed, also when they are used again") {
    Assets::LoadText("bg-prop { SpriteRenderer { sprite: square } }", "background-test.txt");
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    Stage s;
    auto* props = (new GameObject("props"))->AddComponent<ForegroundSpawner>();
    props->prefabs = {Assets::Find<Template>("bg-prop")};
    props->minInterval = props->maxInterval = 60;
    int seen = 0;
    for (float height : {0.f, 7.f, -3.f}) {
        props->gameObject->SetPosition({0, height});
        auto entered = [&] { return !props->gameObject->Children().empty(); };
        if (!Happens(entered, 5)) break;
        GameObject* prop = props->gameObject->Children()[0];
        float first = prop->Position().x;
        CHECK(s.camera->WorldToViewport(prop->Position()).x > 1);
        Frames(5);
        CHECK_NEAR(prop->Position().y, height, 1e-4);
        CHECK_NEAR(first - prop->Position().x, 2.5, 0.6);
        seen++;
        Happens([&] { return !entered(); }, 5);
    }
    CHECK_EQUAL(seen, 3);
    Happens([&] { return !props->gameObject->Children().empty(); }, 5);
    Destroy(props->gameObject);                           // while its prop is still moving
    Frames(1);
    auto prefab = Assets::Find<Template>("bg-prop");
    CHECK_EQUAL(pool->GetAvailableCount(prefab) + pool->GetInUseCount(prefab), 0);
    Destroy(pool->gameObject);
}

TEST("props before a rising road are low from the start, as they overtake the lower road on their left") {
    Assets::LoadText(R"(
        bg-slope { LevelSegment { startPoint: [0 0]  endPoint: [20 4] } }
        bg-slopes: LevelConfigSO { sequences { sharedPool: SharedSegmentPoolSO { emptySegmentPrefab: bg-slope  weightedPool: [[bg-slope 1]] } } }
        bg-distances: LevelGeneratorConfigSO {}
        bg-low-prop { scale: [8 8]  Scrollable  SpriteRenderer { sprite: square } }
    )", "background-test.txt");
    auto* pool = (new GameObject("pool"))->AddComponent<PoolManager>();
    Stage s;
    auto* generator = s.object->AddComponent<LevelGenerator>();
    generator->Initialize(Assets::Find<LevelGeneratorConfigSO>("bg-distances"), Assets::Find<LevelConfigSO>("bg-slopes"), 1);
    auto* props = (new GameObject("props"))->AddComponent<ForegroundSpawner>();
    props->prefabs = {Assets::Find<Template>("bg-low-prop")};
    props->spawnZ = -5;
    props->belowRoad = 1;
    CHECK(Happens([&] { return !props->gameObject->Children().empty(); }, 5));
    GameObject* prop = props->gameObject->Children()[0];
    Frames(1);
    const float height = prop->Position().y;
    CHECK(Happens([&] { return prop->Position().x < -12; }, 5));
    CHECK_NEAR(prop->Position().y, height, 1e-4);
    Destroy(props->gameObject);
    Destroy(pool->gameObject);
}

TEST("a backdrop follows the camera's height: exactly, or slowly and in part") {
    UseGameAssets();
    Stage s;
    auto* follow = (new GameObject("backdrop"))->AddComponent<BackgroundYFollow>();
    auto* sky = (new GameObject("sky", follow->gameObject))->AddComponent<ParallaxLayer>();
    sky->ySmoothing = 0;
    auto moved = [&](float cameraY, int frames) {
        s.camera->gameObject->SetPosition({0, cameraY, -10});
        Frames(frames);
        return follow->gameObject->Position().y;
    };
    CHECK_NEAR(moved(4, 1), 4, 1e-5);
    CHECK_NEAR(sky->gameObject->Position().y, 4, 1e-5);   // the backdrop doesn't carry it farther
    auto* late = (new GameObject("next level"))->AddComponent<BackgroundYFollow>();
    late->matchCameraY = false;
    late->parallax = 1;
    auto* layer = (new GameObject("hills"))->AddComponent<ParallaxLayer>();
    layer->parallaxY = 0.5f;
    moved(9, 1);                                          // the camera takes its place in the frame in which the level is put up
    CHECK_NEAR(late->gameObject->Position().y, 9, 1e-5);
    moved(9, 30);
    CHECK_NEAR(layer->gameObject->Position().y, 0, 1e-5);
    Destroy(late->gameObject);
    Destroy(layer->gameObject);
    moved(4, 1);
    follow->ApplyConfig({.matchCameraY = false, .parallax = 0.5f, .lerpSpeed = 4});
    CHECK_EQUAL(follow->smoothTime, 0.25f);
    CHECK_NEAR(moved(4, 1), 2, 1e-5);
    float soon = moved(8, 3);
    CHECK(soon > 2.01f && soon < 3);
    CHECK_NEAR(moved(8, 200), 4, 0.01);
    Destroy(follow->gameObject);
}

TEST("dimming fades from its current value, and raises events only for real changes") {
    Stage s;
    auto* overlay = (new GameObject("dim"))->AddComponent<CanvasGroup>();
    s.backdrop->Initialize(nullptr, nullptr, overlay);
    std::string told;
    auto token = s.backdrop->OnDimStateChanged.Listen([&](bool dimmed) { told += dimmed ? "+" : "-"; });
    s.backdrop->HideDimImmediate();
    told.clear();
    s.backdrop->ShowDim();
    Frames(30);
    CHECK_NEAR(s.backdrop->CurrentDimAlpha(), 0.4, 1e-5);
    s.backdrop->ShowDim(0.8f, 0.2f);
    Frames(6);
    float halfway = s.backdrop->CurrentDimAlpha();
    CHECK(halfway > 0.45f && halfway < 0.8f);
    s.backdrop->HideDim(0.2f);
    CHECK(s.backdrop->CurrentDimAlpha() <= halfway);
    Frames(20);
    CHECK(!s.backdrop->IsDimmed() && !overlay->gameObject->ActiveSelf());
    CHECK_EQUAL(told, "+-");
    Destroy(overlay->gameObject);
}

TEST("the camera's intro ends once, whether it is played, skipped or switched off, and never without the character") {
    struct Case { bool enabled; float delay; int skipAfter, stopAfter; const char* told; };
    for (auto& c : {Case{true, 0, -1, -1, "started done appears completed "}, Case{true, 0.5f, 10, -1, "appears skipped done completed "},
                    Case{true, 0, 10, -1, "started appears skipped done completed "}, Case{true, 0, -1, 10, "started "}, Case{false, 0, -1, -1, "done "}}) {
        Stage s;
        auto* intro = (new GameObject("intro"))->AddComponent<IntroSequence>();
        intro->settings = Assets::Create<IntroSettingsSO>("way-in");
        intro->settings->enabled = c.enabled;
        intro->settings->delay = c.delay;
        intro->settings->dissolveDelay = 9;               // longer than the intro
        std::string told;
        EventToken tokens[] = {intro->OnIntroStarted.Listen([&] { told += "started "; }), intro->OnIntroSkipped.Listen([&] { told += "skipped "; }),
                               intro->OnDissolveStarted.Listen([&] { told += "appears "; }), intro->OnIntroCompleted.Listen([&] { told += "completed "; })};
        intro->Play(-10, intro->gameObject->AddComponent<PlayerVfxController>(), [&] { told += "done "; });
        Time::timeScale = 0;                              // it runs on real time
        for (int frame = 0; frame < 130; frame++) {
            if (frame == c.skipAfter) intro->Skip();
            if (frame == c.stopAfter) intro->Stop();
            Frames(1);
        }
        Time::timeScale = 1;
        CHECK_EQUAL(told, c.told);
        if (c.stopAfter < 0) CHECK_NEAR(s.camera->gameObject->Position().z, -10, 1e-4);
        Destroy(intro->gameObject);
    }
}

TEST("the camera's outro slows time and restores it, whether it is played, skipped or stopped") {
    struct Case { bool enabled; float delay; int skipAfter, stopAfter; const char* told; float z, timeScale; };
    for (auto& c : {Case{true, 0, -1, -1, "started slow completed done ", -20, 0.5f}, Case{true, 0.5f, 10, -1, "skipped completed done ", -20, 1},
                    Case{true, 0, 40, -1, "started slow skipped completed done ", -20, 1}, Case{true, 0, -1, 40, "started slow ", 0, 1},
                    Case{false, 0, -1, -1, "done ", 0, 1}}) {
        Stage s;
        auto* time = (new GameObject("time"))->AddComponent<TimeManager>();
        auto* outro = (new GameObject("outro"))->AddComponent<OutroSequence>();
        auto* settings = Assets::Create<OutroSettingsSO>("way-out");
        settings->enabled = c.enabled;
        settings->delay = c.delay;
        settings->endZ = -20;
        settings->enableHitStop = settings->enableSlowMotion = true;
        settings->slowMotionScale = 0.5f;
        outro->settings = settings;
        std::string told;
        EventToken tokens[] = {outro->OnOutroStarted.Listen([&] { told += "started "; }), outro->OnSlowMotionStarted.Listen([&] { told += "slow "; }),
                               outro->OnOutroSkipped.Listen([&] { told += "skipped "; }), outro->OnOutroCompleted.Listen([&] { told += "completed "; })};
        bool done = false;
        outro->Play(nullptr, [&] { done = true; });
        for (int frame = 0; frame < 130; frame++) {
            if (frame == 2 && c.enabled && !c.delay) CHECK_EQUAL(Time::timeScale, 0.f);
            if (frame == c.skipAfter) outro->Skip();
            if (frame == c.stopAfter) outro->Stop();
            Frames(1);
        }
        CHECK_EQUAL(told + (done ? "done " : ""), c.told);
        CHECK_EQUAL(Time::timeScale, c.timeScale);
        if (c.z) CHECK_NEAR(s.camera->gameObject->Position().z, c.z, 1e-4);
        Destroy(outro->gameObject);
        Frames(1);
        CHECK_EQUAL(Time::timeScale, 1.f);                // restored for the rest of the game
        Destroy(time->gameObject);
    }
}

TEST("phones get the cheaper glow, whatever a level asks for") {
    Assets::LoadText(R"(
        glow-usual { PostProcessingController }  glow-always-fine { PostProcessingController { mobileOptimizations: no } }
        glow-wanted: PostProcessingOverridesSO { bloomSkipIterations: 0 }
    )", "glow-test.txt");
    struct { const char* effects; bool isPhone, isFine; int skipped; } cases[] = {
        {"glow-usual", true, false, 2}, {"glow-usual", false, true, 0}, {"glow-always-fine", true, true, 0}};
    for (auto& c : cases) {
        Device::isPhone = c.isPhone;
        GameObject* effects = Instantiate(Assets::Find<Template>(c.effects));
        Frames(1);
        effects->GetComponent<PostProcessingController>()->ApplyOverrides(Assets::Find<PostProcessingOverridesSO>("glow-wanted"));
        const auto bloom = std::exchange(PostEffects::Current(), {}).bloom;
        CHECK_EQUAL(bloom.highQualityFiltering, c.isFine);
        CHECK_EQUAL(bloom.skipIterations, c.skipped);
        Destroy(effects);
    }
    Device::isPhone = true;
}

TEST("a second controller of the effects removes itself, and the camera still shows everything") {
    Assets::LoadText("two-effects { @eye { Camera }  @a { PostProcessingController { mainCamera: @eye } }  @b { PostProcessingController { mainCamera: @eye } } }",
                     "two-effects.txt");
    GameObject* scene = Instantiate(Assets::Find<Template>("two-effects"));
    Frames(1);
    CHECK(scene->FindChild("a") && !scene->FindChild("b"));
    CHECK_EQUAL(scene->FindChild("eye")->GetComponent<Camera>()->cullingMask, LayerMask(AllLayers));
    Destroy(scene);
    Frames(1);
}

TEST("a level's effects replace those of the last one, and its excluded layers are drawn without any") {
    Stage s;
    const LayerMask all(0b111), excluded(0b100), rest(0b011);
    s.camera->cullingMask = all;
    auto* effects = (new GameObject("effects"))->AddComponent<PostProcessingController>();
    auto* neon = Assets::Create<PostProcessingOverridesSO>("neon-test");
    neon->bloomIntensity = 2;
    neon->overrideColorAdjustments = true;
    neon->saturation = -20;
    neon->excludedLayers = excluded;
    auto* plain = Assets::Create<PostProcessingOverridesSO>("plain-test");
    plain->bloomIntensity = 0;

    const PostEffects& now = PostEffects::Current();
    effects->ApplyOverrides(neon);
    CHECK(now.bloom.on);
    CHECK_EQUAL(now.bloom.intensity, 2);
    CHECK(now.colorAdjustments.on);
    CHECK_EQUAL(now.colorAdjustments.saturation, -20);
    CHECK(s.camera->cullingMask == rest);
    auto clean = s.camera->gameObject->Children()[0]->GetComponent<Camera>();
    CHECK_EQUAL(clean->cullingMask, excluded);
    CHECK(!clean->postEffects);
    CHECK(!clean->clear);
    s.camera->mirrored = true;
    Frames(1);
    CHECK(clean->mirrored);
    effects->ApplyOverrides(plain);
    CHECK(!now.bloom.on && !now.colorAdjustments.on);
    CHECK(s.camera->cullingMask == all && !clean->gameObject->ActiveSelf());
    effects->ApplyOverrides(neon);
    Destroy(effects->gameObject);
    Frames(1);
    CHECK(s.camera->cullingMask == all);
    PostEffects::Current() = {};
}
