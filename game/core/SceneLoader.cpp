/*
 * Loads one scene at a time behind a loading screen. LoadScene checks the request, starts the
 * background load with activation held back, and leaves the rest to the routine Load. That one
 * shows smoothed progress until scene and deliveries are ready, keeps the screen up for its
 * minimum time, lets the scene activate and waits a little longer. Cancelling is a request that
 * the routine notices at its next check. Every way out of the routine goes through End, which
 * clears the shared state before it reports.
 */
#include "game/core/SceneLoader.h"
#include "engine/base/time.h"
#include "engine/draw/draw.h"
#include "engine/scene/world.h"
#include "game/core/Delivery.h"
#include "game/core/Logger.h"
#include "game/core/SingleInstance.h"

ASSET(SceneLoaderConfigSO)
void SceneLoaderConfigSO::Describe(Fields& f) {
    FIELDS(minVisibleLoadingTime, minActivationDelay, postActivationGraceTime, progressSmoothTime, unloadUnusedAssetsAfterLoad);
}

COMPONENT(SceneLoader)
void SceneLoader::Describe(Fields& f) {
    FIELDS(config);
    SHOW(LoadingSceneName, currentSmoothProgress);
}

void SceneLoader::Awake() { BecomeInstance(this); }

const std::string& SceneLoader::CurrentSceneName() { return World::SceneName(); }

const SceneLoaderConfigSO& SceneLoader::Tuning() const {
    // Without a config asset, the default values of the class apply.
    static const SceneLoaderConfigSO defaults;
    return config ? *config : defaults;
}

// ---- requests ----

void SceneLoader::Prepare(const std::string& name) {
    if (IsLoading()) return;
    // The load isn't kept in `_load`, so it shows no progress here and calls nobody back.
    if (auto load = World::LoadSceneInBackground(name)) load->mayActivate = false;
}

void SceneLoader::LoadScene(const SceneLoadOptions& options, SceneLoadCallbacks calls) {
    // The request is dropped before anything is changed, so the running load keeps its callbacks
    // and options.
    if (IsLoading()) return Logger::LogWarning("SceneLoader: load already in progress", Tags::System);
    const std::string& name = options.SceneName;
    _load = name.empty() ? nullptr : World::LoadSceneInBackground(name);
    if (!_load) {
        Logger::LogError(name.empty() ? "SceneLoader: empty scene name" : "SceneLoader: Scene '" + name + "' does not exist!", Tags::System);
        // A failed request is reported here directly. The routine never starts, so neither the
        // started nor the completed event is raised for it.
        if (calls.onError) calls.onError(name);
        return OnSceneLoadError(name);
    }
    // Keeps a scene that finishes loading early from appearing before the loading screen has had
    // its time.
    _load->mayActivate = false;
    _load->additive = options.Additive;
    _load->becomesActive = options.SetActiveAfterLoad;
    _calls = std::move(calls);
    _allowEarlyActivation = options.AllowEarlyActivation;
    LoadingSceneName = name;
    StartRoutine(Load(options));
}

Answer<LoadResult> SceneLoader::LoadSceneAsync(const SceneLoadOptions& options, std::function<void(float)> progress, Cancellation token) {
    Answer<LoadResult> result;
    // The callbacks hold their own copies of the answer, because this function returns before the
    // load ends.
    auto give = [result](LoadResult r) { return [result, r] { result.Give(r); }; };
    if (IsLoading()) result.Give(LoadResult::Error);      // LoadScene drops the request without calling back
    const SceneLoad* before = _load.get();
    LoadScene(options, {.onProgress = std::move(progress), .onComplete = give(LoadResult::Success), .onCancelled = give(LoadResult::Cancelled),
                        .onError = [result](const std::string&) { result.Give(LoadResult::NotFound); }});
    // A changed `_load` shows that the request was accepted. Otherwise the token is dropped, so
    // that it can't cancel a load it doesn't belong to.
    if (_load.get() != before) _token = std::move(token);
    return result;
}

