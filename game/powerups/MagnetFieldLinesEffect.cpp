#include "game/powerups/MagnetFieldLinesEffect.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"

namespace {
constexpr float FromAxis = 0.2f;                          // radians that a line keeps away from the magnet's axis at both ends
constexpr float ShortestPulse = 0.01f;                    // seconds; below, there is none
constexpr float WholeTurn = 2 * Pi;
}

COMPONENT(MagnetFieldLinesEffect)
void MagnetFieldLinesEffect::Describe(Fields& f) {
    FIELDS(lineCount, mirrorSides, samplesPerLine, minL, maxL, globalScale, lineWidth, lineMaterial, perLineMaterialInstance, lineTexture,
           sortingLayerName, sortingOrder, southColor, northColor, alphaOverLife, pulsePeriod, widthPulseAmplitude, alphaPulseAmplitude, animateTexture,
           textureScrollSpeed, animateWave, waveAmplitude, waveFrequency, waveSpeed, wavePhaseOffsetPerLine, playOnEnable);
}

// ---- building ----

void MagnetFieldLinesEffect::SetActive(bool active) {
    _isActive = active;
    if (active) EnsureBuilt();
    for (auto& line : _lines) if (line.renderer) line.renderer->SetEnabled(active);
}

void MagnetFieldLinesEffect::Rebuild() {
    for (auto& line : std::exchange(_lines, {})) if (line.renderer) Destroy(line.renderer->gameObject);
    if (samplesPerLine < 2) return;
    for (int i = 0; i < lineCount; i++) {
        float reach = Lerp(minL, maxL, float(i) / float(std::max(1, lineCount - 1)));
        BuildLine(reach, i, false);
        if (mirrorSides) BuildLine(reach, i, true);
    }
}

// The field line of a dipole: r = reach * sin²(angle from its axis).
void MagnetFieldLinesEffect::BuildLine(float reach, int index, bool mirrored) {
    std::vector<Vec3> points;
    for (int k = 0; k < samplesPerLine; k++) {
        float angle = Lerp(FromAxis, Pi - FromAxis, float(k) / float(samplesPerLine - 1));
        float r = reach * std::sin(angle) * std::sin(angle) * globalScale;
        points.push_back({r * std::sin(angle) * (mirrored ? -1.f : 1.f), r * std::cos(angle)});
    }

    auto* object = new GameObject("FieldLine_" + std::to_string(index) + (mirrored ? "_M" : ""), gameObject);
    LineRenderer* line = object->AddComponent<LineRenderer>();
    line->SetEnabled(_isActive);
    Color south = southColor, north = northColor;
    if (pulsePeriod > ShortestPulse) {
        south.a = alphaOverLife.Empty() ? 1 : alphaOverLife.Evaluate(0);
        north.a = alphaOverLife.Empty() ? 1 : alphaOverLife.Evaluate(1);
    }
    line->colors = Gradient({{0, south}, {1, north}});
    line->points = points;
    line->worldSpace = false;
    line->width = lineWidth;
    line->material = lineMaterial;
    if (perLineMaterialInstance) line->OwnMaterial();
    line->texture = lineTexture;
    line->sortingLayer = sortingLayerName;
    line->order = sortingOrder;
    _lines.push_back({line, std::move(points)});
}

// ---- moving ----

void MagnetFieldLinesEffect::Update() {
    if (!_isActive || Time::timeScale == 0) return;       // slow motion doesn't slow the lines, but nothing moves behind a pause menu
    float time = float(Time::unscaledTime), pulse = 0;
    if (pulsePeriod > ShortestPulse) {
        _pulseTimer = std::fmod(_pulseTimer + Time::unscaledDeltaTime, double(pulsePeriod));
        pulse = std::cos(WholeTurn * float(_pulseTimer) / pulsePeriod);
    }
    for (size_t i = 0; i < _lines.size(); i++) {
        LineRenderer* line = _lines[i].renderer.get();
        if (!line) continue;
        line->width = lineWidth * (1 - widthPulseAmplitude * pulse);
        line->color.a = 1 - alphaPulseAmplitude * pulse;
        if (animateTexture && (line->texture || line->material)) {   // a material may bring the texture
            Color placed = line->material ? line->material->GetColor("_MainTex_ST") : Color{1, 1, 0, 0};
            placed.b = time * textureScrollSpeed;
            line->block.SetVector("_MainTex_ST", placed);
        }
        if (animateWave && waveAmplitude != 0) Wave(_lines[i], wavePhaseOffsetPerLine * float(i) + time * waveSpeed);
    }
}

// Each point moves to and fro across its line.
void MagnetFieldLinesEffect::Wave(const Line& line, float phase) const {
    const std::vector<Vec3>& base = line.base;
    size_t last = base.size() - 1;
    for (size_t k = 0; k <= last; k++) {
        Vec3 along = Normalized(base[std::min(k + 1, last)] - base[k ? k - 1 : 0]);
        float shift = waveAmplitude * std::sin(WholeTurn * (phase + waveFrequency * float(k) / float(last)));
        line.renderer->points[k] = base[k] + Vec3{-along.y, along.x} * shift;
    }
}
