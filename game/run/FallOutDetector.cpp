#include "game/run/FallOutDetector.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "game/camera/CameraManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/Note.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"

namespace {
constexpr float RisingSpeed = 2;                          // a player that rises faster has not fallen out
constexpr float EmergencySpeed = -25;                     // without any ground below, this is a fall
constexpr float GroundProbeDistance = 30;
constexpr float CameraAboveGround = 3, CameraAbovePlayer = 1;
constexpr float CameraArrived = 0.3f;
constexpr float MinCooldown = 0.3f;
constexpr struct { const char* name; float height; } Scans[] = {{"H10", 10}, {"H30", 30}, {"H50", 50}, {"H80", 80}, {"H120", 120}};
constexpr const char* RunwayProbes[] = {"Run1", "Run2", "Run3"};
constexpr Color HitColor{0, 1, 0, 1}, MissColor{1, 0, 0, 1}, RunwayColor{1, 0.92f, 0.02f, 1};

Vec3 PlayerPosition(GameplayManager& run) { return run.GetPlayer()->SceneObject()->Position(); }
}

void FallOutDetector::Describe(Fields& f) {
    SHOW(_state, _stateTimer, _cooldown, _waitingTargetX, _segmentMinY, _thresholdY, _fallCount, _respawnCount, _lastFallTime, _lastFallPosition,
         _lastRespawnPosition, _lastRunway, _lastScrollShare);
}

const FallOutConfigSO& FallOutDetector::Config() const {
    static const FallOutConfigSO defaults;
    return _config ? *_config : defaults;
}

void FallOutDetector::Configure(FallOutConfigSO* config) { _config = config; }

void FallOutDetector::Reset() {
    Ref<FallOutConfigSO> config = _config;
    *this = FallOutDetector();
    _config = config;
}

std::string FallOutDetector::CachedSegmentName() const { return _segment ? _segment->gameObject->name : "None"; }
std::string FallOutDetector::LastCheckResult() const { return Format(_report.form, CachedSegmentName(), _report.a, _report.b, _report.c); }

std::string FallOutDetector::InWords(const Search& s) {
    std::string text = s.segment ? Format("Seg:{0} Y={1:F1}", s.segment->name, s.segmentY) : Format("NoSeg@{0:F1}", s.x);
    if (s.segment) text += s.scans > 0 ? " miss" : Format(" -> HIT {0:F1}", *s.groundY);
    if (s.scans > 0) text += " | Scan:";
    for (size_t i = 0; i < s.scans; i++) text += s.groundY && i + 1 == s.scans ? Format(" {0}->Y{1:F1}", Scans[i].name, *s.groundY) : Format(" {0}:x", Scans[i].name);
    return text + s.verdict;
}

std::string FallOutDetector::LastRaycastDebug() const {
    if (_search) return InWords(*_search);
    auto& [name, from, hitY, collider] = _lastProbe;
    if (!*name) return "";
    if (collider) return Format("[{0}] HIT {1} Y={2:F1}", name, collider->gameObject->name, hitY);
    return Format("[{0}] MISS ({1:F1},{2:F1})", name, from.x, from.y);
}

void FallOutDetector::Tick(GameplayManager& run, float deltaTime) {
    if (!run.AllowsPlayerInput() || !Config().enabled || !run.GetPlayer() || !run.levelGenerator) return;
    _stateTimer += deltaTime;
    switch (_state) {
        case FallState::None: Watch(run, deltaTime); break;
        case FallState::Falling: Fall(run, deltaTime); break;
        case FallState::WaitingGround: WaitForGround(run, deltaTime); break;
        case FallState::CameraReturn: ReturnCamera(run); break;
    }
}

void FallOutDetector::Enter(FallState state) {
    _state = state;
    _stateTimer = 0;
}

// ---- watching ----

void FallOutDetector::Watch(GameplayManager& run, float deltaTime) {
    if (_cooldown > 0) { _cooldown -= deltaTime; return; }
    Body* body = run.GetPlayer()->FindComponent<Body>();
    float speedY = body ? body->velocity.y : 0;
    if (speedY > RisingSpeed) return;

    Vec3 player = PlayerPosition(run);
    UpdateThreshold(run, player, speedY);
    if (player.y < _thresholdY) TriggerFall(run, player);
}

void FallOutDetector::UpdateThreshold(GameplayManager& run, Vec3 player, float speedY) {
    _segment = run.levelGenerator->GetSegmentForPosition(player);
    float offset = std::abs(Config().fallBelowAnchorsOffset);
    if (_segment) {
        _segmentMinY = std::min(_segment->GetStartPosition().y, _segment->GetEndPosition().y);
        _thresholdY = _segmentMinY - offset;
        _report = {"Seg: {0} minY={1:F1}", _segmentMinY};
    } else if (auto groundY = Probe("Update", player.xy(), GroundProbeDistance)) {
        _segmentMinY = *groundY;
        _thresholdY = _segmentMinY - offset;
        _report = {"Raycast: {1:F1}", _segmentMinY};
    } else if (speedY < EmergencySpeed) {
        _thresholdY = player.y + 1;
        _report = {"Emergency: fast fall!"};
    } else {
        _report = {"No ground"};
    }
}

