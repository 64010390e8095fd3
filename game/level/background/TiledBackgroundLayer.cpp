#include "game/level/background/TiledBackgroundLayer.h"
#include "engine/base/random.h"
#include "engine/draw/sprite.h"
#include "game/core/Logger.h"
#include "game/core/ViewEdges.h"
#include "game/level/background/BackgroundManager.h"

namespace {
constexpr const char* UsualShader = "Custom/TiledBackground";
constexpr float CullingWidthWithoutManager = 1.2f;
constexpr float PatternLength = 1024;                     // repetitions until the random tiles begin again, see the shader
constexpr float SeedRange = 1000, StillBelow = 0.001f;

void Warn(const GameObject& object, const char* what) { Logger::LogWarning("[TiledBackgroundLayer] " + object.name + ": " + what, Tags::Level); }
}

void TiledBackgroundLayer::Awake() {
    _renderer = GetComponent<SpriteRenderer>();
    if (!_renderer || !_renderer->sprite) {
        Warn(*gameObject, _renderer ? "The sprite of its SpriteRenderer is missing" : "Its SpriteRenderer is missing");
        _renderer = nullptr;
        return SetEnabled(false);
    }
    if (autoFitToCamera) FitToCamera();
    _spriteWorldWidth = _renderer->sprite->LocalBounds().width;
    SetUpMaterial();
    ApplyTiling();
    ApplyAtlas();
    ApplyVisualEffects();
    ApplyBrightnessAnimation();
}

void TiledBackgroundLayer::FitToCamera() {
    const Camera* camera = RunCamera();
    if (!camera || !_renderer || _renderer->drawMode != SpriteDrawMode::Tiled) return;
    auto* backdrop = BackgroundManager::Instance.get();
    float height = camera->ViewHeight(std::abs(gameObject->Position().z - camera->gameObject->Position().z));
    float width = height * camera->Aspect() * (backdrop ? backdrop->Config().cameraCullingWidthMultiplier : CullingWidthWithoutManager);
    Vec2& size = _renderer->size;
    size = {std::min(size.x, width + 2 * cameraMargin), std::min(size.y, height + 2 * cameraMargin)};
}

void TiledBackgroundLayer::SetUpMaterial() {
    if (!createMaterialInstance) {                        // the renderer keeps its material, which may have any shader
        _usingCustomShader = _renderer->material && _renderer->material->HasProperty("_ScrollOffset");
        return;
    }
    if (!customShader) customShader = Shader::Find(UsualShader);
    _usingCustomShader = bool(customShader);
    Material* material = _renderer->OwnMaterial();
    if (customShader) material->shader = customShader;
    else Warn(*gameObject, "Custom shader not found, using default material (atlas won't work)");
}

// ---- what the shader reads ----

ShaderValues& TiledBackgroundLayer::Values() { return createMaterialInstance ? _renderer->OwnMaterial()->values : _renderer->block; }
void TiledBackgroundLayer::SetKeyword(const char* keyword, bool on) { if (createMaterialInstance) _renderer->OwnMaterial()->SetKeyword(keyword, on); }

void TiledBackgroundLayer::ApplyTiling() {
    if (!_renderer) return;
    if (_usingCustomShader) Values().SetVector("_Tiling", Color{tilingX, tilingY, 0, 0});
    else ApplyOffset();
}

void TiledBackgroundLayer::ApplyOffset() {
    if (!_renderer) return;
    if (_usingCustomShader) Values().SetVector("_ScrollOffset", Color{_currentOffset.x, _currentOffset.y, _tilesPassed, 0});
    else Values().SetVector("_MainTex_ST", Color{tilingX, tilingY, _currentOffset.x, _currentOffset.y});
}

