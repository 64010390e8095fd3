#include "tests/playtest/levels.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/frame.h"
#include "engine/platform/app.h"
#include "engine/storage/storage.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/achievements/AchievementManager.h"
#include "game/core/RunResult.h"
#include "game/economy/UpgradeDefinitionSO.h"
#include "game/economy/UpgradeManager.h"
#include "game/game.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/level/StarConditionSO.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/ui/ScreenNames.h"
#include "game/uifx/CurrencyFX.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/frames.h"
#include "tests/playtest/hacker.h"
#include "tests/playtest/person.h"
#include "tests/playtest/pool.h"
#include "tests/playtest/values.h"
#include <algorithm>
#include <cstdio>
#include <map>
#include <span>

namespace {
const std::vector<Ref<LevelInfoSO>>& Levels() { return Assets::Find<GameContentCatalogSO>("GameContentCatalog")->levelList->levels; }

constexpr Person::Skill IndifferentSkill = [] { auto skill = RegularSkill; skill.isKeen = false; return skill; }();
constexpr struct { const char* name; Person::Skill skill; } Players[] = {
    {"newcomer", NewcomerSkill}, {"regular", RegularSkill}, {"quick player", QuickSkill}, {"regular who goes for no coin", IndifferentSkill}};
constexpr int Newcomer = 0, Regular = 1, Quick = 2, Indifferent = 3;
constexpr int StarsSoFar = 2;                             // the stars that the player has in each level before the one that is played
constexpr double LongestRun = 200;                        // seconds
constexpr float WallAtHeels = 1.5f;                       // units behind the player: it has caught up
constexpr double EndlessTime = 120;                       // seconds of an endless run
constexpr float LateInRun = 240;                          // seconds after which an endless run has its full speed and difficulty
constexpr size_t MostPieces = 60, MostStars = 3;
constexpr size_t SeedsToTest = 5;
constexpr const char* UnevenFrames[] = {"90 45 jitter 10", "30 jitter 30", "60 20 each 2"};   // a display of 90 Hz; a slow phone; a hot one
constexpr int LevelsPerUneven = 4;                        // every fourth level is also tested with them
constexpr int FewerIfUneven = 2;                          // runs of these levels that may fail because of them

// What a player does once the progress bar is full.
enum class AtEnd { StaysAttentive, ReactsLate, LetsGo };  // LetsGo means as soon as the celebration begins
constexpr AtEnd Ends[] = {AtEnd::StaysAttentive, AtEnd::ReactsLate, AtEnd::LetsGo};
constexpr float Late = 0.5f;                              // seconds

struct Job { int level, player, seed; bool isUpgraded = false; AtEnd atEnd = AtEnd::StaysAttentive; bool isEndless = false; };

// The result of one run. It is written by another process, so it must not hold pointers.
struct Played {
    Job job;
    bool isComplete;                                      // the level was played to its end
    bool isFinished;                                      // without losing the last heart on the way
    int hits, coins, gems;
    float found;                                          // share of the level's coins
    int Pay() const { return coins + CoinsPerGem * gems; }
    float pause;                                          // the longest pause in seconds
    int hitsAtEnd;                                        // hits between the full bar and the gate, or after the player let go. `hits` are those before
    float toCelebration, toGate;                          // seconds from the full bar on
    bool stars[MostStars];
    struct Piece { char name[32]; int hits, moves; float seconds; } road[MostPieces];
};

// One run of one player. It goes on after the last heart is lost, so that every run covers the whole level.
class Run {
public:
    Run(Played& played, const std::string& frames) : _person(Players[played.job.player].skill, played.job.seed), _frames(frames, played.job.seed), _played(played) {}

