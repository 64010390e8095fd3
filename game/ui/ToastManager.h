// Short messages. Up to three are seen at once, the oldest lowest; the others wait. If their container has a height, only as many are
// seen as fit into it. One that is higher grows downwards.
#pragma once
#include "engine/scene/object.h"
#include <deque>
#include <optional>

class CanvasGroup;
class Image;
class RectTransform;
class Sprite;

enum class ToastType : int { Default, Success, Error, Warning, Info };

class ToastManager final : public Component {
public:
    static inline Ref<ToastManager> Instance;
    using ToastType = ::ToastType;

    // Durations are seconds of real time. A message that is already waiting or seen isn't repeated.
    void Show(const std::string& message, ToastType type = ToastType::Default, std::optional<float> duration = {});
    void ShowSuccess(const std::string& message, std::optional<float> duration = {}) { Show(message, ToastType::Success, duration); }
    void ShowError(const std::string& message, std::optional<float> duration = {}) { Show(message, ToastType::Error, duration.value_or(3.5f)); }
    void ShowWarning(const std::string& message, std::optional<float> duration = {}) { Show(message, ToastType::Warning, duration); }
    void ShowInfo(const std::string& message, std::optional<float> duration = {}) { Show(message, ToastType::Info, duration); }
    void ShowLocalized(const std::string& key, ToastType type = ToastType::Default, std::optional<float> duration = {});
    void ClearAll();

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);

private:
    struct ToastStyle {
        Color backgroundColor{0.2f, 0.2f, 0.2f, 0.9f}, textColor, iconColor;   // iconColor has no effect: a toast has no icon
        Ref<Sprite> icon;
        void Describe(Fields& f);
    };
    struct ToastData { std::string Message; ToastType Type; float Duration; };
    struct ToastInstance {
        Ref<GameObject> ToastObject;
        Ref<CanvasGroup> Group;
        Ref<RectTransform> Rect;
        std::string Message;
        ToastType Type = ToastType::Default;
        float Duration = 0, RemainingTime = 0, TimeSeen = 0;
        bool IsFadingOut = false;
        void Describe(Fields& f);
    };
    const ToastStyle& StyleOf(ToastType type) const;
    void ShowToast(const ToastData& data);
    bool EnsureContainer();
    GameObject* CreateSimpleToast();
    Routine Settle(Ref<Image> background, Color color);
    Routine FadeIn(Ref<CanvasGroup> group);
    Routine FadeOut(Ref<GameObject> toast, Ref<CanvasGroup> group);
    int CountRoom() const;                                // how many can be seen at once
    void TakeBackNewest();                                // unless the player has read it, it waits until there is room again
    void RepositionToasts();

    Ref<Template> toastPrefab;
    Ref<RectTransform> toastContainer;
    float defaultDuration = 2.5f, fadeInDuration = 0.2f, fadeOutDuration = 0.3f;
    int maxVisibleToasts = 3;
    float toastSpacing = 10;
    Color flashColor;
    float flashDuration = 0.6f;
    ToastStyle defaultStyle, successStyle{{0.1f, 0.5f, 0.1f, 0.9f}}, errorStyle{{0.6f, 0.1f, 0.1f, 0.9f}}, warningStyle{{0.7f, 0.5f, 0.1f, 0.9f}},
        infoStyle{{0.1f, 0.3f, 0.6f, 0.9f}};

    std::deque<ToastData> _pendingToasts;
    std::vector<ToastInstance> _activeToasts;             // the oldest first
};
