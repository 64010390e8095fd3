#include "game/ui/UIManager.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "game/core/EventBus.h"
#include "game/core/ICameraService.h"
#include "game/core/Note.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/ui/AnimatedUIScreen.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/TopBar.h"
#include "game/ui/UIAnimationHelper.h"
#include "game/ui/UIGameplayEventWiring.h"

static void ReportScreenFault(const std::string& message) { Logger::LogError("[UI] " + message, Tags::UI); }

// ---- life ----

COMPONENT(UIManager)
void UIManager::Describe(Fields& f) {
    FIELDS(screenGroup, hudGroup, dialogGroup, overlayGroup, notificationGroup, bannerGroup, screenListSO, buttonClickSound,
           rootCanvas, bindRootCanvasCamera, forceScreenSpaceCamera, rootCanvasCameraRetryFrames);
}

void UIManager::Awake() {
    if (!BecomeInstance(this)) return;
    ServiceLocator::Register<IUIManager>(this);
    for (auto& type : GetConfiguredScreenTypes()) if (type) _typeMap.try_emplace(type->id, type);

    int place = 0;                                        // the place from the back to the front
    for (auto* root : {&screenGroup, &hudGroup, &overlayGroup, &dialogGroup, &notificationGroup, &bannerGroup}) {
        if (*root && (*root)->Parent()) (*root)->SetSiblingIndex(place);
        place++;
    }
    _gameplayWiring = std::make_unique<UIGameplayEventWiring>(this);
    if (bindRootCanvasCamera && !TryBindRootCanvasCamera() && rootCanvasCameraRetryFrames > 0) StartRoutine(BindRootCanvasCamera());
}

void UIManager::OnDestroy() { _gameplayWiring.reset(); }

GameObject* UIManager::RootOf(UIGroupType group) const {
    switch (group) {
        case UIGroupType::Screen: return screenGroup.get();
        case UIGroupType::HUD: return hudGroup.get();
        case UIGroupType::Dialog: return dialogGroup.get();
        case UIGroupType::Overlay: return overlayGroup.get();
        case UIGroupType::Notification: return notificationGroup.get();
        case UIGroupType::Banner: return bannerGroup.get();
    }
    return gameObject;
}

// ---- finding and creating ----

const std::vector<Ref<UIScreenTypeSO>>& UIManager::GetConfiguredScreenTypes() const {
    static const std::vector<Ref<UIScreenTypeSO>> none;
    return screenListSO ? screenListSO->screens : none;
}

template <class T> static T* Known(const std::map<std::string, Ref<T>>& all, const std::string& id) {
    auto found = all.find(id);
    return found == all.end() ? nullptr : found->second.get();
}
UIScreenTypeSO* UIManager::TypeOf(const std::string& id) const { return Known(_typeMap, id); }
UIScreen* UIManager::Find(const std::string& id) const { return Known(_instances, id); }
bool UIManager::HasScreen(const std::string& id) const { return TypeOf(id); }

UIScreen* UIManager::GetOrCreate(const UIScreenTypeSO& type) {
    if (UIScreen* screen = Find(type.id)) return screen;
    try { return Create(type); }
    catch (const std::exception& e) { ReportScreenFault("Failed to instantiate '" + type.id + "': " + e.what()); }
    return nullptr;
}

UIScreen* UIManager::Create(const UIScreenTypeSO& type) {
    const Template* prefab = type.LoadPrefab();
    if (!prefab) {
        ReportScreenFault("Cannot load prefab for screen '" + type.id + "' (path: '" + type.prefabResourcePath + "').");
        return nullptr;
    }
    GameObject* object = Instantiate(prefab, RootOf(type.group));
    auto screen = object->GetComponent<UIScreen>();
    if (!screen) {
        ReportScreenFault("Prefab '" + object->name + "' missing UIScreen component!");
        Destroy(object);
        return nullptr;
    }
    screen->Id = type.id;
    auto animated = object->GetComponent<AnimatedUIScreen>();
    if (animated && type.animationConfig) animated->ApplyAnimationConfig(type.animationConfig.get());
    _instances[type.id] = screen;
    return screen;
}

void UIManager::Prepare(const std::string& id) {
    UIScreenTypeSO* type = TypeOf(id);
    if (const Template* prefab = type ? type->LoadPrefab() : nullptr) ReadPicturesSoon(*prefab->Prototype());
}

// ---- show ----

