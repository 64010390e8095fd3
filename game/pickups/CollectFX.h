// Plays what a pickup shows when it is taken, then tells its caller. A stopped effect tells nobody.
#pragma once
#include "engine/scene/component.h"
#include <functional>

class CollectFXConfigSO;
class SpriteRenderer;

class CollectFX : public Component {
public:
    void Play(CollectFXConfigSO* config, std::function<void()> onComplete);   // without a config: complete at once
    void PlayDefault(std::function<void()> onComplete);   // a squash and a pop
    void Stop();
    bool IsPlaying() const { return _isPlaying; }

    void Awake() override;
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);

private:
    Routine Run(Ref<CollectFXConfigSO> config);
    Routine ScaleTo(Vec3 target, float duration);
    Routine ShrinkFadeSpin(Ref<CollectFXConfigSO> config);
    Routine FloatAndFade(Ref<CollectFXConfigSO> config);
    void Spin(const CollectFXConfigSO& config);
    void SetAlpha(float alpha);
    void SpawnParticles(const CollectFXConfigSO& config);
    void LetParticlesGo();

    Ref<SpriteRenderer> _spriteRenderer;
    Ref<GameObject> _followingParticles;
    RoutineHandle _fxRoutine;
    Vec3 _originalScale{1, 1, 1};
    bool _isPlaying = false;
    std::function<void()> _pendingCallback;
};
