// The lists in which characters, pets and skins are chosen.
#include "engine/base/format.h"
#include "engine/skeleton/graphic.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "game/GameContentCatalogSO.h"
#include "game/camera/CameraManager.h"
#include "game/customise/AvatarPanel.h"
#include "game/customise/AvatarPreview.h"
#include "game/customise/AvatarSelector.h"
#include "game/customise/AvatarWorldPanel.h"
#include "game/customise/EntityItemPanel.h"
#include "game/customise/ListControllers.h"
#include "game/profile/CharacterData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/AdvancedCarousel.h"
#include "tests/game/setup.h"
#include "tests/test.h"

namespace {
constexpr const char* Closet = R"(
    closet-list { Canvas  SkinListController { container: @cards  panelPrefab: skin-chip }  @cards {} }
    closet-turning { Canvas  SkinListController { container: @cards  panelPrefab: skin-chip }  @cards { fill  AdvancedCarousel { settings: entity-turns } } }
    closet-runners {
        Canvas  PlayerManager  GameManager { contentCatalog: GameContentCatalog }  AvatarListController { container: @cards  panelPrefab: character-card }
        @cards { fill  AdvancedCarousel { settings: entity-turns } }
    }
    closet-avatar { Canvas  AvatarPanel }
    closet-switch { Canvas  AvatarSelector { views: [@1 @2] }  @1: closet-view {}  @2: closet-view {} }
    closet-view { Image  Button  AvatarPreview { nameText: @name  iconImage: @icon }  @name { Text }  @icon { Image } }
    closet-world { Canvas  AvatarWorldPanel { canvas: @closet-world } }
    closet-half { Canvas  AvatarSelector { views: [@1] }  @1: closet-view {} }
    closet-egg: EggDefinitionSO { eggId: closet-egg  targetPet: closet-cat }
    closet-cat: PetData { petName: Cat  rarity: Rare  egg: closet-egg  icon: bit-icon  evolution: PetEvolutionConfigSO { stages: [{ iconOverride: kernel-icon-2 }] } }
    closet-content: GameContentCatalogSO { petList: PetListSO { pets: [bit closet-cat] } }
    closet-managers { PlayerManager  GameManager { contentCatalog: closet-content }  PetListController }
)";
void LoadCloset() {
    UseGameAssets();
    [[maybe_unused]] static const bool once = (Assets::LoadText(Closet, "closet.txt"), true);
}

struct SkinList {
    SkinListController* list;
    std::string told;
    EventToken heard;
    SkinList(const char* name, int count) {
        LoadCloset();
        list = Instantiate(Assets::Find<Template>(name))->GetComponent<SkinListController>();
        heard = list->OnSelectionChanged.Listen([this](int index) { told += std::to_string(index) + " "; });
        Show(count);
    }
    void Show(int count) {
        std::vector<Ref<SkinData>> skins;
        for (int i = 0; i < count; i++) skins.push_back(Assets::Create<SkinData>("skin-" + std::to_string(i)));
        list->Build(skins, nullptr);
    }
    std::vector<EntityItemPanel*> Cards() const {
        std::vector<EntityItemPanel*> cards;
        list->gameObject->GetComponentsInChildren(cards);
        return cards;
    }
    std::string Steps(const std::function<void()>& steps) {
        told.clear();
        steps();
        return told;
    }
};
}

TEST("stepping through a list wraps at its ends, and raises one event for each choice") {
    for (const char* name : {"closet-list", "closet-turning"}) {
        struct { int count; const char* told; } rows[] = {{5, "4 0 1 4 "}, {1, "0 0 0 0 "}, {0, "0 0 0 0 "}};
        for (auto& row : rows) {
            SkinList s(name, row.count);
            CHECK_EQUAL(s.Steps([&] { s.list->Prev(); s.list->Next(); s.list->Next(); s.list->SetSelectedImmediate(7); }), row.told);
        }
        SkinList s(name, 5);
        s.Show(3);
        CHECK_EQUAL(int(s.Cards().size()), 3);
        s.list->SetVisibleImmediate(false);
        s.list->SetSelected(2);
        s.list->SetVisibleImmediate(true);
        for (auto* card : s.Cards()) CHECK_EQUAL(card->gameObject->FindChild("highlight")->ActiveSelf(), card->index == 2);
    }
}

TEST("a list of 200 only creates the cards that are visible") {
    SkinList s("closet-turning", 200);
    s.list->SetSelectedImmediate(150);
    Frames(2);
    CHECK(s.Cards().size() < 15);
    CHECK(s.list->PanelOf(150));
    CHECK(!s.list->PanelOf(0));
    CHECK_EQUAL(s.list->PanelOf(150)->Data().entityName, "skin-150");
}

TEST("in their list, the player's runners are darker beside the middle than in it") {
    LoadCloset();
    auto list = Instantiate(Assets::Find<Template>("closet-runners"))->GetComponent<AvatarListController>();
    PlayerManager::Instance->InitContent(Assets::Find<GameContentCatalogSO>("GameContentCatalog"));
    PlayerManager::Instance->UnlockCharacter("Dot");
    list->Build(0);
    auto brightness = [&](int index) { return list->PanelOf(index)->GetComponentInChildren<SkeletonGraphic>()->color.g; };
    for (int middle : {0, 1}) {
        list->SetSelectedImmediate(middle);
        CHECK_EQUAL(brightness(middle), 1);
        CHECK(brightness(1 - middle) < 0.95f);
    }
}

