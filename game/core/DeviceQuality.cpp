#include "game/core/DeviceQuality.h"
#include "engine/base/format.h"
#include "engine/platform/device.h"
#include "engine/scene/object.h"

namespace {
constexpr int HighFrom = 70, MediumFrom = 30;             // points

struct Step { int from, points; };                        // in descending order; the last one also applies to lower values
template <size_t N> int Points(int value, const Step (&steps)[N]) {
    for (const Step& s : steps) if (value >= s.from) return s.points;
    return steps[N - 1].points;
}
constexpr Step GraphicsMemory[] = {{6000, 25}, {3000, 18}, {1500, 10}, {512, 4}, {0, 0}};
constexpr Step ShaderLevel[] = {{50, 15}, {45, 10}, {35, 5}, {0, 0}};
constexpr Step Memory[] = {{8000, 25}, {6000, 20}, {4000, 14}, {2000, 6}, {1, 2}, {0, 0}};
constexpr Step Processors[] = {{10, 15}, {8, 10}, {6, 7}, {4, 4}, {0, 2}};
constexpr Step TextureSize[] = {{16384, 10}, {8192, 5}, {4096, 3}, {0, 1}};
}

int DeviceQuality::Tier() {
    if (_tier < 0) _tier = DetectTier();
    return _tier;
}
void DeviceQuality::SetTier(int tier) { _tier = Clamp(tier, LOW, HIGH); }

int DeviceQuality::DetectTier() {
    Score = Points(Device::graphicsMemory, GraphicsMemory) + Points(Device::shaderLevel, ShaderLevel) + (Device::instancing ? 3 : 0)
        + (Device::computeShaders ? 3 : 0) + Points(Device::memory, Memory) + Points(Device::processors, Processors)
        + Points(Device::maxTextureSize, TextureSize);
    return Score >= HighFrom ? HIGH : Score >= MediumFrom ? MEDIUM : LOW;
}

std::string DeviceQuality::GetDebugInfo() {
    const int tier = Tier();
    const char* names[] = {"Low", "Medium", "High"};
    return Format("Quality Tier: {0} ({1}), Score: {2}/100\n", tier, names[tier], Score)
        + Format("GPU: {0}, VRAM: {1} MB, Shader: {2:F1}\n", Device::graphicsName, Device::graphicsMemory, float(Device::shaderLevel) / 10)
        + Format("RAM: {0} MB, CPU: {1} cores\n", Device::memory, Device::processors)
        + Format("Instancing: {0}, Compute: {1}, MaxTex: {2}", Device::instancing, Device::computeShaders, Device::maxTextureSize);
}

COMPONENT(QualityGate)
void QualityGate::Describe(Fields& f) { FIELDS(minTier, mode, components); }

void QualityGate::Awake() {
    if (DeviceQuality::Tier() >= minTier) return;
    if (mode == QualityGateMode::WholeObject) gameObject->SetActive(false);
    else for (auto& c : components) if (c) c->SetEnabled(false);
}