void UIManager::Show(const std::string& id, const ScreenArgs& args) {
    UIScreenTypeSO* type = TypeOf(id);
    if (!type) {
        std::string all;
        for (auto& t : _typeMap) (all += all.empty() ? "" : ", ") += t.first;
        return ReportScreenFault("Screen '" + id + "' not found in configuration. Registered screens: " + all);
    }
    UIScreen* screen = GetOrCreate(*type);
    if (!screen) return ReportScreenFault("Failed to create screen '" + id + "'.");
    if (type->group == UIGroupType::Screen) Navigate(screen, args);
    else {
        if (type->group == UIGroupType::Dialog) _dialogStack.Push(screen);
        ShowInstance(screen, args);
    }
    if (buttonClickSound) PlaySfx(buttonClickSound.get());
}

void UIManager::ShowInstance(UIScreen* screen, const ScreenArgs& args) {
    if (!screen) return;
    std::erase(_closing, screen);                         // it isn't destroyed after all
    Ref<UIScreen> shown = screen;
    UIAnimationHelper::ShowWithAnimation(screen, args);
    UIScreenTypeSO* type = shown ? TypeOf(shown->Id) : nullptr;
    GameObject* root = type ? RootOf(type->group) : nullptr;
    if (root && shown->gameObject->Parent() == root) shown->gameObject->SetSiblingIndex(-1);
}

void UIManager::Navigate(UIScreen* screen, const ScreenArgs& args) {
    _backScreen = nullptr;                                // this takes precedence over a Back that is still running
    if (_screenStack.Contains(screen)) {
        for (UIScreen* above : _screenStack.PopUntil(screen)) Close(above, {});
        ShowInstance(screen, args);
        return UpdateTopBarContext();
    }
    Ref<UIScreen> next = screen;
    if (UIScreen* top = _screenStack.Peek()) UIAnimationHelper::HideWithAnimation(top, TypeOf(top->Id), {}, {});   // kept for the way back
    _screenStack.Push(next.get());
    ShowInstance(next.get(), args);
    UpdateTopBarContext();
    if (!next || next->Id == ScreenNames::Loading) return;
    if (UIScreen* loading = Find(ScreenNames::Loading); loading && _screenStack.Peek() != loading) {
        _screenStack.Remove(loading);
        Close(loading, {});
    }
}

void UIManager::ShowTopAgain() {
    ShowInstance(_screenStack.Peek(), {});
    UpdateTopBarContext();
}

void UIManager::Replace(const std::string& id, const ScreenArgs& args) {
    if (UIScreen* top = _screenStack.Pop()) Close(top, {});
    Show(id, args);
}

// ---- hide ----

void UIManager::Hide(const std::string& id, const ScreenArgs& args) {
    if (!TypeOf(id)) return ReportScreenFault("Screen '" + id + "' not found.");
    UIScreen* screen = Find(id);
    if (!screen) return Note(Tags::UI, "[UI] No instance of '{0}' to hide.", id);   // no fault: the pause menu is hidden twice on its way out
    _screenStack.Remove(screen);
    Close(screen, args);
    UpdateTopBarContext();
    if (buttonClickSound) PlaySfx(buttonClickSound.get());
}

void UIManager::HideInstance(UIScreen* screen, const ScreenArgs& args) {
    if (!screen) return;
    if (Find(screen->Id) == screen && TypeOf(screen->Id)) return Hide(screen->Id, args);
    screen->OnHide(args);
    Destroy(screen->gameObject);
}

void UIManager::HideAll(const ScreenArgs& args) {
    _screenStack.Clear();
    _dialogStack.Clear();
    _dialogQueue.Clear();
    _queuedDialog = nullptr;
    _backScreen = nullptr;
    for (auto& [id, screen] : std::exchange(_instances, {})) {
        if (!screen) continue;
        if (screen->IsVisible()) Close(screen.get(), args); else DestroyScreen(screen.get(), args);
    }
    UpdateTopBarContext();
}

bool UIManager::IsClosing(const UIScreen* screen) const { return screen && std::find(_closing.begin(), _closing.end(), screen) != _closing.end(); }

void UIManager::Close(UIScreen* screen, const ScreenArgs& args, std::function<void()> then) {
    if (!screen || IsClosing(screen)) return;
    while (_dialogStack.Remove(screen)) {}                // a dialog that was shown twice has two entries
    std::erase_if(_closing, [](auto& s) { return !s; });
    _closing.push_back(screen);
    Ref<UIScreen> leaving = screen;
    UIAnimationHelper::HideWithAnimation(screen, TypeOf(screen->Id), args, [this, leaving, args, then = std::move(then)] {
        if (!IsClosing(leaving.get())) return;            // it was shown again meanwhile
        DestroyScreen(leaving.get(), args);
        if (then) then();
    });
}

void UIManager::DestroyScreen(UIScreen* screen, const ScreenArgs& args) {
    if (!screen) return;
    std::erase(_closing, screen);
    const std::string id = screen->Id;
    try {
        screen->OnClose(args);
        if (!id.empty()) EventBus::Instance().Publish(UIScreenClosedEvent{id});
    } catch (const std::exception& e) { ReportScreenFault(std::string("Exception in DestroyScreen: ") + e.what()); }
    bool queued = _queuedDialog == screen;
    if (Find(id) == screen) _instances.erase(id);
    Destroy(screen->gameObject);
    ScheduleAssetRelease();
    if (queued) FreeDialogQueue();                        // however it was closed
}

