#include "tests/playtest/evenings.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/frame.h"
#include "engine/physics/physics.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "engine/storage/storage.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/SceneLoader.h"
#include "game/decorations/DecorationAnimator.h"
#include "game/economy/CurrencyManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/game.h"
#include "game/level/Doorway.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSequencesSO.h"
#include "game/level/PlatformBase.h"
#include "game/level/SpawnPointSO.h"
#include "game/menus/StartRun.h"
#include "game/microgames/MicroGameManager.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/modifiers/GameplayModifierSO.h"
#include "game/profile/CharacterData.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/store/IAPManager.h"
#include "game/store/ProductEntry.h"
#include "game/ui/ScreenNames.h"
#include "tests/playtest/buttons.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/frames.h"
#include "tests/playtest/hacker.h"
#include "tests/playtest/person.h"
#include <cstdio>
#include <map>
#include <set>

namespace {
constexpr float RunsToLearn = 50;                         // after so many runs, a newcomer plays like a regular
constexpr double MenuTime = 25;                           // seconds between two runs
constexpr int LevelsPerRun = 3;                           // after so many levels the player leaves the run
constexpr int Patience = 12 * 60 * 60;                    // frames until the player gives up a run
constexpr int LongestEnd = 60 * 60;                       // frames in which the end of a given-up run must be over
constexpr int TriesInARow = 4;                            // a player tries the same level this often
constexpr float LookAhead = 8;                            // units ahead in which the player notices things

// After some runs, players now and then want something else than the next level.
constexpr int RunsBeforeOtherModes = 6;
constexpr GameMode Modes[] = {GameMode::LevelRun, GameMode::LevelRun, GameMode::Modifiers, GameMode::LevelRun, GameMode::Endless};
GameMode ModeOf(int run) { return run < RunsBeforeOtherModes ? GameMode::LevelRun : Modes[size_t(run) % std::size(Modes)]; }

PlayerManager& Profile() { return *PlayerManager::Instance; }

Person::Skill SkillAfter(int runs) {
    const float learned = std::min(1.f, float(runs) / RunsToLearn);
    auto between = [&](float Person::Skill::*part) { return NewcomerSkill.*part + (RegularSkill.*part - NewcomerSkill.*part) * learned; };
    return {between(&Person::Skill::thinking), between(&Person::Skill::timing), between(&Person::Skill::lapse), true};
}

// ---- what can be bought ----

struct Good {
    std::string name;
    Price price;
    std::function<bool()> give;
    int Worth() const { return price.Cost() * (price.IsGems() ? CoinsPerGem : 1); }
};

void AddPets(std::vector<Good>& goods) {
    auto& progress = Profile().PetProgress();
    const auto find = [](std::string_view id) { return Profile().FindEggDefinition(id); };
    for (PetData* pet : GameManager::Content().Pets()) {
        const std::string& name = pet->petName;
        const auto* egg = pet->egg.get();
        const auto choose = [](const std::string& id) { Profile().UnlockPet(id); Profile().SelectPet(id); };
        if (Profile().IsUnlocked(pet)) {
            const int stage = progress.GetStage(name) + 1, distance = pet->Tier().GetEvolutionDistance(stage);
            if (!pet->evolution || !pet->evolution->CanEvolve(stage - 1, progress.GetXP(name), distance)) continue;
            goods.push_back({Format("{0}-stage-{1}", name, stage), {pet->Tier().GetEvolutionPrice(stage), pet->Tier().evolutionCurrency},
                             [=, &progress] { return progress.TryEvolve(name, pet->evolution.get(), distance); }});
        } else if (!progress.GetEgg(egg->eggId)) {
            goods.push_back({name + "-egg", egg->HatchPrice(), [=, &progress] { return progress.AddEgg(egg->eggId) && Profile().SelectEgg(egg->eggId); }});
        } else if (progress.IsReadyToHatch(egg->eggId, find)) {
            goods.push_back({name, egg->HatchPrice(), [=, &progress] { return progress.Hatch(egg->eggId, find, choose); }});
        }
    }
}

std::vector<Good> GoodsForSale() {
    std::vector<Good> goods;
    auto& content = GameManager::Content();
    for (int i = 0; i < content.LevelCount(); i++)
        if (auto* level = content.GetLevelByIndex(i); !Profile().IsLevelUnlocked(i))
            goods.push_back({level->Id(), *level, [i] { Profile().UnlockLevel(i); return true; }});
    for (CharacterData* character : content.Characters()) {
        if (!Profile().IsUnlocked(character)) goods.push_back({character->characterName, *character, [=] { return Profile().Unlock(character); }});
        else if (auto* visuals = CharacterAssetLoader::Load(character))
            for (auto& skin : visuals->skins) if (!Profile().IsUnlocked(skin.get()))
                goods.push_back({skin->SkinName(), *skin, [skin] { return Profile().Unlock(skin.get()); }});
    }
    CharacterAssetLoader::Load(Profile().GetSelectedCharacterData());   // it holds one character at a time
    AddPets(goods);
    for (ProductEntry* product : content.Products()) if (product->IsUpgrade() && !product->IsMaxed()) {
        const int level = product->GetUpgradeLevel() + 1;
        goods.push_back({Format("{0}-{1}", product->id, level), {product->GetCost(level), product->Currency()},
                         [id = product->id] { return IAPManager::Instance->GrantRewardForProduct(id); }});
    }
    return goods;
}

// ---- the hacks that the player meets ----

class HackCount {
public:
    // Call it in each frame of a run.
    void Watch(const GameplayManager* run) {
        _played += FrameTime;
        auto* games = MicroGameManager::Instance.get();
        const IMicroGame* hack = games ? games->Active() : nullptr;
        if (!std::exchange(_isOpen, hack != nullptr) && hack) Note(*hack, run);
        if (hack) _lastEnd = _played;
    }
    void EndRun() { _lastEnd = -Infinity; }

