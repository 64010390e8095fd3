#include "game/uifx/CurrencyFX.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "game/core/ICameraService.h"
#include "game/core/SceneLoader.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/ui/UIManager.h"
#include "game/uifx/CurrencyRewardSequence.h"

static constexpr float InFront = 0.5f;                    // units from the camera at which a source behind it is projected

static constexpr size_t UsualFlights = 12;                // created with the first one: coins lie in rows, so several fly at once

COMPONENT(CurrencyFX)
void CurrencyFX::Describe(Fields& f) { FIELDS(coinSpriteOverride, rewardConfig); }

void CurrencyFX::Awake() {
    if (Instance && Instance != this) return Destroy(this);   // its object may have other tasks
    BecomeInstance(this);
    _worthChange = GameplayModifierManager::OnCoinWorthChanging.Listen(SettleAll);
    if (SceneLoader::Instance) _sceneChange = SceneLoader::Instance->OnSceneAboutToActivate.Listen(SettleAll);
}

CurrencyFX* CurrencyFX::EnsureInstance() {
    if (!Instance) (new GameObject("CurrencyFX"))->AddComponent<CurrencyFX>();
    return Instance.get();
}

RectTransform* CurrencyFX::ResolveCoinsTarget() { return UIManager::Instance ? UIManager::Instance->GetCoinsTargetRect() : nullptr; }

void CurrencyFX::PlayCoins(RectTransform* source, RectTransform* target, int amount, Sprite* sprite, CurrencyRewardSequenceConfigSO* config,
                           std::function<void()> onComplete) {
    if (source && target && amount > 0) return EnsureInstance()->Fly(source->ScreenPoint(), target, amount, sprite, config, std::move(onComplete));
    if (onComplete) onComplete();
}

static Vec2 SeenAt(Vec3 world, const Camera& eye) {
    Vec3 screen = eye.SeenAt(world), from = eye.gameObject->Position();
    return (screen.z >= 0 ? screen : eye.SeenAt(from + Normalized(world - from) * InFront)).xy();
}

void CurrencyFX::PlayCoinsFromWorld(Vec3 worldPos, int amount, Sprite* sprite, CurrencyRewardSequenceConfigSO* config, Camera* eye,
                                    std::function<void()> onComplete) {
    RectTransform* target = ResolveCoinsTarget();
    auto* cameras = ServiceLocator::Get<ICameraService>();
    if (!eye && cameras) eye = cameras->GameplayCam();
    if (!eye) eye = Camera::Main();
    if (target && eye && amount > 0) return EnsureInstance()->Fly(SeenAt(worldPos, *eye), target, amount, sprite, config, std::move(onComplete));
    if (onComplete) onComplete();
}

void CurrencyFX::Fly(Vec2 sourceOnScreen, RectTransform* target, int amount, Sprite* sprite, CurrencyRewardSequenceConfigSO* config,
                     std::function<void()> onComplete) {
    if (!sprite) sprite = coinSpriteOverride.get();
    if (!config) config = rewardConfig.get();
    if (!config) config = Assets::Find<CurrencyRewardSequenceConfigSO>("CurrencyRewardSequenceConfig");
    Canvas* canvas = target->GetCanvas();
    if (config && canvas && canvas->gameObject->ActiveInHierarchy()) return IdleFlight(*canvas)->Play(sourceOnScreen, target, amount, sprite, config, std::move(onComplete));
    if (onComplete) onComplete();
}

CurrencyRewardSequence* CurrencyFX::IdleFlight(Canvas& canvas) {
    std::erase_if(_flights, [](auto& f) { return !f; });
    for (auto& flight : _flights) {
        if (flight->gameObject->ActiveSelf() || flight->gameObject->Parent() != canvas.gameObject) continue;
        flight->gameObject->SetSiblingIndex(-1);          // above all screens
        flight->gameObject->SetActive(true);
        return flight.get();
    }
    do {
        _flights.push_back((new GameObject("CurrencyRewardSequence", canvas.gameObject))->AddComponent<CurrencyRewardSequence>());
        _flights.back()->gameObject->SetActive(_flights.size() >= UsualFlights);
    } while (_flights.size() < UsualFlights);
    return _flights.back().get();
}

void CurrencyFX::SettleAll() {
    if (!Instance) return;
    for (size_t i = 0; i < Instance->_flights.size(); i++)    // callbacks may start other flights
        if (auto flight = Instance->_flights[i]) flight->Settle();
}
