// The real game's assets, and whether its hazards are fair.
#include "engine/draw/renderer.h"
#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "engine/ui/graphic.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/EventBus.h"
#include "game/player/PlayerController.h"
#include "game/player/PlayerInputHandler.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/run/GameplayManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"
#include <algorithm>
#include <set>

TEST("every asset of the game loads without errors") {
    UseGameAssets();
    int before = LogErrorCount();
    for (auto& name : Assets::Names()) CHECK(Assets::Find(name));
    CHECK_EQUAL(LogErrorCount(), before);
}

TEST("every character has all animations, the skins of its list, and a head that modifiers can enlarge") {
    UseGameAssets();
    std::set<std::string> skins;                          // their names are keys in the profile
    for (auto& character : Assets::Find<GameContentCatalogSO>("GameContentCatalog")->Characters()) {
        const CharacterVisualsSO* visuals = CharacterAssetLoader::Load(character);
        const CharacterAnimationsSO& names = *visuals->animations;
        const SkeletonData& skeleton = *visuals->skeletonData;
        std::vector<std::string> moves{names.run, names.slideStart, names.slideActive, names.slideEnd, names.jumpStart, names.jumpUp, names.jumpDown, names.jumpLand,
                                       names.airJumpStart, names.dashStart, names.dashMain, names.dashStop, names.celebrate, names.tired, names.hit};
        for (auto* more : {&names.idleAnims, &names.blinkAnims}) moves.insert(moves.end(), more->begin(), more->end());
        for (auto& move : moves) if (!skeleton.HasAnimation(move)) FAIL(character->characterName + " lacks the move '" + move + "'");
        for (auto& skin : visuals->skins) CHECK(skin->icon && skeleton.HasSkin(skin->SkinName()) && skins.insert(skin->SkinName()).second);
        CHECK(visuals->skins[0]->IsFree());
        CHECK(character->icon);
        CHECK(visuals->dynamicPoseSprite);
        CHECK(std::ranges::any_of(skeleton.Bones(), [](auto& bone) { return bone.name == "head"; }));
    }
}

// Such a component works without the other one, and nobody is told. Rectangles and pictures don't count: every object on a canvas has
// them, and a reference to one means a particular one.
TEST("no component lacks another one that stands beside it") {
    UseGameAssets();
    LogCatcher log;                                       // a run complains that its scene is missing
    auto couldBeMeant = [](const Field& f, Component* c) {
        Ref<Thing> probe;
        return !dynamic_cast<RectTransform*>(c) && !dynamic_cast<Graphic*>(c) && !dynamic_cast<Renderer*>(c) && f.kind->aim(&probe, c);
    };
    std::set<std::string> lacking;
    for (auto* source : Assets::FindAll<Template>()) {
        std::vector<Component*> awake;
        Instantiate(source)->GetComponentsInChildren(awake);
        for (Component* c : awake) for (auto& f : c->Type().fields().fields) {
            if (f.runtime || f.kind->shape != Kind::Reference || f.kind->asset || f.kind->target(reinterpret_cast<char*>(c) + f.offset)) continue;
            auto meant = [&](Component* other) { return other != c && couldBeMeant(f, other); };
            if (std::ranges::count_if(c->gameObject->Components(), meant) == 1)
                lacking.insert(c->Type().name + "." + f.name + " of '" + c->gameObject->name + "' in " + source->name);
        }
        World::Clear();
    }
    for (auto& each : lacking) FAIL(each + " is empty");
}

// A hazard moves towards the player, who reacts when it is 2 or 3 units away, or not at all.
TEST("hazards hit the player exactly where they look as if they would") {
    UseGameAssets();
    enum Answer { Nothing, Jump, Slide };
    struct { const char* hazard; Answer answer; bool hit; } cases[] = {
        {"block", Nothing, true}, {"block", Jump, false}, {"block", Slide, true},
        {"spikes", Nothing, true}, {"spikes", Jump, false},
        {"barrier", Nothing, true}, {"barrier", Jump, true}, {"barrier", Slide, false},
        {"laser-wire", Nothing, true}, {"laser-wire", Slide, false},
        {"crate", Nothing, false}, {"crate-trap", Nothing, false},
    };
    for (float speed : {8.f, 14.f}) for (auto& c : cases) {
        auto* run = (new GameObject("run"))->AddComponent<GameplayManager>();
        run->State = GameplayState::Playing;
        bool hit = false;
        auto token = run->Events.OnLifeLost.Listen([&] { hit = true; });
        auto* ground = new GameObject("ground");
        ground->layer = LayerIndex("Ground");
        ground->SetPosition({0, -1});
        ground->AddComponent<BoxCollider>()->size = {60, 2};
        Instantiate(Assets::Find<Template>("player"), {0, 0.8f});
        auto* hazard = Instantiate(Assets::Find<Template>(c.hazard), {12, 0});
        for (float x = 12, last = x; x > -8; last = x) {
            x -= speed * float(Frame);
            hazard->SetPosition({x, 0});
            Frames(1);
            if (x < 3 && last >= 3 && c.answer == Jump) EventBus::Instance().Publish(SwipeUpEvent());
            if (x < 2 && last >= 2 && c.answer == Slide) EventBus::Instance().Publish(SwipeDownEvent());
        }
        if (hit != c.hit) {
            std::string met = std::string(c.hazard) + " with answer " + std::to_string(c.answer) + " at speed " + std::to_string(speed);
            FAIL(met + (hit ? " hits" : " doesn't hit"));
        }
        token.Reset();
        World::Clear();
    }
}
