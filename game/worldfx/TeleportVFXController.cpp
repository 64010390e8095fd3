#include "game/worldfx/TeleportVFXController.h"
#include "engine/draw/renderer.h"
#include "game/core/SoundEventSO.h"
#include "game/core/Tween.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"

void TeleportVFXController::TeleportTo(Vec3 targetWorldPos) {
    StopAllRoutines();
    Vec3 from = gameObject->Position();
    if (_figure) Restore();
    auto figure = GetComponentInChildren<Renderer>();
    if (!figure || !figure->Enabled()) return;

    _figure = figure;
    _originalMat = figure->material;
    _restPosition = gameObject->LocalPosition();
    if (dissolveMaterial) {
        if (!_runtimeMat) _runtimeMat = dissolveMaterial->Copy();
        figure->material = _runtimeMat;
    }
    StartRoutine(Teleport(from, targetWorldPos));
}

Routine TeleportVFXController::Teleport(Vec3 from, Vec3 to) {
    float time = dissolveMaterial ? dissolveTime : 0;
    PlayEffect(vfxTeleportOutPrefab.get(), from);
    PlaySfx(sfxOut.get());
    _leavesFrom = from;
    auto leave = [this](float part) { Dissolve(part); };
    co_await TweenSteps(time, leave, false);

    _leavesFrom.reset();
    Dissolve(1);
    if (!gameObject->Parent()) _restPosition = to;
    gameObject->SetLocalPosition(_restPosition);
    co_await Seconds{holdInvisible};

    PlayEffect(vfxTeleportInPrefab.get(), gameObject->Position());
    PlaySfx(sfxIn.get());
    auto arrive = [this](float part) { Dissolve(1 - part); };
    co_await TweenSteps(time, arrive, false);
    Restore();
}

void TeleportVFXController::Dissolve(float cutoff) {
    if (!_figure) return;
    _figure->SetEnabled(cutoff < 1);
    _figure->block.SetFloat("_Cutoff", Clamp01(cutoff));
    _figure->block.SetFloat("_EdgeWidth", edgeWidth);
    _figure->block.SetColor("_EdgeColor", edgeColor);
    if (noiseTex) _figure->block.SetTexture("_NoiseTex", noiseTex.get());
}

void TeleportVFXController::LateUpdate() { if (_leavesFrom) gameObject->SetPosition(*_leavesFrom); }

void TeleportVFXController::Restore() {
    _leavesFrom.reset();
    Dissolve(0);
    _figure->material = _originalMat;
    _figure = nullptr;
    gameObject->SetLocalPosition(_restPosition);
}

void TeleportVFXController::OnDestroy() { delete _runtimeMat.get(); }

COMPONENT(TeleportVFXController)
void TeleportVFXController::Describe(Fields& f) {
    FIELDS(vfxTeleportOutPrefab, vfxTeleportInPrefab, dissolveMaterial, edgeWidth, edgeColor, noiseTex, dissolveTime, holdInvisible, sfxOut, sfxIn);
}
