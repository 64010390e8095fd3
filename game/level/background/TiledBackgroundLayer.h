// A backdrop that stands still while its picture scrolls: one tiled sprite, whose shader moves, mixes and colours the tiles.
// After changing a field, call the Apply function of its group.
#pragma once
#include "engine/draw/material.h"

class SpriteRenderer;

class TiledBackgroundLayer final : public Component {
public:
    float speedMultiplier = 0.5f;                         // a factor for the world's movement

    float tilingX = 1, tilingY = 1;                       // how often the picture repeats on one sprite
    void ApplyTiling();
    void SetTiling(float x, float y);

    int atlasColumns = 1, atlasRows = 1;                  // the picture may be a grid of tiles
    float atlasSeed = 0, atlasInset = 0.002f;             // the inset prevents bleeding from neighbouring tiles
    bool randomTiles = true;
    int forceTileIndex = -1;                              // only this tile; -1: all
    void ApplyAtlas();
    void SetAtlas(int columns, int rows, float seed, bool random);
    void RandomizeSeed();

    float brightness = 1, saturation = 1, contrast = 1;
    bool useFogFade = false;
    Color fogColor{0.5f, 0.5f, 0.6f, 1};
    float fogAmount = 0;
    void ApplyVisualEffects();
    void SetFog(bool enabled, Color color, float amount);

    float brightnessAnimSpeed = 0, brightnessAnimAmplitude = 0, brightnessAnimOffset = 0;   // the amplitude is from 0 to 1
    void ApplyBrightnessAnimation();
    void SetBrightnessAnimation(float speed, float amplitude, float offset);
    void StopBrightnessAnimation() { SetBrightnessAnimation(0, 0, brightnessAnimOffset); }

    Ref<Shader> customShader;                             // none: the one for tiled backdrops
    bool createMaterialInstance = true;                   // off: the renderer keeps its material, and only its own values change
    bool autoFitToCamera = true;                          // crops the sprite to the camera's view
    float cameraMargin = 2;
    void FitToCamera();

    void UpdateScroll(float baseDelta);                   // `baseDelta` is the distance scrolled in this frame. The background manager calls it
    Vec2 CurrentOffset() const { return _currentOffset; } // counts repetitions of the picture
    void ResetScroll();

    void Awake() override;
    void Describe(Fields& f);
private:
    void SetUpMaterial();
    void ApplyOffset();
    ShaderValues& Values();
    void SetKeyword(const char* keyword, bool on);
    Ref<SpriteRenderer> _renderer;
    Vec2 _currentOffset;
    float _tilesPassed = 0;                               // the whole repetitions that _currentOffset has dropped
    float _spriteWorldWidth = 0;
    bool _usingCustomShader = false;
};
