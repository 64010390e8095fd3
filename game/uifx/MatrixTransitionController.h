// Covers every scene change with a picture of the screen that comes off in blocks: the old scene's in front of the loading screen, then
// the loading screen's in front of the new scene. After a quick load, the old scene's uncovers the new scene directly. The first
// picture after the start fades instead, as it looks much like the loading screen.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class Canvas;
class RawImage;
class Texture;

// In which order the blocks go: falling in columns, in islands, row by row, or as a wave from the left, like the collapse.
ENUM(TransitionVariant, MatrixRain, GlyphDissolve, ScanlineGlitch, BinaryFlood);

class MatrixTransitionController final : public Component {
public:
    static constexpr float Patience = 0.3f;               // seconds before the loading screen appears: most loads take less
    static inline Ref<MatrixTransitionController> Instance;
    bool cycleVariants = true;                            // each change in another way; off: always the forced one
    TransitionVariant forcedVariant = TransitionVariant::MatrixRain;
    float revealDuration = 0.6f;
    float enterRampDuration = 0.4f;                       // part of the load after which the old picture is gone
    bool verbose = false;                                 // when on, each transition is logged

    bool IsActive() const;                                // covers anything now

    void Awake() override;
    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);
private:
    void HandleLoadStarted();
    void HandleLoadProgress(float progress) { _progress = progress; }
    void HandleAboutToActivate();
    void HandleLoadCompleted();
    void HandleLoadCancelled();
    void CaptureScreenshot();
    void HideOverlayImmediate();
    Routine RevealPhase();

    Ref<Canvas> overlayCanvas;
    Ref<RawImage> overlayImage;
    Ref<Texture> _screenshot;
    int _variantIndex = 0;
    float _progress = 0, _entered = 0;                    // _progress: that of the load. _entered: how much of the old picture has gone
    RoutineHandle _reveal;
};
