// Pets in menus: how they come out of their eggs, and what they wear.
#include "engine/input/input.h"
#include "engine/scene/world.h"
#include "engine/skeleton/graphic.h"
#include "engine/ui/controls.h"
#include "game/GameContentCatalogSO.h"
#include "game/customise/HatchCeremonyScreen.h"
#include "game/pet/SpinePetViewUI.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PetVisualsSO.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"
#include "tests/game/setup.h"
#include "tests/log.h"
#include "tests/test.h"

namespace {
struct Nest {
    int ended = 0;
    Nest() {
        UseGameAssets();
        [[maybe_unused]] static const bool once = (Assets::LoadText(R"(
            nest-managers { PlayerManager  @ui: ui-manager {} }
            nest-plain-egg: EggDefinitionSO { eggId: plain  targetPet: bit }
            nest-body: SkeletonData { bones { feet }  slots { body: feet  hat: feet }  skins {
                default { body { sprite: square } }
                red { body { sprite: square  color: red } }
                grown { hat { sprite: square  at: [0 500] } } } }
            nest-visuals: PetVisualsSO { skeletonData: nest-body }
            nest-pet: PetData { petName: Hatted  visualsResourcePath: nest-visuals  evolution: PetEvolutionConfigSO { stages: [{ spineSkinOverride: grown }] } }
        )", "nest.txt"), true);
        Instantiate(Assets::Find<Template>("nest-managers"));
        PlayerManager::Instance->InitContent(Assets::Find<GameContentCatalogSO>("GameContentCatalog"));
    }
    ~Nest() { World::Clear(); }
    HatchCeremonyScreen* Open(const char* egg) {
        const HatchCeremonyArgs args{.Egg = Assets::Find<EggDefinitionSO>(egg), .Pet = Assets::Find<PetData>("bit"), .OnComplete = [this] { ended++; }};
        UIManager::Instance->Show(ScreenNames::HatchCeremony, args);
        return UIManager::Instance->GetScreen<HatchCeremonyScreen>(ScreenNames::HatchCeremony);
    }
    static void Tap() {
        for (bool pressed : {true, false}) { Input::FeedTouch(1, {900, 500}, pressed); Frames(1); }
    }
};
}

TEST("an egg waits for a tap; its pet hatches even if the egg can't be drawn, and is collected once") {
    for (const char* egg : {"bit-egg", "nest-plain-egg"}) {
        Nest n;
        auto* screen = n.Open(egg);
        Button* collect = nullptr;
        std::vector<Button*> buttons;
        screen->gameObject->GetComponentsInChildren(buttons, true);
        for (Button* b : buttons) if (b->gameObject->name == "collectButton") collect = b;
        auto isOver = [&] { return collect->gameObject->ActiveSelf(); };
        Nest::Tap();                                      // too early
        CHECK(!Happens(isOver, 6));
        Nest::Tap();
        CHECK(Happens(isOver, 4));
        CHECK_EQUAL(n.ended, 0);
        collect->Click();
        Wait(1);
        CHECK_EQUAL(n.ended, 1);
    }
}

TEST("a ceremony that is left early also calls back, and leaves nothing behind") {
    Nest n;
    n.Open("bit-egg");
    Wait(1);
    Nest::Tap();
    Wait(0.5);
    CHECK(!FindAll<SkeletonGraphic>().empty());
    UIManager::Instance->Hide(ScreenNames::HatchCeremony);
    Wait(1);
    CHECK_EQUAL(n.ended, 1);
    CHECK(FindAll<SkeletonGraphic>().empty());
}

TEST("a pet keeps the parts of its stage, whatever skin it wears") {
    Nest n;
    PetData* pet = Assets::Find<PetData>("nest-pet");
    auto* view = (new GameObject("pet"))->AddComponent<SpinePetViewUI>();
    auto top = [&] { return view->GetComponentInChildren<SkeletonGraphic>()->skeleton.Bounds().Top(); };
    view->Init(pet);
    CHECK(top() < 400);
    auto visuals = Assets::Find<PetVisualsSO>("nest-visuals");
    visuals->spineSkinOverrides = {"grown"};
    view->Init(pet);
    CHECK(top() > 400);
    visuals->spineSkinOverrides.clear();
    view->Init(pet);
    CHECK(top() < 400);
    auto& progress = PlayerManager::Instance->PetProgress();
    progress.AddXP("Hatted", 1, pet->evolution.get());
    progress.TryEvolve("Hatted", pet->evolution.get(), 1);
    view->Init(pet);
    CHECK(top() > 400);
    auto* red = Assets::Create<SkinData>("red");
    view->SetSkin(red);
    CHECK(top() > 400);
}
