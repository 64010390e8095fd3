#include "game/level/background/ParallaxLayer.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/core/ViewEdges.h"
#include "game/level/ScrollService.h"

namespace {
constexpr float WidthWithoutPicture = 20;
constexpr float WidthsBehindCamera = 1.5f;                // an element this far behind the camera moves to the other end, unless it is still visible
}

void ParallaxLayer::Initialize() {
    if (auto* camera = cameraTarget ? nullptr : RunCamera()) cameraTarget = camera->gameObject;
    if (loopElements.size() < 2)
        if (Strip found = FindStrip(*gameObject, false); !found.empty()) loopElements = found;
    float width = ElementWidth(loopElements);
    _elementWidth = width > 0 ? width : WidthWithoutPicture;
    if (!cameraTarget) return;
    _baseCameraY = cameraTarget->Position().y;
    _baseY = gameObject->Position().y;
}

void ParallaxLayer::OnEnable() {
    Initialize();
    _fresh = true;
}

void ParallaxLayer::LateUpdate() {
    if (std::exchange(_fresh, false) || !cameraTarget) Initialize();
    if (!cameraTarget) return;

    // along with the world
    float speed = WorldMoves() ? WorldSpeed() : 0;
    if (parallaxX != 0 && speed != 0) MoveStrip(loopElements, speed * parallaxX * Time::deltaTime);
    if (loopHorizontal && loopElements.size() > 1) {
        float line = cameraTarget->Position().x - WidthsBehindCamera * _elementWidth;
        if (auto camera = cameraTarget->GetComponent<Camera>())
            line = std::min(line, ViewEdgeX(*camera, 0, gameObject->Position().z) - _elementWidth);
        WrapStrip(loopElements, _elementWidth, line);
    }

    // up and down with the camera
    if (!followCameraY) return;
    float cameraY = cameraTarget->Position().y, y = gameObject->Position().y;
    float goal = (parallaxY > 0 ? _baseY + (cameraY - _baseCameraY) * parallaxY : cameraY) + yOffset;
    PlaceAt(ySmoothing > 0 ? Lerp(y, goal, Clamp01(1 - std::exp(-ySmoothing * Time::deltaTime))) : goal);
}

void ParallaxLayer::PlaceAt(float y) {
    Vec3 place = gameObject->Position();
    if (place.y != y) gameObject->SetPosition({place.x, y, place.z});
}

void ParallaxLayer::SnapToCamera() {
    if (!cameraTarget) return;
    _baseCameraY = cameraTarget->Position().y;
    _baseY = _baseCameraY + yOffset;
    PlaceAt(_baseY);
}

void ParallaxLayer::SetCameraTarget(GameObject* target, bool reinitialize) {
    cameraTarget = target;
    if (reinitialize) Initialize();
}

void ParallaxLayer::ApplyConfig(const ParallaxLayerConfig& config) {
    parallaxX = config.parallaxX;
    parallaxY = config.parallaxY;
    loopHorizontal = config.loopHorizontal;
    yOffset = config.yOffset;
    Vec3 place = gameObject->Position();
    gameObject->SetPosition({place.x, place.y, config.zPosition});
    std::vector<SpriteRenderer*> pictures;
    gameObject->GetComponentsInChildren(pictures, true);
    for (auto* picture : pictures) {
        picture->sortingLayer = config.sortingLayer;
        picture->order = config.sortingOrder;
    }
    Initialize();
}

void ParallaxLayerConfig::Describe(Fields& f) {
    FIELDS(name, parallaxX, parallaxY, loopHorizontal, copies, yOffset, zPosition, sortingLayer, sortingOrder);
}
void ParallaxLayer::Describe(Fields& f) {
    FIELDS(parallaxX, parallaxY, followCameraY, yOffset, ySmoothing, loopHorizontal, loopElements, cameraTarget);
}
COMPONENT(ParallaxLayer)
