// Platforms that disappear. All of them are restored when they are placed again.
#pragma once
#include "game/core/IGroundListener.h"
#include "game/platforms/MovingPlatform.h"
#include <vector>

class Material;
class Renderer;
class SoundEventSO;
class SpriteRenderer;
class Template;

// Trembles under the player, and drops with him.
class FallingPlatform final : public PlatformBase, public IGroundListener {
public:
    float fallDelay = 0.35f, destroyDelay = 4;            // seconds until it drops, and from there until it is gone
    float fallGravityScale = 2.5f;
    bool shakeBeforeFall = true;
    float shakeIntensity = 0.05f, shakeSpeed = 50;
    Ref<SoundEventSO> fallSound;
    Ref<Template> fallVfx;

    void TriggerFall();
    void FullReset();                                     // restores the platform at its start position
    void ApplyOverrides(const PlatformRuntimeOverrides& overrides) override;
    void OnPlayerLanded(IPlayerController&) override { TriggerFall(); }
    void Initialize() override;
    void OnDisable() override { FullReset(); }
    void Describe(Fields& f);
private:
    Routine Fall();
    void SetThere(bool there);
    RoutineHandle _fall;
    Vec3 _place;                                          // in local space
};

// Its pieces disappear one by one; it stays solid until the last one is gone.
class CrumblingPlatform final : public PlatformBase, public IGroundListener {
public:
    std::vector<Ref<SpriteRenderer>> segments;            // none: all on it and below
    float startDelay = 0.2f, segmentInterval = 0.15f;     // seconds
    bool respawn = true;
    float respawnDelay = 4;
    Ref<Template> crumbleVfx;
    Ref<SoundEventSO> crumbleSound;

    void Awake() override;
    float CarriesFor() const { return startDelay + segmentInterval * float(segments.size()); }
    void OnPlayerLanded(IPlayerController& player) override;
    void OnDisable() override { Restore(); }
    void Describe(Fields& f);
private:
    Routine Crumble();
    void Restore();
    Ref<Collider> _collider;
    bool _triggered = false;
};

// Appears and disappears in a fixed rhythm, in real time. It flickers before each change.
class GlitchPlatform final : public MovingPlatformBase {
public:
    std::vector<Ref<Renderer>> renderers;                 // none: all on it and below
    std::vector<Ref<Collider>> colliders;                 // none: those on this object
    float visibleDuration = 2, glitchDuration = 1;        // seconds visible, and hidden
    float glitchPreHide = 0.25f, glitchPreShow = 0.25f;   // the platform flickers for this many seconds before it hides, and before it appears
    Ref<Material> glitchMaterial;

    float CarriesFor() const;                             // seconds until it disappears; 0 while it is hidden
    void Initialize() override;
    void Describe(Fields& f);
private:
    Routine Loop();
    void Show(bool seen, bool solid, bool flickers);
    std::vector<Ref<Material>> _originalMaterials;
    double _solidUntil = 0;                               // a time of the unscaled clock
};
