#include "game/menus/MenuCourier.h"
#include "engine/base/curve.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/skeleton/player.h"
#include "game/core/EventBus.h"
#include "game/core/PlayerEvents.h"
#include "game/core/Tween.h"
#include "game/core/calls.h"
#include "game/pet/PetView.h"
#include "game/player/SpineCharacterViewWorld.h"
#include "game/profile/CharacterData.h"
#include "game/profile/PetVisualsSO.h"
#include "game/profile/PlayerManager.h"

namespace {
constexpr float IdlePause = 0.05f;                        // seconds between two idle animations
constexpr float RoofWidth = 9, GlideTime = 0.4f;          // units, and seconds, like the slide of the menu's buttons
constexpr float Gusts = 0.6f;                             // a second
constexpr float Height = 2.5f;                            // units that the character and his companion take
}

COMPONENT(MenuCourier)
void MenuCourier::Describe(Fields& f) { FIELDS(characterView, companionPlace, runUp, speed, jumpSpeed, gravity, wind); }

void MenuCourier::Awake() {
    Instance = this;
    _roofPlace = gameObject->Parent()->LocalPosition();
    EventBus::Instance().Subscribe(_heard, this, &MenuCourier::OnCharacterChanged);
    EventBus::Instance().Subscribe(_heard, this, &MenuCourier::OnSkinChanged);
    EventBus::Instance().Subscribe(_heard, this, &MenuCourier::OnPetChanged);
    EventBus::Instance().Subscribe(_heard, this, &MenuCourier::OnEggChanged);
}

void MenuCourier::ShowRoof(bool shown) {
    gameObject->Parent()->SetActive(shown);
    if (shown) StartRoutine(GlideIn());
}

Routine MenuCourier::GlideIn() {
    auto place = [this](float part) { gameObject->Parent()->SetLocalPosition(_roofPlace + Vec3{-RoofWidth * std::pow(1 - part, 3.f), 0, 0}); };
    place(0);
    co_await TweenSteps(GlideTime, place);
}

void MenuCourier::Appear() {
    auto* player = PlayerManager::Instance.get();
    const CharacterData* character = player ? player->GetSelectedCharacterData() : nullptr;
    if (!character || !characterView || !gameObject->ActiveInHierarchy()) return;
    if (_onGone) return;                                  // don't interrupt the jump: a run waits for its end
    CharacterAssetLoader::Load(character);
    if (!_view) _view = Instantiate(characterView.get(), gameObject)->GetComponent<SpineCharacterViewWorld>();
    _view->Initialize(character);
    _view->SetSkin(player->SelectedCharacterSkin());
    _view->PlayIdle();
    _view->StartIdleCycle(IdlePause, IdlePause, false);
    BringCompanion();
    StopRoutine(_blowing);
    _blowing = StartRoutine(Blow());
}

void MenuCourier::BringCompanion() {
    if (_companion) Destroy(_companion.get());
    auto& player = *PlayerManager::Instance;
    const EggDefinitionSO* egg = player.FindEggDefinition(player.SelectedEggId());
    const EggVisualsSO* shell = egg ? egg->LoadVisuals() : nullptr;
    PetData* pet = player.GetSelectedPetData();
    if (!pet && !shell) return;

    _companion = new GameObject("Companion", gameObject);
    _companion->SetLocalPosition(companionPlace);
    if (pet) {
        _pet = _companion->AddComponent<PetView>();
        _pet->Init(pet);
        _pet->SetSkin(player.SelectedPetSkin());
        _pet->PlayIdle();
    } else {
        _egg = _companion->AddComponent<SkeletonRenderer>();
        _egg->sortingLayer = "Player";
        _egg->data = shell->skeletonData;
        _egg->skins = shell->spineSkinOverrides;
        _egg->animation = shell->idleAnimation;
        _egg->Rebuild();
    }
}

Routine MenuCourier::Blow() {
    std::vector<SkeletonRenderer*> found;
    gameObject->GetComponentsInChildren(found);
    const std::vector<Ref<SkeletonRenderer>> blown(found.begin(), found.end());
    for (;; co_await NextFrame()) {
        const float gust = -wind * (0.5f + Noise(float(Time::unscaledTime) * Gusts, 0));
        for (auto& figure : blown) if (figure) figure->wind = {gust, 0};
    }
}

// ---- into a run ----

void MenuCourier::JumpOff(std::function<void()> onGone) {
    if (!_view || !gameObject->ActiveInHierarchy()) return onGone();   // hidden: no animation
    if (_onGone) return;                                  // it jumps already
    _onGone = std::move(onGone);
    StartRoutine(RunAndJump());
}

bool MenuCourier::IsSeen() const {
    const Camera* camera = Camera::Main();
    return camera && camera->WorldToViewport(gameObject->Position() + Vec3{0, Height, 0}).y > 0;
}

Routine MenuCourier::RunAndJump() {
    const Vec3 start = gameObject->LocalPosition();
    Vec3 place = start;
    _view->StopIdleCycle();                               // also lets him run
    if (_pet) _pet->PlayRun();
    if (_egg) _egg->state.Play(0, "roll", true);
    for (; place.x < start.x + runUp; co_await NextFrame()) {
        place.x += speed * Time::unscaledDeltaTime;
        gameObject->SetLocalPosition(place);
    }

    PlaySfx("jump");
    _view->SetIsGrounded(true);
    _view->PlayJumpStart();
    if (_pet) _pet->PlayJump();
    for (float rise = jumpSpeed; IsSeen(); co_await NextFrame()) {   // the picture of the scene is captured afterwards
        const float step = Time::unscaledDeltaTime;
        place += Vec3{speed, rise, 0} * step;
        rise -= gravity * step;
        gameObject->SetLocalPosition(place);
        _view->SetYVelocity(rise);
    }
    std::exchange(_onGone, nullptr)();
}
