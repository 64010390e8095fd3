#include "tests/playtest/person.h"
#include "engine/base/time.h"
#include "game/core/IPlayerController.h"
#include "game/core/ViewEdges.h"
#include "game/level/ScrollService.h"
#include "game/pickups/CurrencyPickup.h"
#include "game/run/GameplayManager.h"
#include <algorithm>

namespace {
constexpr float Careful = 0.15f, Bold = 0.02f;            // units to keep from hazards and edges
constexpr float UsualDoubt = 0.25f;                       // experience tells how things mostly go
constexpr std::array SimpleFor = {42, 25, 5};             // steps that must be safe after the move; the simplest solution is preferred
constexpr int WidestWindow = 25, NarrowWindow = 3;        // steps
constexpr float SameDanger = 1.5f;                        // units by which its predicted place may vary
constexpr float ThinkingSpread = 0.35f;                   // the spread of the thinking time's logarithm
constexpr float LapseTime = 0.35f;                        // seconds
constexpr float RareWorth = 3;                            // what a gem, a power-up and so on are worth, in coins
constexpr float Effort = 0.6f;                            // coins that make a move worth while
constexpr int StepsToCollect = 80;                        // to plan ahead for coins

double Distance() { return GameplayManager::Instance->scrollService->Distance(); }
}

float Noise(SeededRandom& dice) {
    float sum = 0;
    for (int i = 0; i < 12; i++) sum += float(dice.Next());
    return sum - 6;
}

void Person::StartPause() { _pauseStart = Time::time; }

Move Person::Choose(Sight& sight) {
    Danger danger;
    const bool isSafe = !Foresee(sight, Careful, danger) || (danger.window.move == Move::None && !Foresee(sight, Bold, danger));
    Move move = isSafe ? Move::None : Escape(danger, sight);
    if (isSafe && (isHasty || sight.isHurried) && !(sight.Think({.margin = Careful, .isHurried = true}).Find(sight.now, move) && move == Move::Dash)) move = Move::None;
    if (isSafe && move == Move::None && _skill.isKeen) return Collect(sight);   // doesn't end a pause
    if (move == Move::None) return move;
    moves++;
    longestPause = std::max(longestPause, Time::time - _pauseStart);
    StartPause();
    return move;
}

// ---- dangers ----

bool Person::Foresee(Sight& sight, float margin, Danger& danger) {
    Foresight foresight = sight.Think({.margin = margin, .doubt = UsualDoubt});
    Foresight::Danger found;
    if (!foresight.FindDanger(sight.now, found)) return false;
    danger = {.met = float(found.idle.size()) * Foresight::StepTime};
    for (int simple : SimpleFor) {
        if (danger.window.Width() > NarrowWindow) break;
        for (Move move : {Move::Jump, Move::Drop, Move::Dash})
            if (auto window = foresight.FindWindow(found, move, simple, WidestWindow); window.Width() > danger.window.Width()) danger.window = window;
    }
    return true;
}

Move Person::Escape(const Danger& danger, Sight& sight) {
    const auto& window = danger.window;
    const float ahead = danger.met * sight.road.speed;
    const double at = Distance() + ahead, now = Time::time;
    const bool isNew = std::abs(at - _danger) > SameDanger;
    auto& run = *GameplayManager::Instance;
    if (isNew && !Sees({run.PlayerTargetX + ahead, run.GetPlayer()->GetBodyCenter().y})) return Move::None;
    _danger = at;
    if (isNew) {
        _knows = now + distraction + _skill.thinking * std::exp(ThinkingSpread * Noise(_dice));
        _mistake = _skill.timing * Noise(_dice);
        if (_dice.Next() < _skill.lapse) _mistake += LapseTime;
        _plan = Move::None;
    }
    if (window.move != Move::None) {
        _plan = window.move;
        if (window.from > 0 || isNew) _due = now + float(window.from + window.to) / 2 * Foresight::StepTime;
    } else if (_plan == Move::None) {                     // several moves are needed: the first of them now
        sight.Think({.margin = Bold}).Find(sight.now, _plan);
        _due = now;
    }
    const double early = float(sight.stepsToSwipe) * Foresight::StepTime;
    return now >= std::max(_due + _mistake - early, _knows) ? _plan : Move::None;
}

// ---- coins ----

Move Person::Collect(Sight& sight) const {
    struct Plan { int at; Move first; int after; Move second; };
    static const std::vector<Plan> plans = [] {
        std::vector<Plan> all{{0, Move::None, 0, Move::None}, {0, Move::Drop, 0, Move::None}};
        for (int at = 0; at <= 30; at += 6) {
            all.push_back({at, Move::Jump, 0, Move::None});
            for (int after : {10, 18, 28}) for (Move second : {Move::Jump, Move::Drop}) all.push_back({at, Move::Jump, after, second});
        }
        return all;
    }();
    struct Good { Rect box; float worth; bool taken; };
    std::vector<Good> goods;
    for (auto& p : sight.road.pickups) {
        if (!p.object || p.box.x <= 0) continue;
        auto money = p.object->GetComponent<CurrencyPickup>();
        auto* coin = money ? dynamic_cast<CoinTypeSO*>(money->currencyType.get()) : nullptr;
        goods.push_back({p.box, coin ? float(coin->amount) : RareWorth, false});
    }
    if (goods.empty()) return Move::None;

    struct Outcome { float worth; const Plan* plan; Stance end; };
    std::vector<Outcome> outcomes;
    Foresight foresight = sight.Think({.margin = Careful});
    for (auto& plan : plans) {
        Stance body = sight.now;
        for (auto& good : goods) good.taken = false;
        float worth = -Effort * float((plan.first != Move::None) + (plan.second != Move::None));
        bool lives = true;
        for (int step = 0; step < StepsToCollect && lives; step++) {
            for (auto [at, move] : {std::pair{plan.at, plan.first}, std::pair{plan.at + plan.after, plan.second}}) {
                if (move == Move::None || at + sight.stepsToSwipe != step) continue;
                lives = lives && foresight.Do(body, move);
            }
            lives = lives && foresight.Advance(body, step);
            const float x = body.x + body.rush + sight.road.Way(Foresight::StepTime * float(step + 1));
            const Rect reach{x - sight.size.x / 2, body.y, sight.size.x, body.slide > 0 ? sight.size.y / 2 : sight.size.y};
            for (auto& good : goods) if (!good.taken && good.box.Overlaps(reach)) { good.taken = true; worth += good.worth; }
        }
        if (lives) outcomes.push_back({worth, &plan, body});
    }
    std::ranges::stable_sort(outcomes, std::greater(), &Outcome::worth);
    for (auto& best : outcomes)
        if (foresight.Survives(best.end, StepsToCollect)) return best.plan->at == 0 ? best.plan->first : Move::None;
    return Move::None;
}
