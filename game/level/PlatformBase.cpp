#include "game/level/PlatformBase.h"
#include "engine/draw/sprite.h"
#include "engine/physics/collider.h"

namespace {
constexpr float Narrowest = 0.001f;

void FitPoints(std::vector<Vec2>& points, float width) {
    if (points.size() < 2) return;
    auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
    float from = right.x - left.x, center = (left.x + right.x) / 2;
    if (from > Narrowest) for (Vec2& p : points) p.x = center + (p.x - center) * width / from;
}

void FitColliders(GameObject& platform, float width) {
    ForEachInChildren<Collider>(platform, [width](Collider& c) {
        if (auto* box = dynamic_cast<BoxCollider*>(&c)) box->size.x = width;
        if (auto* edge = dynamic_cast<EdgeCollider*>(&c)) FitPoints(edge->points, width);
        if (auto* polygon = dynamic_cast<PolygonCollider*>(&c)) for (auto& path : polygon->paths) FitPoints(path, width);
        if (auto* capsule = dynamic_cast<CapsuleCollider*>(&c); capsule && capsule->direction == CapsuleDirection::Horizontal) capsule->size.x = width;
    });
}
}

// Sliced and tiled sprites are resized. If there is none, all parts are stretched.
void FitPlatform(GameObject& platform, float width) {
    if (width <= 0) return;
    bool grows = false;
    ForEachInChildren<SpriteRenderer>(platform, [&](SpriteRenderer& picture) {
        if (picture.drawMode == SpriteDrawMode::Simple) return;
        picture.size.x = width;
        grows = true;
    });
    auto kind = platform.GetComponent<PlatformBase>();
    float length = kind && kind->defaultLength > 0 ? kind->defaultLength : 1;
    if (!grows) for (GameObject* part : platform.Children()) {
        Vec3 place = part->LocalPosition(), scale = part->LocalScale();
        part->SetLocalPosition({place.x * width / length, place.y, place.z});
        part->SetLocalScale({scale.x * width / length, scale.y, scale.z});
    }
    FitColliders(platform, width);
}

COMPONENT(TilePlatform)
void PlatformBase::Describe(Fields& f) { FIELDS(defaultLength); }