// ---- back ----

void UIManager::Back() {
    if (_screenStack.IsEmpty() || IsClosing(_backScreen.get())) return;
    UIScreen* top = _screenStack.Pop();
    if (!top) return ShowTopAgain();
    _backScreen = top;
    if (top->Id.empty() || BackSkipIds.contains(top->Id)) {
        top->OnHide({});
        DestroyScreen(top, {});
        return ShowTopAgain();
    }
    Close(top, {}, [this, leaving = Ref(top)] { if (_backScreen.Id() == leaving.Id()) ShowTopAgain(); });
}

// ---- dialogs ----

void UIManager::BackDialog() {
    while (!_dialogStack.IsEmpty())                       // others may have destroyed the top one
        if (UIScreen* top = _dialogStack.Pop()) return Close(top, {});
}

void UIManager::ShowDialogQueued(const std::string& id, const ScreenArgs& args, int priority) {
    _dialogQueue.Enqueue(id, args, priority);
    ShowNextDialog();
}

void UIManager::FreeDialogQueue() {
    _queuedDialog = nullptr;
    _dialogQueue.NotifyDialogClosed();
    ShowNextDialog();
}

void UIManager::ShowNextDialog() {
    while (auto next = _dialogQueue.TryDequeue()) {
        Show(next->ScreenId, next->Args);
        _queuedDialog = Find(next->ScreenId);
        if (_queuedDialog) return;
        _dialogQueue.NotifyDialogClosed();                // it couldn't be shown: the next one gets its turn
    }
}

// ---- questions ----

bool UIManager::IsScreenActive(const std::string& id) const { UIScreen* s = Find(id); return s && s->IsVisible(); }
bool UIManager::IsScreenOnTop(const std::string& id) const { UIScreen* s = Find(id); return s && _screenStack.Peek() == s; }
bool UIManager::IsDialogOnTop(const std::string& id) const { UIScreen* s = Find(id); return s && _dialogStack.Peek() == s; }
UIScreen* UIManager::GetActiveScreen() const { return _screenStack.Peek(); }

// ---- top bar, HUD, camera ----

void UIManager::RegisterTopBar(TopBar* topBar) {
    _registeredTopBar = topBar;
    UpdateTopBarContext();
}
TopBar* UIManager::GetTopBar() const { return _registeredTopBar.get(); }
void UIManager::RegisterHUD(UIScreen* hud) { _registeredHUD = hud; }
void UIManager::UnregisterHUD(UIScreen* hud) { if (_registeredHUD == hud) _registeredHUD = nullptr; }

void UIManager::UpdateTopBarContext() {
    if (!_registeredTopBar) return;
    UIScreen* top = _screenStack.Peek();
    UIScreenTypeSO* type = top ? TypeOf(top->Id) : nullptr;
    if (type && type->group == UIGroupType::Screen) _registeredTopBar->ApplyScreenContext(type->topBarContext);
    else _registeredTopBar->ClearScreenContext();
}

RectTransform* UIManager::GetCoinsTargetRect() const {
    RectTransform* inRun = _registeredHUD && _registeredHUD->IsVisible() ? _registeredHUD->CoinsTarget() : nullptr;
    return inRun || !_registeredTopBar ? inRun : _registeredTopBar->GetGoldTextRect();
}

::Camera* UIManager::GetCamera() const {
    auto* cameras = ServiceLocator::Get<ICameraService>();
    ::Camera* own = cameras ? cameras->UICamera() : nullptr;
    return own ? own : ::Camera::Main();
}

bool UIManager::TryBindRootCanvasCamera() {
    if (!rootCanvas) rootCanvas = gameObject->GetComponentInChildren<Canvas>(true);
    ::Camera* camera = GetCamera();
    if (!rootCanvas || !camera) return false;
    if (forceScreenSpaceCamera) rootCanvas->mode = CanvasMode::Camera;
    rootCanvas->camera = camera;
    return true;
}

Routine UIManager::BindRootCanvasCamera() {
    for (int i = 0; i < rootCanvasCameraRetryFrames && !TryBindRootCanvasCamera(); i++) co_await NextFrame();
}

// ---- memory ----

void UIManager::ScheduleAssetRelease() { if (!_unloadCoroutine) _unloadCoroutine = StartRoutine(ReleaseAssets()); }

Routine UIManager::ReleaseAssets() {
    co_await NextFrame();
    co_await NextFrame();
    Texture::ReleaseUnused();
}
