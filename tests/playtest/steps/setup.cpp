// Steps that prepare a test: they start runs, place objects on the road, and change what the player owns.
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/achievements/AchievementManager.h"
#include "game/core/ContentList.h"
#include "game/core/PoolExtensions.h"
#include "game/core/RunResult.h"
#include "game/core/SceneLoader.h"
#include "game/core/calls.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/UpgradeManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"
#include "game/level/Scrollable.h"
#include "game/menus/StartRun.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ToastManager.h"
#include "tests/playtest/play.h"

static int FindLevel(const std::string& id) {
    auto& content = GameManager::Content();
    for (int level = 0; level < content.LevelCount(); level++) if (content.GetLevelByIndex(level)->Id() == id) return level;
    throw StepFailed("there is no level '" + id + "'");
}

const std::vector<Step> SetupSteps = {
    // ---- a new run, started as from the menus ----
    {"play", "LEVEL [endless|modifiers] (starts a run in the level with this id, such as boot-sector)", [](Play& play, Words w) {
        static const std::map<std::string, GameMode> modes = {{"", GameMode::LevelRun}, {"endless", GameMode::Endless}, {"modifiers", GameMode::Modifiers}};
        const std::string mode = w.size() == 2 ? w[1] : "";
        play.Need((w.size() == 1 || w.size() == 2) && modes.count(mode));
        PlayerManager::Instance->SetSelectedLevel(FindLevel(w[0]));
        PlayerManager::Instance->SelectedGameMode = modes.at(mode);
        if (auto* run = GameplayManager::Instance.get(); run && RunSessionManager::Ensure().RunActive) run->EndRun(run->Result());   // as if the player left it
        while (SceneLoader::Instance->IsLoading()) play.Frame();   // a run can't start while a scene is loading
        Ref before = GameplayManager::Instance;
        StartRun();
        while (before) play.Frame();
    }},

    // ---- the run: what usually comes by chance ----
    {"put", "TEMPLATE AHEAD [HEIGHT] (places an object on the road, in units from the player and above the ground)", [](Play& play, Words w) {
        play.Need(w.size() == 2 || w.size() == 3);
        const Template* item = Assets::Find<Template>(w[0]);
        if (!item) throw StepFailed("there is no template '" + w[0] + "'");
        auto& run = *GameplayManager::Instance;
        float x = run.PlayerTargetX + float(play.Number(w, 1)), height = w.size() == 3 ? float(play.Number(w, 2)) : 0;
        auto* place = new GameObject("put");              // scrolls with the road, and is destroyed with the level
        place->SetPosition({x, 0});
        place->AddComponent<Scrollable>()->SetInitialX(x + run.scrollService->Distance());
        SpawnPooled(item, {x, run.FindFirstSegmentGroundY(x) + height}, place);
    }},
    {"road", "SEGMENT... (the next segments of the road)", [](Play&, Words w) {
        auto& generator = *GameplayManager::Instance->levelGenerator;
        auto* pieces = Assets::Create<SegmentSequenceSO>("asked for");
        for (auto& name : w) {
            Template* piece = Assets::Find<Template>(name);
            if (!piece || !piece->Get<LevelSegment>()) throw StepFailed("there is no piece of road '" + name + "'");
            pieces->items.push_back({piece});
        }
        generator.TrimSegmentsAheadOfPlayer(0);
        generator.QueueStartupSequence(pieces);
    }},
    {"rule", "MODIFIER [off] (changes a rule of the run, for instance no_dash)", [](Play& play, Words w) {
        auto& modifiers = *GameplayModifierManager::Instance;
        auto* rule = w.empty() ? nullptr : modifiers.Database()->Get(w[0]);
        play.Need(rule && (w.size() == 1 || (w.size() == 2 && w[1] == "off")));
        if (w.size() == 1) modifiers.Add(rule); else modifiers.Remove(rule);
    }},
    {"treasure", "EXPLOIT (offers this card to the player, as a treasure does)", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        ExploitSO* card = PlayerManager::Instance->Exploits().Database()->Get(w[0]);
        if (!card) throw StepFailed("there is no exploit '" + w[0] + "'");
        ExploitOffer::Remember(card);
        PlayerManager::Instance->StartRoutine(ExploitOffer::Make(card));
    }},
    {"open", "SCREEN (opens it without a button)", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        ShowScreen(w[0]);
    }},

    // ---- the player's belongings ----
    {"pet", "NAME [METRES] (unlocks and selects a pet for the next run; METRES are added to the distance it has run)", [](Play& play, Words w) {
        play.Need(w.size() == 1 || w.size() == 2);
        auto& player = *PlayerManager::Instance;
        player.UnlockPet(w[0]);
        if (!player.SelectPet(w[0])) throw StepFailed("there is no pet '" + w[0] + "'");
        if (w.size() == 2) player.PetProgress().AddXP(w[0], int(play.Number(w, 1)), player.GetSelectedPetData()->evolution.get());
    }},
    {"egg", "ID METRES (gives the player an egg and selects it; METRES are added to the distance it was carried)", [](Play& play, Words w) {
        play.Need(w.size() == 2);
        auto& player = *PlayerManager::Instance;
        if (!player.FindEggDefinition(w[0])) throw StepFailed("there is no egg '" + w[0] + "'");
        player.PetProgress().AddEgg(w[0]);
        player.PetProgress().AddIncubationProgress(float(play.Number(w, 1)), w[0], [&](std::string_view id) { return player.FindEggDefinition(id); });
        player.SelectEgg(w[0]);
    }},
    {"character", "NAME [SKIN] (unlocks and selects a character and a skin)", [](Play& play, Words w) {
        play.Need(w.size() == 1 || w.size() == 2);
        auto& player = *PlayerManager::Instance;
        player.UnlockCharacter(w[0]);
        if (!player.SelectCharacter(w[0])) throw StepFailed("there is no character '" + w[0] + "'");
        if (w.size() == 1) return;
        const CharacterData* character = player.GetSelectedCharacterData();
        CharacterAssetLoader::Load(character);
        SkinData* skin = FindEntry(character->Visuals()->skins, &SkinData::SkinName, w[1]);
        player.Unlock(skin);
        if (!player.Select(skin)) throw StepFailed("there is no skin '" + w[1] + "' for " + w[0]);
    }},
    {"own", "PLACEABLE|CURRENCY|UPGRADE COUNT (sets how many the player has, or the level of the upgrade)", [](Play& play, Words w) {
        play.Need(w.size() == 2);
        const int count = int(play.Number(w, 1));
        auto& content = GameManager::Content();
        if (content.GetPlaceable(w[0])) PlaceableInventory::OfPlayer->Set(w[0], count);
        else if (content.GetCurrency(w[0])) CurrencyManager::OfPlayer->SetCurrency(w[0], count);
        else if (content.GetUpgrade(w[0])) UpgradeManager::Instance->SetLevel(w[0], count);
        else throw StepFailed("there is no placeable, currency or upgrade '" + w[0] + "'");
    }},
    {"won", "LEVEL STARS (unlocks a level and sets its stars. With three, the player no longer counts as a beginner)", [](Play& play, Words w) {
        play.Need(w.size() == 2);
        const int level = FindLevel(w[0]);
        PlayerManager::Instance->UnlockLevel(level);
        PlayerManager::Instance->SetLevelStars(level, int(play.Number(w, 1)));
    }},
    {"cards", "EXPLOIT... (replaces the player's cards)", [](Play&, Words w) {
        PlayerManager::Instance->Exploits().LoadFromPlayerData({w.begin(), w.end()}, ExploitManager::DefaultSlotCount);
        SaveProfile();
    }},
    {"learned", "(marks the tutorial as finished, so that the next start leads to the menu)", [](Play& play, Words w) {
        play.Need(w.empty());
        TutorialLevelLauncher::MarkTutorialCompleted();
    }},

    // ---- what the game announces ----
    {"achieve", "ACHIEVEMENT (unlocks it, whatever the player has done)", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        auto& achievements = *AchievementManager::Instance;
        if (!achievements.Database()->Get(w[0])) throw StepFailed("there is no achievement '" + w[0] + "'");
        achievements.TryUnlockById(w[0]);
    }},
    {"message", "TEXT (shows it as one of the game's short messages)", [](Play& play, Words w) {
        play.Need(w.size() == 1);
        ToastManager::Instance->Show(Unquoted(w[0]));
    }},
};
