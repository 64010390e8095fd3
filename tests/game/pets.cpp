// Pets: hatching, evolving, specials, and following the player.
#include "engine/draw/particles.h"
#include "engine/scene/world.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/IPlayerController.h"
#include "game/level/ScrollService.h"
#include "game/pet/PetController.h"
#include "game/pet/PetFollower.h"
#include "game/pet/PetView.h"
#include "game/pet/SpinePetViewUI.h"
#include "game/platforms/MovingPlatform.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PetVisualsSO.h"
#include "game/profile/PlayerData.h"
#include "tests/game/track.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
struct Farm {
    PlayerData data;
    PetProgressManager progress{data};
    Ref<PetData> cat = Assets::Create<PetData>("cat");
    Ref<EggDefinitionSO> egg = Assets::Create<EggDefinitionSO>("cat-egg");
    Ref<PetEvolutionConfigSO> stages = Assets::Create<PetEvolutionConfigSO>("cat-stages");
    std::string unlocked, told;

    Farm() {
        UseGameAssets();
        cat->petName = "Cat";
        egg->targetPet = cat;
        stages->stages = {{.specialMultiplier = 1.5f}, {.specialMultiplier = 2}};
    }
    PetProgressManager::EggLookup Find() { return [this](std::string_view id) { return EqualsIgnoreCase(id, "egg") ? egg.get() : nullptr; }; }
    bool Hatch() { return progress.Hatch("EGG", Find(), [this](const std::string& pet) { unlocked += pet; }); }
    void Carry(float distance) { progress.AddIncubationProgress(distance, "Egg", Find(), [this](const std::string& id) { told += id + " "; }); }
};
}

TEST("an egg hatches once it was carried far enough, and only if it contains a pet") {
    Farm farm;
    CHECK(farm.progress.AddEgg("egg"));
    CHECK(!farm.progress.AddEgg("EGG"));
    CHECK(!farm.progress.AddEgg(" "));
    farm.Carry(299.5f);
    CHECK(!farm.Hatch() && farm.told.empty());
    farm.Carry(350);
    farm.Carry(1);
    CHECK_EQUAL(farm.progress.GetEgg("egg")->progress, 300.f);
    CHECK_EQUAL(farm.told, "egg egg ");

    farm.egg->targetPet = nullptr;
    {
        LogCatcher log;
        CHECK(!farm.Hatch() && log.said.find("There is no pet in the egg 'egg'") != std::string::npos);
    }
    CHECK(farm.progress.GetEgg("egg"));                   // still the player's
    farm.egg->targetPet = farm.cat;
    CHECK(farm.Hatch());
    CHECK(!farm.progress.GetEgg("egg"));
    CHECK(!farm.Hatch());
    CHECK_EQUAL(farm.unlocked, "Cat");
    CHECK(farm.progress.Get("cat"));
}

TEST("a pet evolves by the distance it has run, and keeps its stage") {
    Farm farm;
    auto evolve = [&](int distance) { return farm.progress.TryEvolve("cat", farm.stages.get(), distance); };
    farm.progress.AddXP("Cat", 100, nullptr);
    farm.progress.AddXP("Cat", 0, farm.stages.get());
    CHECK(!farm.progress.Get("Cat"));
    farm.progress.AddXP("Cat", 1000, farm.stages.get());
    CHECK(!evolve(1001));
    CHECK(evolve(1000));
    CHECK(evolve(1000));
    CHECK(!evolve(0));
    CHECK_EQUAL(farm.progress.GetStage("CAT"), 2);
    CHECK_EQUAL(farm.progress.GetXP("cat"), 1000);
    CHECK_EQUAL(farm.progress.GetSpecialMultiplier("cat", farm.stages.get()), 2.f);
    CHECK_EQUAL(farm.progress.GetSpecialMultiplier("dog", farm.stages.get()), 1.f);

    const RarityTier tier{.evolutionPrices = {200, 300, 400}, .evolutionDistances = {1000, 3000, 5000}};
    for (auto [stage, price, distance] : {std::tuple{0, 0, 0}, {1, 200, 1000}, {3, 400, 5000}, {5, 400, 5000}}) {
        CHECK_EQUAL(tier.GetEvolutionPrice(stage), price);
        CHECK_EQUAL(tier.GetEvolutionDistance(stage), distance);
    }
}

TEST("a pet runs where its player ran, a moment later") {
    UseGameAssets();
    auto* player = new GameObject("player");
    player->SetPosition({2, 1});
    auto* pet = (new GameObject("pet"))->AddComponent<PetFollower>();
    pet->SetTarget(player);
    auto place = [&] { return pet->gameObject->Position(); };
    CHECK_NEAR(place().x, 1.2, 1e-5);                     // at once
    Wait(0.5);
    player->SetPosition({2, 3});                          // 0.8 behind, at 8 units a second: a tenth of a second
    Frames(5);
    CHECK_NEAR(place().y, 1, 1e-5);
    Frames(6);
    CHECK_NEAR(place().y, 3, 1e-5);

    player->SetPosition({2, -9});                         // after SnapToTarget it doesn't follow the old path
    pet->SnapToTarget();
    Frames(1);
    CHECK_NEAR(place().y, -9, 1e-5);
    World::Clear();
}

