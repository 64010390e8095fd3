#include "game/microgames/SwipingGames.h"
#include "engine/base/format.h"
#include "game/core/calls.h"

using Sign = MicroGamePicture::Sign;

// ---- one direction ----

void QuickSwipeQTEConfigSO::Describe(Fields& f) { FIELDS(maxTime); }
ASSET(QuickSwipeQTEConfigSO)

std::string QuickSwipeQTE::GetInstruction() const {
    static constexpr struct { const char *key, *english; } texts[] = {
        {"HACK_SWIPE_UP", "Swipe Up"}, {"HACK_SWIPE_DOWN", "Swipe Down"}, {"HACK_SWIPE_RIGHT", "Swipe Right"}, {"HACK_SWIPE_LEFT", "Swipe Left"}};
    return Localize(texts[way].key, texts[way].english);
}

void QuickSwipeQTE::Swipe(Vec2 direction) {
    static constexpr Vec2 wanted[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};
    if (Dot(direction, wanted[way]) > 0.9f) Finish(true);
}

MicroGamePicture QuickSwipeQTE::GetPicture() const { return {.finger = MicroGamePicture::Ways[way]}; }

// ---- along a trace ----

void GestureTraceLiteConfigSO::Describe(Fields& f) { FIELDS(maxTime); }
ASSET(GestureTraceLiteConfigSO)

std::string GestureTraceLite::GetInstruction() const {
    static constexpr struct { const char *key, *english; } texts[] = {
        {"HACK_TRACE_UP", "Trace: UP"}, {"HACK_TRACE_DOWN", "Trace: DOWN"}, {"HACK_TRACE_RIGHT", "Trace: RIGHT"}, {"HACK_TRACE_LEFT", "Trace: LEFT"}};
    return Localize(texts[patternIndex].key, texts[patternIndex].english);
}

MicroGamePicture GestureTraceLite::GetPicture() const { return {.finger = MicroGamePicture::Ways[patternIndex]}; }

// ---- from node to node ----

void PathConnectConfigSO::Describe(Fields& f) { FIELDS(maxTime, totalNodes); }
ASSET(PathConnectConfigSO)

std::string PathConnect::GetInstruction() const { return Localize("HACK_PATH", "Connect"); }
std::string PathConnect::GetExtra() const { return Format("{0}/{1}", nodesVisited, GetStepTotal()); }

// The cable runs to the right, though any way will do.
MicroGamePicture PathConnect::GetPicture() const { return {.finger = Sign::Right, .steps = GetStepTotal()}; }
MicroGamePicture::Step PathConnect::GetStep(int i) const { return {.lit = i < nodesVisited}; }
