#include "game/decorations/Cable.h"
#include "engine/base/time.h"

static constexpr float LeastTension = 0.0001f;

void Cable::SetEndpoints(GameObject* start, GameObject* end) {
    endpointMode = CableEndpointMode::Transforms;
    startTransform = start;
    endTransform = end;
    Rebuild(true);
}

void Cable::SetEndpoints(Vec2 start, Vec2 end) {
    endpointMode = CableEndpointMode::WorldPoints;
    startWorldPoint = start;
    endWorldPoint = end;
    Rebuild(true);
}

void Cable::Rebuild(bool immediate) {
    bool objects = endpointMode == CableEndpointMode::Transforms;
    Vec2 start = objects && startTransform ? startTransform->Position().xy() : startWorldPoint;
    Vec2 end = objects && endTransform ? endTransform->Position().xy() : endWorldPoint;
    float follow = immediate || followSmoothing <= 0 ? 1 : Clamp01(1 - std::exp(-followSmoothing * Time::deltaTime));
    Vec2 place = gameObject->Position().xy();
    _smoothedStart = Lerp(_smoothedStart, start - place, follow);
    _smoothedEnd = Lerp(_smoothedEnd, end - place, follow);

    ApplyRendererSettings();
    UpdatePositions();
    TileTexture();
}

void Cable::ApplyRendererSettings() {
    if (!_line) _line = gameObject->GetOrAddComponent<LineRenderer>();
    _line->width = width;
    _line->sortingLayer = sortingLayerId;
    _line->order = sortingOrder;
    if (!material) return;
    _line->material = material;
    if (texture && material->values.GetTexture("_MainTex") != texture.get()) material->SetTexture("_MainTex", texture.get());
}

void Cable::UpdatePositions() {
    Vec2 way = _smoothedEnd - _smoothedStart;
    float sag = (Length(way) * sagMultiplier + sagOffset) / std::max(tension, LeastTension) * 4;
    Vec3 start = gameObject->Position() + _smoothedStart;
    auto& points = _line->points;
    points.resize(size_t(std::max(segments, 0)));
    for (size_t i = 0; i < points.size(); i++) {
        float t = points.size() > 1 ? float(i) / float(points.size() - 1) : 0;
        points[i] = start + way * t - Vec2{0, sag * t * (1 - t)};
    }
}

void Cable::TileTexture() {
    if (!_line->material || textureTilingPerUnit <= 0) return;
    float length = 0;
    for (size_t i = 1; i < _line->points.size(); i++) length += Length(_line->points[i] - _line->points[i - 1]);
    _line->material->SetTextureScale({length * textureTilingPerUnit, _line->material->values.GetColor("_MainTex_ST", {1, 1, 0, 0}).g});
}

COMPONENT(Cable)
void Cable::Describe(Fields& f) {
    FIELDS(endpointMode, startTransform, endTransform, startWorldPoint, endWorldPoint, segments, tension, sagMultiplier, sagOffset, followSmoothing,
           width, material, texture, textureTilingPerUnit, sortingLayerId, sortingOrder);
    f["segments"].Range(2, Infinity);
    f["tension"].Range(LeastTension, Infinity);
    f["sagMultiplier"].Range(0, 1.5f);
    for (auto* field : {"sagOffset", "followSmoothing", "width", "textureTilingPerUnit"}) f[field].Range(0, Infinity);
}
