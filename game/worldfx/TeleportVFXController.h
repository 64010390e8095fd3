// Dissolves a figure where it was and lets it appear at its new place. The figure is the first renderer on this object or
// below it.
#pragma once
#include "engine/scene/object.h"
#include <optional>

class Material;
class Renderer;
class SoundEventSO;
class Texture;

class TeleportVFXController final : public Component {
public:
    Ref<Template> vfxTeleportOutPrefab, vfxTeleportInPrefab;
    Ref<Material> dissolveMaterial;                       // none: the figure disappears and reappears at once
    float edgeWidth = 0.15f;
    Color edgeColor{0.2f, 1, 1, 1};
    Ref<Texture> noiseTex;                                // none: the shader's own grain
    float dissolveTime = 0.25f, holdInvisible = 0.05f;    // seconds: to dissolve or to appear, and between the two
    Ref<SoundEventSO> sfxOut, sfxIn;

    // Call it before the parent moves the figure: until it has dissolved, it is shown at the old place. Without a parent, this component
    // moves it. A hidden figure stays hidden.
    void TeleportTo(Vec3 targetWorldPos);

    void LateUpdate() override;                           // after the parent has moved in this frame
    void OnDisable() override { StopAllRoutines(); if (_figure) Restore(); }
    void OnDestroy() override;
    void Describe(Fields& f);
private:
    Routine Teleport(Vec3 from, Vec3 to);
    void Dissolve(float cutoff);
    void Restore();                                       // shows the figure fully, with its usual material and place

    Ref<Renderer> _figure;                                // the renderer of the figure, while it teleports
    Ref<Material> _runtimeMat, _originalMat;
    std::optional<Vec3> _leavesFrom;                      // its old place, until it has dissolved
    Vec3 _restPosition;                                   // its local position in the parent
};
