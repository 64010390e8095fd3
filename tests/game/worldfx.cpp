// Effects of the world: what they show, and that they leave everything as it was.
#include "engine/draw/sprite.h"
#include "game/worldfx/LocalFlashVfx.h"
#include "game/worldfx/TeleportVFXController.h"
#include "tests/game/setup.h"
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
    t.Go({10, 2});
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

TEST("a teleport that is cut short leaves the figure whole and in its place") {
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
    t.picture->SetEnabled(false);                         // out of the level for a while: nobody shows it but who hid it
    t.Go({0, 0});
    Wait(1);
    CHECK(!t.picture->Enabled());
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
