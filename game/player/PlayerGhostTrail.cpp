#include "game/player/PlayerGhostTrail.h"
#include "engine/base/time.h"
#include "engine/skeleton/still.h"
#include "game/level/ScrollService.h"

COMPONENT(PlayerGhostTrail)
void PlayerGhostTrail::SetTargetRenderer(SkeletonRenderer* figure) { targetRenderer = figure; }

void PlayerGhostTrail::Start() {                          // all are made now, and not in the middle of a dash
    for (int i = 0; i < maxGhosts && ghostPrefab && targetRenderer; i++) {
        Spawn();
        if (_ghosts.back().still) _ghosts.back().still->gameObject->SetActive(false);
    }
}

void PlayerGhostTrail::Describe(Fields& f) { FIELDS(ghostPrefab, targetRenderer, spawnInterval, maxGhosts, ghostLifetime, ghostColors, ghostOffset); }

void PlayerGhostTrail::LateUpdate() {
    float scrolled = WorldStep();
    for (Ghost& g : _ghosts) {
        if (!g.still || !g.still->gameObject->ActiveSelf()) continue;
        g.age += Time::deltaTime;
        if (g.age >= ghostLifetime) {
            g.still->gameObject->SetActive(false);
            continue;
        }
        g.still->gameObject->Move(-scrolled, 0);
        g.still->color = ColorOf(g);
    }

    if (!IsActive || !ghostPrefab || !targetRenderer) return;
    _timer += Time::unscaledDeltaTime;
    if (_timer < spawnInterval) return;
    _timer = 0;
    Spawn();
}

void PlayerGhostTrail::Spawn() {
    if (int(_ghosts.size()) < maxGhosts) {
        _next = _ghosts.size();
        _ghosts.emplace_back();
    }
    if (_ghosts.empty()) return;
    Ghost& g = _ghosts[_next];
    _next = (_next + 1) % _ghosts.size();
    if (!g.still) g.still = Instantiate(ghostPrefab.get())->GetComponent<SkeletonStill>();
    if (!g.still) return;
    g.age = 0;
    g.colors = _colors;
    g.still->gameObject->SetActive(true);
    g.still->Take(*targetRenderer);
    g.still->gameObject->Move(ghostOffset.x, ghostOffset.y, ghostOffset.z);
    g.still->sortingLayer = targetRenderer->sortingLayer;
    g.still->order = targetRenderer->order - 1;
    g.still->color = ColorOf(g);
}

// One colour for each spawn interval of its age, interpolated.
Color PlayerGhostTrail::ColorOf(const Ghost& ghost) const {
    if (ghost.colors.empty()) return {};
    float place = std::min(ghost.age / std::max(spawnInterval, 0.001f), float(ghost.colors.size() - 1));
    size_t from = size_t(place), to = std::min(from + 1, ghost.colors.size() - 1);
    return Lerp(ghost.colors[from], ghost.colors[to], place - float(from));
}

void PlayerGhostTrail::ClearGhosts() {
    for (Ghost& g : _ghosts) if (g.still) Destroy(g.still->gameObject);
    _ghosts.clear();
    _next = 0;
}
