// Predicts the player's movement along the visible road, and searches for moves that keep it unhurt.
#pragma once
#include "tests/playtest/road.h"
#include <unordered_set>

class ITutorial;
class PlayerPhysicsConfigSO;

enum class Move { None, Jump, Drop, Dash };

// The state of the player's movement, as far as it matters for the prediction.
struct Stance {
    float x = 0, y = 0, speedY = 0;                       // the position and the upward speed of the feet
    float rush = 0;                                       // units that dashes have added to the way of the road
    bool grounded = true, dropped = false;
    int airJumps = 1;
    float coyote = 0, slide = 0, dash = 0, dashCooldown = 0;
    float push = 0, pushSpeed = 0, gravity = 1;
    const Road::Surface* on = nullptr;                    // the platform under the feet. Without one, they are on the road
    float since = 0;                                      // when it stepped onto the platform, in seconds from now

    uint64_t Key(int step) const;                         // equal for states that hardly differ
};

// How the simulated player moves through the road it sees.
struct Caution {
    float margin = 0;                                     // units to keep from hazards and edges
    bool isHurried = false;                               // dashes wherever that is safe
    bool avoidsPickups = false;
    float doubt = 1;                                      // share of the extra room to leave where the prediction is inexact
    int stepsToSwipe = 3;                                 // until a swipe reaches the game, which depends on the phone
};

class Foresight {
public:
    static constexpr float StepTime = 0.02f;
    static constexpr int StepsPerMove = 5;                // from one decision to the next
    static constexpr float PushTime = 0.6f;               // seconds in which a push along the road fades

    Foresight(const Road& road, const PlayerPhysicsConfigSO& rules, Vec2 size, const Caution& caution);

    // The first move of a way to live through the horizon, doing as little as possible; false when there is none.
    bool Find(const Stance& body, Move& first) { return Live(body, 0, &first); }
    int furthest = 0;                                     // step that the best way reached
    Move best = Move::None;

    // What hurts a player who makes no move.
    struct Danger {
        std::vector<Stance> idle;                         // the player at each step until the danger
        const Road::Hazard* threat = nullptr;             // without a threat, the danger is a hole
        float met = 0;                                    // seconds from now until the hazard or the edge of the hole
    };
    bool FindDanger(const Stance& now, Danger& danger);   // returns false if there is no danger

    // The steps from now in which a single move avoids a danger.
    struct Window {
        Move move = Move::None;
        int from = 0, to = -1;
        int Width() const { return to - from + 1; }
    };
    // The latest such steps, at most `widest`. Only the move counts that needs no other for `simple` steps after it.
    Window FindWindow(const Danger& danger, Move move, int simple, int widest);

    // ---- to try out a sequence of moves, step by step ----
    bool Do(Stance& b, Move move) const;                  // returns false, without any effect, if the move isn't possible now
    bool Advance(Stance& b, int step);                    // returns false if the player is hurt or falls
    bool Survives(const Stance& b, int step) { _seen.clear(); return Live(b, step, nullptr); }   // with the best moves from that step on
private:
    bool Allowed(const Stance& b, Move move) const;
    bool Live(const Stance& from, int step, Move* first);
    bool IsLearned(const Stance& b, Move move) const;
    static void StandOn(Stance& b, const Road::Surface* surface, float time);
    static void Throw(Stance& b, Vec2 speed);
    Rect Room(const Stance& b, float time) const;         // what the player takes up on the road, and what it keeps free around it
    bool IsHurt(const Stance& b, const Rect& body, float time);

    const Road& _road;
    const PlayerPhysicsConfigSO& _rules;
    Vec2 _size;
    Caution _caution;
    float _gravity, _jumpForce;                           // a card may change these
    const ITutorial* _lessons;                            // until the tutorial has taught a move, it is locked
    bool _canJumpInAir, _canDash;                         // a card may forbid both
    Move _first = Move::None;
    const Road::Hazard* _hurtBy = nullptr;
    std::unordered_set<uint64_t> _seen;
};
