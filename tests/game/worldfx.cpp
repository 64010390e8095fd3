// Effects of the world: what they show, and that they leave everything as it was.
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "game/core/PoolManager.h"
#include "game/uifx/HologramEffect.h"
#include "game/worldfx/ScreenGlitchEffect.h"
#include "game/worldfx/ElectricRingVFX.h"
#include "game/worldfx/LocalFlashVfx.h"
#include "game/worldfx/ShieldHitCollider2D.h"
#include "game/worldfx/ShieldHitFX.h"
#include "game/worldfx/SpritePanningController.h"
#include "game/worldfx/TeleportVFXController.h"
#include "tests/game/track.h"
#include "tests/test.h"

namespace {
struct Traveller {
    GameObject* body = new GameObject("body");
    GameObject* figure = new GameObject("figure", body);
    SpriteRenderer* picture = figure->AddComponent<SpriteRenderer>();
    TeleportVFXController* effect = figure->AddComponent<TeleportVFXController>();
    Ref<Material> usual = Material::Create();

    Traveller() {
        UseGameAssets();
        figure->SetLocalPosition({0, -0.5f});
        picture->material = usual;
        effect->dissolveMaterial = Material::Create(Shader::Find("Sprites/Dissolve"));
    }
    ~Traveller() { Destroy(body); Frames(1); }
    void Go(Vec3 place) {
        effect->TeleportTo(place);
        body->SetPosition(place);
    }
    bool IsAsBefore() const { return picture->Enabled() && picture->material == usual && figure->LocalPosition() == Vec3{0, -0.5f}; }
};
}

TEST("a teleported figure is seen where it was, then nowhere, then on its body") {
    Traveller t;
    auto go = [](Traveller& t) -> Routine { co_await NextFrame(); t.Go({10, 2}); };
    t.picture->StartRoutine(go(t));                       // in the middle of a frame, like a portal
    Frames(1);
    CHECK_EQUAL(t.body->Position().x, 10.f);
    CHECK_NEAR(t.figure->Position().x, 0, 0.001);
    Wait(0.2);
    CHECK_NEAR(t.figure->Position().x, 0, 0.001);
    CHECK(t.picture->Enabled() && t.picture->material != t.usual);
    Wait(0.08);
    CHECK(!t.picture->Enabled());
    t.body->SetPosition({10, 3});                         // it jumps on arrival
    Wait(0.15);
    CHECK_NEAR(t.figure->Position().y, 2.5, 0.001);
    CHECK(t.picture->Enabled());
    Wait(0.3);
    CHECK(t.IsAsBefore());
}

TEST("an interrupted teleport leaves the figure visible and in its place") {
    Traveller t;
    for (double moment : {0.1, 0.28, 0.4}) {
        t.Go({10, 2});
        Wait(moment);
        t.Go({20, 2});
        Wait(moment);
        t.figure->SetActive(false);
        t.figure->SetActive(true);
        CHECK(t.IsAsBefore());
    }
    t.picture->SetEnabled(false);                         // hidden by other code: the effect must not show it again
    t.Go({0, 0});
    Wait(1);
    CHECK(!t.picture->Enabled());
    t.picture->SetEnabled(true);
    t.Go({10, 2});
    Wait(0.1);
    t.effect->SetEnabled(false);
    Wait(1);
    CHECK(t.IsAsBefore());
}

TEST("a picture that moves along its surface also does so when its pool gives it out again") {
    UseGameAssets();
    Assets::LoadText("flow-test { SpriteRenderer  SpritePanningController { scrollSpeedX: 4 } }", "flow.txt");
    auto* pools = (new GameObject("pools"))->AddComponent<PoolManager>();
    for (int use = 0; use < 2; use++) {
        GameObject* flow = pools->Get(Assets::Find<Template>("flow-test"));
        Frames(2);
        CHECK_EQUAL(flow->GetComponent<SpriteRenderer>()->block.GetFloat("_ScrollSpeedX"), 4.f);
        pools->Return(flow);
    }
}

TEST("a flash grows, fades and is gone") {
    Ref<GameObject> flash = LocalFlashVfx::Spawn({1, 2}, {0, 1, 1, 1}, 4, 1, 0.5f, 3)->gameObject;
    Wait(0.25);
    CHECK_NEAR(flash->LocalScale().x, 4, 0.2);
    Wait(0.7);
    CHECK_NEAR(flash->LocalScale().x, 4.8, 0.1);
    CHECK_NEAR(flash->LocalScale().y, 9.6, 0.2);
    Wait(0.1);
    CHECK(!flash);
}

namespace {
struct Shield {
    GameObject* object = new GameObject("shield");
    SpriteRenderer* picture = object->AddComponent<SpriteRenderer>();
    ShieldHitFX* hits = object->AddComponent<ShieldHitFX>();
    ShieldHitCollider2D* skin = object->AddComponent<ShieldHitCollider2D>();

