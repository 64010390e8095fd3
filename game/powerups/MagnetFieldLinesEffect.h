// The field lines of a magnet that stands upright: they pulse, and waves run along them, in real time.
#pragma once
#include "engine/draw/line.h"

class MagnetFieldLinesEffect final : public Component {
public:
    void SetActive(bool active);                          // switching it off only hides the lines
    void EnsureBuilt() { if (_lines.empty()) Rebuild(); }
    void Rebuild();                                       // has to be called after a change of its settings

    int lineCount = 14;                                   // the number of lines on each side
    bool mirrorSides = true;
    int samplesPerLine = 38;
    float minL = 2.2f, maxL = 5;                          // how far the innermost and the outermost line reach
    float globalScale = 1, lineWidth = 0.035f;
    Ref<Material> lineMaterial;                           // none: the default material of lines
    bool perLineMaterialInstance = false;                 // each line has its own copy of the material, which other code may change
    Ref<Texture> lineTexture;                             // it is stretched along each line
    SortingLayer sortingLayerName;
    int sortingOrder = 0;
    Color southColor{1, 0.6f, 0.25f, 0.55f}, northColor{0.25f, 0.95f, 1, 0.8f};   // colours at the start and at the end of each line
    Curve alphaOverLife = Curve::Linear(0, 1, 1, 1);      // the opacity along a line, while it pulses

    float pulsePeriod = 3.5f;                             // seconds; 0: no pulse
    float widthPulseAmplitude = 0.4f, alphaPulseAmplitude = 0.35f;
    bool animateTexture = true, animateWave = true;
    float textureScrollSpeed = 0.6f;                      // widths of the texture per second
    float waveAmplitude = 0.12f, waveFrequency = 2, waveSpeed = 1, wavePhaseOffsetPerLine = 0.25f;   // the amplitude is in units, the rest in waves
    bool playOnEnable = false;

    void OnEnable() override { SetActive(playOnEnable); }
    void Update() override;
    void Describe(Fields& f);

private:
    struct Line {
        Ref<LineRenderer> renderer;
        std::vector<Vec3> base;                           // the line's points without a wave
    };
    void BuildLine(float reach, int index, bool mirrored);
    void Wave(const Line& line, float phase) const;

    std::vector<Line> _lines;
    double _pulseTimer = 0;                               // seconds
    bool _isActive = false;
};
