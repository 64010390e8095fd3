#include "game/pet/PetPlayerBinding.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"

COMPONENT(PetPlayerBinding)
void PetPlayerBinding::Describe(Fields& f) { FIELDS(autoBindToPlayer, useEventBinding); }

void PetPlayerBinding::OnEnable() {
    IRun* run = IRun::Current();
    if (autoBindToPlayer && !_boundPlayer && run) BindTo(run->GetPlayer());
}

void PetPlayerBinding::SetCallbacks(std::function<void()> onJump, std::function<void()> onLand) {
    _onJump = std::move(onJump);
    _onLand = std::move(onLand);
}

void PetPlayerBinding::SetUseEventBinding(bool value) {
    useEventBinding = value;
    if (auto* player = _boundPlayer.get()) {
        Unbind();
        BindTo(player);
    }
}

void PetPlayerBinding::BindTo(IPlayerController* player) {
    if (!player || _boundPlayer == player) return;
    Unbind();
    _boundPlayer = player;
    if (!useEventBinding) return;
    _heard.Add(player->OnJump, this, &PetPlayerBinding::HandleJump);
    _heard.Add(player->OnLand, this, &PetPlayerBinding::HandleLand);
}

void PetPlayerBinding::Unbind() {
    _heard.Clear();
    _boundPlayer = nullptr;
}