    void Print() const {
        if (!_count) return (void)std::puts("no hacks");
        std::printf("%d hacks, one every %.1f minutes of play. Shortest time between two: %.0f s. Latest in a level: at %.0f %% of its way\n",
                    _count, _played / 60 / _count, _shortestPause, 100 * _latest);
        for (auto& [kind, times] : _kinds) std::printf("  %s %d", kind.c_str(), times);
        std::puts("");
    }
private:
    void Note(const IMicroGame& hack, const GameplayManager* run) {
        _count++;
        _kinds[hack.Id()]++;
        _shortestPause = std::min(_shortestPause, _played - _lastEnd);
        if (run && Profile().SelectedGameMode != GameMode::Endless) _latest = std::max(_latest, run->ScoreProgress01());
    }
    double _played = 0, _lastEnd = -Infinity, _shortestPause = Infinity;   // seconds
    int _count = 0;
    float _latest = 0;                                    // 0 to 1
    bool _isOpen = false;
    std::map<std::string, int> _kinds;
};

// ---- the player ----

class Career {
public:
    explicit Career(int seed) : _seed(seed) {}

    bool Play(double hours) {
        LearnLesson();
        std::puts(" time  run  begins with   levels   earned       owns  new   goals");
        for (int run = 0; _seconds < hours * 3600; run++) {
            const int coins = Profile().Currency().Coins(), gems = Profile().Currency().Gems(), stars = Profile().GetTotalStars();
            const size_t achievements = Profile().CompletedAchievements().size();
            _goals.clear();
            _rules.clear();
            _news.clear();
            _newsCount = 0;
            const GameMode mode = Profile().SelectedGameMode = ModeOf(run);
            Profile().ModifiersEnabled = mode == GameMode::Modifiers;
            const int level = ChooseLevel();
            if (!PlayRun(run)) return false;
            const int earnedCoins = Profile().Currency().Coins() - coins, earnedGems = Profile().Currency().Gems() - gems;
            for (size_t i = achievements; i < Profile().CompletedAchievements().size(); i++) _goals += " " + Profile().CompletedAchievements()[i];
            if (const int won = Profile().GetTotalStars() - stars; won > 0) _goals += Format(" {0}-stars", won);
            if (Shop()) _lastPurchase = run + 1;
            ChoosePet();
            _waited = _goals.empty() ? _waited + 1 : 0;
            _longestWait = std::max(_longestWait, _waited);
            const int minutes = int(_seconds / 60);
            const std::string begin = mode == GameMode::Endless ? "(endless)" : GameManager::Content().GetLevelByIndex(level)->Id();
            std::printf("%2d:%02d %4d  %-13s %4d %7d %4d %8d %4d %4d   %s%s%s%s%s\n",
                        minutes / 60, minutes % 60, run + 1, begin.c_str(), _levels, earnedCoins, earnedGems,
                        Profile().Currency().Coins(), Profile().Currency().Gems(), _newsCount, _goals.c_str(),
                        _rules.empty() ? "" : "   RULES", _rules.c_str(), _news.empty() ? "" : "   NEW", _news.c_str());
            std::fflush(stdout);
        }
        std::printf("\nlongest time without a goal: %d runs\n", _longestWait);
        _hacks.Print();
        std::string left;
        for (auto& good : GoodsForSale()) left += " " + good.name;
        if (left.empty()) std::printf("everything was bought by run %d\n", _lastPurchase); else std::printf("not bought:%s\n", left.c_str());
        return true;
    }
private:
    // The first level without a star, or the last of those that have the fewest. After some tries, another one is more fun.
    int ChooseLevel() {
        const auto& levels = Profile().UnlockedLevels();
        const auto boredom = [this](int level) { return Profile().GetLevelStars(level) + _tries[level] / TriesInARow; };
        int choice = *std::ranges::min_element(levels, {}, boredom);
        if (Profile().GetLevelStars(choice) > 0) choice = *std::ranges::min_element(levels.rbegin(), levels.rend(), {}, boredom);
        _tries[choice]++;
        Profile().SetSelectedLevel(choice);
        return choice;
    }

