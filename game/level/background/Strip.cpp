#include "game/level/background/Strip.h"
#include "engine/draw/sprite.h"

Strip FindStrip(const GameObject& parent, bool includeInactive) {
    Strip found;
    for (GameObject* child : parent.Children())
        if (child->GetComponent<SpriteRenderer>() && (includeInactive || child->ActiveInHierarchy())) found.push_back(child);
    std::ranges::stable_sort(found, {}, [](auto& child) { return child->Position().x; });
    return found.size() > 1 ? found : Strip();
}

float ElementWidth(const Strip& strip) {
    auto picture = strip.empty() || !strip[0] ? nullptr : strip[0]->GetComponent<SpriteRenderer>();
    return picture && picture->sprite ? picture->WorldBounds().Size().x : 0;
}

void MoveStrip(const Strip& strip, float distance) {
    for (auto& element : strip) if (element) element->Move(-distance, 0);
}

void WrapStrip(const Strip& strip, float elementWidth, float line) {
    float end = -Infinity;
    for (auto& element : strip) if (element) end = std::max(end, element->Position().x);
    for (auto& element : strip) {
        if (!element) continue;
        float x = element->Position().x;
        if (x >= line) continue;
        end += elementWidth;
        element->Move(end - x, 0);
    }
}
