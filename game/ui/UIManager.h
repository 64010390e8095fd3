// The one owner of all screens: creates them by id, shows, stacks, hides and destroys them. It lives as long as the game.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include "game/core/IUIManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIDialogQueue.h"
#include "game/ui/UINavigationStack.h"
#include "game/ui/UIScreenTypeSO.h"
#include <map>
#include <memory>
#include <set>

class Camera;
class Canvas;
class RectTransform;
class SoundEventSO;
class TopBar;
class UIGameplayEventWiring;

using ScreenKey = std::string;                            // the id of a screen: see ScreenNames

class UIManager final : public Component, public IUIManager {
public:
    static inline Ref<UIManager> Instance;
    static inline const std::set<ScreenKey> BackSkipIds{ScreenNames::Loading};   // Back removes these without an animation

    // ---- screens ----
    void Show(const std::string& screenId, const ScreenArgs& args = {}) override;
    void Hide(const std::string& screenId, const ScreenArgs& args = {}) override;   // doesn't show the screen below again; Back does
    void HideInstance(UIScreen* screen, const ScreenArgs& args = {});
    void HideAll(const ScreenArgs& args = {});
    void Back();
    void Replace(const std::string& screenId, const ScreenArgs& args = {});         // replaces the active screen

    void Prepare(const std::string& screenId);                                      // reads its template and its pictures, as it will be shown soon
    bool HasScreen(const std::string& screenId) const override;                     // configured, open or not
    bool IsScreenActive(const std::string& screenId) const;                         // visible
    bool IsClosing(const UIScreen* screen) const;                                   // true while it fades out, still visible
    bool IsScreenOnTop(const std::string& screenId) const;
    UIScreen* GetActiveScreen() const;                                              // the top of the navigation stack
    template <class T> T* GetScreen(const std::string& screenId) const { return dynamic_cast<T*>(Find(screenId)); }
    const std::vector<Ref<UIScreenTypeSO>>& GetConfiguredScreenTypes() const;
    int GetOpenScreensCount() const { return _screenStack.Count(); }
    void NotifyScreenOpened(const std::string& screenId) { OnScreenOpened(screenId); }
    Event<const std::string&> OnScreenOpened;

    // ---- dialogs ----
    void ShowDialog(const std::string& screenId, const ScreenArgs& args = {}) { Show(screenId, args); }
    void ShowDialogQueued(const std::string& screenId, const ScreenArgs& args = {}, int priority = 0);
    void BackDialog();
    void CloseTopDialog() { BackDialog(); }
    bool IsDialogOnTop(const std::string& screenId) const;
    int GetOpenDialogsCount() const { return _dialogStack.Count(); }

    // ---- top bar, HUD and camera ----
    void RegisterTopBar(TopBar* topBar);
    TopBar* GetTopBar() const;
    void RegisterHUD(UIScreen* hud);
    void UnregisterHUD(UIScreen* hud);
    RectTransform* GetCoinsTargetRect() const;            // the place to which collected coins fly, or nullptr
    Camera* GetCamera() const;                            // the UI's own camera, or else the main one

    // For lessons about screens. They have no effect, as the present lessons are only about the run.
    void HighlightUIElement(const std::string&) {}
    void BlockInputExcept(const std::string&) {}
    void RegisterTutorialButton(const std::string&, const std::function<void()>&) {}

    // Published on the EventBus as a screen comes and goes.
    struct UIScreenWillShowEvent { std::string ScreenId; };
    struct UIScreenShownEvent { std::string ScreenId; };
    struct UIScreenWillHideEvent { std::string ScreenId; };
    struct UIScreenHiddenEvent { std::string ScreenId; };
    struct UIScreenClosedEvent { std::string ScreenId; };

    void Awake() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    GameObject* RootOf(UIGroupType group) const;
    UIScreen* Find(const std::string& screenId) const;
    UIScreenTypeSO* TypeOf(const std::string& screenId) const;
    UIScreen* GetOrCreate(const UIScreenTypeSO& type);
    UIScreen* Create(const UIScreenTypeSO& type);

    void ShowInstance(UIScreen* screen, const ScreenArgs& args);
    void Navigate(UIScreen* screen, const ScreenArgs& args);
    void ShowTopAgain();
    void Close(UIScreen* screen, const ScreenArgs& args, std::function<void()> then = {});   // hides, then destroys it
    void DestroyScreen(UIScreen* screen, const ScreenArgs& args);
    void FreeDialogQueue();
    void ShowNextDialog();

    void UpdateTopBarContext();
    void ScheduleAssetRelease();
    Routine ReleaseAssets();
    bool TryBindRootCanvasCamera();
    Routine BindRootCanvasCamera();

    Ref<GameObject> screenGroup, hudGroup, dialogGroup, overlayGroup, notificationGroup, bannerGroup;
    Ref<UIScreenTypeListSO> screenListSO;
    Ref<SoundEventSO> buttonClickSound;                   // it plays after every Show and Hide
    Ref<Canvas> rootCanvas;
    bool bindRootCanvasCamera = true, forceScreenSpaceCamera = true;
    int rootCanvasCameraRetryFrames = 30;

    std::map<ScreenKey, Ref<UIScreenTypeSO>> _typeMap;
    std::map<ScreenKey, Ref<UIScreen>> _instances;
    std::vector<Ref<UIScreen>> _closing;                  // being hidden, then destroyed, unless they are shown again
    Ref<UIScreen> _backScreen;                            // the screen that Back is closing: until it is gone, Back does nothing
    UINavigationStack _screenStack, _dialogStack;
    UIDialogQueue _dialogQueue;
    Ref<UIScreen> _queuedDialog;                          // the one from the queue that is open
    std::unique_ptr<UIGameplayEventWiring> _gameplayWiring;
    Ref<TopBar> _registeredTopBar;
    Ref<UIScreen> _registeredHUD;
    RoutineHandle _unloadCoroutine;
};
