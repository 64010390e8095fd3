// What the character shows: animations chosen from what the player does, and colours that return after effects.
#include "engine/scene/world.h"
#include "game/player/SpineCharacterViewUI.h"
#include "game/player/SpineCharacterViewWorld.h"
#include "game/profile/CharacterData.h"
#include "game/profile/CharacterVisualsSO.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
const char* const Dummy = R"(
dummy: CharacterData { visualsResourcePath: dummy-visuals }
dummy-masked: CharacterData { visualsResourcePath: dummy-masked-visuals }
dummy-masked-visuals: dummy-visuals { spineSkinOverrides: [mask]  skeletonUIMaterial: Material {} }
dummy-lost: CharacterData { visualsResourcePath: nowhere }
dummy-visuals: CharacterVisualsSO { skeletonData: dummy-bones  animations: dummy-names }
dummy-names: CharacterAnimationsSO {
    idleAnims: [] idleMode: Sequential jumpStart: leap airJumpStart: flip jumpUp: rise jumpDown: fall jumpLand: land
    slideStart: drop slideActive: slide slideEnd: get-up dashStart: lunge dashMain: dash dashStop: brake
}
dummy-bones: SkeletonData {
    bones { hips }
    slots { body: hips }
    skins { default { body { sprite: square } } gold { body { sprite: circle } } mask { body { sprite: square  scale: [2 1] } } }
    animations {
        run { length: 1 } idle { length: 1 } idle1 { length: 1 } idle2 { length: 1 } idle4 { length: 1 }
        leap { length: 0.1 } flip { length: 0.1 } rise { length: 1 } fall { length: 1 } land { length: 0.1 }
        drop { length: 0.1 } slide { length: 1 } get-up { length: 0.1 } lunge { length: 0.1 } dash { length: 1 } brake { length: 0.1 }
    }
}
dummy-flash: FlashEffectConfigSO { duration: 0.25  curve: none  color: #ff0000 }
)";

template <class View> struct Actor {
    View* view;
    SkeletonPlayer* skeleton;
    Actor() {
        if (!Assets::Find<CharacterData>("dummy")) Assets::LoadText(Dummy, "dummy.txt");
        auto data = Assets::Find<CharacterData>("dummy");
        CharacterAssetLoader::Load(data);
        view = (new GameObject("character"))->AddComponent<View>();
        view->Initialize(data);
        skeleton = view->gameObject->template GetComponentInChildren<SkeletonPlayer>();
    }
    ~Actor() { World::Clear(); }
    std::string Shown() { return skeleton->state.Current(0)->Name(); }
    std::string After(double seconds) { Wait(seconds); return Shown(); }
    // Does what the player controller does in every frame.
    void Frame(bool grounded, float yVelocity, bool sliding = false) {
        view->SetIsGrounded(grounded);
        view->SetIsSliding(sliding);
        view->SetYVelocity(yVelocity);
    }
};
}

TEST("a jump is a leap, a rise, a fall and a landing") {
    Actor<SpineCharacterViewWorld> s;
    s.Frame(true, 0);
    CHECK_EQUAL(s.Shown(), "run");
    s.view->PlayJumpStart();
    s.Frame(false, 16);
    CHECK_EQUAL(s.Shown(), "leap");                       // not cut short by leaving the ground
    CHECK_EQUAL(s.After(0.15), "rise");
    s.Frame(false, -0.2f);
    CHECK_EQUAL(s.Shown(), "rise");
    s.Frame(false, -0.3f);
    CHECK_EQUAL(s.Shown(), "fall");
    s.view->PlayJumpStart();
    CHECK_EQUAL(s.Shown(), "flip");
    s.Frame(false, -3);
    CHECK_EQUAL(s.Shown(), "fall");
    s.view->PlayRun();                                    // the controller is a step ahead of the picture
    s.Frame(true, 0);
    CHECK_EQUAL(s.Shown(), "land");
    CHECK_EQUAL(s.After(0.15), "run");
}

TEST("a slide and a dash have animations for their beginning and end, on the ground and in the air") {
    Actor<SpineCharacterViewWorld> s;
    s.Frame(true, 0);
    s.Frame(true, 0, true);
    CHECK_EQUAL(s.Shown(), "drop");
    CHECK_EQUAL(s.After(0.15), "slide");
    s.view->PlayRun();
    s.Frame(true, 0);
    CHECK_EQUAL(s.Shown(), "get-up");
    s.view->PlayRun();                                    // the body is up a little later
    CHECK_EQUAL(s.Shown(), "get-up");
    CHECK_EQUAL(s.After(0.15), "run");

    s.Frame(true, 0, true);
    s.view->PlayDash();                                   // out of a slide
    s.Frame(true, 0);
    CHECK_EQUAL(s.After(0.15), "dash");
    s.view->PlayRun();
    CHECK_EQUAL(s.Shown(), "brake");

    s.view->PlayDash();                                   // over an edge
    s.Frame(false, 0);
    CHECK_EQUAL(s.After(0.15), "dash");
    s.view->PlayRun();
    s.Frame(false, -1);
    CHECK_EQUAL(s.Shown(), "fall");
    s.view->PlayDash();                                   // in the middle of a fall, and nothing is said at its end
    s.Frame(false, 0);
    CHECK_EQUAL(s.After(0.15), "dash");
    s.Frame(false, -1);
    CHECK_EQUAL(s.Shown(), "fall");
    s.Frame(true, 0);
    CHECK_EQUAL(s.Shown(), "land");
}

