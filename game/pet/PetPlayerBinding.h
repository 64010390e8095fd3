// Passes the player's jumps and landings to a pet at once; PetFollower's events come only when the pet gets there.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class IPlayerController;

class PetPlayerBinding final : public Component {
public:
    void SetCallbacks(std::function<void()> onJump, std::function<void()> onLand);
    void SetUseEventBinding(bool value);                  // when off, the pet stays bound, but gets no events
    void BindTo(IPlayerController* player);
    void Unbind();
    IPlayerController* BoundPlayer() const { return _boundPlayer.get(); }
    bool IsBound() const { return bool(_boundPlayer); }

    void OnEnable() override;
    void OnDisable() override { Unbind(); }
    void Describe(Fields& f);
private:
    void HandleJump() { if (_onJump) _onJump(); }
    void HandleLand() { if (_onLand) _onLand(); }

    bool autoBindToPlayer = true;                         // binds it to the run's player
    bool useEventBinding = false;
    Ref<IPlayerController> _boundPlayer;
    std::function<void()> _onJump, _onLand;
    Subscriptions _heard;
};
