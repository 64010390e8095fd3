// The player of the real game on ground that a test lays out.
#pragma once
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/world.h"
#include "game/core/EventBus.h"
#include "game/player/PlayerController.h"
#include "game/run/GameplayManager.h"
#include "tests/game/setup.h"

constexpr float FeetToBody = 0.8f;

// A run in progress without a level, and the player of the real game standing at x 0 with its feet on y 0.
struct Track {
    GameplayManager* run;
    Ref<PlayerController> player;
    std::string told;                                     // the player's events, as words
    std::vector<EventToken> tokens;

    explicit Track(float feetY = 0) {
        UseGameAssets();
        run = (new GameObject("run"))->AddComponent<GameplayManager>();
        run->State = GameplayState::Playing;
        run->Lives = 3;
        player = Instantiate(Assets::Find<Template>("player"), {0, feetY + FeetToBody})->GetComponent<PlayerController>();
        auto tell = [this](Event<>& event, const char* what) { tokens.push_back(event.Listen([this, what] { told += what; })); };
        tell(player->OnJump, "jump ");
        tell(player->OnDoubleJump, "double ");
        tell(player->OnLand, "land ");
        tell(player->OnStartSlide, "slide ");
        tell(player->OnEndSlide, "up ");
        tell(player->OnDownDash, "drop ");
        tell(player->OnDashStarted, "dash ");
        tell(player->OnDashEnded, "dashed ");
    }
    ~Track() { World::Clear(); }

    static GameObject* Ground(float left, float right, float top = 0, const char* layer = "Ground") {
        auto* ground = new GameObject("ground");
        ground->layer = LayerIndex(layer);
        ground->SetPosition({(left + right) / 2, top - 1});
        ground->AddComponent<BoxCollider>()->size = {right - left, 2};
        return ground;
    }
    static BoxCollider* Deck(float left, float right, float top) {   // thin, and without sides
        auto deck = Ground(left, right, top, "Platform")->GetComponent<BoxCollider>();
        deck->size.y = 0.4f;
        deck->offset.y = 0.8f;
        deck->oneWay = true;
        return deck;
    }
    template <class Gesture> void Swipe() { EventBus::Instance().Publish(Gesture()); }
    float FeetY() const { return player->GetComponent<Body>()->Position().y - FeetToBody; }
    float X() const { return player->GetComponent<Body>()->Position().x; }
    bool Grounded() const { return player->IsGrounded(); }
};