    void Play() {
        const int level = _played.job.level;
        Prepare();
        auto& conditions = GameManager::Content().GetLevelByIndex(level)->starConfig->conditions;
        const auto limitsTime = [](auto& condition) { return dynamic_cast<TimeLimitConditionSO*>(condition.get()) != nullptr; };
        _person.isHasty = _played.job.player == Quick && std::ranges::any_of(conditions, limitsTime);
        const double longest = _played.job.isEndless ? EndlessTime : LongestRun;
        for (double time = 0, frame = FrameTime; time < longest && !IsOver(); time += frame) {
            if (_hacker.Step(_finger, frame)) _person.StartPause();
            else if (!_celebrates || _played.job.atEnd != AtEnd::LetsGo) _person.Step(_finger, frame);
            frame = _frames.Next();
            _finger.Step(frame);
            RunPicture(frame, false);
            const auto state = GameplayManager::Instance ? GameplayManager::Instance->State : GameplayState::PreGame;
            if (state == GameplayState::Playing) Watch();
            if (state == GameplayState::EndingApproach) WatchEnd();
        }
        if (_played.job.isEndless) _played.isComplete = true;
        else if (IsOver()) Judge(level);
    }
private:
    // What players usually have when they reach this level.
    void Prepare() const {
        const int level = _played.job.level;
        auto& player = *PlayerManager::Instance;
        for (int before = 0; before < level; before++) player.SetLevelStars(before, StarsSoFar);
        player.SetSelectedLevel(level);
        if (_played.job.isEndless) player.SelectedGameMode = GameMode::Endless;
        player.UnlockPet("Bit");
        player.SelectPet("Bit");
        if (_played.job.isUpgraded)
            for (auto* upgrade : UpgradeManager::Instance->GetAllDefinitions()) UpgradeManager::Instance->SetLevel(upgrade->upgradeId, upgrade->maxLevel);
        for (auto* goal : AchievementManager::Instance->Definitions()) player.CompleteAchievement(goal->id);   // or their rewards would count as pay
    }
    static bool IsOver() {
        auto* run = GameplayManager::Instance.get();
        if (!run || run->State == GameplayState::Playing) return false;
        return run->State == GameplayState::LevelComplete || run->State == GameplayState::GameOver || FindObject(ScreenNames::ExploitReveal);
    }

    static void BeginLate(GameplayManager& run) {
        run.RunTime = LateInRun;
        run.SetScore(int(GameDifficultyManager::Instance->EndlessDistanceToFullDifficulty()));
    }

    void Watch() {
        auto& run = *GameplayManager::Instance;
        if (std::exchange(run.rules.takesLives, false)) { // in the first frame
            _person.StartPause();
            if (_played.job.isEndless) BeginLate(run);
        }
        auto* segment = run.levelGenerator->GetSegmentForPosition({run.PlayerTargetX, 0});
        if (segment && segment != _segment && _pieces < MostPieces) {
            std::snprintf(_played.road[_pieces].name, sizeof _played.road[0].name, "%s", segment->gameObject->name.c_str());
            _segment = segment;
            _pieces++;
        }
        const int lost = run.lives.LostThisLevel();
        const bool isHit = lost > _played.hits, isCaught = run.collapseChaser.IsActive() && run.collapseChaser.Gap() < WallAtHeels;
        _played.hits = lost;
        if (_pieces > 0) {
            auto& piece = _played.road[_pieces - 1];
            piece.hits += isHit;
            piece.moves += _person.moves - std::exchange(_moves, _person.moves);
            piece.seconds += Time::deltaTime;
        }
        if (isHit && run.Lives > 1) run.SetLives(run.Lives - 1);
        else if (isHit || isCaught) {
            _isLost = true;
            run.SetLives(run.GetMaxLives());
            run.StartChase();
        }
    }

    void WatchEnd() {
        auto& lives = GameplayManager::Instance->lives;
        const int lost = lives.LostThisLevel() + lives.IsCaught();
        if (_played.job.atEnd == AtEnd::ReactsLate) _person.distraction = Late;
        if (_played.toGate == 0 || (_played.job.atEnd == AtEnd::LetsGo && !_celebrates)) _lostBefore = lost;
        _celebrates = _celebrates || FindObject("finishGlow");
        _played.hitsAtEnd = lost - _lostBefore;
        _played.toGate += Time::unscaledDeltaTime;
        if (!_celebrates) _played.toCelebration = _played.toGate;
    }