    void Frame() {
        RunFrame(FrameTime, false);
        _seconds += FrameTime;
    }

    bool PlayRun(int number) {
        _levels = 0;
        Person person(SkillAfter(number), _seed * 1000 + number);
        person.isHasty = Profile().GetLevelStars(Profile().SelectedLevel()) == 2;   // the last star may be the one for time
        Hacker hacker;
        Finger finger;
        Ref before = GameplayManager::Instance;
        while (SceneLoader::Instance->IsLoading()) Frame();
        if (number > 0) StartRun(TakeCard());
        const auto hasBegun = [] {
            return GameplayManager::Instance && (GameplayManager::Instance->State == GameplayState::Playing || FindObject(ScreenNames::ModifierSelect));
        };
        while ((number > 0 && before) || FindObject(ScreenNames::Summary) || !hasBegun()) Frame();
        bool knowsRules = false;
        for (int frame = 0; frame < Patience + LongestEnd; frame++) {
            if (FindObject(ScreenNames::Summary) || World::SceneName() == "MainMenu") {
                _seconds += MenuTime;
                _hacks.EndRun();
                return true;
            }
            _levels = RunSessionManager::Instance->LevelsCompleted;
            auto* run = GameplayManager::Instance.get();      // none while a level is loaded
            _hacks.Watch(run);
            if (run && run->AllowsPlayerInput() && frame >= Patience) run->ExitToMenuWithSave();
            if (run && (run->State == GameplayState::Playing || run->State == GameplayState::Outro)) Watch(*run);
            if (!run || run->State == GameplayState::Playing) {
                if (run && !std::exchange(knowsRules, true)) NoteRules();
                if (!hacker.Step(finger, FrameTime)) person.Step(finger, FrameTime);
            } else if (const char* button = ChooseButton(run->State)) {
                TapWhenReady(finger, button);
            }
            finger.Step(FrameTime);
            Frame();
        }
        std::puts("a run didn't end");
        return false;
    }

    // On the screens before, between and after levels; nullptr when there is nothing to choose.
    const char* ChooseButton(GameplayState state) const {
        if (FindObject(ScreenNames::LevelComplete)) return _levels < LevelsPerRun && FindObject("nextLevelButton") ? "nextLevelButton" : "mainMenuButton";
        if (FindObject(ScreenNames::ModifierSelect)) return "confirmButton";
        if (FindObject(ScreenNames::ExploitReveal)) return Profile().Exploits().IsInventoryFull() ? "discardButton" : "installButton";
        return state == GameplayState::Continue ? "cancelButton" : nullptr;
    }

    // ---- what is new to the player ----

