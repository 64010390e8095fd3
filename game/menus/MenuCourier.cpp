#include "game/menus/MenuCourier.h"
#include "engine/base/curve.h"
#include "engine/base/time.h"
#include "engine/skeleton/player.h"
#include "game/core/EventBus.h"
#include "game/core/PlayerEvents.h"
#include "game/core/calls.h"
#include "game/player/SpineCharacterViewWorld.h"
#include "game/profile/CharacterData.h"
#include "game/profile/PlayerManager.h"

namespace {
constexpr float IdlePause = 0.05f;                        // seconds: one idle follows the other
constexpr float Gusts = 0.6f;                             // a second
constexpr float OutOfView = -3.3f;                        // that far below the roof. A picture of the scene is kept from there on
}

COMPONENT(MenuCourier)
void MenuCourier::Describe(Fields& f) { FIELDS(characterView, runUp, speed, jumpSpeed, gravity, wind); }

void MenuCourier::Awake() {
    Instance = this;
    EventBus::Instance().Subscribe(_heard, this, &MenuCourier::OnCharacterChanged);
    EventBus::Instance().Subscribe(_heard, this, &MenuCourier::OnSkinChanged);
}

void MenuCourier::ShowRoof(bool shown) { gameObject->Parent()->SetActive(shown); }

void MenuCourier::Appear() {
    auto* player = PlayerManager::Instance.get();
    const CharacterData* character = player ? player->GetSelectedCharacterData() : nullptr;
    if (!character || !characterView || !gameObject->ActiveInHierarchy()) return;
    CharacterAssetLoader::Load(character);
    if (!_view) _view = Instantiate(characterView.get(), gameObject)->GetComponent<SpineCharacterViewWorld>();
    _view->Initialize(character);
    _view->SetSkin(player->SelectedCharacterSkin());
    _view->PlayIdle();
    _view->StartIdleCycle(IdlePause, IdlePause, false);
    StopAllRoutines();
    StartRoutine(Blow());
}

Routine MenuCourier::Blow() {
    auto skeleton = _view->GetComponentInChildren<SkeletonRenderer>();
    for (Ref<SkeletonRenderer> blown = skeleton; blown;) {
        blown->wind = {-wind * (0.5f + Noise(float(Time::unscaledTime) * Gusts, 0)), 0};
        co_await NextFrame();
    }
}

// ---- into a run ----

void MenuCourier::JumpOff(std::function<void()> onGone) {
    if (!_view) return onGone();
    if (_onGone) return;                                  // it jumps already
    _onGone = std::move(onGone);
    StartRoutine(RunAndJump());
}

Routine MenuCourier::RunAndJump() {
    const Vec3 start = gameObject->LocalPosition();
    Vec3 place = start;
    _view->StopIdleCycle();                               // and runs
    for (; place.x < start.x + runUp; co_await NextFrame()) {
        place.x += speed * Time::unscaledDeltaTime;
        gameObject->SetLocalPosition(place);
    }

    PlaySfx("jump");
    _view->SetIsGrounded(true);
    _view->PlayJumpStart();
    for (float rise = jumpSpeed; place.y > start.y + OutOfView; co_await NextFrame()) {
        const float step = Time::unscaledDeltaTime;
        place += Vec3{speed, rise, 0} * step;
        rise -= gravity * step;
        gameObject->SetLocalPosition(place);
        _view->SetYVelocity(rise);
    }
    std::exchange(_onGone, nullptr)();
}
