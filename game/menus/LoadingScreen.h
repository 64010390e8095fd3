// Every change of scene goes through this screen:  ShowScreen(ScreenNames::Loading, "MainMenu");
// It loads the scene it is given, shows how far it is, a tip and a picture for the occasion, and goes when the scene is there. After a
// quick load it isn't seen: see MatrixTransitionController.
#pragma once
#include "engine/scene/assets.h"
#include "game/menus/LoadingScreenArgs.h"
#include "game/ui/UIScreen.h"

class Image;
class LoadingScreenConfigSO;
class Slider;
class SpineCharacterViewUI;
class Text;

class LoadingScreen final : public UIScreen {
public:
    void OnOpen(const ScreenArgs& args) override;
    static LoadingScreenArgs ResolveArgs(const ScreenArgs& args);
    static void PreloadSeasonalBackgrounds(const LoadingScreenConfigSO* config);   // works on a background thread, before a load needs a picture
    void SetProgress(float progress);                     // 0 to 1
    void Describe(Fields& f);
private:
    void ApplyBackground(const LoadingScreenArgs& args);
    void ShowRunner();
    Routine LoadSceneRoutine(std::string sceneName, bool isTutorial);

    Ref<Image> backgroundImage;
    Ref<LoadingScreenConfigSO> loadingConfig;
    Ref<Slider> progressBar;
    Ref<Text> progressText, tipText;
    Ref<SpineCharacterViewUI> runner;                     // the player's selected character
    float minDisplayTime = 2.5f;                          // seconds before the new scene may take over
    RoutineHandle _loadRoutine;
};
