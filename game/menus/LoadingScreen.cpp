#include "game/menus/LoadingScreen.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/Delivery.h"
#include "game/core/Logger.h"
#include "game/core/SceneLoader.h"
#include "game/core/calls.h"
#include "game/menus/LoadingScreenConfigSO.h"
#include "game/menus/TipsListSO.h"
#include "game/player/SpineCharacterViewUI.h"
#include "game/profile/PlayerManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/ToastManager.h"
#include "game/uifx/MatrixTransitionController.h"

static constexpr float ErrorTime = 1;                     // seconds that a failure is shown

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
    LoadingScreenArgs all = LoadingScreenArgs::Gameplay(scene ? *scene : "Gameplay");
    if (scene) all.DebugLabel = "legacy-string";
    return all;
}

void LoadingScreen::OnOpen(const ScreenArgs& given) {
    const LoadingScreenArgs args = ResolveArgs(given);
    if (auto* toasts = ToastManager::Instance.get()) toasts->ClearAll();   // they were about the scene that ends
    ApplyBackground(args);
    SetText(tipText, "");
    ShowRunner();
    StopRoutine(_loadRoutine);
    _loadRoutine = StartRoutine(LoadSceneRoutine(args.SceneName, args.IsTutorial));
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

void LoadingScreen::SetProgress(float progress) {
    if (progressBar) progressBar->SetValue(progress, false);
    SetText(progressText, std::to_string(Clamp(RoundHalfEven(progress * 100), 0, 100)) + "%");
}

// ---- the load ----

Routine LoadingScreen::LoadSceneRoutine(std::string sceneName, bool isTutorial) {
    SetProgress(0);
    auto& loader = *SceneLoader::Instance;
    while (loader.IsLoading()) co_await NextFrame();      // it was shown again, with another scene
    auto loaded = loader.OnSceneLoadCompleted.Listen([] { HideScreen(ScreenNames::Loading); });   // or the next frame would load its released textures again
    Answer<LoadResult> result = loader.LoadSceneAsync(
        {.SceneName = sceneName, .MinActivationDelay = minDisplayTime, .UnloadUnusedAssetsAfterLoad = true, .IsFirstLesson = isTutorial});
    std::string tip;                                      // none is taken before the screen appears, or tips would pass unseen
    for (const double start = Time::realtime; !result.Arrived(); co_await NextFrame()) {
        SetProgress(loader.CurrentProgress());
        if (tip.empty() && Time::realtime - start >= MatrixTransitionController::Patience) tip = NextTip();
        SetText(tipText, Delivery::halted ? Localize("LOADING_HALTED") : tip);
    }

    if (*result != LoadResult::Success) {
        if (*result == LoadResult::Cancelled) Logger::LogWarning("[LoadingScreen] Loading cancelled for scene '" + sceneName + "'.", Tags::UI);
        else Logger::LogError("[LoadingScreen] Failed to load scene '" + sceneName + "'.", Tags::UI);
        SetText(progressText, "ERROR");
        co_await RealSeconds{ErrorTime};
    }
    HideScreen(ScreenNames::Loading);
}