    // The first start of the game begins with the lesson.
    void LearnLesson() {
        for (auto& sequence : GameManager::Content().tutorialLevelConfig->sequences->startupSequences)
            for (auto& item : sequence->items) {
                auto segment = item.segmentPrefab->Get<LevelSegment>();
                for (auto& point : segment->spawnPoints) for (Template* thing : point.config->GetAllPrefabs()) _met.insert(thing->name);
                for (auto& platform : segment->platforms) _met.insert(platform.config->prefab->name);
            }
    }

    // Notes what comes into view for the first time.
    void Watch(GameplayManager& run) {
        const LevelSegment* segment = run.levelGenerator->GetSegmentForPosition({run.PlayerTargetX + LookAhead, 0});
        if (segment && std::exchange(_segment, segment) != segment) Note(*segment->gameObject);
    }
    // A thing counts once, whatever it consists of. Decorations don't count, as there is nothing to learn about them.
    void Note(GameObject& object) {
        if (object.GetComponent<DecorationAnimator>() || object.GetComponent<Doorway>()) return;
        const auto collider = object.GetComponent<Collider>();       // disabled: charges that wait for the first pet
        const bool isThing = (collider && collider->Enabled()) || object.GetComponent<PlatformBase>();
        if (isThing && object.name[0] != '[') return Meet(object.name);
        for (GameObject* child : object.Children()) Note(*child);
    }
    void NoteRules() {
        for (auto* rule : GameplayModifierManager::Instance->ActiveModifiers()) {
            Meet("rule:" + rule->id);
            _rules += " " + rule->id;
        }
    }
    void Meet(std::string thing) {
        static const std::map<std::string, std::string> kinds = {   // players don't tell these apart
            {"small-crate", "crate"}, {"flier", "patrol-drone"},
            {"portal-entry", "portal"}, {"portal-exit", "portal"}, {"second-entry", "portal"}, {"second-exit", "portal"},
        };
        if (auto kind = kinds.find(thing); kind != kinds.end()) thing = kind->second;
        if (!_met.insert(thing).second) return;
        _news += " " + thing;
        _newsCount++;
    }

    // Players try a card in the next run.
    ExploitSO* TakeCard() {
        const auto cards = Profile().Exploits().GetInventoryExploits();
        if (cards.empty()) return nullptr;
        Meet("card:" + cards[0]->id);
        for (auto& rule : cards[0]->modifiers) _met.insert("rule:" + rule->id);   // the card explains them
        return cards[0];
    }

    // Takes a pet along that can still evolve.
    static void ChoosePet() {
        if (Profile().HasActiveEgg()) return;
        for (PetData* pet : Profile().OwnedPets())
            if (pet->evolution && Profile().PetProgress().GetStage(pet->petName) < pet->evolution->MaxStageIndex()) { Profile().Select(pet); return; }
    }

    // Buys the cheapest thing, as long as there is enough for it. False if it bought nothing.
    bool Shop() {
        for (bool hasBought = false;; hasBought = true) {
            std::vector<Good> goods = GoodsForSale();
            std::erase_if(goods, [](auto& good) { return !good.price.CanAfford(); });
            if (goods.empty()) return hasBought;
            const Good& good = *std::ranges::min_element(goods, {}, &Good::Worth);
            if (Profile().Trade(good.price, good.give) != TradeResult::Done) return hasBought;
            _goals += " " + good.name;
        }
    }

    int _seed;
    std::map<int, int> _tries;                            // tries of each level
    double _seconds = 0;
    int _levels = 0;                                      // levels that were completed in the latest run
    int _waited = 0, _longestWait = 0;                    // runs without a goal
    int _lastPurchase = 0;                                // the number of the run before the last purchase
    std::string _goals, _rules, _news;                    // all three are from the latest run
    int _newsCount = 0;
    HackCount _hacks;
    std::set<std::string> _met;
    const LevelSegment* _segment = nullptr;               // the pointer is only compared
};
}

bool PlayEvenings(double hours, int seed) {
    SetUpGame(App::FindAssets());
    Random::SeedEverything(seed);
    StartGameIn("Gameplay");
    const bool isGood = Career(seed).Play(hours);
    FinishWriting();
    return isGood;
}
