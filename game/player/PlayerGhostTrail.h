// After-images that the character leaves behind on the road. They fade through a list of colours.
#pragma once
#include "engine/scene/assets.h"
#include "engine/skeleton/player.h"

class SkeletonStill;

class PlayerGhostTrail final : public Component {
public:
    bool IsActive = false;                                // false: no new ones; those that exist still fade out

    void SetTargetRenderer(SkeletonRenderer* figure);
    bool HasTarget() const { return bool(targetRenderer); }
    void SetGhostColors(const std::vector<Color>& colors) { if (!colors.empty()) _colors = colors; }
    void ResetGhostColors() { _colors = ghostColors; }
    void ClearGhosts();

    void Awake() override { ResetGhostColors(); }
    void Start() override;
    void LateUpdate() override;
    void OnDisable() override { ClearGhosts(); }
    void Describe(Fields& f);

private:
    struct Ghost {
        Ref<SkeletonStill> still;
        float age = 0;
        std::vector<Color> colors;                        // the trail's when it was made: it outlives the dash
    };
    void Spawn();
    Color ColorOf(const Ghost& ghost) const;

    Ref<Template> ghostPrefab;                            // its root carries a SkeletonStill
    Ref<SkeletonRenderer> targetRenderer;                 // none: the character
    float spawnInterval = 0.08f;                          // seconds of real time
    int maxGhosts = 4;
    float ghostLifetime = 0.4f;                           // seconds of game time
    std::vector<Color> ghostColors{{1, 1, 1, 1}, {1, 1, 1, 0.5f}, {1, 1, 1, 0.25f}, {1, 1, 1, 0.12f}};   // from the newest to the oldest
    Vec3 ghostOffset{-0.2f, 0, 0};

    std::vector<Color> _colors;
    std::vector<Ghost> _ghosts;                           // reused in turn
    size_t _next = 0;
    float _timer = 0;
};