    void Judge(int level) {
        if (GameplayManager::Instance->State == GameplayState::GameOver) _isLost = true;   // the wall was faster than Watch
        CurrencyFX::SettleAll();                          // coins that still fly to the counter
        const RunResult result = GameplayManager::Instance->CollectResult(RunEnd::LevelComplete, "");
        auto& conditions = GameManager::Content().GetLevelByIndex(level)->starConfig->conditions;
        for (size_t i = 0; i < std::min(conditions.size(), MostStars); i++) _played.stars[i] = !_isLost && conditions[i]->Evaluate(result.level);
        _played.isFinished = !_isLost;
        _played.coins = result.coins;
        _played.found = float(result.level.coinsCollected) / float(std::max(1, result.level.totalCoinsAvailable));
        _played.gems = result.gems;
        _played.pause = float(_person.longestPause);
        _played.isComplete = true;
    }

    Finger _finger;
    Hacker _hacker;
    Person _person;
    FrameTimes _frames;
    Played& _played;
    const LevelSegment* _segment = nullptr;               // the pointer is only compared
    size_t _pieces = 0;                                   // the number of pieces of road until now
    int _moves = 0;
    int _lostBefore = 0;                                  // hearts that were lost before what counts as `hitsAtEnd`
    bool _isLost = false;
    bool _celebrates = false;                             // the level celebrates that it is over
};

// Returns the results without the runs that went wrong, which are printed.
std::vector<Played> PlayLevels(const std::vector<Job>& jobs, const std::string& frames = FrameTimes::Usual,
                               const GameplayModifierManager::Modifiers& rules = {}) {
    const auto runs = SharedResults<Played>(jobs.size());
    PlayAll(jobs.size(), [&](size_t i) {
        runs[i].job = jobs[i];
        SetDataFolder(DataFolder() + "/" + std::to_string(i));
        Random::SeedEverything(jobs[i].seed);
        StartGameIn("Gameplay");
        GameplayModifierManager::Instance->ApplyExploit(rules);
        Run(runs[i], frames).Play();
        EndGame();
        return true;
    }, [&](size_t i, const char* problem) {
        if (!problem && !runs[i].isComplete) problem = "doesn't end";
        runs[i].isComplete = !problem;
        if (problem) std::printf("%s %s for the %s with seed %d\n", Levels()[size_t(jobs[i].level)]->Id().c_str(), problem, Players[jobs[i].player].name, jobs[i].seed);
    });
    std::vector<Played> complete;
    std::ranges::copy_if(runs, std::back_inserter(complete), &Played::isComplete);
    return complete;
}

// ---- the table ----

double Mean(std::span<const Played> runs, auto value) {
    double sum = 0;
    for (auto& run : runs) sum += double(std::invoke(value, run));
    return runs.empty() ? NAN : sum / double(runs.size());
}

std::vector<Played> Of(std::span<const Played> runs, int Job::*part, int value) {
    std::vector<Played> some;
    std::ranges::copy_if(runs, std::back_inserter(some), [&](auto& run) { return run.job.*part == value; });
    return some;
}

void PrintHardness(const char* name, std::span<const Played> runs) {
    double hits[Indifferent], finished[Indifferent], sum = 0;
    for (int player = 0; player < Indifferent; player++) {
        const std::vector<Played> played = Of(runs, &Job::player, player);
        sum += hits[player] = Mean(played, &Played::hits);
        finished[player] = 100 * Mean(played, &Played::isFinished);
    }
    std::printf("%-13s %4.2f  %4.2f %4.2f %4.2f   %4.0f %4.0f %4.0f", name, sum, hits[Newcomer], hits[Regular], hits[Quick], finished[Newcomer], finished[Regular], finished[Quick]);
}

void PrintLevel(int number, const LevelInfoSO& level, std::span<const Played> runs) {
    std::vector<Played> by[std::size(Players)];
    for (int player = 0; auto& played : by) played = Of(runs, &Job::player, player++);
    auto percent = [&](int player, auto value) { return 100 * Mean(by[player], value); };
    std::vector<Played> finished;
    std::ranges::copy_if(by[Regular], std::back_inserter(finished), &Played::isFinished);
    const std::string price = level.IsFree() ? "" : std::to_string(level.Cost()) + (level.IsGems() ? " gems" : "");
    std::printf("%2d ", number);
    PrintHardness(level.Id().c_str(), runs);
    std::printf("   %5.1f  %5.0f %4.0f%% %4.0f%% %4.1f %5.0f  %8s  ",
        Mean(by[Newcomer], &Played::pause), Mean(finished, &Played::coins), 100 * Mean(finished, &Played::found),
        100 * Mean(by[Indifferent], &Played::coins) / Mean(by[Regular], &Played::coins),
        Mean(finished, &Played::gems), Mean(finished, &Played::Pay), price.c_str());
    for (size_t star = 1; star < MostStars; star++)
        std::printf(" %3.0f %3.0f", percent(Regular, [&](auto& run) { return run.stars[star]; }), percent(Quick, [&](auto& run) { return run.stars[star]; }));
    std::puts("");
}

void PrintPieces(const std::string& level, std::span<const Played> runs) {
    struct Visits { double count = 0, hits = 0, newcomers = 0, newcomersHits = 0, moves = 0, seconds = 0; };
    std::map<std::string, Visits> pieces;
    for (auto& run : runs) for (auto& piece : run.road) if (piece.name[0]) {
        auto& visits = pieces[piece.name];
        visits.count++;
        visits.hits += piece.hits;
        if (run.job.player == Newcomer) { visits.newcomers++; visits.newcomersHits += piece.hits; }
        visits.moves += piece.moves;
        visits.seconds += piece.seconds;
    }
    std::vector<std::pair<std::string, Visits>> sorted(pieces.begin(), pieces.end());
    std::ranges::stable_sort(sorted, std::greater(), [](auto& piece) { return piece.second.hits / piece.second.count; });
    std::printf("\n%-22s visits   per visit: hits  newcomer's  moves  seconds\n", level.c_str());
    for (auto& [name, visits] : sorted) {
        const std::string newcomers = visits.newcomers > 0 ? Format("{0:F2}", visits.newcomersHits / visits.newcomers) : "-";
        std::printf("  %-20s %6.0f %16.2f %11s %6.1f %8.1f\n", name.c_str(), visits.count, visits.hits / visits.count, newcomers.c_str(),
                    visits.moves / visits.count, visits.seconds / visits.count);
    }
}
}

