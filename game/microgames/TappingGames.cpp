#include "game/microgames/TappingGames.h"
#include "engine/base/format.h"
#include "game/core/calls.h"
#include <bit>

using Sign = MicroGamePicture::Sign;

// ---- a number of taps ----

void RapidMashConfigSO::Describe(Fields& f) { FIELDS(maxTime, fewest, most); }
ASSET(RapidMashConfigSO)

void RapidMash::Begin(SeededRandom& rng) {
    auto [low, high] = std::minmax({Tuning().fewest, Tuning().most});
    target = rng.Next(low, high + 1);
    taps = 0;
}

std::string RapidMash::GetInstruction() const { return Localize("HACK_MASH", "Tap fast"); }
std::string RapidMash::GetExtra() const { return Format("{0}/{1}", taps, target); }
MicroGamePicture RapidMash::GetPicture() const { return {.finger = Sign::Tap, .steps = target}; }
MicroGamePicture::Step RapidMash::GetStep(int i) const { return {.lit = i < taps}; }

// ---- the symbol ----

void SymbolTapConfigSO::Describe(Fields& f) { FIELDS(maxTime, pool); }
ASSET(SymbolTapConfigSO)

const std::vector<std::string>& SymbolTap::Pool() const {
    static const SymbolTapConfigSO defaults;
    return Tuning().pool.empty() ? defaults.pool : Tuning().pool;
}

void SymbolTap::Begin(SeededRandom& rng) { target = Pool()[size_t(rng.Next(int(Pool().size())))]; }

std::string SymbolTap::GetInstruction() const { return FillIn(Localize("HACK_SYMBOL", "Tap: {0}"), target); }

std::string SymbolTap::GetExtra() const {
    std::string all;
    for (auto& symbol : Pool()) (all += all.empty() ? "" : " ") += symbol;
    return all;
}

MicroGamePicture SymbolTap::GetPicture() const { return {.finger = Sign::Tap, .steps = 1}; }
MicroGamePicture::Step SymbolTap::GetStep(int) const { return {.lit = Success(), .letter = target}; }

// ---- bits ----

void BinaryGateConfigSO::Describe(Fields& f) { FIELDS(maxTime, maxValueExclusive); }
ASSET(BinaryGateConfigSO)

// Taps only reach rows of lit bits, so only those are asked for.
void BinaryGate::Begin(SeededRandom& rng) {
    int rows = std::bit_width(unsigned(std::max(Tuning().maxValueExclusive, 1)));
    target = (1 << rng.Next(rows)) - 1;
    current = 0;
}

void BinaryGate::Swipe(Vec2 direction) {
    if (direction.y < -0.8f) current = 0;
    else if (direction.x > 0.8f && (current > 0 || target == 0)) Finish(current == target);   // before any tap, he still dashes
}

std::string BinaryGate::GetInstruction() const { return FillIn(Localize(current == target ? "HACK_BINARY_READY" : "HACK_BINARY", "{0} -> {1}"), current, target); }
std::string BinaryGate::GetExtra() const { return Localize("HACK_BINARY_HELP", "Tap=add bit, SwipeDown=clear, SwipeRight=OK"); }

// When no bit has to be lit, there is one lamp that shines already: an empty stage would tell nobody what "now" means.
MicroGamePicture BinaryGate::GetPicture() const { return {.finger = current == target ? Sign::Right : Sign::Tap, .steps = std::max(1, std::popcount(unsigned(target)))}; }
MicroGamePicture::Step BinaryGate::GetStep(int i) const {
    bool lit = target == 0 || i < std::popcount(unsigned(current));
    return {.lit = lit, .letter = lit ? "1" : "0"};
}
