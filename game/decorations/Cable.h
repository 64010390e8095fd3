// A cable that hangs between two ends and sags.
#pragma once
#include "engine/draw/line.h"

ENUM(CableEndpointMode, Transforms, WorldPoints)

class Cable final : public Component {
public:
    CableEndpointMode endpointMode = CableEndpointMode::Transforms;
    Ref<GameObject> startTransform, endTransform;
    Vec2 startWorldPoint, endWorldPoint;                  // also in place of an end whose object is missing
    int segments = 32;                                    // points along it
    float tension = 2;                                    // more tension, less sag
    float sagMultiplier = 0.35f, sagOffset = 0;           // per unit of distance between the ends; constant
    float followSmoothing = 0;                            // how fast it follows ends that move; 0: at once
    float width = 0.08f;
    Ref<Material> material;
    Ref<Texture> texture;                                 // set on `material`
    float textureTilingPerUnit = 1;                       // the same for all that share the material
    SortingLayer sortingLayerId;
    int sortingOrder = 0;

    void SetEndpoints(GameObject* start, GameObject* end);
    void SetEndpoints(Vec2 start, Vec2 end);
    void Rebuild(bool immediate);

    void OnEnable() override { Rebuild(true); }
    void LateUpdate() override { Rebuild(false); }
    void Describe(Fields& f);
private:
    void ApplyRendererSettings();
    void UpdatePositions();
    void TileTexture();
    Ref<LineRenderer> _line;
    Vec2 _smoothedStart, _smoothedEnd;
};