    Shield() { skin->layers = LayerMask{"Obstacle"}; }
    ~Shield() { World::Clear(); }
    void Touch(float speed, const char* layer = "Obstacle") {
        auto* thing = new GameObject("thing");
        thing->layer = LayerIndex(layer);
        thing->SetPosition({1, 0});
        thing->AddComponent<Body>()->velocity = {-speed, 0};
        skin->OnTriggerEnter(*thing->AddComponent<BoxCollider>());
    }
    float Value(const char* name) const { return picture->block.GetFloat(name); }
};
}

TEST("a shield shows its last four hits, the newest first, each by its speed and for its time") {
    UseGameAssets();
    Shield s;
    const struct { float speed, strength; } cases[] = {{1, 0}, {11, 0.5f}, {30, 1}, {20, 1}, {6.5f, 0.25f}};
    for (auto& c : cases) {
        s.Touch(c.speed);
        Wait(0.05);
        CHECK_NEAR(s.Value("_HitStrength0"), c.strength, 0.001);
    }
    CHECK_EQUAL(s.Value("_HitCount"), 4);
    CHECK_NEAR(s.Value("_HitStrength3"), 0.5, 0.001);
    CHECK_NEAR(s.picture->block.GetColor("_HitPos0").r, 0.5, 0.001);   // the nearest point of the other collider

    s.Touch(20, "Pickup");                                // can't hit it, and the next may come at once
    s.Touch(12.8f);
    s.Touch(20);                                          // too soon
    Frames(1);
    CHECK_NEAR(s.Value("_HitStrength0"), 0.6, 0.001);
    Wait(1.3);
    CHECK_EQUAL(s.Value("_HitCount"), 0);
}

TEST("a lost life distorts the picture for a moment, also while time stands still, and leaves nothing changed") {
    Track track;
    auto* glitch = (new GameObject("glitch"))->AddComponent<ScreenGlitchEffect>();
    PostEffects& effects = PostEffects::Current();
    effects.analogGlitch.colorDrift = 0.1f;
    Time::timeScale = 0;
    for (double moment : {0.3, 0.7, 0.7}) {               // the second comes while the first still runs
        track.run->LoseLife("test");
        Wait(0.1);
        CHECK(effects.digitalGlitch.on);
        CHECK(effects.digitalGlitch.intensity > 0.6f);
        CHECK(effects.glitchWeight > 0.9f);
        Wait(moment - 0.1);
        glitch->useVolumeWeight = glitch->useVolumeWeight && moment < 0.5;   // for the third
    }
    track.run->Events.RaiseLifeLost();
    Wait(0.1);
    glitch->SetEnabled(false);
    Wait(0.1);
    Time::timeScale = 1;
    CHECK(!effects.analogGlitch.on);
    CHECK(!effects.digitalGlitch.on);
    CHECK_EQUAL(effects.glitchWeight, 1);
    CHECK_NEAR(std::exchange(effects.analogGlitch.colorDrift, 0.f), 0.1, 0.001);
}

TEST("rings and holograms change gradually to new values, and back to their usual look") {
    UseGameAssets();
    auto* sign = new GameObject("sign");
    auto* image = sign->AddComponent<Image>();
    auto* hologram = sign->AddComponent<HologramEffect>();
    auto seen = [&](const char* name) { return image->block.GetFloat(name); };
    CHECK_EQUAL(seen("_HologramIntensity"), 0);
    Wait(2);
    CHECK_NEAR(seen("_HologramIntensity"), 1, 0.01);
    hologram->SetIntensity(0.5f, true);
    hologram->TriggerGlitch(0.4f, 0.9f);
    Wait(0.1);
    CHECK(seen("_HologramIntensity") > 0.6f && seen("_GlitchIntensity") > 0.6f);
    Wait(2);
    CHECK_NEAR(seen("_HologramIntensity"), 0.5, 0.01);
    CHECK_NEAR(seen("_GlitchIntensity"), 0.1, 0.001);
    hologram->SetEnabled(false);
    hologram->TriggerGlitch(0.4f, 0.9f);
    CHECK(!image->material);                              // the plain picture
    hologram->SetEnabled(true);
    CHECK(image->material && seen("_HologramIntensity") == 0);
    CHECK_NEAR(seen("_GlitchIntensity"), 0.1, 0.001);

    auto* ring = new GameObject("ring");
    auto* picture = ring->AddComponent<SpriteRenderer>();
    picture->material = Assets::Find<Material>("electricity");
    auto* effect = ring->AddComponent<ElectricRingVFX>();
    bool wide = false;
    effect->Pulse(5, 0.5f);
    effect->Expand(0.45f, 0.5f, [&] { wide = true; });
    Wait(0.25);
    CHECK(picture->block.GetFloat("_GlowIntensity") > 4 && !wide);
    Wait(0.4);
    CHECK(wide);
    CHECK_EQUAL(picture->block.GetFloat("_GlowIntensity"), 2);
    CHECK_EQUAL(picture->block.GetFloat("_RingRadius"), 0.45f);
    World::Clear();
}
