// Dissolves a figure where it was and lets it appear where it is put. The figure is the first picture on this object or
// below it.
#pragma once
#include "engine/scene/object.h"

class Material;
class Renderer;
class SoundEventSO;
class Texture;

class TeleportVFXController final : public Component {
public:
    Ref<Template> vfxTeleportOutPrefab, vfxTeleportInPrefab;
    Ref<Material> dissolveMaterial;                       // none: the figure is gone and back at once
    float edgeWidth = 0.15f;
    Color edgeColor{0.2f, 1, 1, 1};
    Ref<Texture> noiseTex;                                // none: the shader's own grain
    float dissolveTime = 0.25f, holdInvisible = 0.05f;    // seconds, of each way and between them
    Ref<SoundEventSO> sfxOut, sfxIn;

    // Tell it before whoever carries the figure moves: until it has dissolved it is shown where it was. One that nobody
    // carries moves by itself. A figure that is hidden just stays so.
    void TeleportTo(Vec3 targetWorldPos);

    void OnDisable() override { if (_figure) Restore(); }
    void OnDestroy() override;
    void Describe(Fields& f);
private:
    Routine Teleport(Vec3 from, Vec3 to);
    void Dissolve(float cutoff);
    void Restore();                                       // all there, in its usual material and place

    Ref<Renderer> _figure;                                // while it teleports
    Ref<Material> _runtimeMat, _originalMat;
    Vec3 _restPosition;                                   // where it is carried
};
