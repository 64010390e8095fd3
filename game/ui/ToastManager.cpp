#include "game/ui/ToastManager.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include <algorithm>

// Canvases from this order on cover the screen for a scene change, and are switched off after it.
static constexpr int FirstOverlayOrder = 32000;
static constexpr float TimeToRead = 1.5f;                 // seconds after which a message needn't be shown again

COMPONENT(ToastManager)
void ToastManager::ToastStyle::Describe(Fields& f) { FIELDS(backgroundColor, textColor, iconColor, icon); }
void ToastManager::ToastInstance::Describe(Fields& f) { SHOW(Message, RemainingTime, IsFadingOut); }
void ToastManager::Describe(Fields& f) {
    FIELDS(toastPrefab, toastContainer, defaultDuration, fadeInDuration, fadeOutDuration, maxVisibleToasts, toastSpacing, flashColor, flashDuration,
           defaultStyle, successStyle, errorStyle, warningStyle, infoStyle);
    SHOW(_activeToasts);
}

void ToastManager::Awake() {
    if (Instance && Instance != this) return Destroy(gameObject);
    Instance = this;
}

// ---- asking for one ----

void ToastManager::Show(const std::string& message, ToastType type, std::optional<float> duration) {
    const float seconds = duration.value_or(defaultDuration);
    auto same = [&](auto& t) { return t.Message == message; };
    if (std::ranges::any_of(_pendingToasts, same)) return;
    // Players tap again and again. The message stays for its full time after the last tap.
    auto shown = std::ranges::find_if(_activeToasts, [&](auto& t) { return same(t) && !t.IsFadingOut; });
    if (shown == _activeToasts.end()) _pendingToasts.push_back({message, type, seconds});
    else shown->RemainingTime = std::max(shown->RemainingTime, seconds);
}
void ToastManager::ShowLocalized(const std::string& key, ToastType type, std::optional<float> duration) { Show(Localize(key), type, duration); }

void ToastManager::ClearAll() {
    _pendingToasts.clear();
    for (auto& t : _activeToasts) if (t.ToastObject) Destroy(t.ToastObject.get());
    _activeToasts.clear();
}

// ---- every frame ----

void ToastManager::Update() {
    std::erase_if(_activeToasts, [](auto& t) { return !t.ToastObject; });   // destroyed with its canvas
    const size_t most = size_t(CountRoom());
    while (_activeToasts.size() > most) TakeBackNewest();   // they have moved to a smaller place
    while (!_pendingToasts.empty() && _activeToasts.size() < most) {
        ToastData next = std::move(_pendingToasts.front());
        _pendingToasts.pop_front();
        ShowToast(next);
    }
    for (size_t i = _activeToasts.size(); i-- > 0;) {
        ToastInstance& t = _activeToasts[i];
        t.TimeSeen += Time::unscaledDeltaTime;
        if (t.IsFadingOut || (t.RemainingTime -= Time::unscaledDeltaTime) > 0) continue;
        t.IsFadingOut = true;
        StartRoutine(FadeOut(t.ToastObject, t.Group));
    }
    RepositionToasts();
}

int ToastManager::CountRoom() const {
    const float room = toastContainer ? toastContainer->Height() : 0;
    if (room <= 0 || !toastPrefab) return maxVisibleToasts;
    auto usual = toastPrefab->Get<LayoutElement>();
    if (!usual) return maxVisibleToasts;
    return Clamp(int((room + toastSpacing) / (usual->minHeight + toastSpacing)), 1, maxVisibleToasts);
}

void ToastManager::TakeBackNewest() {
    const ToastInstance newest = std::move(_activeToasts.back());
    _activeToasts.pop_back();
    Destroy(newest.ToastObject.get());
    if (!newest.IsFadingOut && newest.TimeSeen < TimeToRead) _pendingToasts.push_front({newest.Message, newest.Type, newest.Duration});
}

