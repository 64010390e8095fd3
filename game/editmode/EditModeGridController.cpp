#include "game/editmode/EditModeGridController.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"
#include "game/core/ViewEdges.h"

namespace {
constexpr float SpreadSpeed = 45;                         // units per real second
constexpr int BehindTheRoad = 60;                         // order within the background layer: in front of the city
constexpr int MinMajorEvery = 2, MaxMajorEvery = 64;

struct Scheme { Color minor, major; };
constexpr Scheme Schemes[] = {                            // by GridColorScheme
    {{64 / 255.f, 140 / 255.f, 1, 44 / 255.f}, {64 / 255.f, 140 / 255.f, 1, 97 / 255.f}},
    {{166 / 255.f, 89 / 255.f, 242 / 255.f, 46 / 255.f}, {184 / 255.f, 115 / 255.f, 1, 102 / 255.f}},
    {{38 / 255.f, 217 / 255.f, 217 / 255.f, 41 / 255.f}, {51 / 255.f, 242 / 255.f, 242 / 255.f, 97 / 255.f}}};
}

void EditModeGridController::Show(Vec3 from) {
    if (!_picture) {
        auto* grid = new GameObject("EditModeGrid", _parent.get());
        _picture = grid->AddComponent<SpriteRenderer>();
        _picture->sprite = Assets::Find<Sprite>("square");
        _picture->material = _settings.gridMaterial;
        _picture->sortingLayer = "Background";
        _picture->order = BehindTheRoad;
    }
    const Scheme& scheme = Schemes[int(_settings.colorScheme)];
    _picture->block.SetColor("_Minor", scheme.minor);
    _picture->block.SetColor("_Major", scheme.major);
    _picture->block.SetVector("_From", from);
    _picture->block.SetFloat("_Cell", _settings.gridSize);
    _picture->block.SetFloat("_MajorEvery", float(CalculateMajorLineFrequency()));
    _picture->block.SetFloat("_LineWidth", _settings.gridLineWidth);
    _age = 0;
    Tick(0);
    Rebuild();
    _picture->gameObject->SetActive(true);
}

void EditModeGridController::Hide() { if (_picture) _picture->gameObject->SetActive(false); }

void EditModeGridController::Tick(float way) {
    if (!_picture) return;
    _age += Time::unscaledDeltaTime;
    _picture->block.SetFloat("_Reach", _age * SpreadSpeed);
    _picture->block.SetFloat("_Way", way);
    Camera* camera = RunCamera();
    if (!camera || !_settings.showGrid || !_settings.updateGridOnCameraMove) return;
    if (Length(camera->gameObject->Position() - _lastCameraPos) >= _settings.gridUpdateThreshold) Rebuild();
}

void EditModeGridController::Mark(std::optional<Vec3> place, Color color) {
    if (!_picture) return;
    _picture->block.SetVector("_Mark", place.value_or(Vec3()));
    _picture->block.SetColor("_MarkColor", place ? color : Color(0, 0, 0, 0));
}

Rect EditModeGridController::CalculateBounds() const {
    Camera* camera = RunCamera();
    const EditModeSettings& s = _settings;
    if (camera && (s.fullPlayAreaCoverage || s.autoFitToCamera)) {
        float distance = std::abs(camera->gameObject->Position().z);
        Vec3 low = camera->ViewportToWorld({0, 0, distance}), high = camera->ViewportToWorld({1, 1, distance});
        float pad = s.cameraPadding;
        return s.fullPlayAreaCoverage
            ? Rect{low.x - s.gridExtendLeft, low.y - s.gridExtendDown, high.x - low.x + s.gridExtendLeft + s.gridExtendRight, high.y - low.y + s.gridExtendDown + s.gridExtendUp}
            : Rect{low.x - pad, low.y - pad, high.x - low.x + 2 * pad, high.y - low.y + 2 * pad};
    }
    float half = s.gridSize * float(s.gridHalfCells);
    return {-half, -half, 2 * half, 2 * half};
}

int EditModeGridController::CalculateMajorLineFrequency() const {
    const bool adapts = _settings.adaptMajorLineToPlatform && _settings.gridSize > 0.0001f;
    return Clamp(adapts ? RoundHalfEven(GetPlatformWidth() / _settings.gridSize) : _settings.majorLineEvery, MinMajorEvery, MaxMajorEvery);
}

float EditModeGridController::GetPlatformWidth() const {
    const GameObject* model = _settings.platformPrefab ? _settings.platformPrefab->Prototype() : nullptr;
    float width = 0;
    if (model) {
        if (auto picture = model->GetComponentInChildren<SpriteRenderer>(true)) width = picture->LocalBounds().width;
        if (auto box = model->GetComponentInChildren<BoxCollider>(true)) width = std::max(width, box->size.x);
    }
    return width > 0 ? width : _settings.gridSize * float(_settings.majorLineEvery);
}

void EditModeGridController::Rebuild() {
    Rect area = CalculateBounds();
    _picture->gameObject->SetPosition({area.x + area.width / 2, area.y + area.height / 2, 0});
    _picture->gameObject->SetLocalScale({area.width, area.height, 1});
    if (Camera* camera = RunCamera()) _lastCameraPos = camera->gameObject->Position();
}