TEST("a skin that is missing leaves the old one") {
    Actor<SpineCharacterViewWorld> s;
    auto* skin = Assets::Create<SkinData>("gold");
    s.view->SetSkin(skin);                                // by the name of the asset
    float round = s.skeleton->skeleton.Bounds().width;
    skin->skinName = "nobody";
    s.view->SetSkin(skin);
    CHECK_EQUAL(s.skeleton->skeleton.Bounds().width, round);
    CHECK_EQUAL(s.Shown(), "run");
}

TEST("idle animations are those that the skeleton has") {
    Actor<SpineCharacterViewWorld> s;
    auto* names = Assets::Create<CharacterAnimationsSO>("names");
    auto list = [&] { std::string all; for (auto& name : names->GetEffectiveIdleList(s.skeleton->data.get())) all += name + " "; return all; };
    names->idleAnims = {"idle4", "", "dream", "idle1"};
    CHECK_EQUAL(list(), "idle4 idle1 ");
    names->idleAnims.clear();
    CHECK_EQUAL(list(), "idle idle1 idle2 ");

    int state = -1;
    CHECK_EQUAL(names->GetNextIdle(state), "idle");
    names->idleAnims = {"a", "b"};
    names->idleMode = IdleSelectionMode::Sequential;
    std::string order;
    for (int i = 0; i < 3; i++) order += names->GetNextIdle(state);
    CHECK_EQUAL(order, "aba");
}

TEST("colours return after a flash and a blink") {
    Actor<SpineCharacterViewWorld> s;
    auto renderer = s.view->gameObject->GetComponentInChildren<SkeletonRenderer>();
    auto alpha = [&] { return renderer->block.GetColor("_Color").a; };
    renderer->block.SetFloat("_DissolveAmount", 0.5f);    // set by another effect
    s.After(0.05);
    s.view->Flash(Assets::Find<FlashEffectConfigSO>("dummy-flash"));
    s.After(0.125 - Frame);
    CHECK_NEAR(alpha(), 0, 0.01);                         // half of its time is over
    s.After(0.2);
    CHECK_EQUAL(alpha(), 1.f);

    s.view->StartAlphaBlink(1, 0.4f, 0.2f);
    CHECK_NEAR(alpha(), 0.4, 1e-5);
    std::string seen;
    for (int i = 0; i < 6; i++) {
        Wait(0.1);
        seen += alpha() < 0.9f ? '-' : '+';
        Wait(0.1);
    }
    CHECK_EQUAL(seen, "-+-+-+");
    s.view->StartAlphaBlink(1, 0.4f, 0.2f);
    s.view->gameObject->SetActive(false);
    CHECK_EQUAL(alpha(), 1.f);
    CHECK_EQUAL(renderer->block.GetFloat("_DissolveAmount"), 0.5f);
}

TEST("in menus a character idles by itself once it has a configuration") {
    Actor<SpineCharacterViewUI> s;
    CHECK_EQUAL(s.After(0.15), "run");
    s.view->StartIdleCycle(0, 0.01f, true);
    CHECK_EQUAL(s.After(0.15), "idle");
    s.view->StopIdleCycle();
    CHECK_EQUAL(s.After(0.15), "run");
    auto* config = Assets::Create<SpineViewConfigSO>("impatient");
    config->idleMinDelay = config->idleMaxDelay = 0;
    s.view->viewConfig = config;
    s.view->Initialize(Assets::Find<CharacterData>("dummy"));
    CHECK_EQUAL(s.After(0.15), "idle1");                  // the next one
    CHECK_EQUAL(s.After(1), "idle2");
}

TEST("a character that was hidden idles on") {
    Actor<SpineCharacterViewUI> s;
    s.view->StartIdleCycle(0, 0, false);
    for (bool shown : {false, true}) s.view->gameObject->SetActive(shown);
    CHECK_EQUAL(s.After(0.15), "idle");
}

TEST("in menus a flash that interrupts another leaves no colour behind") {
    Actor<SpineCharacterViewUI> s;
    for (int i = 0; i < 2; i++) {
        s.view->Flash(Assets::Find<FlashEffectConfigSO>("dummy-flash"));
        s.After(0.125);
    }
    s.After(0.25);
    CHECK(s.view->gameObject->GetComponentInChildren<SkeletonGraphic>()->color == Color());
}

TEST("in menus a character wears the skins of its visuals, until one is chosen") {
    Actor<SpineCharacterViewUI> s;
    auto width = [&] { return s.skeleton->skeleton.Bounds().width; };
    const float plain = width();
    auto masked = Assets::Find<CharacterData>("dummy-masked");
    CharacterAssetLoader::Load(masked);
    s.view->Initialize(masked);
    CHECK_NEAR(width(), 2 * plain, 1e-3);
    s.view->SetSkin(Assets::Create<SkinData>("gold"));
    CHECK_NEAR(width(), plain, 1e-3);

    auto material = [&] { return s.view->gameObject->GetComponentInChildren<SkeletonGraphic>()->material; };
    CHECK(material());
    auto plainer = Assets::Find<CharacterData>("dummy");
    CharacterAssetLoader::Load(plainer);
    s.view->Initialize(plainer);
    CHECK(!material());                                   // it belongs to the other character
}

TEST("one character's visuals are loaded at a time, and a path that fails is tried again") {
    Actor<SpineCharacterViewWorld> s;
    CharacterData *dummy = Assets::Find<CharacterData>("dummy"), *lost = Assets::Find<CharacterData>("dummy-lost");
    CHECK(CharacterAssetLoader::Load(dummy) && dummy->Visuals());
    CHECK(!CharacterAssetLoader::Load(lost));
    CHECK(!lost->Visuals());
    CHECK(!dummy->Visuals());
    CHECK(CharacterAssetLoader::Load(dummy));
}
