// Covers every scene change with a fade or a shader effect above all other canvases, and blocks touches meanwhile.
// It needs no picture of the old scene, unlike MatrixTransitionController, which is the one that the game uses.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class Canvas;
class CanvasGroup;
class Image;
class RawImage;
class Texture;

ENUM(TransitionStyle, Fade, NeonGlitch, RGBSplit, PixelDissolve);

class ScreenTransitionController final : public Component {
public:
    static inline Ref<ScreenTransitionController> Instance;
    TransitionStyle style = TransitionStyle::Fade;
    float fadeOutDuration = 0.35f, fadeInDuration = 0.35f;   // until the old scene is covered, and the new one uncovered
    Curve fadeCurve = Curve::EaseInOut();
    Color overlayColor{0, 0, 0, 0.95f};
    float glitchMaxIntensity = 1;
    Color glitchNeonColor{0, 1, 0.65f, 1};
    float glitchTimeScale = 1;
    float rgbSplitMaxIntensity = 1;
    Color rgbSplitColor{1, 0.3f, 0.6f, 1};
    Ref<Texture> pixelDissolveNoise;                      // none: the blocks go in random order
    Color pixelDissolveEdgeColor{0.9f, 0.4f, 1, 1};

    void Show();                                          // covers nothing yet, but blocks touches
    void Hide();

    void Awake() override;
    void Start() override;
    void Update() override;
    void Describe(Fields& f);
private:
    void OnSceneLoadStarted();
    void OnSceneAboutToActivate();
    void OnSceneLoadCompleted() { Uncover(fadeInDuration); }
    void OnSceneLoadCancelled();
    void OnSceneLoadError(const std::string&) { OnSceneLoadCancelled(); }
    void Uncover(float duration);
    void Move(float from, float to, float duration, bool thenHide);
    Routine Cover(float from, float to, float duration, bool thenHide);   // with 0, all is seen, and with 1, nothing
    void SetCover(float amount);
    void SwitchLayer(bool on);
    RawImage* Layer() const;                              // the layer of the style; nullptr for the fade

    Ref<Canvas> overlayCanvas;
    Ref<Image> overlay;
    Ref<CanvasGroup> overlayGroup;
    Ref<RawImage> glitchOverlay, rgbSplitOverlay, pixelDissolveOverlay;
    bool _visible = false;
    RoutineHandle _moving;
};
