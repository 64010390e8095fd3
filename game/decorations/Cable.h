// A cable that hangs between two ends and sags.
#pragma once
#include "engine/draw/line.h"

ENUM(CableEndpointMode, Transforms, WorldPoints)

class Cable final : public Component {
public:
    CableEndpointMode endpointMode = CableEndpointMode::Transforms;
    Ref<GameObject> startTransform, endTransform;
    Vec2 startWorldPoint, endWorldPoint;                  // these also take the place of an end whose object is missing
    int segments = 32;                                    // the number of points along the cable
    float tension = 2;                                    // the higher it is, the less the cable sags
    float sagMultiplier = 0.35f, sagOffset = 0;           // sagMultiplier counts for each unit between the ends, sagOffset is constant
    float followSmoothing = 0;                            // how fast it follows ends that move. With 0, it does so at once
    float width = 0.08f;
    Ref<Material> material;
    Ref<Texture> texture;                                 // replaces the texture of `material`
    float textureTilingPerUnit = 1;                       // all cables that share the material have the same value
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
    Vec2 _smoothedStart, _smoothedEnd;                    // relative to the object, as the road moves it together with its ends
};
