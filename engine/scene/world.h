// The current scene, and the steps of a frame for all its components. engine/frame.cpp calls them.
#pragma once
#include "engine/scene/object.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

// A scene that is loaded in the background, a little in every frame, while the old one goes on.
class SceneLoad {
public:
    static constexpr float Ready = 0.9f;                  // the progress of a scene that is loaded but not active yet
    SceneLoad(std::string scene, std::vector<std::string> missing) : name(std::move(scene)), _missing(std::move(missing)) {}

    const std::string name;
    bool mayActivate = true;                              // false keeps it waiting
    bool additive = false;                                // when on, it joins the current scene, and is destroyed with it
    bool becomesActive = true;                            // World::SceneName() names it; always so unless it is additive
    float Progress() const { return _progress; }          // 0..1, and 1 when it is active
    bool Done() const { return _progress == 1; }
private:
    friend class World;
    void GetReady();
    const std::vector<std::string> _missing;              // the assets that the scene needs and that aren't built yet
    size_t _built = 0;
    float _progress = 0;
};

// Names the assets that a template needs and that aren't built yet, dependencies first, so that they can be built one by one.
// Returns nullopt if there is no such template.
std::optional<std::vector<std::string>> MissingAssets(const std::string& name);

class World {
public:
    // Replaces the scene at the start of the next frame: the old one is destroyed completely before the new one is created.
    static void LoadScene(const std::string& name);       // `name` is a template whose inner objects become the roots
    // Does the same once the scene is loaded. It is cancelled when another scene is loaded meanwhile. Returns nullptr if there is
    // no such scene.
    static std::shared_ptr<SceneLoad> LoadSceneInBackground(const std::string& name);
    static bool Awaits(const SceneLoad& load);            // true while it isn't active yet and no other scene was loaded
    static const std::string& SceneName();
    static void Clear();                                  // destroys everything, also what survives scene loads

    static void ApplicationPause(bool paused);            // true: the game goes to the background; false: it is back
    static void ApplicationFocus(bool focused);
    static void ApplicationQuit();

    // ---- the steps of a frame ----
    static void ChangeScene();
    static void StartHooks();
    static void FixedHooks();
    static void FrameHooks();
    static void LateHooks();
    static void FreeDestroyed(bool told = true);          // calls the last hooks of what was destroyed, unless `told` is false, and frees it

private:
    friend class GameObject;
    friend class Component;
    friend void Destroy(Thing*);
    friend void Destroy(Thing*, float);
    static void Enable(Component* c);
    static void Disable(Component* c, bool told = true);
    static void WakeTree(GameObject* top);                // calls the creation hooks of the whole tree, then its enable hooks
    static void WakeNew(Component* c);                    // for a component that was added to an active object
    static void Wake(Component* c);
    static void SleepTree(GameObject* top);
    static void Switch(GameObject* o, bool active);       // changes the object and what is active below it, and puts their components into `waking`
    static void Doom(Thing* thing, uint32_t doom);
    static uint32_t DoomOf(const Thing* thing);           // returns 0 for what is alive
    static void DoomTree(GameObject* top, uint32_t doom);
    static void Condemn(GameObject* object, uint32_t doom);   // takes it out of the scene; FreeDestroyed frees it with all of the same batch
    static void EndScene(bool survivorsToo);
    static void RunHook(Hook hook, void (Component::*method)());
    static void LastHooks(size_t from, bool told);
};
