#include "game/debug/SegmentSandbox.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "game/camera/CameraManager.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/enemies/ObjectShooter.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSequencesSO.h"
#include "game/level/SegmentThemeSO.h"

namespace {
constexpr float CameraZ = -10, FirstZoom = 8, LeastZoom = 2, MostZoom = 50;
constexpr float WheelStep = 0.3f;
constexpr const char* SandboxName = "<color=cyan>[SegmentSandbox]</color> ";
constexpr const char* SandboxWarning = "<color=yellow>[SegmentSandbox]</color> ";

Vec2 HeldWay() {
    auto held = [](const char* letter, const char* arrow) { return float(Input::KeyHeld(letter) || Input::KeyHeld(arrow)); };
    return Normalized(Vec2{held("D", "Right") - held("A", "Left"), held("W", "Up") - held("S", "Down")});
}
}

COMPONENT(SegmentTestHelper)
COMPONENT(SegmentSandbox)
void SegmentSandbox::Describe(Fields& f) {
    FIELDS(spawnMode, segmentPrefab, segmentCount, sequenceSO, theme, autoFrameCamera, cameraPadding, enableCameraPan, panSpeed, zoomSpeed, timeScale, verboseLog,
           shooterTarget, generatedShooterTargetOffset);
    SHOW(_spawnedSegments, _cam, _currentZoom, _focusedSegmentIndex);
}

void SegmentSandbox::Start() {
    _cam = Camera::Main();
    if (!_cam) {
        _cam = (new GameObject("[Sandbox Camera]"))->AddComponent<Camera>();
        _cam->gameObject->SetPosition({0, 0, CameraZ});
        _cam->orthographicSize = FirstZoom;
        _cam->backgroundColor = {0.15f, 0.15f, 0.2f, 1};
    }
    if (auto* manager = CameraManager::Instance.get()) manager->SetState(CameraState::Manual);   // else it would move the camera back
    _wasOrthographic = std::exchange(_cam->orthographic, true);
    _currentZoom = _cam->orthographicSize;
    _lastMouse = Input::MousePosition();
    SpawnSegments();
    if (autoFrameCamera) FrameCamera();
    if (Input::HasTouchscreen())
        Logger::LogWarning(std::string(SandboxWarning) + "No mouse device detected. If running in the <b>Simulator</b> tab, switch to the <b>Game</b> tab "
                           "for mouse controls (MMB pan, scroll zoom).");
}

void SegmentSandbox::OnDestroy() {
    Time::timeScale = 1;
    if (_cam) _cam->orthographic = _wasOrthographic;
    if (auto* manager = CameraManager::Instance.get()) manager->SetState(CameraState::Gameplay);
}

// ---- placing ----

void SegmentSandbox::SpawnSegments() {
    EnsureShooterTarget();
    _focusedSegmentIndex = -1;
    if (spawnMode == SpawnMode::Sequence) SpawnSequence(); else SpawnSinglePrefab();
    Logger::LogInfo(SandboxName + Format("Spawned {0} segment(s). ", _spawnedSegments.size())
                    + "Press <b>R</b> to respawn, <b>F</b> to reframe, <b>MMB drag</b> to pan, <b>Scroll</b> to zoom"
                    + (_spawnedSegments.size() > 1 ? ", <b>N</b>/<b>P</b> to navigate segments" : "") + ".");
}

void SegmentSandbox::SpawnSinglePrefab() {
    if (!segmentPrefab) return Logger::LogError("[SegmentSandbox] No segment prefab assigned!");
    float xOffset = 0;
    for (int i = 0; i < segmentCount; i++) {
        if (!SpawnOneSegment(segmentPrefab.get(), xOffset, i)) return;
        if (!FitsBehindTheLast()) Logger::LogWarning(SandboxWarning + Format("Segment #{0} CANNOT follow #{1} (tag rules)", i, i - 1));
    }
}

void SegmentSandbox::SpawnSequence() {
    if (!sequenceSO || sequenceSO->items.empty()) return Logger::LogError("[SegmentSandbox] No sequence assigned or sequence is empty!");
    float xOffset = 0;
    for (int i = 0; i < int(sequenceSO->items.size()); i++) {
        const Template* prefab = sequenceSO->items[size_t(i)].segmentPrefab.get();
        if (!prefab) Logger::LogWarning(Format("[SegmentSandbox] Sequence item [{0}] has no prefab — skipping.", i));
        else if (SpawnOneSegment(prefab, xOffset, i) && !FitsBehindTheLast())
            Logger::LogWarning(SandboxWarning + Format("Sequence [{0}] '{1}' CANNOT follow previous segment (tag rules)", i, prefab->name));
    }
    Logger::LogInfo(SandboxName + Format("Sequence '{0}': {1}/{2} segments spawned.", sequenceSO->name, _spawnedSegments.size(), sequenceSO->items.size()));
}

LevelSegment* SegmentSandbox::SpawnOneSegment(const Template* prefab, float& xOffset, int index) {
    GameObject* object = Instantiate(prefab, {}, {}, gameObject);
    object->name = Format("[Sandbox] {0} #{1}", prefab->name, index);
    LevelSegment* segment = object->GetComponent<LevelSegment>();
    if (!segment) {
        Logger::LogError("[SegmentSandbox] Prefab '" + prefab->name + "' has no LevelSegment component!");
        Destroy(object);
        return nullptr;
    }
    object->SetLocalPosition(GetNextSpawnPosition(*segment, xOffset));
    if (theme) segment->segmentTheme = theme;
    segment->Initialize();
    _spawnedSegments.push_back(segment);
    if (verboseLog) LogSegmentInfo(*segment, index);
    xOffset = segment->GetEndPosition().x - gameObject->Position().x;
    segment->OnObjectSpawned.Add(this, &SegmentSandbox::HandleObjectSpawned);
    InjectShooterTarget(object);
    return segment;
}

