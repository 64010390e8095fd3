// The run's camera: what it shows on every screen, how it follows, zooms and shakes.
#include "engine/draw/camera.h"
#include "engine/platform/screen.h"
#include "game/camera/CameraFollow.h"
#include "game/camera/CameraManager.h"
#include "game/camera/CameraZoom.h"
#include "game/run/OutroSequence.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
struct Studio {
    CameraManager* manager;
    Camera* camera;
    GameObject* target = new GameObject("target");
    Studio() {
        auto* eye = new GameObject("eye");
        eye->SetPosition({5, 3, -10});
        camera = eye->AddComponent<Camera>();
        auto* o = new GameObject("cameras");
        o->AddComponent<CameraFollow>()->settings = Assets::Create<CameraFollowSettingsSO>("follow");
        o->AddComponent<CameraShake>();
        manager = o->AddComponent<CameraManager>();
        manager->SetGameplayCamera(camera, true);
        manager->SetFollowTarget(target, true);
    }
    Vec3 Place() const { return camera->gameObject->Position(); }
};
}

TEST("every screen shows the same length of road") {
    Studio s;
    s.camera->fieldOfView = 90;
    s.camera->fieldOfViewIsHorizontal = true;
    for (auto [width, height] : {std::pair(1440, 1080), std::pair(1920, 1080), std::pair(2520, 1080)}) {
        Screen::width = width;
        Screen::height = height;
        CHECK_NEAR(s.camera->ViewportToWorld({0, 0.5f, 10}).x, -5, 1e-3);
        CHECK_NEAR(s.camera->ViewportToWorld({1, 0.5f, 10}).x, 15, 1e-3);
    }
}

TEST("the camera keeps its x, follows up slowly and down fast, and does nothing when it isn't needed") {
    Studio s;
    Frames(2);
    CHECK_NEAR(s.Place().x, 5, 1e-5);
    CHECK_NEAR(s.Place().y, 1, 1e-3);                     // the offset without a settings asset
    s.target->SetPosition({0, 4});
    Frames(6);
    float up = s.Place().y - 1;
    Frames(200);
    CHECK_NEAR(s.Place().y, 5, 0.01);
    s.target->SetPosition({0, 0});
    Frames(6);
    CHECK(up > 0 && 5 - s.Place().y > 2 * up);
    Destroy(s.target);
    Frames(2);
    CHECK(!s.manager->Enabled());
    s.manager->Shake(ShakeChannel::Hit, 0.5f, 0.1f);
    CHECK(s.manager->Enabled());
    Frames(10);
    CHECK(!s.manager->Enabled());
}

TEST("a calm camera hurries only to keep its target in the picture") {
    auto* target = new GameObject("target");
    CameraFollow* follows[2];                             // one that lets its target leave, and one that doesn't
    for (auto*& follow : follows) {
        follow = (new GameObject)->AddComponent<CameraFollow>();
        follow->settings = Assets::Create<CameraFollowSettingsSO>("calm");
        follow->settings->smoothTimeUp = follow->settings->smoothTimeDown = 2;
        follow->SetFollowTarget(target, true, {});
    }
    follows[1]->settings->edgeMargin = follows[1]->settings->edgeZone = 1;
    auto leap = [&](float height) {
        float furthest = 0;
        for (int frame = 0; frame <= 60; frame++) {
            target->SetPosition({0, height * std::sin(float(frame) / 60 * Pi)});
            for (auto* follow : follows) follow->UpdateFollow(1 / 60.f, {}, {.viewAbove = 5, .viewBelow = 4});
            furthest = std::max(furthest, std::abs(target->Position().y - follows[1]->LastFollowPosition().y));
        }
        return furthest;
    };
    leap(2.5f);
    CHECK_EQUAL(follows[0]->LastFollowPosition().y, follows[1]->LastFollowPosition().y);
    CHECK(leap(9) < 4);
    CHECK(leap(-9) < 3);
}

TEST("the camera goes smoothly after whoever comes out of a portal") {
    for (float frame : {1 / 30.f, 1 / 60.f, 1 / 120.f}) {
        auto* target = new GameObject("target");
        auto* follow = (new GameObject)->AddComponent<CameraFollow>();
        follow->settings = Assets::Create<CameraFollowSettingsSO>("calm");
        follow->settings->smoothTimeUp = 2;
        follow->settings->edgeMargin = follow->settings->edgeZone = 1;
        follow->SetFollowTarget(target, true, {});
        target->SetPosition({0, 5});
        float before = 0, fastest = 0;
        for (float time = 0; time < 0.3f; time += frame) {
            follow->UpdateFollow(frame, {}, {.viewAbove = 5.5f, .viewBelow = 4});
            const float camera = follow->LastFollowPosition().y;
            fastest = std::max(fastest, (camera - std::exchange(before, camera)) / frame);
        }
        CHECK(fastest < 8);
        CHECK(5 - before < 4.5f);                         // he is clear of the margin
    }
}

