#include "game/run/CollapseVisualController.h"
#include "engine/base/time.h"
#include "game/camera/CameraManager.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Swing.h"
#include "game/core/calls.h"
#include "game/run/CollapseChaser.h"

COMPONENT(CollapseVisualController)

void CollapseVisualController::Describe(Fields& f) {
    FIELDS(visualRoot, mainSprite, glowSprite, normalColor, warningColor, criticalColor, warningSound, glowAlpha, lineHeight, coreWidth, glowWidth,
           pulseSpeed, pulseMinScale, pulseMaxScale, fixedY, positionSmoothTime);
}

CollapseVisualController* CollapseVisualController::CreateDefault(CollapseChaser* chaser) {
    auto* visual = (new GameObject("CollapseVisual_Default"))->AddComponent<CollapseVisualController>();
    auto line = [&](const char* name, float width, int order) {
        auto* object = new GameObject(name, visual->gameObject);
        object->SetLocalScale({width, visual->lineHeight, 1});
        auto* sprite = object->AddComponent<SpriteRenderer>();
        sprite->sprite = Assets::Find<Sprite>("square");
        sprite->sortingLayer = "Foreground";
        sprite->order = order;
        return sprite;
    };
    visual->glowSprite = line("Glow", visual->glowWidth, 100);
    visual->mainSprite = line("Core", visual->coreWidth, 101);
    visual->Initialize(chaser);
    return visual;
}

void CollapseVisualController::Initialize(CollapseChaser* chaser) {
    _chaser = chaser;
    chaser->OnWarningChanged.Add(this, &CollapseVisualController::GiveAlarm);
    if (!visualRoot) visualRoot = gameObject;
    if (glowSprite) _glowBaseScale = glowSprite->gameObject->LocalScale();
    _visible = true;
    SetVisible(false);
}

float CollapseVisualController::CameraY() const {
    return CameraManager::Instance ? CameraManager::Instance->GetCameraY() : fixedY;
}

void CollapseVisualController::OnChaserBegin() {
    if (!_chaser) return;
    visualRoot->SetPosition({_chaser->CollapseWorldX(), CameraY(), visualRoot->Position().z});
    _xVelocity = 0;
    SetVisible(true);
}

void CollapseVisualController::SetVisible(bool visible) {
    if (visible == std::exchange(_visible, visible)) return;
    for (auto& sprite : {mainSprite, glowSprite}) if (sprite) sprite->SetEnabled(visible);
}

void CollapseVisualController::GiveAlarm(bool warning) {
    if (warning) PlaySfx(warningSound.get());
}

void CollapseVisualController::LateUpdate() {
    if (!_chaser) return;
    SetVisible(_chaser->IsStarted() && !CollapseChaser::IsSwitchedOff());
    if (!_visible) return;

    Vec3 at = visualRoot->Position();
    at.x = SmoothDamp(at.x, _chaser->CollapseWorldX(), _xVelocity, positionSmoothTime, Infinity, Time::deltaTime);
    visualRoot->SetPosition({at.x, CameraY(), at.z});

    Color color = _chaser->IsCritical() ? criticalColor : _chaser->IsWarning() ? warningColor : normalColor;
    if (mainSprite) mainSprite->color = color;
    if (!glowSprite) return;
    glowSprite->color = color.WithAlpha(glowAlpha);
    float width = _chaser->IsCritical() ? Lerp(pulseMinScale, pulseMaxScale, Swing(Time::time * pulseSpeed * 2 * Pi)) : 1;
    glowSprite->gameObject->SetLocalScale(_glowBaseScale * Vec3{width, 1, 1});
}
