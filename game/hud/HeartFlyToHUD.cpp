#include "game/hud/HeartFlyToHUD.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "game/core/Tween.h"

COMPONENT(HeartFlyToHUD)
void HeartFlyToHUD::Describe(Fields& f) { FIELDS(duration, moveCurve, startScale, endScale); }

void HeartFlyToHUD::Begin(Vec3 worldStart, RectTransform* hudTarget, Sprite* sprite) {
    auto image = GetComponent<Image>();
    if (image && sprite) image->sprite = sprite;
    auto* canvas = RectTransform::Need(gameObject->Parent());
    StartRoutine(Fly(canvas->gameObject->ToWorld(WorldToLocal(worldStart, *canvas)), hudTarget->WorldPoint()));
}

Routine HeartFlyToHUD::Fly(Vec3 from, Vec3 to) {
    auto step = [&](float t) {
        float way = Clamp01(Along(moveCurve, Clamp01(t))), scale = Lerp(startScale, endScale, way);
        gameObject->SetPosition(from + (to - from) * way);
        gameObject->SetLocalScale({scale, scale, scale});
    };
    co_await TweenSteps(duration, step);
    Destroy(gameObject);
}
