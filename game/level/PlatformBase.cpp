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

void FitCollider(Collider& c, float width) {
    if (auto* box = dynamic_cast<BoxCollider*>(&c)) box->size.x = width;
    if (auto* edge = dynamic_cast<EdgeCollider*>(&c)) FitPoints(edge->points, width);
    if (auto* polygon = dynamic_cast<PolygonCollider*>(&c)) for (auto& path : polygon->paths) FitPoints(path, width);
    if (auto* capsule = dynamic_cast<CapsuleCollider*>(&c); capsule && capsule->direction == CapsuleDirection::Horizontal) capsule->size.x = width;
}

void StretchCollider(Collider& c, float factor) {
    auto stretch = [factor](auto&... places) { ((places.x *= factor), ...); };
    if (auto* box = dynamic_cast<BoxCollider*>(&c)) stretch(box->size, box->offset);
    if (auto* circle = dynamic_cast<CircleCollider*>(&c)) stretch(circle->offset);
    if (auto* capsule = dynamic_cast<CapsuleCollider*>(&c)) stretch(capsule->size, capsule->offset);
    if (auto* edge = dynamic_cast<EdgeCollider*>(&c)) { stretch(edge->offset); for (Vec2& p : edge->points) stretch(p); }
    if (auto* polygon = dynamic_cast<PolygonCollider*>(&c)) { stretch(polygon->offset); for (auto& path : polygon->paths) for (Vec2& p : path) stretch(p); }
}
}

// Sliced and tiled sprites are resized, and all colliders with them. If there is no such sprite, everything is stretched.
void FitPlatform(GameObject& platform, float width, float length) {
    if (width <= 0) return;
    bool grows = false;
    ForEachInChildren<SpriteRenderer>(platform, [&](SpriteRenderer& picture) {
        if (picture.drawMode == SpriteDrawMode::Simple) return;
        picture.size.x = width;
        grows = true;
    });
    if (grows) return ForEachInChildren<Collider>(platform, [width](Collider& c) { FitCollider(c, width); });

    if (auto kind = platform.GetComponent<PlatformBase>(); kind && length <= 0) length = kind->defaultLength;
    const float factor = width / (length > 0 ? length : 1);
    for (GameObject* part : platform.Children()) {
        Vec3 place = part->LocalPosition(), scale = part->LocalScale();
        part->SetLocalPosition({place.x * factor, place.y, place.z});
        part->SetLocalScale({scale.x * factor, scale.y, scale.z});
    }
    if (SpriteRenderer* picture = platform.GetComponent<SpriteRenderer>(); picture && picture->sprite) {
        picture->size = {picture->LocalBounds().width * factor, picture->LocalBounds().height};
        picture->drawMode = SpriteDrawMode::Sliced;       // a plain picture always has its sprite's size
    }
    std::vector<Collider*> own;
    platform.GetComponents(own);
    for (Collider* c : own) StretchCollider(*c, factor);
}

COMPONENT(TilePlatform)
void PlatformBase::Describe(Fields& f) { FIELDS(defaultLength); }