// ---- the fall ----

void FallOutDetector::TriggerFall(GameplayManager& run, Vec3 player) {
    _fallCount++;
    _lastFallTime = float(Time::time);
    _lastFallPosition = player;
    _cooldown = std::max(MinCooldown, Config().fallCheckCooldown);   // counts once the sequence is over
    Enter(FallState::Falling);
    _report = {"FALL! Hit applied"};
    if (!PlayerManager::Instance || !PlayerManager::Instance->GodMode()) run.GetPlayer()->OnHit("fall");

    if (auto* camera = CameraManager::Instance.get()) camera->EnableFollow(false);
    _waitingTargetX = run.PlayerTargetX;
    _cameraTargetY = CameraTargetY(run, _waitingTargetX);
    if (Config().debugLogRespawn)
        Note("", "[FallOut] FALL triggered at ({0:F1}, {1:F1}) threshold={2:F1} seg={3}", player.x, player.y, _thresholdY, CachedSegmentName());
}

void FallOutDetector::Fall(GameplayManager& run, float deltaTime) {
    GlideCamera(run, deltaTime, "Falling {1:F2}s | CamY: {2:F1}->{3:F1}");
    if (_stateTimer < Config().fallDuration) return;
    run.GetPlayer()->ForceIdle();
    run.SetPlayerPresent(false);
    Enter(FallState::WaitingGround);
}

void FallOutDetector::WaitForGround(GameplayManager& run, float deltaTime) {
    GlideCamera(run, deltaTime, "Searching {1:F1}s | CamY: {2:F1}?{3:F1}");
    bool anyGround = _stateTimer >= Config().respawnMaxWaitTime;
    if (anyGround && Config().debugLogRespawn && Logger::IsWarningEnabled())
        Logger::LogWarning(Format("[FallOut] BYPASS safety after {0:F1}s wait!", _stateTimer));
    if (auto groundY = FindRespawnGround(run, _waitingTargetX, anyGround)) Respawn(run, *groundY);
}

void FallOutDetector::GlideCamera(GameplayManager& run, float deltaTime, const char* report) {
    _cameraTargetY = CameraTargetY(run, _waitingTargetX);
    auto* camera = CameraManager::Instance.get();
    _report = {report, _stateTimer, camera ? camera->GetCameraY() : 0, _cameraTargetY};
    if (camera) camera->MoveTowardY(_cameraTargetY, Config().cameraMoveSpeed, deltaTime);
}

// ---- the return ----

void FallOutDetector::Respawn(GameplayManager& run, float groundY) {
    auto& config = Config();
    float waited = _stateTimer;
    _respawnCount++;
    _lastRespawnPosition = {_waitingTargetX, groundY + config.respawnYOffset};
    run.TeleportPlayer(_lastRespawnPosition, true, config.respawnInvincibilityDuration, true);
    run.SetPlayerPresent(true);

    _cameraTargetY = _lastRespawnPosition.y + CameraAbovePlayer;
    _cameraReturnStartY = CameraManager::Instance ? CameraManager::Instance->GetCameraY() : _cameraTargetY;
    Enter(FallState::CameraReturn);
    _report = {"Respawned ({1:F1}, {2:F1}) - camera returning", _lastRespawnPosition.x, _lastRespawnPosition.y};
    if (config.debugLogRespawn)
        Note("", "[FallOut] Respawned at ({0:F1}, {1:F1}) | runway={2:F1} scroll_comp={3:F1} wait={4:F1}s",
             _lastRespawnPosition.x, _lastRespawnPosition.y, _lastRunway, _lastScrollShare, waited);
}

void FallOutDetector::ReturnCamera(GameplayManager& run) {
    float pause = Config().respawnPauseDuration, total = Config().cameraReturnDuration;
    if (_stateTimer < pause) { _report = {"Respawn pause {1:F2}s/{2:F2}s", _stateTimer, pause}; return; }

    float targetY = PlayerPosition(run).y + CameraAbovePlayer;
    float t = total > pause ? Clamp01((_stateTimer - pause) / (total - pause)) : 1;
    float y = Lerp(_cameraReturnStartY, targetY, SmoothStep(t));
    _report = {"Camera returning {1:F2}s/{2:F2}s | CamY: {3:F1}", _stateTimer, total, y};
    auto* camera = CameraManager::Instance.get();
    if (camera) camera->SetCameraY(y);
    if (std::abs(y - targetY) >= CameraArrived && _stateTimer < total) return;

    if (camera) {
        camera->SetCameraY(targetY);
        camera->EnableFollow(true);
        camera->SetFollowTarget(run.GetPlayer()->SceneObject(), false);
    }
    Enter(FallState::None);
    _report = {"Respawn complete"};
}

