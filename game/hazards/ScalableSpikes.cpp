#include "game/hazards/ScalableSpikes.h"
#include "engine/base/format.h"
#include "engine/physics/collider.h"
#include "game/level/SpawnThemeProfileSO.h"

constexpr static const char* ContainerName = "Spikes";

void ScalableSpikes::Awake() {
    if (!boxCollider) boxCollider = GetComponent<BoxCollider>();
    Rebuild();
}

void ScalableSpikes::SetSpikeCount(int count) {
    spikeCount = std::max(count, 1);
    Rebuild();
}

// From two spikes on, the collider is half a spike shorter at each end, so that touching the corners doesn't hurt.
Rect ScalableSpikes::GetBoundsForSpikeCount(int count) const {
    if (spikeVariants.empty() || !spikeVariants[0]) return {};
    Vec2 spike = spikeVariants[0]->size / spikeVariants[0]->pixelsPerUnit;
    float width = spike.x * float(count - (count >= 2));
    return {containerOffset.x - width / 2, containerOffset.y - spike.y / 2, width, spike.y};
}

void ScalableSpikes::Rebuild() {
    if (spikeVariants.empty() || !spikeVariants[0]) return;
    GameObject* container = gameObject->FindChild(ContainerName);
    if (!container) container = new GameObject(ContainerName, gameObject);
    container->SetLocalPosition(containerOffset);

    float width = spikeVariants[0]->size.x / spikeVariants[0]->pixelsPerUnit;
    while (int(container->Children().size()) < spikeCount) new GameObject(Format("Spike_{0}", container->Children().size()), container);
    for (int i = 0; i < int(container->Children().size()); i++) {
        GameObject* spike = container->Children()[size_t(i)];
        spike->SetActive(i < spikeCount);                 // surplus ones wait for a longer strip
        if (i >= spikeCount) continue;
        spike->SetLocalPosition({width * (float(i) + 0.5f - float(spikeCount) / 2), 0});
        auto* face = spike->GetOrAddComponent<SpriteRenderer>();
        face->sprite = spikeVariants[size_t(i) % spikeVariants.size()];
        face->sortingLayer = sortingLayer;
        face->order = sortingOrder;
        face->color = {};                                 // the pool doesn't know the spikes that were added later
        face->material = nullptr;
        face->block.Clear();
        spike->GetOrAddComponent<VisualThemeTarget>();    // a level's theme may replace the pictures
    }

    if (!boxCollider) return;
    Rect bounds = GetBoundsForSpikeCount(spikeCount);
    boxCollider->size = {bounds.width, bounds.height};
    boxCollider->offset = containerOffset.xy();
}

void ScalableSpikes::Describe(Fields& f) {
    FIELDS(spikeCount, spikeVariants, boxCollider, containerOffset, sortingLayer, sortingOrder);
}
COMPONENT(ScalableSpikes)