bool SceneLoader::CancelRequested() const {
    // Besides an explicit request or the token, a load that is unfinished and no longer awaited by
    // the World counts as cancelled, so the routine doesn't wait for it for ever.
    return _cancelRequested || _token.Cancelled() || !(_load->Done() || World::Awaits(*_load));
}

// Without a running load no request is stored, which could otherwise cancel the next one.
void SceneLoader::CancelLoading() { _cancelRequested = IsLoading(); }

void SceneLoader::ForceActivateScene() { if (_load && _allowEarlyActivation) _load->mayActivate = true; }

// ---- the load ----

Routine SceneLoader::Load(SceneLoadOptions options) {
    const SceneLoaderConfigSO& tuning = Tuning();
    const double start = Time::realtime;
    // SmoothDamp carries its velocity from frame to frame in this variable, so it has to live
    // outside the loop.
    float speed = 0;
    OnSceneLoadStarted();
    ShowProgress(0);

    // Getting ready.
    auto ready = [&] { return std::min(_load->Progress() / SceneLoad::Ready, options.IsFirstLesson ? Delivery::ofLesson : Delivery::ofAll); };
    while (ready() < 1) {
        if (CancelRequested()) co_return End(true);
        const float target = Clamp01(ready());
        ShowProgress(SmoothDamp(currentSmoothProgress, target, speed, tuning.progressSmoothTime, Infinity, Time::unscaledDeltaTime));
        co_await NextFrame();
    }
    // The smoothed value trails behind its target, so the bar may still be short of the end when
    // the loop stops.
    ShowProgress(1);

    // The loading screen stays for a while.
    float delay = options.MinActivationDelay >= 0 ? options.MinActivationDelay : tuning.minActivationDelay;
    float visible = options.MinVisibleLoadingTime.value_or(tuning.minVisibleLoadingTime);
    // The two times overlap and include the loading so far: with 2 and 0.5 seconds and 1.5 already
    // gone, 0.5 remain. A negative rest doesn't wait at all.
    co_await Wait(std::max(visible, delay) - float(Time::realtime - start));
    if (CancelRequested()) co_return End(true);

    // Activating the scene.
    OnSceneAboutToActivate();
    if (_allowEarlyActivation) _load->mayActivate = true;
    while (!_load->Done()) {
        if (CancelRequested()) co_return End(true);
        co_await NextFrame();
    }
    // Either the request or the config is enough to turn this on.
    if (options.UnloadUnusedAssetsAfterLoad || tuning.unloadUnusedAssetsAfterLoad) ReleaseUnseenTextures();
    co_await Wait(options.PostActivationGraceTime.value_or(tuning.postActivationGraceTime));
    // The load is done by now, so only CancelLoading or the token can still turn the outcome into
    // a cancelled one.
    if (CancelRequested()) co_return End(true);
    End(false);
}

Routine SceneLoader::Wait(float seconds) {
    // Stops early on a cancel request without reporting it, so callers have to check again
    // afterwards.
    for (const double end = Time::realtime + seconds; Time::realtime < end && !CancelRequested();) co_await NextFrame();
}

void SceneLoader::ShowProgress(float progress) {
    currentSmoothProgress = progress;
    // A fault in the callback is caught, so it can't break off the load.
    if (_calls.onProgress) Guard("onProgress", [&] { _calls.onProgress(progress); });
    OnSceneLoadProgress(progress);
}

// The callbacks may start the next load.
void SceneLoader::End(bool cancelled) {
    if (cancelled) Logger::LogInfo("SceneLoader: Loading cancelled.", Tags::System);
    // The callbacks are moved out and the fields reset before anything is called. Otherwise a new
    // load started by a callback would be refused, or its state wiped out.
    auto calls = std::exchange(_calls, {});
    _load = nullptr;
    _token = {};
    _cancelRequested = false;
    _allowEarlyActivation = true;
    LoadingSceneName.clear();
    // The callback runs before the event, so subscribers may already find the next load in
    // progress.
    if (auto& call = cancelled ? calls.onCancelled : calls.onComplete) Guard("the end of a load", call);
    (cancelled ? OnSceneLoadCancelled : OnSceneLoadCompleted)();
}