void TiledBackgroundLayer::ApplyAtlas() {
    atlasColumns = std::max(1, atlasColumns);
    atlasRows = std::max(1, atlasRows);
    if (!_renderer || !_usingCustomShader) return;
    ShaderValues& values = Values();
    values.SetInt("_AtlasColumns", atlasColumns);
    values.SetInt("_AtlasRows", atlasRows);
    values.SetFloat("_AtlasSeed", atlasSeed);
    values.SetFloat("_AtlasInset", atlasInset);
    values.SetFloat("_RandomTiles", randomTiles);
    values.SetInt("_ForceTileIndex", forceTileIndex);
    SetKeyword("_RANDOMTILES_ON", randomTiles);
}

void TiledBackgroundLayer::ApplyVisualEffects() {
    if (!_renderer || !_usingCustomShader) return;
    ShaderValues& values = Values();
    values.SetFloat("_Brightness", brightness);
    values.SetFloat("_Saturation", saturation);
    values.SetFloat("_Contrast", contrast);
    values.SetFloat("_UseFogFade", useFogFade);
    values.SetColor("_FogColor", fogColor);
    values.SetFloat("_FogAmount", fogAmount);
    SetKeyword("_USEFOGFADE_ON", useFogFade);
}

void TiledBackgroundLayer::ApplyBrightnessAnimation() {
    brightnessAnimAmplitude = Clamp01(brightnessAnimAmplitude);
    if (!_renderer || !_usingCustomShader) return;
    ShaderValues& values = Values();
    values.SetFloat("_BrightnessAnimSpeed", brightnessAnimSpeed);
    values.SetFloat("_BrightnessAnimAmplitude", brightnessAnimAmplitude);
    values.SetFloat("_BrightnessAnimOffset", brightnessAnimOffset);
    SetKeyword("_BRIGHTNESSANIM_ON", brightnessAnimSpeed > StillBelow && brightnessAnimAmplitude > StillBelow);
}

// ---- scrolling ----

void TiledBackgroundLayer::UpdateScroll(float baseDelta) {
    if (!_renderer || _spriteWorldWidth <= 0) return;
    _currentOffset.x += speedMultiplier * baseDelta / _spriteWorldWidth;
    if (_currentOffset.x > 1) {                           // keeps the offset small, as large floats would make the picture jitter
        float whole = std::floor(_currentOffset.x);
        _currentOffset.x -= whole;
        _tilesPassed = std::fmod(_tilesPassed + whole, PatternLength);
    }
    ApplyOffset();
}

void TiledBackgroundLayer::ResetScroll() {
    _currentOffset = {};
    _tilesPassed = 0;
    ApplyOffset();
}

// ---- several at once ----

void TiledBackgroundLayer::SetTiling(float x, float y) {
    tilingX = x;
    tilingY = y;
    ApplyTiling();
}

void TiledBackgroundLayer::SetAtlas(int columns, int rows, float seed, bool random) {
    atlasColumns = columns;
    atlasRows = rows;
    atlasSeed = seed;
    randomTiles = random;
    ApplyAtlas();
}

void TiledBackgroundLayer::RandomizeSeed() { SetAtlas(atlasColumns, atlasRows, Random::Value() * SeedRange, randomTiles); }

void TiledBackgroundLayer::SetFog(bool enabled, Color color, float amount) {
    useFogFade = enabled;
    fogColor = color;
    fogAmount = amount;
    ApplyVisualEffects();
}

void TiledBackgroundLayer::SetBrightnessAnimation(float speed, float amplitude, float offset) {
    brightnessAnimSpeed = speed;
    brightnessAnimAmplitude = amplitude;
    brightnessAnimOffset = offset;
    ApplyBrightnessAnimation();
}

void TiledBackgroundLayer::Describe(Fields& f) {
    FIELDS(speedMultiplier, tilingX, tilingY, atlasColumns, atlasRows, atlasSeed, atlasInset, randomTiles, forceTileIndex,
           brightness, saturation, contrast, brightnessAnimSpeed, brightnessAnimAmplitude, brightnessAnimOffset, useFogFade, fogColor, fogAmount,
           customShader, createMaterialInstance, autoFitToCamera, cameraMargin);
    SHOW(_currentOffset);
}
COMPONENT(TiledBackgroundLayer)
