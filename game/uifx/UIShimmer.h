// Lets a band of light run over an image by itself, again and again: a band of its own, or one that the image's shader draws.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class Image;

ENUM(ShimmerMode, RectMove, MaterialUV)

class UIShimmer final : public Component {
public:
    Ref<Image> targetImage;                               // none: the one beside it
    ShimmerMode mode = ShimmerMode::RectMove;
    bool unscaledTime = true;                             // only for a pass: the pauses between are always real time
    Ref<Image> shimmerImage;                              // the band. None: a plain one is made
    float passDuration = 1.1f, loopDelay = 1.25f;         // seconds
    float overshootMultiplier = 1.2f, shimmerWidthScale = 0.35f;   // how far the band goes, and its width, in widths of the image
    Curve positionCurve = Curve::EaseInOut(), alphaCurve = Curve::EaseInOut();   // without keys, the position follows a straight line, and the opacity half a wave
    float maxOverlayAlpha = 0.9f;
    std::string shaderProperty = "_ShimmerPos";           // goes from 0 to 1 in a pass
    bool playOnEnable = true, loop = true;

    void Play();
    void PlayOnce();
    void Stop();

    void OnEnable() override { if (playOnEnable) Play(); }
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    Routine Loop(bool once);
    Routine MoveBand();
    Routine DriveShader();
    void EnsureShimmerImage();
    RoutineHandle _routine;
    float _bandAlpha = -1;                                // the band's own; -1: not read yet
};
