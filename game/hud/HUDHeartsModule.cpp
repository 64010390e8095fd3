#include "game/hud/HUDHeartsModule.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"
#include "game/hud/HeartController.h"
#include "game/hud/HeartFlyToHUD.h"

COMPONENT(HUDHeartsModule)
void HUDHeartsModule::Describe(Fields& f) {
    FIELDS(heartsContainer, heartTemplate, heartFlyTemplate, activeColor, inactiveColor, loseAnimDuration, gainAnimDuration, punchScaleOnGain);
    SHOW(_currentHearts);
}

static constexpr float GlitchAfterglow = 0.1f;            // seconds after a lost heart has dimmed

// ---- the row ----

void HUDHeartsModule::Initialize(int maxHearts) {
    if (!heartsContainer || !heartTemplate)
        return Logger::LogWarning("[HUDHeartsModule] Cannot initialize without heartsContainer and heartTemplate.", Tags::Debug);
    Cleanup();
    for (int i = 0; i < std::max(1, maxHearts); i++) {
        GameObject* icon = Instantiate(heartTemplate.get(), heartsContainer.get());
        icon->SetActive(true);
        auto controller = icon->GetComponent<HeartController>();
        _hearts.push_back({icon, controller ? controller->GetImage() : icon->GetComponent<Image>(), controller});
        SetHeartVisual(_hearts.back(), true);
    }
    _currentHearts = int(_hearts.size());
}

void HUDHeartsModule::Cleanup() {
    StopAllRoutines();
    for (auto& heart : _hearts) Destroy(heart.iconObject.get());
    _hearts.clear();
    _currentHearts = 0;
}

void HUDHeartsModule::OnDisable() {
    for (auto& heart : _hearts) if (heart.iconObject) SetHeartVisual(heart, heart.isActive);
}

void HUDHeartsModule::UpdateHearts(int count, bool instant) {
    count = Clamp(count, 0, int(_hearts.size()));
    if (count == _currentHearts) return;
    _currentHearts = count;
    for (int i = 0; i < int(_hearts.size()); i++) {
        HeartInstance& heart = _hearts[size_t(i)];
        bool active = i < count;
        if (!heart.iconObject || heart.isActive == active) continue;
        heart.isActive = active;
        StopRoutine(heart.coloring);
        if (instant) SetHeartVisual(heart, active);
        else if (active) AnimateHeartGain(heart);
        else AnimateHeartLose(heart);
    }
}

// ---- one heart ----

static void SetHeartColor(const Ref<Image>& image, const Color& color) { if (image) image->color = color; }

void HUDHeartsModule::SetHeartVisual(HeartInstance& heart, bool active) {
    if (heart.controller) heart.controller->Show();
    SetHeartColor(heart.image, active ? activeColor : inactiveColor);
    heart.iconObject->SetLocalScale({1, 1, 1});
}

void HUDHeartsModule::AnimateHeartGain(HeartInstance& heart) {
    if (heart.controller) {
        heart.controller->Show();
        if (punchScaleOnGain) heart.controller->PlayPopAnimation();
    }
    heart.coloring = StartRoutine(Brighten(heart.image));
}

void HUDHeartsModule::AnimateHeartLose(HeartInstance& heart) {
    if (heart.controller) {
        heart.controller->PlayPopAnimation();
        heart.controller->EnableGlitch();
    }
    heart.coloring = StartRoutine(GlitchAndDim(heart.image, heart.controller));
}

Routine HUDHeartsModule::Brighten(Ref<Image> image) {
    auto blend = [&](float t) { SetHeartColor(image, Lerp(inactiveColor, activeColor, Clamp01(t))); };
    co_await TweenSteps(gainAnimDuration, blend);
    SetHeartColor(image, activeColor);
}

Routine HUDHeartsModule::GlitchAndDim(Ref<Image> image, Ref<HeartController> controller) {
    auto blend = [&](float t) { SetHeartColor(image, Lerp(activeColor, inactiveColor, Clamp01(t))); };
    co_await TweenSteps(loseAnimDuration, blend);
    SetHeartColor(image, inactiveColor);
    co_await RealSeconds{GlitchAfterglow};
    if (controller) controller->DisableGlitch();
}

// ---- a heart from the world ----

RectTransform* HUDHeartsModule::FlyTarget() const {       // the first that is lit, or just the first
    for (bool lit : {true, false})
        for (auto& heart : _hearts) if (heart.iconObject && (heart.isActive || !lit)) return RectTransform::Need(heart.iconObject.get());
    return nullptr;
}

void HUDHeartsModule::ShowHeartFly(Vec3 worldPos, Canvas* canvas) {
    RectTransform* target = FlyTarget();
    if (!heartFlyTemplate || !canvas || !target) return;
    const auto look = heartTemplate->Get<Image>();
    if (auto fly = Instantiate(heartFlyTemplate.get(), canvas->gameObject)->GetComponent<HeartFlyToHUD>())
        fly->Begin(worldPos, target, look ? look->sprite.get() : nullptr);
}