// ---- finding ground ----

float FallOutDetector::CameraTargetY(GameplayManager& run, float x) {
    if (auto groundY = Probe("CamTarget", {x, 50}, 100)) return *groundY + CameraAboveGround;
    auto* segment = run.levelGenerator->GetSegmentForPosition({x, 0});
    return (segment ? segment->GetYAtX(x) : _segmentMinY) + CameraAboveGround;
}

std::optional<float> FallOutDetector::FindRespawnGround(GameplayManager& run, float x, bool anyGround, bool onPlatforms) {
    Search search{.x = x};
    if (auto* segment = run.levelGenerator->GetSegmentForPosition({x, 0})) {
        search.segment = segment->gameObject;
        search.segmentY = segment->GetYAtX(x);
        search.groundY = Probe("Seg", {x, search.segmentY + 20}, 60, onPlatforms);
    }
    for (; !search.groundY && search.scans < std::size(Scans); search.scans++) {
        const auto& scan = Scans[search.scans];
        search.groundY = Probe(scan.name, {x, scan.height}, scan.height + 30, onPlatforms);
    }
    const bool safe = search.groundY && (anyGround || HasRunway(run, x, *search.groundY, onPlatforms));
    if (search.groundY) search.verdict = anyGround ? " | BYPASS" : safe ? " | SAFE" : " | UNSAFE (gap ahead)";
    _search = search;
    return safe ? search.groundY : std::nullopt;
}

// Whether there is enough ground to land and run on, including what scrolls past until the camera is back.
bool FallOutDetector::HasRunway(GameplayManager& run, float x, float groundY, bool onPlatforms) {
    auto& config = Config();
    if (config.respawnSafeRunway <= 0) return true;
    _lastScrollShare = config.scrollCompensationFactor * run.GlobalMoveSpeed() * (config.respawnPauseDuration + config.cameraReturnDuration);
    _lastRunway = config.respawnSafeRunway + _lastScrollShare;
    float aheadX = x, step = _lastRunway / std::size(RunwayProbes);
    bool isSafe = true;
    for (const char* name : RunwayProbes) {
        const Vec2 from{aheadX += step, groundY + 10}, to = from - Vec2{0, 20};
        const bool hit = Probe(name, from, from.y - to.y, onPlatforms).has_value();
        if (config.debugDrawRunway) OnDebugLine(from, to, hit ? HitColor : MissColor);
        isSafe = isSafe && hit;
    }
    if (config.debugDrawRunway) {
        OnDebugLine({x, groundY}, {x, groundY + 3}, RunwayColor);
        OnDebugLine({x, groundY + 1}, {x + _lastRunway, groundY + 1}, RunwayColor);
        OnDebugLine({x, groundY + 0.5f}, {x + config.respawnSafeRunway, groundY + 0.5f}, RunwayColor);
    }
    if (!isSafe && config.debugLogRespawn) {
        Note("", "[FallOut] UNSAFE: base={0:F1} + scroll={1:F1} = total={2:F1} (speed={3:F1})", config.respawnSafeRunway, _lastScrollShare, _lastRunway,
             run.GlobalMoveSpeed());
    }
    return isSafe;
}

std::optional<float> FallOutDetector::Probe(const char* name, Vec2 from, float distance, bool onPlatforms) {
    static const LayerMask road{"Ground"}, any{"Ground", "Platform", "Default"};
    auto hit = Raycast(from, {0, -1}, distance, onPlatforms ? any : road);
    _search.reset();
    _lastProbe = {name, from, hit ? hit->point.y : 0, hit ? hit->collider : nullptr};
    return hit ? std::optional(hit->point.y) : std::nullopt;
}

// ---- the tuning ----

ASSET(FallOutConfigSO)

void FallOutConfigSO::Describe(Fields& f) {
    FIELDS(enabled, fallBelowAnchorsOffset, fallCheckCooldown, fallDuration, cameraMoveSpeed, respawnYOffset, respawnInvincibilityDuration,
           respawnPauseDuration, cameraReturnDuration, respawnSafeRunway, respawnMaxWaitTime, scrollCompensationFactor,
           debugDrawRunway, debugLogRespawn);
}

void FallOutConfigSO::OnValidate() {
    auto atLeast = [](float& value, float low) { value = std::max(value, low); };
    atLeast(fallBelowAnchorsOffset, 0);
    atLeast(fallCheckCooldown, 0.1f);
    atLeast(fallDuration, 0.2f);
    atLeast(cameraMoveSpeed, 1);
    atLeast(respawnYOffset, 0);
    atLeast(respawnInvincibilityDuration, 0);
    atLeast(respawnPauseDuration, 0);
    atLeast(cameraReturnDuration, 0.2f);
    atLeast(respawnSafeRunway, 0);
    atLeast(respawnMaxWaitTime, 1);
    atLeast(scrollCompensationFactor, 0);
}
