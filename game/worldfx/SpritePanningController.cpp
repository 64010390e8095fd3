#include "game/worldfx/SpritePanningController.h"
#include "engine/draw/sprite.h"

void SpritePanningController::SetScrollSpeed(float speedX, float speedY) {
    scrollSpeedX = speedX;
    scrollSpeedY = speedY;
    Push();
}

void SpritePanningController::SetTintColor(Color color) {
    tintColor = color;
    Push();
}

void SpritePanningController::Push() {
    auto picture = GetComponent<SpriteRenderer>();
    if (!picture) return;
    picture->block.SetFloat("_ScrollSpeedX", scrollSpeedX);
    picture->block.SetFloat("_ScrollSpeedY", scrollSpeedY);
    picture->block.SetColor("_Color", tintColor);
}

COMPONENT(SpritePanningController)
void SpritePanningController::Describe(Fields& f) { FIELDS(scrollSpeedX, scrollSpeedY, tintColor); }
