// How something shoots: as its own values say, or a preset that several share.
#pragma once
#include "engine/scene/assets.h"

class SoundEventSO;

ENUM(ProjectilePattern, Straight, Homing, Spread)

struct ShootingValues {
    float shootInterval = 2, initialDelay = 0.5f;         // seconds
    float nearestTarget = 0;                              // units: a player who is nearer could not react any more

    Ref<Template> projectilePrefab;
    float projectileSpeed = 8;                            // units per second, beside the road
    ProjectilePattern pattern = ProjectilePattern::Straight;
    int projectilesPerShot = 1;                           // of a Spread,
    float spreadAngle = 30;                               // degrees from the first to the last; 360: a ring
    float homingStrength = 3, homingDuration = 2;         // share of the turn per second; seconds

    bool targetPlayer = true;
    Vec2 fixedDirection{-1, 0};                           // otherwise
    float leadTarget = 0;                                 // 1: aims where the target will be
    Vec2 shootOffset;                                     // from the point that shots leave from

    Ref<SoundEventSO> shootSfx;
    Ref<Template> muzzleVfxPrefab;
    void Describe(Fields& f);
};

class ShootingConfigSO final : public Asset, public ShootingValues {
public:
    void Describe(Fields& f) { ShootingValues::Describe(f); }
};

// Its own values count without a preset, and in the groups that are said to override it.
struct ObjectShooting : ShootingValues {
    Ref<ShootingConfigSO> preset;
    bool overrideProjectile = false, overrideTargeting = false, overrideTiming = false;

    const ShootingValues& Projectile() const { return Pick(overrideProjectile); }
    const ShootingValues& Targeting() const { return Pick(overrideTargeting); }
    const ShootingValues& Timing() const { return Pick(overrideTiming); }
    const SoundEventSO* ShootSfx() const { return Pick(bool(shootSfx)).shootSfx.get(); }
    const Template* MuzzleVfx() const { return Pick(bool(muzzleVfxPrefab)).muzzleVfxPrefab.get(); }
    void Describe(Fields& f);
private:
    const ShootingValues& Pick(bool own) const { return own || !preset ? static_cast<const ShootingValues&>(*this) : *preset; }
};

// An item component says with this that it decides by itself when it shoots.
class IHandlesOwnShooting { public: virtual ~IHandlesOwnShooting() = default; };

// What shoots. A spawn point gives its items a component of the name ShooterType, unless they have one.
class IShooter {
public:
    virtual ~IShooter() = default;
    virtual void Initialize(const ObjectShooting& data) = 0;
};
constexpr const char* ShooterType = "ObjectShooter";