TEST("whoever jumps high, or down to a lower road, sees the road before he lands") {
    UseGameAssets();
    constexpr int JumpEvery = 18;                         // frames
    constexpr float Frame = 1 / 60.f, Jump = 16, Rise = 50, Fall = 90, Feet = 0.8f;
    const struct { float halfPicture; int jumps; float drop; bool stepsBack; } cases[] = {
        {5.9f, 3, 0, false}, {4.9f, 3, 0, true}, {4.5f, 3, 0, true}, {4.5f, 2, 0, false}, {5.9f, 1, 4, false}, {5.9f, 2, 4, true}, {4.5f, 1, 2, false}};
    for (auto& c : cases) {
        auto* target = new GameObject("target");
        auto* follow = (new GameObject)->AddComponent<CameraFollow>();
        follow->settings = Assets::Find<CameraFollowSettingsSO>("camera-follow");
        follow->SetFollowTarget(target, true, {});
        CameraFollow::Surroundings around{.isOnGround = true, .roadBelow = -Feet, .roadAhead = -Feet - c.drop};
        follow->UpdateFollow(Frame, {}, around);
        around.isOnGround = false;

        float y = 0, speed = 0, before = 0, fastest = 0, farthest = 1;
        int frame = 0, hidden = 0;                        // `hidden` is the last frame in which the road was below the picture
        for (; y > -c.drop || speed >= 0; frame++) {
            if (frame % JumpEvery == 0 && frame < JumpEvery * c.jumps) speed = Jump;
            y += speed * Frame;
            speed -= (speed > 0 ? Rise : Fall) * Frame;
            target->SetPosition({0, y});
            around.viewAbove = c.halfPicture * follow->Distance() + 1.6f;
            around.viewBelow = c.halfPicture * follow->Distance() - 1.6f;
            follow->UpdateFollow(Frame, {}, around);
            const float camera = follow->LastFollowPosition().y;
            farthest = std::max(farthest, follow->Distance());
            if (camera - around.viewBelow > around.roadAhead) hidden = frame;
            fastest = std::max(fastest, std::abs(camera - std::exchange(before, camera)) / Frame);
        }
        CHECK(float(frame - hidden) * Frame > (c.drop > 0 ? 0.25f : 0.5f));
        CHECK_EQUAL(farthest > 1.02f, c.stepsBack);
        CHECK(fastest < 20);                              // it doesn't fall with him
    }
}

TEST("a shake can still be seen after a tenth of a second") {
    Studio s;
    Frames(2);
    ShakeCamera(ShakeChannel::Hit, 1, 0.4f);
    float farthest = 0;
    for (int i = 0; i < 12; i++) {
        Frames(1);
        if (i >= 6) farthest = std::max(farthest, std::abs(s.Place().x - 5));
    }
    CHECK(farthest > 0.03f);
}

TEST("shakes of a channel add up, can be replaced, can be ended together, and leave the camera as it was") {
    auto* shake = (new GameObject("shake"))->AddComponent<CameraShake>();
    std::string told;
    auto started = shake->OnShakeStarted.Listen([&](ShakeChannel c) { told += "+" + EnumName(c); });
    auto ended = shake->OnShakeEnded.Listen([&](ShakeChannel c) { told += "-" + EnumName(c); shake->StopAllShakes(); });
    shake->Shake(ShakeChannel::Hit, 1, 0.1f, 20, 0);
    shake->Shake(ShakeChannel::UI, 1, 10, 20, 0);
    shake->Shake(ShakeChannel::Hit, -1, 1, 20, 0);        // nothing
    for (int i = 0; i < 3; i++) shake->UpdateShakes(0.03f);
    CHECK(Length(shake->ShakeOffset) > 0 && shake->CurrentShakeIntensity > 0.5f);
    CHECK_EQUAL(told, "+Hit+UI");
    shake->UpdateShakes(0.03f);                           // the first ends, and the handler of that stops the other
    CHECK_EQUAL(told, "+Hit+UI-Hit-UI");
    CHECK(!shake->HasActiveShakes());
    told.clear();
    shake->ReplaceOrStack(ShakeChannel::Hit, 1, 1, 20, 0, false);
    shake->ReplaceOrStack(ShakeChannel::Hit, 1, 1, 20, 0, true);
    CHECK_EQUAL(told, "+Hit+Hit");
    shake->StopShake(ShakeChannel::Hit);
    CHECK_EQUAL(told, "+Hit+Hit-Hit");
    CHECK(shake->ShakeOffset == Vec3());
}

TEST("a zoom waits, moves along its curve and calls back when it is done") {
    auto* zoom = (new GameObject("zoom"))->AddComponent<CameraZoom>();
    int done = 0;
    zoom->StartZoom(0, 10, 0.2f, Curve::Linear(), 0.1f, [&] { done++; });
    CHECK(zoom->IsActive());
    CHECK_EQUAL(*zoom->Tick(0.06f), 0);
    CHECK_EQUAL(*zoom->Tick(0.06f), 0);
    CHECK_NEAR(*zoom->Tick(5), 5, 1e-4);                  // a long frame counts as a tenth of a second
    CHECK_NEAR(*zoom->Tick(5), 10, 1e-4);
    CHECK(done == 1 && !zoom->Tick(0.1f));
    SegmentZoomController z(-10);
    z.ForceZoom(-13, 0.3f);
    CHECK(z.IsTransitioning());
    z.SetZoomImmediate(-12);
    CHECK(!z.IsTransitioning() && z.CurrentZ() == -12);
}

TEST("while the camera draws back at the end of a level it can come closer for a moment, also if the end is cut short") {
    Studio s;
    auto* outro = (new GameObject("outro"))->AddComponent<OutroSequence>();
    outro->settings = Assets::Create<OutroSettingsSO>("look-closer");
    outro->settings->enableCameraZoom = true;
    auto closer = [&] { return s.Place().z - s.manager->SegmentZoom().CurrentZ(); };
    for (bool cut : {false, true}) {
        outro->Play(nullptr);
        Wait(0.6);
        CHECK_NEAR(closer(), 3, 1e-3);
        if (cut) outro->Skip();
        Wait(cut ? 0.4 : 1.7);
        CHECK_NEAR(closer(), 0, 1e-3);
        CHECK_NEAR(s.Place().z, -25, 1e-3);
    }
}
