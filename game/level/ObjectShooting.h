// How something shoots: by its own values, or by a shared preset.
#pragma once
#include "engine/scene/assets.h"

class SoundEventSO;

ENUM(ProjectilePattern, Straight, Homing, Spread)

struct ShootingValues {
    float shootInterval = 2, initialDelay = 0.5f;         // seconds
    float nearestTarget = 0;                              // units: it doesn't shoot at a nearer player, who couldn't react in time

    Ref<Template> projectilePrefab;
    float projectileSpeed = 8;                            // units per second, relative to the road
    ProjectilePattern pattern = ProjectilePattern::Straight;
    int projectilesPerShot = 1;                           // only the pattern Spread uses this
    float spreadAngle = 30;                               // degrees from the first shot to the last. 360 makes a ring
    float homingStrength = 3, homingDuration = 2;         // homingStrength: the part of the turn that is made per second. homingDuration: seconds

    bool targetPlayer = true;
    Vec2 fixedDirection{-1, 0};                           // only used if targetPlayer is off
    float leadTarget = 0;                                 // 1: aims where the target will be
    Vec2 shootOffset;                                     // the offset from the shoot point

    Ref<SoundEventSO> shootSfx;
    Ref<Template> muzzleVfxPrefab;
    float muzzleVfxDuration = 0.5f;                       // seconds; 0: it stays
    void Describe(Fields& f);
};

class ShootingConfigSO final : public Asset, public ShootingValues {
public:
    void Describe(Fields& f) { ShootingValues::Describe(f); }
};

// Its own values are used if there is no preset, and for the groups with an override flag.
struct ObjectShooting : ShootingValues {
    Ref<ShootingConfigSO> preset;
    bool overrideProjectile = false, overrideTargeting = false, overrideTiming = false;

    const ShootingValues& Projectile() const { return Pick(overrideProjectile); }
    const ShootingValues& Targeting() const { return Pick(overrideTargeting); }
    const ShootingValues& Timing() const { return Pick(overrideTiming); }
    const SoundEventSO* ShootSfx() const { return Pick(bool(shootSfx)).shootSfx.get(); }
    const Template* MuzzleVfx() const { return Pick(bool(muzzleVfxPrefab)).muzzleVfxPrefab.get(); }
    float MuzzleVfxDuration() const { return preset ? preset->muzzleVfxDuration : muzzleVfxDuration; }
    void Describe(Fields& f);
private:
    const ShootingValues& Pick(bool own) const { return own || !preset ? static_cast<const ShootingValues&>(*this) : *preset; }
};

// Implemented by item components that decide themselves when to shoot.
class IHandlesOwnShooting { public: virtual ~IHandlesOwnShooting() = default; };

// Implemented by components that shoot. A spawn point adds one of the type ShooterType to its items, unless they have one.
class IShooter {
public:
    virtual ~IShooter() = default;
    virtual void Initialize(const ObjectShooting& data) = 0;
};
constexpr const char* ShooterType = "ObjectShooter";
