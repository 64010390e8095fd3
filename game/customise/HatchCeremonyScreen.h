// The animation in which an egg hatches: it waits for a tap, shakes, cracks, and its pet jumps out of the light. It changes nothing:
// the player owns the pet already.
#pragma once
#include "game/ui/AnimatedUIScreen.h"

class Button;
class EggDefinitionSO;
class EggVisualsSO;
class PetData;
class SkeletonGraphic;
class SoundEventSO;
class SpinePetViewUI;
class Text;

struct HatchCeremonyArgs {
    Ref<const EggDefinitionSO> Egg;
    Ref<const PetData> Pet;
    std::function<void()> OnComplete;                     // called once, however the ceremony ends
};

class HatchCeremonyScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void Update() override;
    void OnShow() override;
    void OnOpen(const ScreenArgs& args) override;
    void OnHide(const ScreenArgs& args) override;
    void Describe(Fields& f);
protected:
    void OnShowCompleted() override;
private:
    void SetUpEgg();
    void ShowInColorOfRarity();
    void OnCollectClicked();
    void Complete();
    template <class Part> void PopUp(const Ref<Part>& part);

    Routine HatchSequence();
    Routine PlayEggAnimation(std::string EggVisualsSO::*name, float fallbackDuration);
    Routine FallbackShake(float duration);
    Routine Flash(float from, float to);
    Routine RevealPet();

    Ref<RectTransform> stage, eggSpineContainer, petSpineContainer;
    Ref<Text> titleText, promptText, petNameText;
    Ref<Button> collectButton;
    Ref<CanvasGroup> flashOverlay;
    Ref<GameObject> eggLight, shakeEffect, revealEffect, confettiParticles;   // each is switched on at its moment
    std::vector<Ref<GameObject>> inColorOfRarity;         // these get the colour of the pet's rarity, including their children
    Ref<SoundEventSO> shakeSound, crackSound, revealSound;

    float shakePhaseDelay = 0.5f, flashDuration = 0.3f, revealDelay = 0.2f, petScaleRevealDuration = 0.4f;   // seconds of real time
    float fallbackShakeDuration = 1.2f, fallbackShakeIntensity = 15;   // seconds and degrees, for an egg without a shake animation
    float shakeZoom = 1.15f;                              // the scale of the stage when the egg breaks

    HatchCeremonyArgs _args;
    Ref<const EggVisualsSO> _eggLook;
    Ref<SkeletonGraphic> _eggSkeleton;
    Ref<SpinePetViewUI> _petView;
    bool _tapReady = false, _tapped = false;
};
