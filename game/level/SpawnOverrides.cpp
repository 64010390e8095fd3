#include "game/level/SpawnOverrides.h"
#include "engine/physics/collider.h"
#include "engine/scene/object.h"
#include "game/level/TutorialTriggerZone.h"

void SpikesSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto spikes = instance.GetComponent<ISpikeStrip>();
    if (spikes && overrideSpikeCount) spikes->SetSpikeCount(spikeCount);
}

void SpikesSpawnOverrides::Describe(Fields& f) { FIELDS(overrideSpikeCount, spikeCount); }

void TextBillboardSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto sign = instance.GetComponent<ISign>();
    if (!sign) return;
    if (overrideContent) sign->SetContent(content);
    if (overrideColor) sign->SetColor(color);
    if (overrideSize) sign->SetSize(size);
}

void TextBillboardSpawnOverrides::Describe(Fields& f) { FIELDS(overrideContent, content, overrideColor, color, overrideSize, size); }

void LaserSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto laser = instance.GetComponent<ILaser>();
    if (laser && HasAnyOverride()) laser->ApplyRuntimeOverrides(*this);
}

void LaserSpawnOverrides::Describe(Fields& f) {
    FIELDS(overrideDirection, direction, customDirection, overrideMode, mode, overrideTiming, activeDuration, inactiveDuration, overrideStartPhase,
           startPhase, overrideBeamLength, maxBeamLength);
}

void TutorialSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto zone = instance.GetComponent<TutorialTriggerZone>();
    if (!zone) return;
    if (tip) zone->tip = tip;
    auto box = instance.GetComponent<BoxCollider>();
    if (box && overrideTriggerSize) box->size = triggerSize;
}

void TutorialSpawnOverrides::Describe(Fields& f) { FIELDS(tip, overrideTriggerSize, triggerSize); }

void EnemyPatrolSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto patrol = instance.GetComponent<IPatrolling>();
    if (!patrol) return;
    if (overridePatrolPoints && !patrolOffsets.empty()) {
        std::vector<Vec3> points;
        for (Vec2 offset : patrolOffsets) points.push_back(instance.LocalPosition() + offset);
        patrol->SetPatrolPoints(points);
    }
    if (overrideSpeed) patrol->SetPatrolSpeed(speed);
    if (overrideStartIndex) patrol->SetPatrolStartIndex(startIndex);
}

void EnemyPatrolSpawnOverrides::Describe(Fields& f) { FIELDS(overridePatrolPoints, patrolOffsets, overrideSpeed, speed, overrideStartIndex, startIndex); }

void EnemyShootingSpawnOverrides::ApplyTo(GameObject& instance) const {
    auto shooter = instance.GetComponent<IConfigurableShooter>();
    if (!shooter) return;
    if (overridePreset && preset) shooter->SetShootingPreset(preset.get());
    if (overrideShootingEnabled) shooter->SetShootingEnabled(shootingEnabled);
}

void EnemyShootingSpawnOverrides::Describe(Fields& f) { FIELDS(overrideShootingEnabled, shootingEnabled, overridePreset, preset); }
