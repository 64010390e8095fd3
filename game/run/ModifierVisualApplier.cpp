#include "game/run/ModifierVisualApplier.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/draw/light.h"
#include "engine/scene/object.h"
#include "engine/skeleton/player.h"
#include "game/camera/CameraManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/Note.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/pet/PetFollower.h"
#include <algorithm>

COMPONENT(ModifierVisualApplier)

// ---- the effects ----

namespace {
constexpr float WholeTurn = 2 * Pi;

IPlayerController* Player() { return IRun::Current() ? IRun::Current()->GetPlayer() : nullptr; }
float RuntimeValue(const GameplayModifierSO& modifier) {
    auto* manager = GameplayModifierManager::Instance.get();
    return manager ? manager->GetRuntimeValue(&modifier) : modifier.value;
}

class BigHeadEffect final : public IModifierVisualEffect {
public:
    GameplayModifierType TargetType() const override { return GameplayModifierType::BigHead; }
    void Apply(const GameplayModifierSO& modifier) override {
        _scale = RuntimeValue(modifier);
        _skeleton = Player() ? Player()->FindComponentInChildren<SkeletonPlayer>(true) : nullptr;
        if (!Head()) return Logger::LogWarning("[BigHeadEffect] Bone 'head' not found on player skeleton.", Tags::Player);
        _heard.Add(_skeleton->OnPosed, this, &BigHeadEffect::Swell);
    }
    void Revert() override {
        _heard.Clear();
        if (Bone* head = Head()) head->scale = {1, 1};
        _skeleton = nullptr;
    }
private:
    Bone* Head() const { return _skeleton ? _skeleton->skeleton.FindBone("head") : nullptr; }
    void Swell() { if (Bone* head = Head()) head->scale = {_scale, _scale}; }   // after the animations, which may move it too

    Ref<SkeletonPlayer> _skeleton;
    Subscriptions _heard;
    float _scale = 1;
};

class GiantPetEffect final : public IModifierVisualEffect {
public:
    GameplayModifierType TargetType() const override { return GameplayModifierType::GiantPet; }
    void Apply(const GameplayModifierSO& modifier) override {
        _pet = FindWithTag("Pet");
        if (!_pet) return Logger::LogWarning("[GiantPetEffect] No PetView found in scene.", Tags::Player);
        _originalScale = _pet->LocalScale();
        _pet->SetLocalScale(_originalScale * RuntimeValue(modifier));
        _follower = _pet->GetComponentInParent<PetFollower>();
        if (!_follower) return;
        _originalOffset = _follower->FollowOffset();
        constexpr float Reach = 1.1f;                     // units that a pet takes up before its middle, with some air
        _follower->SetOffset(_originalOffset.x - Reach * (RuntimeValue(modifier) - 1), _originalOffset.y);   // or it would hide the player
    }
    void Revert() override {
        if (_pet) _pet->SetLocalScale(_originalScale);
        if (_follower) _follower->SetOffset(_originalOffset.x, _originalOffset.y);
        _pet = nullptr;
        _follower = nullptr;
    }
private:
    Ref<GameObject> _pet;
    Ref<PetFollower> _follower;
    Vec3 _originalScale, _originalOffset;
};

class DrunkCameraEffect final : public IModifierVisualEffect {
public:
    GameplayModifierType TargetType() const override { return GameplayModifierType::DrunkCamera; }
    void Apply(const GameplayModifierSO& modifier) override {
        _time = 0;
        _strength = modifier.value > 0 ? modifier.value : 1;
    }
    void Revert() override { Sway({}, 0); }
    void Update() override {
        constexpr Vec2 Reach{0.15f, 0.08f}, Frequency{1.3f, 1.7f};   // units, times a second
        constexpr float Roll = 1.5f, RollFrequency = 0.9f;           // degrees
        _time += Time::deltaTime;
        auto wave = [&](float reach, float frequency) { return _strength * reach * std::sin(WholeTurn * frequency * _time); };
        Sway({wave(Reach.x, Frequency.x), wave(Reach.y, Frequency.y)}, wave(Roll, RollFrequency));
    }
private:
    static void Sway(Vec2 offset, float roll) { if (CameraManager::Instance) CameraManager::Instance->SetSway(offset, roll); }
    float _time = 0, _strength = 1;
};

class RandomScreenShakeEffect final : public IModifierVisualEffect {
public:
    GameplayModifierType TargetType() const override { return GameplayModifierType::RandomScreenShake; }
    void Apply(const GameplayModifierSO& modifier) override {
        _intensity = modifier.value > 0 ? modifier.value : 1;
        PlanNext();
    }
    void Revert() override {}                             // a shake in progress ends by itself
    void Update() override {
        constexpr float Duration = 3.5f, Frequency = 20;
        if (Time::time < _nextShakeTime) return;
        ShakeCamera(ShakeChannel::General, _intensity, Duration, Frequency);
        PlanNext();
    }
private:
    void PlanNext() { _nextShakeTime = Time::time + Random::Range(5.f, 10.f); }
    double _nextShakeTime = 0;                            // game time
    float _intensity = 1;
};

// The world is dark but for a lamp that the player carries. A level with a night of its own has its own lights, and stays as it is.
class DarkModeEffect final : public IModifierVisualEffect {
public:
    GameplayModifierType TargetType() const override { return GameplayModifierType::DarkMode; }
    void Apply(const GameplayModifierSO& modifier) override {
        constexpr float Ambient = 0.05f, Radius = 5, FullShare = 0.4f;   // FullShare: the part of the radius in which the lamp is brightest
        constexpr Color Lamp{0.9f, 0.95f, 1, 1};
        Revert();
        Light* daylight = nullptr;
        for (Light* light : FindAll<Light>()) {
            if (light->lightType != LightType::Global) continue;
            if (light->intensity <= Ambient) return;      // a night
            if (!daylight) daylight = light;
        }
        _globalLight = daylight;
        if (daylight) _originalIntensity = std::exchange(daylight->intensity, Ambient);
        if (!Player()) return;
        _spotlight = new GameObject("[Modifier] DarkMode Spotlight", Player()->SceneObject());
        _spotlight->SetLocalPosition({});
        Light* lamp = _spotlight->AddComponent<Light>();
        lamp->outerRadius = Radius * (modifier.value > 0 ? modifier.value : 1);
        lamp->innerRadius = FullShare * lamp->outerRadius;
        lamp->color = Lamp;
    }
    void Revert() override {
        if (_globalLight) _globalLight->intensity = _originalIntensity;
        _globalLight = nullptr;
        if (_spotlight) Destroy(_spotlight.get());
    }
private:
    Ref<Light> _globalLight;
    Ref<GameObject> _spotlight;
    float _originalIntensity = 1;
};

class MirrorModeEffect final : public IModifierVisualEffect {
public:
    GameplayModifierType TargetType() const override { return GameplayModifierType::MirrorMode; }
    void Apply(const GameplayModifierSO&) override {
        _camera = Camera::Main();
        if (_camera) _camera->mirrored = true;
    }
    void Revert() override { if (_camera) _camera->mirrored = false; }
private:
    Ref<Camera> _camera;
};
}

