// Notices when the player has fallen out of the level, and brings it back on safe ground while the world scrolls on.
#pragma once
#include "engine/scene/object.h"

class FallOutConfigSO;
class GameplayManager;
class LevelSegment;

ENUM(FallState,
    None,                                                 // watching
    Falling,
    WaitingGround,                                        // the player is hidden until there is ground with a runway
    CameraReturn)

class FallOutDetector {
public:
    void Configure(FallOutConfigSO* config);
    void Reset();
    void Tick(GameplayManager& run, float deltaTime);
    bool IsInFallSequence() const { return _state != FallState::None; }

    // ---- for the developer overlay ----
    std::string LastCheckResult() const;                  // what the last step found, in words
    const std::string& LastRaycastDebug() const { return _probes; }
    std::string CachedSegmentName() const;
    void Describe(Fields& f);

private:
    void Watch(GameplayManager& run, float deltaTime);
    void UpdateSegment(GameplayManager& run, Vec3 player, float speedY);
    void TriggerFall(GameplayManager& run, Vec3 player);
    void Fall(GameplayManager& run, float deltaTime);
    void WaitForGround(GameplayManager& run, float deltaTime);
    void Respawn(GameplayManager& run, float groundY);
    void ReturnCamera(GameplayManager& run, float deltaTime);

    float CameraTargetY(GameplayManager& run, float x);
    bool FindRespawnGround(GameplayManager& run, float x, bool anyGround, float& groundY);
    bool HasRunway(GameplayManager& run, float x, float groundY);
    bool Probe(const char* name, Vec2 from, float distance, float& hitY);
    const FallOutConfigSO& Config() const;                // the authored one, or the defaults

    struct Report { const char* form; float a = 0, b = 0, c = 0; };   // put into words only when somebody asks

    Ref<FallOutConfigSO> _config;
    FallState _state = FallState::None;
    float _stateTimer = 0, _cooldown = 0;
    float _waitingTargetX = 0, _cameraTargetY = 0, _cameraReturnStartY = 0;

    Ref<GameObject> _segment;                             // under the player at the last check
    Ref<LevelSegment> _segmentData;
    float _segmentMinY = 0, _thresholdY = -Infinity;      // below the threshold the player has fallen out

    int _fallCount = 0, _respawnCount = 0;
    float _lastFallTime = 0;
    Vec3 _lastFallPosition, _lastRespawnPosition;
    float _lastRunway = 0, _lastScrollShare = 0;
    Report _report{"Ready"};
    std::string _probes;
};
