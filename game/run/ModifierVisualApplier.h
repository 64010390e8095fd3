// The visual effects of active modifiers: a big head, a giant pet, a swaying camera, earthquakes, darkness, a mirrored picture. It
// lives as long as the modifier manager, through all levels of a run.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include <memory>
#include <vector>

class GameplayModifierSO;
enum class GameplayModifierType : int;

// One kind of modifier. Without the object that it changes, it has no effect.
class IModifierVisualEffect : public Thing {
public:
    virtual GameplayModifierType TargetType() const = 0;
    virtual void Apply(const GameplayModifierSO& modifier) = 0;
    virtual void Revert() = 0;
    virtual void Update() {}                              // every frame, after everything has moved
};

class ModifierVisualApplier final : public Component {
public:
    static inline Ref<ModifierVisualApplier> Instance;

    void RegisterEffect(std::unique_ptr<IModifierVisualEffect> effect);   // the first one of its type counts
    void RefreshActiveEffects();                          // has to be called for a new player, pet or scene
    void RevertAll();

    ModifierVisualApplier();
    void Awake() override;
    void OnEnable() override;
    void Start() override { Listen(); }
    void LateUpdate() override;
    void OnDisable() override { _heard.Clear(); }
    void OnDestroy() override { RevertAll(); }

private:
    void Listen();
    void OnModifierAdded(GameplayModifierSO* modifier);
    void OnModifierRemoved(GameplayModifierSO* modifier);

    std::vector<std::unique_ptr<IModifierVisualEffect>> _registeredEffects;
    std::vector<IModifierVisualEffect*> _activeEffects;   // the effects that are shown, in the order in which they were applied
    Subscriptions _heard;
};
