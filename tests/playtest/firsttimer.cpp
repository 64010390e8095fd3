#include "tests/playtest/firsttimer.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/platform/screen.h"
#include "game/microgames/MicroGameLamp.h"
#include "game/microgames/TimingGames.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/person.h"
#include <algorithm>
#include <array>
#include <iterator>
#include <sstream>

using Sign = MicroGamePicture::Sign;

namespace {
// Medians in seconds:
constexpr double TimeToNotice = 0.5;                      // until he sees that there is a hack, or that one move wasn't enough
constexpr double TimePerWord = 0.25;
constexpr double TimeToSeeArrow = 0.2;
constexpr double Reaction = 0.25;                         // until the finger touches the glass, once he has seen what to do
constexpr double Rhythm = 0.12;                           // until he makes the same move again
constexpr double TapTime = 0.08, SwipeTime = 0.14;
constexpr double HoldTime = 1;                            // until he lets go, if nothing shows him when
constexpr double Spread = 0.25;                           // all these times vary: this is the standard deviation of their logarithm

constexpr float SlipOfTap = 5, SlantOfSwipe = 12;         // standard deviations in pixels and degrees
constexpr Vec2 LengthOfSwipe{0.12f, 0.3f};                // shares of the screen's height
constexpr Vec2 Thumb{0.75f, 0.35f};                       // the thumb rests here, in shares of the screen

// The words that tell a gesture, by their beginnings, in all languages. The ways only count after a word for a swipe.
constexpr std::pair<std::string_view, Sign> Vocabulary[] = {
    {"tap", Sign::Tap}, {"hold", Sign::Hold}, {"swipe", Sign::AnyWay}, {"up", Sign::Up}, {"down", Sign::Down}, {"right", Sign::Right}, {"left", Sign::Left},
    {"dotkni", Sign::Tap}, {"stukaj", Sign::Tap}, {"przytrzymaj", Sign::Hold}, {"przesuń", Sign::AnyWay},
    {"górę", Sign::Up}, {"dół", Sign::Down}, {"prawo", Sign::Right}, {"lewo", Sign::Left}};

bool IsWay(Sign sign) { return std::ranges::count(MicroGamePicture::Ways, sign) > 0; }

Sign MeaningOf(const std::string& text) {
    Sign meaning = Sign::None;
    std::istringstream words(ToLower(text));
    for (std::string word; words >> word;)
        for (auto& [known, sign] : Vocabulary) if (word.starts_with(known) && (!IsWay(sign) || meaning == Sign::AnyWay)) meaning = sign;
    return meaning;
}

auto WordsIn(const std::string& text) {
    std::istringstream words(text);
    return std::distance(std::istream_iterator<std::string>(words), {});
}
}

FirstTimer::FirstTimer(int seed) : _dice(seed), _goesByText(_dice.Next(2) == 0) {}

double FirstTimer::About(double seconds) { return seconds * std::exp(Spread * Noise(_dice)); }

void FirstTimer::Step(const IMicroGame& game, Finger& finger) {
    const double now = Time::unscaledTime;
    if (_attendsAt < 0) {                                 // until he notices the hack, he may still make a move that he meant for the run
        const double noticing = About(TimeToNotice);
        _attendsAt = now + noticing;
        _move = std::array{Sign::None, Sign::Up, Sign::Down, Sign::Right}[size_t(_dice.Next(4))];
        _moveAt = now + noticing * _dice.Next();
    }
    if (_move != Sign::None && now >= _moveAt && !finger.Busy()) Make(std::exchange(_move, Sign::None), finger);
    if (now < _attendsAt) return;
    if (const std::string text = game.GetInstruction(); text != _text) {
        _text = text;
        _attendsAt = now + About(TimePerWord * double(WordsIn(text)));
        return;
    }
    Watch(game);
    if (_move != Sign::None || finger.Busy()) return;
    _move = Choose(game);
    if (_move != Sign::None) _moveAt = now + About(_move == _last && _repeats > 1 ? Rhythm : Reaction);
}

void FirstTimer::Watch(const IMicroGame& game) {
    _dialMoves = game.GetProgress01() - std::exchange(_dial, game.GetProgress01());
    const MicroGamePicture picture = game.GetPicture();
    if (picture.finger != Sign::None) return;
    for (int i = 0; i < picture.steps; i++)
        if (const Sign sign = game.GetStep(i).sign; sign != Sign::None) _seen[i] = {sign, _seen[i].seconds + Time::unscaledDeltaTime};
}

// He sees that the marker is about to leave the zone: beyond its middle, he waits for the next time.
bool FirstTimer::IsTooLate(const IMicroGame& game) const {
    float low, high;
    auto* dial = dynamic_cast<const ISuccessZoneProvider*>(&game);
    if (!dial || !dial->TryGetZone(low, high)) return false;
    const float middle = (low + high) / 2;
    return _dialMoves > 0 ? high < 1 && _dial > middle : low > 0 && _dial < middle;
}

Sign FirstTimer::Choose(const IMicroGame& game) {
    const MicroGamePicture picture = game.GetPicture();
    if (!picture.now || picture.finger == Sign::None || IsTooLate(game)) return Sign::None;
    if (_holds) {
        const bool isEnough = picture.finger == Sign::LetGo || (picture.finger != Sign::Hold && Time::unscaledTime - _pressedAt > HoldTime);
        return isEnough ? Sign::LetGo : Sign::None;
    }
    const Sign told = _goesByText ? MeaningOf(_text) : Sign::None;
    Sign move = told == Sign::None || told == Sign::AnyWay ? picture.finger : told;
    if (move != Sign::AnyWay) return move;
    const int next = game.StepsDone();                    // the arrow that he has to remember
    return _seen[next].seconds >= TimeToSeeArrow ? _seen[next].sign : MicroGamePicture::Ways[_dice.Next(4)];
}

void FirstTimer::Make(Sign move, Finger& finger) {
    const double now = Time::unscaledTime;
    const Vec2 at = Thumb * Screen::Size();
    double takes = 0;
    switch (move) {
        case Sign::None: case Sign::AnyWay: return;
        case Sign::LetGo: finger.Lift(); break;
        case Sign::Hold: finger.Drag(at, at, 0, false); break;
        case Sign::Tap: finger.Drag(at, at + Vec2{Noise(_dice), Noise(_dice)} * SlipOfTap, takes = About(TapTime)); break;
        default: {
            const float angle = MicroGameLamp::AngleOf(move) + SlantOfSwipe * Noise(_dice);
            const float length = Lerp(LengthOfSwipe.x, LengthOfSwipe.y, float(_dice.Next())) * float(Screen::height);
            finger.Drag(at, at + DirectionAt(angle) * length, takes = About(SwipeTime));
        }
    }
    if (_text.empty()) return;                            // he hasn't noticed the hack yet
    _holds = move == Sign::Hold;
    _pressedAt = now;
    _repeats = move == std::exchange(_last, move) ? _repeats + 1 : 1;
    _attendsAt = std::max(_attendsAt, now + takes + (_repeats == 1 && move != Sign::LetGo ? About(TimeToNotice) : 0));   // first he looks whether it was enough
}
