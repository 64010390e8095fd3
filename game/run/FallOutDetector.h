// Notices when the player has fallen out of the level, and brings it back on safe ground while the world scrolls on.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include <optional>

class Collider;
class GameplayManager;
class LevelSegment;

// How a fall out of the level is noticed, shown and undone.
class FallOutConfigSO final : public Asset {
public:
    bool enabled = true;
    float fallBelowAnchorsOffset = 0.5f;                  // a player who is this far below the segment's lower end has fallen out
    float fallCheckCooldown = 0.35f;                      // after a fall, there are no checks for this many seconds
    float fallDuration = 0.8f;                            // seconds of the visible fall
    float cameraMoveSpeed = 4;                            // how fast the camera glides towards the ground ahead, per second

    float respawnYOffset = 1.5f;                          // the height above the ground
    float respawnInvincibilityDuration = 3;
    float respawnPauseDuration = 0.3f;                    // seconds of stillness before the camera returns
    float cameraReturnDuration = 1.2f;                    // seconds for pause and return together

    float respawnSafeRunway = 5;                          // units of ground that should lie ahead. With 0, this isn't checked
    float respawnMaxWaitTime = 4;                         // seconds after which any ground will do
    float scrollCompensationFactor = 0.75f;               // share of what scrolls past during pause and return, added to the runway

    bool debugDrawRunway = true;                          // lines show where a runway is looked for, while the developer overlay is open
    bool debugLogRespawn = true;

    void OnValidate() override;
    void Describe(Fields& f);
};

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
    // Returns the height of the ground at x, if it has a runway or any ground will do. Platforms count, unless they could fly off meanwhile.
    std::optional<float> FindRespawnGround(GameplayManager& run, float x, bool anyGround, bool onPlatforms = true);

    // ---- for the developer overlay ----
    static inline Event<Vec2, Vec2, const Color&> OnDebugLine;   // from, to: where it has looked for a runway
    std::string LastCheckResult() const;                  // says what the last step has found
    std::string LastRaycastDebug() const;                 // says how the last search for ground went
    std::string CachedSegmentName() const;
    void Describe(Fields& f);

private:
    const FallOutConfigSO& Config() const;                // the authored one, or defaults
    void Enter(FallState state);
    void Watch(GameplayManager& run, float deltaTime);
    void UpdateThreshold(GameplayManager& run, Vec3 player, float speedY);
    void TriggerFall(GameplayManager& run, Vec3 player);
    void Fall(GameplayManager& run, float deltaTime);
    void WaitForGround(GameplayManager& run, float deltaTime);
    void GlideCamera(GameplayManager& run, float deltaTime, const char* report);
    void Respawn(GameplayManager& run, float groundY);
    void ReturnCamera(GameplayManager& run);

    float CameraTargetY(GameplayManager& run, float x);
    bool HasRunway(GameplayManager& run, float x, float groundY, bool onPlatforms);
    std::optional<float> Probe(const char* name, Vec2 from, float distance, bool onPlatforms = true);   // returns the height of the ground below

    Ref<FallOutConfigSO> _config;
    FallState _state = FallState::None;
    float _stateTimer = 0, _cooldown = 0;
    float _waitingTargetX = 0, _cameraTargetY = 0, _cameraReturnStartY = 0;

    Ref<LevelSegment> _segment;                           // the segment under the player at the last check
    float _segmentMinY = 0, _thresholdY = -Infinity;      // a player below _thresholdY has fallen out

    int _fallCount = 0, _respawnCount = 0;
    float _lastFallTime = 0;
    Vec3 _lastFallPosition, _lastRespawnPosition;
    float _lastRunway = 0, _lastScrollShare = 0;          // ground wanted ahead at the last respawn, and how much of it for scrolling

    struct Search {                                       // the record of a search for ground to land on
        float x = 0, segmentY = 0;
        Ref<GameObject> segment;
        std::optional<float> groundY;
        size_t scans = 0;                                 // how many were needed, as the segment's own ground was missed
        const char* verdict = "";
    };
    static std::string InWords(const Search& search);

    // Formatted only on request, as it is recorded every frame.
    struct { const char* form; float a = 0, b = 0, c = 0; } _report{"Ready"};
    struct { const char* name; Vec2 from; float hitY; Ref<Collider> collider; } _lastProbe{"", {}, 0, {}};
    std::optional<Search> _search;                        // the last one; empty if another probe came after it
};
