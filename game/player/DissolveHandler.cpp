#include "game/player/DissolveHandler.h"
#include "engine/skeleton/player.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"

namespace {
constexpr float LeastAmount = 0.001f;                     // less counts as all there
constexpr float EdgeFrom = 0.01f, EdgeTo = 0.99f;
constexpr float ShortestDissolve = 0.0001f;
}

ASSET(DissolveConfigSO)
void DissolveConfigSO::Describe(Fields& f) {
    FIELDS(dissolveInDuration, dissolveOutDuration, dissolveCurve, edgeWidth, edgeColor, edgeEmission, dissolveScale,
           useDirectionalDissolve, dissolveDirection, directionalBias);
}

DissolveHandler::DissolveHandler(const DissolveConfigSO* config) {
    static const auto* usual = Assets::Create<DissolveConfigSO>("usual dissolve");
    _config = config ? config : usual;
}

void DissolveHandler::Initialize(const PlayerVfxContext& context) {
    _context = context;
    GameObject* root = context.View ? context.View->GetTransform() : context.VfxParent.get();
    if (!root) return Logger::LogWarning("[DissolveHandler] FindMaterial: No viewRoot found!", Tags::Vfx);
    _skeleton = root->GetComponentInChildren<SkeletonRenderer>(true);
    if (!_skeleton) return;
    _material = _skeleton->OwnMaterial();
    _material->SetKeyword("_DISSOLVE_DIRECTIONAL", _config->useDirectionalDissolve);
    ShaderValues& values = _skeleton->block;
    values.SetFloat("_EdgeEmission", _config->edgeEmission);
    values.SetFloat("_DissolveScale", _config->dissolveScale);
    values.SetVector("_DissolveDirection", _config->dissolveDirection);
    values.SetFloat("_DirectionalBias", _config->directionalBias);
}

void DissolveHandler::Cleanup() {
    _context.Stop(_routine);
    SetAmount(0);
    _skeleton = nullptr;
}

void DissolveHandler::SetAmount(float amount) {
    if (!_skeleton) return;
    amount = Clamp01(amount);
    ShaderValues& values = _skeleton->block;
    values.SetFloat("_DissolveAmount", amount);
    values.SetFloat("_EdgeWidth", amount > EdgeFrom && amount < EdgeTo ? _config->edgeWidth : 0);
    values.SetColor("_EdgeColor", _config->edgeColor);    // a teleport leaves another one
    values.SetVector("_DissolveOrigin", _skeleton->gameObject->Position());
    _material->SetKeyword("_DISSOLVE_ON", amount > LeastAmount);
}

GameObject* DissolveHandler::GetOrigin() const { return _skeleton ? _skeleton->gameObject : nullptr; }

void DissolveHandler::DissolveIn(float duration) { Start(duration > 0 ? duration : _config->dissolveInDuration, 1, 0); }
void DissolveHandler::DissolveOut(float duration) { Start(duration > 0 ? duration : _config->dissolveOutDuration, 0, 1); }

void DissolveHandler::Start(float duration, float from, float to) {
    if (!_skeleton || !_context.CoroutineRunner) return;
    _context.Stop(_routine);
    _routine = _context.CoroutineRunner->StartRoutine(Animate(std::max(duration, ShortestDissolve), from, to));
}

Routine DissolveHandler::Animate(float duration, float from, float to) {
    auto step = [=, this](float part) { SetAmount(Lerp(from, to, Along(_config->dissolveCurve, Clamp01(part)))); };
    co_await TweenSteps(duration, step, false);
    SetAmount(to);
}
