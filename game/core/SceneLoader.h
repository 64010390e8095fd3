// Loads one scene at a time in the background, reports the progress, and decides when the scene is activated. All times are real time.
//
//     Answer<LoadResult> loaded = SceneLoader::Instance->LoadSceneAsync({.SceneName = "MainMenu"});
#pragma once
#include "engine/base/event.h"
#include "engine/scene/answer.h"
#include "engine/scene/assets.h"

class SceneLoad;

ENUM(LoadResult, Success, Cancelled, NotFound, Error);

struct SceneLoadOptions {                                 // what isn't given is taken from the configuration
    std::string SceneName;
    bool Additive = false;                                // adds the scene to the current one instead of replacing that
    bool SetActiveAfterLoad = true;                       // for an additive scene, CurrentSceneName changes to its name
    float MinActivationDelay = -1;                        // seconds from the start before the scene may be activated
    std::optional<float> MinVisibleLoadingTime, PostActivationGraceTime;
    bool AllowEarlyActivation = true;                     // off: the scene waits until GetCurrentAsyncOperation()->mayActivate is set
    bool UnloadUnusedAssetsAfterLoad = false;
    bool IsFirstLesson = false;                           // this scene begins before all pictures are there: see Delivery
};

struct SceneLoadCallbacks {                               // what one request calls back; each may be empty
    std::function<void(float)> onProgress;
    std::function<void()> onComplete, onCancelled;
    std::function<void(const std::string& sceneName)> onError;
};

class SceneLoaderConfigSO final : public Asset {
public:
    float minVisibleLoadingTime = 1;                      // counts from the start to the activation, like minActivationDelay. The longer one applies
    float minActivationDelay = 0;
    float postActivationGraceTime = 0;                    // counts from the activation until the load is complete
    float progressSmoothTime = 0.15f;
    bool unloadUnusedAssetsAfterLoad = false;
    void Describe(Fields& f);
};

class SceneLoader final : public Component {
public:
    static inline Ref<SceneLoader> Instance;

    void Prepare(const std::string& sceneName);           // builds what the scene needs, a little in every frame, as it will be loaded soon
    void LoadScene(const SceneLoadOptions& options, SceneLoadCallbacks calls = {});   // has no effect while another load runs
    Answer<LoadResult> LoadSceneAsync(const SceneLoadOptions& options, std::function<void(float)> progress = {}, Cancellation token = {});
    void CancelLoading();
    void ForceActivateScene();                            // activates it as soon as it is ready, without the remaining delays

    bool IsLoading() const { return bool(_load); }
    float CurrentProgress() const { return currentSmoothProgress; }
    bool TryGetProgress(float& value) const { value = currentSmoothProgress; return IsLoading(); }
    SceneLoad* GetCurrentAsyncOperation() const { return _load.get(); }
    static const std::string& CurrentSceneName();
    std::string LoadingSceneName;                         // empty while nothing is loaded

    Event<> OnSceneLoadStarted, OnSceneAboutToActivate, OnSceneLoadCompleted, OnSceneLoadCancelled;
    Event<float> OnSceneLoadProgress;
    Event<const std::string&> OnSceneLoadError;

    void Awake() override;
    void Describe(Fields& f);
private:
    const SceneLoaderConfigSO& Tuning() const;
    Routine Load(SceneLoadOptions options);
    Routine Wait(float seconds);                          // ends early if the load is cancelled
    void ShowProgress(float progress);
    bool CancelRequested() const;                         // also true if another scene was loaded without this loader
    void End(bool cancelled);

    Ref<SceneLoaderConfigSO> config;
    std::shared_ptr<SceneLoad> _load;
    SceneLoadCallbacks _calls;
    Cancellation _token;
    bool _cancelRequested = false, _allowEarlyActivation = true;
    float currentSmoothProgress = 0;
};
