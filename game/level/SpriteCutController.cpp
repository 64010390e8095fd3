#include "game/level/SpriteCutController.h"
#include "engine/draw/sprite.h"

void SpriteCutController::Apply() {
    auto picture = GetComponent<SpriteRenderer>();
    if (!picture) return;
    Rect area = picture->LocalBounds();
    picture->block.SetFloat("_LeftPos", area.x + area.width * Clamp01(cutLeftNorm));
    picture->block.SetFloat("_RightPos", area.x + area.width * Clamp01(cutRightNorm));
    picture->block.SetFloat("_Softness", softnessNorm * std::max(area.width, 0.0001f));
}

COMPONENT(SpriteCutController)
void SpriteCutController::Describe(Fields& f) {
    FIELDS(cutLeftNorm, cutRightNorm, softnessNorm);
    f["cutLeftNorm"].Range(0, 1);
    f["cutRightNorm"].Range(0, 1);
    f["softnessNorm"].Range(0, 0.5f);
}
