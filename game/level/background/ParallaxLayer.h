// One layer of a backdrop that moves by itself: slower than the world, and in part with the camera's height.
#pragma once
#include "engine/draw/renderer.h"
#include "game/level/background/Strip.h"

struct ParallaxLayerConfig {
    std::string name = "Layer";
    float parallaxX = 0.5f, parallaxY = 0;
    bool loopHorizontal = true;
    int copies = 2;
    float yOffset = 0, zPosition = 0;
    SortingLayer sortingLayer = "Background";
    int sortingOrder = 0;
    void Describe(Fields& f);
};

class ParallaxLayer final : public Component {
public:
    float parallaxX = 0.5f;                               // a factor for the world's speed
    float parallaxY = 0;                                  // a factor for the camera's vertical movement. With 0, it stays at the camera's height
    bool followCameraY = true;
    float yOffset = 0;
    float ySmoothing = 3;                                 // how fast it follows; 0: at once
    bool loopHorizontal = true;
    Strip loopElements;                                   // fewer than two: its children with a sprite
    Ref<GameObject> cameraTarget;                         // none: the run's camera

    void Initialize();
    void ApplyConfig(const ParallaxLayerConfig& config);
    void SetCameraTarget(GameObject* target, bool reinitialize);
    void SnapToCamera();

    void OnEnable() override;
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    void PlaceAt(float y);
    float _elementWidth = 0, _baseCameraY = 0, _baseY = 0;
    bool _fresh = false;                                  // true in the frame in which it was enabled, as the camera may still move then
};