TEST("a pet stays on the lift of its player, and never jumps to another height") {
    auto follow = [](Track& t) {
        auto* pet = (new GameObject("pet"))->AddComponent<PetFollower>();
        pet->SetTarget(t.player->gameObject);
        return pet->gameObject;
    };
    for (float top : {30.f, -30.f}) {
        Track t(2);
        auto* lift = Track::Deck(-5, 5, 2)->gameObject->AddComponent<MovingPlatformLinear>();
        GameObject* pet = follow(t);
        Frames(5);
        lift->pointB = {0, top};
        lift->speed = 6;
        lift->Initialize();
        for (int i = 0; i < 40; i++) {
            Frames(1);
            CHECK_NEAR(pet->Position().y, t.player->gameObject->Position().y, 1e-3);
        }
    }

    {                                                     // what falls after his jump doesn't take the pet along
        Track t(2);
        auto* deck = Track::Deck(-5, 5, 2)->gameObject->AddComponent<MovingPlatformLinear>();
        GameObject* pet = follow(t);
        Frames(5);
        const float stood = pet->Position().y;
        t.Swipe<SwipeUpEvent>();
        Frames(12);
        deck->pointB = {0, -30};
        deck->speed = 30;
        deck->Initialize();
        for (int i = 0; i < 12; i++) {
            Frames(1);
            CHECK(pet->Position().y > stood);
        }
    }

    enum class What { Edge, Brake, Dash };                // he is lifted onto an edge; the world slows down while he falls; he dashes out of a fall
    for (What what : {What::Edge, What::Brake, What::Dash}) {
        Track t(what == What::Edge ? -0.5f : 8);
        auto* scroll = (new GameObject("scroll"))->AddComponent<ScrollService>();
        scroll->Initialize(12);
        GameObject *pet = follow(t), *seen = t.player->gameObject->FindChild("viewContainer");
        Frames(1);
        Track::Ground(-9, 9);
        float own = 0, his = 0, before = pet->Position().y, hisBefore = seen->Position().y;
        for (int i = 0; i < 90; i++) {
            if (i == 20 && what == What::Brake) scroll->SetSpeed(3);
            if (i == 20 && what == What::Dash) t.Swipe<SwipeRightEvent>();
            Frames(1);
            own = std::max(own, std::abs(pet->Position().y - std::exchange(before, pet->Position().y)));
            his = std::max(his, std::abs(seen->Position().y - std::exchange(hisBefore, seen->Position().y)));
        }
        CHECK(own > 0 && own < 1.5f * his);
        CHECK_NEAR(pet->Position().y, t.player->gameObject->Position().y, 1e-3);
    }
}

TEST("a pet runs out of the level, also when the player was in the middle of a jump") {
    Track t;
    t.Ground(-9, 99);
    Ref<PetController> pet = Instantiate(Assets::Find<Template>("pet"))->GetComponent<PetController>();
    PetFollower* follower = pet->GetComponent<PetFollower>();
    follower->SetTarget(t.player->gameObject);
    pet->View()->Init(Assets::Find<PetData>("bit"), follower);
    auto shown = [&] { return pet->gameObject->GetComponentInChildren<SkeletonRenderer>()->state.Current(0)->Name(); };
    t.Swipe<SwipeUpEvent>();
    Frames(20);
    CHECK_EQUAL(shown(), "jump_up");
    CHECK(t.player->TryPrepareRunOutGrounding({0, 1}, 9, 0));
    t.player->StartRunOut(50, 8);
    Wait(1);
    CHECK_EQUAL(shown(), "run");
}

TEST("four charges make a special, and none counts while it goes on") {
    UseGameAssets();
    auto* pet = Instantiate(Assets::Find<Template>("pet"))->GetComponent<PetController>().operator PetController*();
    pet->View()->Init(Assets::Find<PetData>("bit"));
    for (int i = 0; i < 3; i++) pet->OnPickupCollected("pet_special");
    pet->OnPickupCollected("coin");
    CHECK_NEAR(pet->GetChargeNormalized(), 0.75, 1e-5);
    CHECK(!pet->IsSpecialActive());
    pet->OnPickupCollected("pet_special");
    CHECK(pet->IsSpecialActive());
    Wait(0.5);
    pet->AddChargeNormalized(0.5f);
    CHECK(Happens([&] { return !pet->IsSpecialActive(); }, 3));
    CHECK_EQUAL(pet->GetChargeNormalized(), 0.f);

    pet->AddChargeNormalized(1);
    Wait(0.5);
    pet->gameObject->SetActive(false);                    // it isn't left in the air
    pet->gameObject->SetActive(true);
    CHECK(!pet->GetComponent<PetFollower>()->IsPaused());
    World::Clear();
}

TEST("a view that shows another pet shows only that pet's effect") {
    UseGameAssets();
    auto effects = [](auto* view) {
        for (const char* name : {"bit", "kernel"}) view->Init(Assets::Find<PetData>(name));
        Frames(1);
        std::string all;
        for (GameObject* child : view->gameObject->Children()) if (child->GetComponent<ParticleSystem>()) all += child->name + " ";
        return all;
    };
    CHECK_EQUAL(effects((new GameObject("pet"))->AddComponent<PetView>()), "kernel-trace ");
    CHECK_EQUAL(effects((new GameObject("pet"))->AddComponent<SpinePetViewUI>()), "kernel-trace ");
    World::Clear();
}
