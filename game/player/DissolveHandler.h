// Lets the character appear out of a burning edge, or vanish into one.
#pragma once
#include "engine/base/curve.h"
#include "game/player/IPlayerVfxHandler.h"

class SkeletonRenderer;

class DissolveConfigSO final : public Asset {
public:
    float dissolveInDuration = 0.35f, dissolveOutDuration = 0.35f;
    Curve dissolveCurve = Curve::EaseInOut();
    float edgeWidth = 0.05f;
    Color edgeColor{1, 0.5f, 0, 1};
    float edgeEmission = 1;                               // how bright the edge is
    float dissolveScale = 1;                              // the higher it is, the finer is the pattern
    bool useDirectionalDissolve = false;
    Vec3 dissolveDirection{0, 1, 0};
    float directionalBias = 0.5f;                         // 0: only the pattern counts, 1: only the direction
    void Describe(Fields& f);
};

class DissolveHandler final : public IPlayerVfxHandler {
public:
    explicit DissolveHandler(const DissolveConfigSO* config);
    void Initialize(const PlayerVfxContext& context) override;
    void Cleanup() override;

    void DissolveIn(float duration);                      // 0 or less: as long as configured
    void DissolveOut(float duration);
    void SetAmount(float amount);                         // 0: fully visible, 1: gone
    GameObject* GetOrigin() const;                        // the object that dissolves. nullptr if nothing can

private:
    void Start(float duration, float from, float to);
    Routine Animate(float duration, float from, float to);

    Ref<const DissolveConfigSO> _config;
    PlayerVfxContext _context;
    Ref<SkeletonRenderer> _skeleton;
    Ref<Material> _material;                              // the copy of a material, which is kept while a teleport shows another one
    RoutineHandle _routine;
};