// Joins the segment's start to the end of the last one; the first one starts at the sandbox itself.
Vec3 SegmentSandbox::GetNextSpawnPosition(const LevelSegment& segment, float xOffset) const {
    Vec3 joint = _spawnedSegments.empty() ? Vec3{xOffset, 0} : _spawnedSegments.back()->GetEndPosition() - gameObject->Position();
    return joint + segment.gameObject->Position() - segment.GetStartPosition();
}

bool SegmentSandbox::FitsBehindTheLast() const {
    size_t count = _spawnedSegments.size();
    return count < 2 || _spawnedSegments[count - 1]->CanFollow(_spawnedSegments[count - 2].get());
}

void SegmentSandbox::ClearSegments() {
    for (auto& segment : _spawnedSegments) if (segment) Destroy(segment->gameObject);
    _spawnedSegments.clear();
}

void SegmentSandbox::EnsureShooterTarget() {
    if (shooterTarget) return;
    if (!_generatedShooterTarget) _generatedShooterTarget = new GameObject("[Sandbox Shooter Target]", gameObject);
    _generatedShooterTarget->SetLocalPosition(generatedShooterTargetOffset);
    shooterTarget = _generatedShooterTarget;
}

void SegmentSandbox::InjectShooterTarget(GameObject* spawned) {
    ForEachInChildren<ObjectShooter>(*spawned, [this](auto& shooter) { shooter.SetTarget(shooterTarget.get()); }, true);
}

void SegmentSandbox::HandleObjectSpawned(GameObject* spawned) {
    InjectShooterTarget(spawned);
    Vec3 at = spawned->Position();
    if (verboseLog) Note("", "[Sandbox] Spawned: {0} at ({1:F2}, {2:F2}, {3:F2})", spawned->name, at.x, at.y, at.z);
}

void SegmentSandbox::LogSegmentInfo(const LevelSegment& segment, int index) const {
    Logger::LogInfo(SandboxName + Format("Segment #{0}: <b>{1}</b> | Length: {2:F1} | SpawnPoints: {3} | Platforms: {4} | Gaps: {5}", index, segment.gameObject->name,
                                         std::abs(segment.GetEndPosition().x - segment.GetStartPosition().x), segment.spawnPoints.size(),
                                         segment.platforms.size(), segment.gaps.size()));
}

// ---- looking ----

void SegmentSandbox::Update() {
    Time::timeScale = timeScale;
    Vec2 mouse = Input::MousePosition();
    if (enableCameraPan && _cam) {
        MoveCamera(mouse - _lastMouse);
        HandleKeys();
    }
    _lastMouse = mouse;
}

void SegmentSandbox::MoveCamera(Vec2 drag) {
    GameObject* eye = _cam->gameObject;
    if (Input::MouseHeld(MouseButton::Middle)) eye->SetPosition(eye->Position() - drag * (2 * _cam->orthographicSize / float(Screen::height)));
    eye->SetPosition(eye->Position() + HeldWay() * (panSpeed * Time::unscaledDeltaTime));
    if (float turn = Input::Wheel().y) SetZoom(Clamp(_currentZoom - WheelStep * zoomSpeed * std::copysign(1.f, turn), LeastZoom, MostZoom));
}

void SegmentSandbox::HandleKeys() {
    if (Input::KeyDown("F") || Input::KeyDown("Home")) FrameCamera();
    if (Input::KeyDown("R")) {
        ClearSegments();
        SpawnSegments();
        if (autoFrameCamera) FrameCamera();
    }
    if (_spawnedSegments.empty()) return;
    const int last = int(_spawnedSegments.size()) - 1;
    if (Input::KeyDown("N")) FocusSegment(_focusedSegmentIndex = std::min(_focusedSegmentIndex + 1, last));
    if (Input::KeyDown("P")) FocusSegment(_focusedSegmentIndex = std::max(_focusedSegmentIndex - 1, 0));
}

// CalculateBounds is in the segment's own space, the start and end positions are in the world's.
void SegmentSandbox::FrameCamera() {
    Bounds all;
    for (auto& segment : _spawnedSegments) {
        all.Add(segment->CalculateBounds());
        all.Add(segment->GetStartPosition());
        all.Add(segment->GetEndPosition());
    }
    if (!all.Empty()) ShowArea(all.Center(), all.Size());
}

void SegmentSandbox::FocusSegment(int index) {
    if (index < 0 || index >= int(_spawnedSegments.size())) return;
    const LevelSegment& segment = *_spawnedSegments[size_t(index)];
    Bounds own = segment.CalculateBounds();
    ShowArea(segment.gameObject->ToWorld(own.Center()), own.Size());
}

void SegmentSandbox::ShowArea(Vec3 center, Vec3 size) {
    if (!_cam) return;
    _cam->gameObject->SetPosition({center.x, center.y, CameraZ});
    SetZoom(std::max(size.y / 2 + cameraPadding, (size.x / 2 + cameraPadding) / _cam->Aspect()));
}

void SegmentSandbox::SetZoom(float zoom) { _cam->orthographicSize = _currentZoom = zoom; }