// ---- applying them ----

ModifierVisualApplier::ModifierVisualApplier() {
    RegisterEffect(std::make_unique<BigHeadEffect>());
    RegisterEffect(std::make_unique<GiantPetEffect>());
    RegisterEffect(std::make_unique<DrunkCameraEffect>());
    RegisterEffect(std::make_unique<RandomScreenShakeEffect>());
    RegisterEffect(std::make_unique<DarkModeEffect>());
    RegisterEffect(std::make_unique<MirrorModeEffect>());
}

void ModifierVisualApplier::RegisterEffect(std::unique_ptr<IModifierVisualEffect> effect) {
    if (!effect) return;
    for (auto& known : _registeredEffects) if (known->TargetType() == effect->TargetType()) return;
    _registeredEffects.push_back(std::move(effect));
}

void ModifierVisualApplier::Awake() {
    if (Instance) Destroy(this);                          // two would apply each effect twice
    else Instance = this;
}

void ModifierVisualApplier::OnEnable() { if (Instance == this) Listen(); }

// The manager may be created after it.
void ModifierVisualApplier::Listen() {
    auto* modifiers = GameplayModifierManager::Instance.get();
    if (!modifiers) return;
    _heard.Clear();
    _heard.Add(modifiers->OnModifierAdded, this, &ModifierVisualApplier::OnModifierAdded);
    _heard.Add(modifiers->OnModifierRemoved, this, &ModifierVisualApplier::OnModifierRemoved);
}

void ModifierVisualApplier::LateUpdate() { for (auto* effect : _activeEffects) effect->Update(); }

void ModifierVisualApplier::OnModifierAdded(GameplayModifierSO* modifier) {
    if (!modifier) return;
    for (auto& effect : _registeredEffects) {
        if (effect->TargetType() != modifier->type || std::ranges::count(_activeEffects, effect.get())) continue;
        _activeEffects.push_back(effect.get());
        effect->Apply(*modifier);
        Note(Tags::Player, "[ModifierVisualApplier] Applied: {0}", EnumName(modifier->type));
    }
}

void ModifierVisualApplier::OnModifierRemoved(GameplayModifierSO* modifier) {
    auto of = [&](auto* effect) { return modifier && effect->TargetType() == modifier->type; };
    auto found = std::ranges::find_if(_activeEffects, of);
    if (found == _activeEffects.end()) return;
    (*found)->Revert();
    _activeEffects.erase(found);
    Note(Tags::Player, "[ModifierVisualApplier] Reverted: {0}", EnumName(modifier->type));
    auto* modifiers = GameplayModifierManager::Instance.get();
    if (modifiers) OnModifierAdded(modifiers->GetModifier(modifier->type));   // another one of its type may still be active
}

void ModifierVisualApplier::RefreshActiveEffects() {
    auto* modifiers = GameplayModifierManager::Instance.get();
    if (!modifiers) return;
    RevertAll();
    for (auto* modifier : modifiers->ActiveModifiers()) OnModifierAdded(modifier);
}

void ModifierVisualApplier::RevertAll() {
    for (; !_activeEffects.empty(); _activeEffects.pop_back()) _activeEffects.back()->Revert();
}
