#include "tests/playtest/hacker.h"
#include "engine/base/time.h"
#include "game/microgames/MicroGameManager.h"
#include "game/tutorial/SpineHandTutorialAnimator.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/values.h"

constexpr double SecondsToSee = IMicroGame::TimeToSee + 0.05;   // which hack has opened
constexpr float SecondsToThink = 0.2f;                    // between two moves
constexpr float LongestMoment = 0.75f;                    // seconds. What is right for longer isn't urgent; the slowest marker takes less

bool Hacker::Step(Finger& finger, double seconds) {
    using Sign = MicroGamePicture::Sign;
    const float frame = std::min(float(seconds), Time::maxDeltaTime);   // while the phone hangs, the game waits
    const IMicroGame* game = MicroGameManager::Instance ? MicroGameManager::Instance->Active() : nullptr;
    if (!game) {
        _seen.clear();
        _moment = 0;
        if (_holds) finger.Lift();                        // or the run's next swipe would go on from there
        _holds = _sees = false;
        if (Learn(finger, frame)) return true;
        _rest.Begin(SecondsToThink);
        return false;
    }
    if (!std::exchange(_sees, true)) _rest.Begin(SecondsToSee);
    MicroGamePicture picture = game->GetPicture();
    if (picture.finger == Sign::None)
        for (int i = 0; i < picture.steps; i++) if (Sign sign = game->GetStep(i).sign; sign != Sign::None) _seen[i] = sign;
    _moment = picture.now ? _moment + frame : 0;
    bool maybeOver = _moment > frame && _moment < LongestMoment;   // when the finger touches the screen: it waits for the next one
    if (maybeOver || game->IsFinished() || finger.Busy() || !_rest.Pass(frame) || picture.finger == Sign::None || !picture.now) return true;

    const int next = game->StepsDone();
    Sign move = picture.finger != Sign::AnyWay ? picture.finger : _seen.count(next) ? _seen[next] : Sign::Right;
    if (move == Sign::Tap) finger.Tap({300, 300});
    else if (move == Sign::Hold) { if (!_holds) finger.Drag({300, 300}, {300, 300}, 0, false); }
    else if (move == Sign::LetGo) finger.Lift();
    else finger.Swipe(move == Sign::Up ? Vec2{0, 1} : move == Sign::Down ? Vec2{0, -1} : move == Sign::Left ? Vec2{-1, 0} : Vec2{1, 0});
    _holds = move == Sign::Hold;
    _rest.Begin(SecondsToThink);
    return true;
}

bool Hacker::Learn(Finger& finger, float frame) {
    static const std::map<HandGestureType, Vec2> ways = {
        {HandGestureType::SwipeUp, {0, 1}}, {HandGestureType::SwipeDown, {0, -1}}, {HandGestureType::SwipeLeft, {-1, 0}}, {HandGestureType::SwipeRight, {1, 0}}};
    auto hand = FindLive<SpineHandTutorialAnimator>();
    if (!hand) return false;
    if (!finger.Busy() && _rest.Pass(frame)) finger.Swipe(ways.at(hand->GestureType()));
    return true;
}