bool MeasureLevels(const std::vector<std::string>& names, const std::vector<int>& seeds, bool upgraded, const std::string& frames,
                   const std::vector<std::string>& rules) {
    try { FrameTimes{frames}; } catch (const StepFailed& misread) { std::puts(misread.what()); return false; }
    SetUpGame(App::FindAssets());
    GameplayModifierManager::Modifiers changed;
    for (auto& id : rules) {
        changed.push_back(Assets::Find<ModifierDatabaseSO>("modifiers")->Get(id));
        if (!changed.back()) { std::printf("there is no rule '%s'\n", id.c_str()); return false; }
    }
    auto& all = Levels();
    std::vector<int> levels;
    for (auto& name : names) {
        auto found = std::ranges::find(all, name, [](auto& level) { return level->Id(); });
        if (found == all.end()) { std::printf("there is no level '%s'\n", name.c_str()); return false; }
        levels.push_back(int(found - all.begin()));
    }
    if (names.empty()) for (size_t level = 0; level < all.size(); level++) levels.push_back(int(level));

    std::vector<Job> jobs;
    for (int level : levels) for (size_t player = 0; player < std::size(Players); player++)
        for (int seed : seeds) jobs.push_back({level, int(player), seed, upgraded});
    const std::vector<Played> runs = PlayLevels(jobs, frames, changed);

    std::puts("                  hits a level            finished in %      pause  coins found  easy gems pays     price   second  third star in %\n"
              "                  all   new  reg quick     new  reg quick                                                  reg qck reg qck");
    for (int level : levels) PrintLevel(level + 1, *all[size_t(level)], Of(runs, &Job::level, level));
    std::printf("   ");
    PrintHardness("all", runs);
    std::puts("");
    for (size_t i = 0; i < names.size(); i++) PrintPieces(names[i], Of(runs, &Job::level, levels[i]));
    return !jobs.empty() && runs.size() == jobs.size();
}

