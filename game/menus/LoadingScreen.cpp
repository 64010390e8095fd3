#include "game/menus/LoadingScreen.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/scene/world.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/Logger.h"
#include "game/core/SceneLoader.h"
#include "game/core/calls.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/menus/LoadingScreenConfigSO.h"
#include "game/player/SpineCharacterViewUI.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ScreenNames.h"

namespace {
constexpr float ErrorTime = 1;                            // seconds that a failure is shown
constexpr float TimeAtGoal = 0.1f;                        // seconds that 100% are seen

// Goes through all tips in a random order, then again in another that doesn't begin with the last one. It outlives the screen.
struct TipOrder {
    std::vector<int> left;                                // from the last to the first
    int last = -1, count = 0;

    int Next(int tips) {
        if (tips != std::exchange(count, tips)) { left.clear(); last = -1; }
        if (left.empty()) Shuffle();
        last = left.back();
        left.pop_back();
        return last;
    }
    void Shuffle() {
        for (int i = 0; i < count; i++) left.push_back(i);
        for (int i = count - 1; i > 0; i--) std::swap(left[size_t(i)], left[size_t(Random::Range(0, i + 1))]);
        if (left.back() == last) std::swap(left.front(), left.back());
    }
};
}

ASSET(TipsListSO)
void TipsListSO::Describe(Fields& f) { FIELDS(tipKeys); }

COMPONENT(LoadingScreen)
void LoadingScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(backgroundImage, loadingConfig, progressBar, progressText, tipText, runner, minDisplayTime);
}

LoadingScreenArgs LoadingScreenArgs::Gameplay(const std::string& sceneName) {
    LoadingScreenArgs args{.SceneName = sceneName, .IsTutorial = TutorialLevelLauncher::IsTutorialRun, .Reason = LoadingReason::StartGameplay};
    if (auto* player = PlayerManager::Instance.get()) args.Mode = player->SelectedGameMode;
    return args;
}

LoadingScreenArgs LoadingScreen::ResolveArgs(const ScreenArgs& args) {
    if (auto* all = args.As<LoadingScreenArgs>()) return *all;
    auto* scene = args.As<std::string>();
    return LoadingScreenArgs::Gameplay(scene ? *scene : "Gameplay");
}

void LoadingScreen::OnOpen(const ScreenArgs& given) {
    const LoadingScreenArgs args = ResolveArgs(given);
    ApplyBackground(args);
    SetRandomLocalizedTip();
    ShowRunner();
    StopRoutine(_loadRoutine);
    _loadRoutine = StartRoutine(LoadSceneRoutine(args.SceneName));
}

// ---- what it shows ----

void LoadingScreen::ShowRunner() {
    auto* player = PlayerManager::Instance.get();
    const CharacterData* character = player ? player->GetSelectedCharacterData() : nullptr;
    if (!runner || !character) return;
    CharacterAssetLoader::Load(character);
    runner->Initialize(character);
    runner->SetSkin(player->SelectedCharacterSkin());
}

void LoadingScreen::ApplyBackground(const LoadingScreenArgs& args) {
    if (!backgroundImage) return;
    if (!loadingConfig) return Logger::LogError("[LoadingScreen] LoadingScreenConfigSO is not assigned.", Tags::UI);
    auto* source = loadingConfig->GetBackgroundSource(&args);
    if (!source) return;
    if (Sprite* sprite = source->LoadResourcesSprite()) backgroundImage->sprite = sprite;
    else Logger::LogError("[LoadingScreen] There is no background '" + source->CacheKey() + "'.", Tags::UI);
}

void LoadingScreen::PreloadSeasonalBackgrounds(const LoadingScreenConfigSO* config) {
    if (config) for (auto* variant : config->GetVariantsToPreload())
        if (Sprite* sprite = variant->source.LoadResourcesSprite()) sprite->texture->ReadSoon();
}

void LoadingScreen::SetRandomLocalizedTip() {
    static TipOrder order;
    auto* tips = GameManager::Content().tipsList.get();
    if (!tipText || !tips || tips->tipKeys.empty()) return;
    const std::string& key = tips->tipKeys[size_t(order.Next(int(tips->tipKeys.size())))];
    tipText->text = Localize(key, key);
}

void LoadingScreen::SetProgress(float progress) {
    if (progressBar) progressBar->SetValue(progress, false);
    if (progressText) progressText->text = std::to_string(Clamp(RoundHalfEven(progress * 100), 0, 100)) + "%";
}

// ---- the load ----

// No minimum time when the player runs again, stays in the same world or leaves for the menu, nor before a new player's tutorial.
static bool IsPauseNatural(const std::string& nextScene) {
    const std::string& scene = World::SceneName();
    if (scene == "MainMenu") return true;
    if (scene == "Preloader") return nextScene == "MainMenu";
    auto* run = GameplayManager::Instance.get();
    auto* player = PlayerManager::Instance.get();
    if (nextScene != scene || TutorialLevelLauncher::IsTutorialRun || !run || !run->levelConfig || !player) return false;
    auto* next = GameManager::Content().GetLevelByIndex(player->SelectedLevel());
    return next && next->levelConfig && next->levelConfig->segmentTheme != run->levelConfig->segmentTheme;
}

Routine LoadingScreen::LoadSceneRoutine(std::string sceneName) {
    SetProgress(0);
    auto& loader = *SceneLoader::Instance;
    while (loader.IsLoading()) co_await NextFrame();      // it was shown again, with another scene
    const float stay = IsPauseNatural(sceneName) ? minDisplayTime : 0;
    const double start = Time::realtime;
    auto loaded = loader.OnSceneLoadCompleted.Listen([] { HideScreen(ScreenNames::Loading); });   // or the next frame would load its released textures again
    Answer<LoadResult> result = loader.LoadSceneAsync({.SceneName = sceneName, .MinActivationDelay = stay, .UnloadUnusedAssetsAfterLoad = true});
    for (; !result.Arrived(); co_await NextFrame()) {     // the bar follows whichever is further behind, the load or the minimum time
        const float waited = stay > 0 ? float(Time::realtime - start) / (stay - TimeAtGoal) : 1;
        SetProgress(std::min(loader.CurrentProgress(), waited));
    }

    if (*result != LoadResult::Success) {
        if (*result == LoadResult::Cancelled) Logger::LogWarning("[LoadingScreen] Loading cancelled for scene '" + sceneName + "'.", Tags::UI);
        else Logger::LogError("[LoadingScreen] Failed to load scene '" + sceneName + "'.", Tags::UI);
        if (progressText) progressText->text = "ERROR";
        co_await RealSeconds{ErrorTime};
    }
    HideScreen(ScreenNames::Loading);
}
