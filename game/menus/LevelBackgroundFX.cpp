#include "game/menus/LevelBackgroundFX.h"
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "engine/ui/image.h"
#include "game/menus/LevelPanel.h"
#include "game/menus/LevelPanelManager.h"

COMPONENT(LevelBackgroundFX)
void LevelBackgroundFX::Describe(Fields& f) { FIELDS(backgroundParticles, tintParticles, tintLerpSpeed, levels, ground, groundSpeed); }

void LevelBackgroundFX::SetColorImmediate(Color color) {
    if (!tintParticles || !backgroundParticles) return;
    _targetColor = backgroundParticles->startColor = color;
}

void LevelBackgroundFX::Update() {
    if (!tintParticles || !backgroundParticles) return;
    Color& color = backgroundParticles->startColor;
    color = Lerp(color, _targetColor, Clamp01(1 - std::exp(-tintLerpSpeed * Time::unscaledDeltaTime)));
}

void LevelBackgroundFX::LateUpdate() {
    if (!ground || !levels || levels->Panels().empty() || !levels->Panels()[0]) return;
    const float way = levels->Panels()[0]->gameObject->LocalPosition().x * groundSpeed;
    ground->uv.x = -way / ground->Transform()->Width() * ground->uv.width;
}