bool MeasureWorlds(const std::vector<std::string>& names, const std::vector<int>& seeds) {
    SetUpGame(App::FindAssets());
    std::vector<Job> jobs;
    std::vector<int> worlds;                              // the last level of each: without stars from earlier ones, a player counts as a beginner
    for (auto& name : names) {
        const auto found = std::find_if(Levels().rbegin(), Levels().rend(), [&](auto& level) { return level->levelConfig->endless && level->levelConfig->endless->name == name; });
        if (found == Levels().rend()) { std::printf("there is no endless run '%s'\n", name.c_str()); return false; }
        worlds.push_back(int(Levels().rend() - found) - 1);
        for (int player : {Newcomer, Regular, Quick}) for (int seed : seeds) jobs.push_back({.level = worlds.back(), .player = player, .seed = seed, .isEndless = true});
    }
    const std::vector<Played> runs = PlayLevels(jobs);
    for (size_t i = 0; i < names.size(); i++) PrintPieces(names[i], Of(runs, &Job::level, worlds[i]));
    return runs.size() == jobs.size();
}

bool MeasureEndings(const std::vector<int>& seeds) {
    SetUpGame(App::FindAssets());
    auto& levels = Levels();
    std::vector<Job> jobs;
    for (size_t level = 0; level < levels.size(); level++)
        for (AtEnd atEnd : Ends) for (int seed : seeds) jobs.push_back({.level = int(level), .player = Regular, .seed = seed, .atEnd = atEnd});
    const std::vector<Played> runs = PlayLevels(jobs);

    auto print = [](const std::string& name, std::span<const Played> all) {
        std::printf("%-14s %11.1f %7.1f   ", name.c_str(), Mean(all, &Played::toCelebration), Mean(all, &Played::toGate));
        for (AtEnd atEnd : Ends) {
            std::vector<Played> some;
            std::ranges::copy_if(all, std::back_inserter(some), [&](auto& run) { return run.job.atEnd == atEnd; });
            std::printf(" %8.2f %3.0f%%", Mean(some, &Played::hitsAtEnd), 100 * Mean(some, [](auto& run) { return run.hitsAtEnd > 0; }));
        }
        std::puts("");
    };
    std::puts("               seconds from the full     hearts lost there, and the share of runs that lose one\n"
              "               bar to celebration, gate     attentive   0.5 s late   after letting go when it celebrates");
    for (size_t level = 0; level < levels.size(); level++) print(levels[level]->Id(), Of(runs, &Job::level, int(level)));
    print("all", runs);
    return !jobs.empty() && runs.size() == jobs.size();
}

bool TestLevels() {
    SetUpGame(App::FindAssets());
    auto& levels = Levels();
    int passed = 0, failed = 0;
    const auto play = [&](size_t step, const char* frames) {
        std::vector<Job> jobs;
        for (size_t level = 0; level < levels.size(); level += step) for (size_t seed = 1; seed <= SeedsToTest; seed++) jobs.push_back({int(level), Quick, int(seed)});
        SetDataFolder(DataFolder() + "/next");            // new players
        const std::vector<Played> runs = PlayLevels(jobs, frames);
        if (runs.size() < jobs.size()) failed++;          // PlayLevels has printed why
        return runs;
    };
    const std::vector<Played> even = play(1, FrameTimes::Usual);
    for (size_t level = 0; level < levels.size(); level++) {
        const bool isPossible = std::ranges::any_of(Of(even, &Job::level, int(level)), &Played::isFinished);
        if (!isPossible) std::printf("%s: the quick player never finishes it\n", levels[level]->Id().c_str());
        (isPossible ? passed : failed)++;
    }

    // On a phone whose frames are uneven, he finishes nearly as many runs.
    for (const char* frames : UnevenFrames) {
        const std::vector<Played> uneven = play(LevelsPerUneven, frames);
        const auto usual = std::ranges::count_if(even, [](auto& run) { return run.isFinished && run.job.level % LevelsPerUneven == 0; });
        const auto finished = std::ranges::count_if(uneven, &Played::isFinished);
        const bool isFair = finished >= usual - FewerIfUneven;
        if (!isFair) std::printf("with frames %s, the quick player finishes %d runs instead of %d\n", frames, int(finished), int(usual));
        (isFair ? passed : failed)++;
    }
    std::printf("%d passed, %d failed\n", passed, failed);
    return passed > 0 && failed == 0;
}