const ToastManager::ToastStyle& ToastManager::StyleOf(ToastType type) const {
    switch (type) {
        case ToastType::Success: return successStyle;
        case ToastType::Error: return errorStyle;
        case ToastType::Warning: return warningStyle;
        case ToastType::Info: return infoStyle;
        default: return defaultStyle;
    }
}

void ToastManager::ShowToast(const ToastData& data) {
    if (!EnsureContainer()) return;
    GameObject* toast = toastPrefab ? Instantiate(toastPrefab.get(), toastContainer->gameObject) : CreateSimpleToast();
    auto* group = toast->GetOrAddComponent<CanvasGroup>();
    const ToastStyle& style = StyleOf(data.Type);
    if (auto text = toast->GetComponentInChildren<Text>()) {
        text->text = data.Message;
        text->color = style.textColor;
    }
    if (auto image = toast->GetComponentInChildren<Image>()) StartRoutine(Settle(image, style.backgroundColor));
    group->alpha = 0;
    StartRoutine(FadeIn(group));
    _activeToasts.push_back({toast, group, RectTransform::Of(toast), data.Message, data.Type, data.Duration, data.Duration});
    LayoutNow(toast);                                     // its height decides where the others are
}

bool ToastManager::EnsureContainer() {
    if (toastContainer) return true;
    Canvas* top = nullptr;
    for (Canvas* c : Canvas::All()) if (c->mode != CanvasMode::World && c->sortingOrder < FirstOverlayOrder) top = c;
    if (!top) {
        Logger::LogWarning("[ToastManager] No active Canvas found — cannot show toasts.");
        return false;
    }
    toastContainer = RectTransform::Need(new GameObject("ToastContainer", top->gameObject));
    toastContainer->SetAnchors(Align::Bottom);
    toastContainer->SetPivot({0.5f, 0});
    toastContainer->SetSize({});                          // without a height, only maxVisibleToasts limits them
    toastContainer->SetAnchoredPosition({0, 100});
    return true;
}

GameObject* ToastManager::CreateSimpleToast() {
    auto* toast = new GameObject("Toast", toastContainer->gameObject);
    RectTransform::Need(toast)->SetSize({400, 60});
    auto* background = new GameObject("Background", toast);
    background->AddComponent<Image>()->Transform()->Fill();
    auto* label = (new GameObject("Text", toast))->AddComponent<Text>();
    label->Transform()->Fill({15, 5, 15, 5});
    label->size = 24;
    label->align = Align::Center;
    return toast;
}

Routine ToastManager::FadeIn(Ref<CanvasGroup> group) {
    auto step = [&](float t) { if (group) group->alpha = Clamp01(t); };   // it may be destroyed meanwhile
    co_await TweenSteps(fadeInDuration, step);
    if (group) group->alpha = 1;
}

// From a flash to its own colour.
Routine ToastManager::Settle(Ref<Image> background, Color color) {
    auto step = [&](float t) { if (background) background->color = Lerp(flashColor, color, Clamp01(t)); };
    step(0);
    co_await TweenSteps(flashDuration, step);
    step(1);
}

Routine ToastManager::FadeOut(Ref<GameObject> toast, Ref<CanvasGroup> group) {
    auto step = [&](float t) { if (group) group->alpha = 1 - Clamp01(t); };
    co_await TweenSteps(fadeOutDuration, step);
    std::erase_if(_activeToasts, [&](auto& t) { return t.ToastObject == toast; });
    Destroy(toast.get());
}

void ToastManager::RepositionToasts() {
    float height = -toastSpacing;
    for (auto& t : _activeToasts) if (t.Rect) height += t.Rect->Height() + toastSpacing;
    const float room = toastContainer ? toastContainer->Height() : 0;
    float y = room > 0 ? std::min(0.f, room - height) : 0;    // below 0: those that are too high grow downwards
    for (auto& t : _activeToasts) {
        if (!t.Rect) continue;
        t.Rect->SetAnchoredPosition({0, y});
        y += t.Rect->Height() + toastSpacing;
    }
}