TEST("a swipe to a skin puts it on, unless it has to be bought") {
    SkinList s("closet-turning", 3);
    Instantiate(Assets::Find<Template>("closet-managers"));
    s.list->Initialize(nullptr);
    s.list->GetEntity(2).skin->price = 100;
    for (int swipe = 0; swipe < 2; swipe++) {
        s.list->GetComponentInChildren<AdvancedCarousel>()->SelectRelative(1);
        CHECK(PlayerManager::Instance->SelectedSkin() == s.list->GetEntity(1).skin.get());
    }
}

TEST("a pet's card shows its egg, then how far it is on its way to the next stage") {
    LoadCloset();
    auto* managers = Instantiate(Assets::Find<Template>("closet-managers"));
    auto& profile = *PlayerManager::Instance;
    profile.InitContent(Assets::Find<GameContentCatalogSO>("closet-content"));
    auto list = managers->GetComponent<PetListController>();
    auto told = [&] {
        const EntityItemData row = list->GetEntity(1);
        return std::string(row.isEgg ? "egg " : "pet ") + (row.isUnlocked ? "owned " : "locked ") + (row.isEvolutionReady ? "ready " : "") + row.progressText;
    };
    auto& progress = profile.PetProgress();
    const RarityTier& tier = PetRarityConfigSO::GetTier(PetRarity::Rare);
    const int way = tier.GetEvolutionDistance(1);
    CHECK_EQUAL(told(), "egg locked ");
    progress.AddEgg("closet-egg");
    progress.GetEgg("closet-egg")->progress = tier.hatchDistance / 8;   // 12.5%
    CHECK_EQUAL(told(), "egg owned 12%");
    profile.UnlockPet("Cat");
    progress.AddXP("Cat", way - 1, list->GetEntity(1).pet->evolution.get());
    CHECK_EQUAL(told(), Format("pet owned {0}/{1} XP", way - 1, way));
    progress.AddXP("Cat", 100, list->GetEntity(1).pet->evolution.get());
    CHECK_EQUAL(told(), Format("pet owned ready {0}/{0} XP", way));
    CHECK_EQUAL(list->GetEntity(1).icon->name, "bit-icon");
    CHECK(progress.TryEvolve("Cat", list->GetEntity(1).pet->evolution.get(), way));
    CHECK_EQUAL(list->GetEntity(1).icon->name, "kernel-icon-2");
}

TEST("an avatar stands still until it is selected, and then has an outline") {
    LoadCloset();
    auto panel = Instantiate(Assets::Find<Template>("closet-avatar"))->GetComponent<AvatarPanel>();
    panel->Setup(Assets::Find<CharacterData>("courier"));
    auto seen = [&] {
        std::string told;
        ForEachInChildren<SkeletonGraphic>(*panel->gameObject, [&](SkeletonGraphic& g) { told += g.frozen ? "still " : g.state.Current(0)->Name() + " "; });
        return told;
    };
    CHECK_EQUAL(seen(), "still ");
    panel->SetSelected(true);
    CHECK_EQUAL(seen(), "idle idle ");
    panel->SetSelected(false);
    CHECK_EQUAL(seen(), "still ");
}

TEST("the switch between character and pet raises an event for each choice, but not for the initial one") {
    LoadCloset();
    auto selector = Instantiate(Assets::Find<Template>("closet-switch"))->GetComponent<AvatarSelector>();
    std::string told;
    auto heard = selector->OnSelect.Listen([&](int view) { told += std::to_string(view) + " "; });
    selector->Initialize({.displayName = "Courier"}, {.displayName = "Bit"});
    std::vector<Button*> buttons;
    selector->gameObject->GetComponentsInChildren(buttons);
    for (int view : {1, 1, 0}) buttons[size_t(view)]->Click();
    selector->Select(nullptr);
    CHECK_EQUAL(told, "1 1 0 -1 ");

    auto half = Instantiate(Assets::Find<Template>("closet-half"))->GetComponent<AvatarSelector>();
    half->Initialize({.displayName = "Courier"}, {.displayName = "Bit"});
    half->UpdateAvatars({}, {});
    CHECK(half->GetSelectedPanel());
}

TEST("a grid of avatars has a camera of its own, destroyed with it, and leaves that of the run alone") {
    LoadCloset();
    const Camera* eye = Instantiate(Assets::Find<Template>("camera-manager"))->GetComponent<CameraManager>()->GameplayCam();
    const float height = eye->gameObject->Position().y;
    const size_t before = FindAll<Camera>().size();
    auto panel = Instantiate(Assets::Find<Template>("closet-world"))->GetComponent<AvatarWorldPanel>();
    panel->Init();
    CHECK(panel->Canvas()->mode == CanvasMode::Camera);
    CHECK(panel->Canvas()->camera && !panel->Canvas()->camera->clear);   // or the world would be black
    CHECK_EQUAL(eye->gameObject->Position().y, height);
    CHECK_EQUAL(FindAll<Camera>().size(), before + 1);
    Destroy(panel->gameObject);
    Frames(2);
    CHECK_EQUAL(FindAll<Camera>().size(), before);
}
