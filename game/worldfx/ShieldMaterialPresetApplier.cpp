#include "game/worldfx/ShieldMaterialPresetApplier.h"
#include "engine/draw/renderer.h"
#include <array>

namespace {
// In the order of the presets.
constexpr struct { ValueName name; std::array<Color, 6> values; } Colors[] = {
    {"_MainColor", {{{0.25f, 0.85f, 1, 0.45f}, {0.1f, 0.9f, 1, 0.6f}, {0.25f, 0.85f, 1, 0.35f},
                     {0.2f, 0.8f, 1, 0.4f}, {0.15f, 0.95f, 1, 0.65f}, {0.22f, 0.85f, 1, 0.5f}}}},
    {"_RimColor", {{{0.5f, 1, 1, 1}, {0.55f, 1, 1, 1}, {0.4f, 0.9f, 1, 1},
                    {0.5f, 1, 1, 1}, {0.6f, 1, 1, 1}, {0.55f, 1, 1, 1}}}},
    {"_RingColor", {{{0.9f, 1, 1, 1}, {1, 0.95f, 0.8f, 1}, {0.7f, 0.95f, 1, 1},
                     {0.8f, 1, 1, 1}, {0.95f, 1, 1, 1}, {0.9f, 1, 1, 1}}}},
};
constexpr struct { ValueName name; std::array<float, 6> values; } Numbers[] = {
    {"_RimPower", {2.2f, 3, 1.8f, 2, 3.2f, 2.4f}},
    {"_PulseSpeed", {2, 3.2f, 1.2f, 1, 2.6f, 2}},
    {"_PulseStrength", {0.15f, 0.22f, 0.08f, 0.1f, 0.25f, 0.15f}},
    {"_NoiseStrength", {0.25f, 0.35f, 0.15f, 0.2f, 0.3f, 0.22f}},
    {"_SparkleStrength", {0.6f, 1.1f, 0.3f, 0.4f, 0.9f, 0.5f}},
    {"_DistortUV", {0.004f, 0.007f, 0, 0.002f, 0.006f, 0.003f}},
    {"_DistortTexStrength", {0.008f, 0.015f, 0, 0.004f, 0.012f, 0.006f}},
    {"_RippleSpeed", {11, 14, 9, 9, 13, 10}},
    {"_RippleWidth", {10, 8, 11, 11, 9, 7}},
    {"_RippleDecay", {1.05f, 0.95f, 1.2f, 1.1f, 0.9f, 0.9f}},
    {"_FlashTimeDecay", {1.2f, 1.4f, 1, 1.1f, 1.3f, 1.2f}},
    {"_FlashSize", {0.5f, 0.55f, 0.45f, 0.5f, 0.55f, 0.5f}},
    {"_FlashIntensity", {3, 4.2f, 2, 2.2f, 4, 3}},
    {"_RippleAmp", {1.6f, 2.2f, 1, 0.6f, 2, 1.8f}},
    {"_FlashAmp", {1.3f, 1.8f, 0.9f, 0.5f, 1.7f, 1.1f}},
    {"_RippleHarmonics", {0.35f, 0.5f, 0.25f, 0.3f, 0.45f, 0}},
    {"_RippleSharpness", {1.2f, 1.5f, 1, 1, 1.4f, 1}},
    {"_ImpactExpand", {0.32f, 0.38f, 0.25f, 0.28f, 0.4f, 0.3f}},
    {"_BloomScale", {2.2f, 3, 0.5f, 1.2f, 3.2f, 2}},
    {"_AdditiveGlow", {1, 1, 0, 1, 1, 1}},
    {"_FillHole", {0, 0, 0, 0, 0, 0}},
    {"_PropagationSpeed", {9, 12, 8, 7.5f, 11, 10}},
    {"_RiseTime", {0.07f, 0.06f, 0.08f, 0.09f, 0.05f, 0.05f}},
    {"_EdgeSharpness", {3, 4, 2.5f, 2.8f, 3.5f, 4}},
    {"_OuterDecay", {0.8f, 0.9f, 1, 1.1f, 0.85f, 0.6f}},
    {"_CenterFadeRadius", {0.12f, 0.1f, 0.15f, 0.14f, 0.1f, 0.05f}},
    {"_DirectionalBias", {0, 0.1f, 0, 0, 0.05f, 0}},
    {"_ChromaticFringe", {0.0015f, 0.002f, 0, 0.0005f, 0.001f, 0}},
};
}

void ShieldMaterialPresetApplier::Apply() {
    if (!targetRenderer) targetRenderer = GetComponent<Renderer>();
    if (!targetRenderer) return;
    Material& look = *targetRenderer->OwnMaterial();
    for (auto& [name, values] : Colors) look.SetColor(name, values[size_t(preset)]);
    for (auto& [name, values] : Numbers) look.SetFloat(name, values[size_t(preset)]);
}

COMPONENT(ShieldMaterialPresetApplier)
void ShieldMaterialPresetApplier::Describe(Fields& f) { FIELDS(targetRenderer, preset); }
