#include "game/microgames/MemoryGames.h"
#include "game/core/calls.h"
#include "game/microgames/MicroGameCatalogSO.h"

using Sign = MicroGamePicture::Sign;

static std::string WatchText() { return Localize("HACK_WATCH", "Watch"); }

// ---- arrows ----

void SequenceMemoryConfigSO::Describe(Fields& f) { FIELDS(length, showPhaseTime, totalTime); }
ASSET(SequenceMemoryConfigSO)

void SequenceMemory::Begin(SeededRandom& rng) {
    Restart();
    seq.resize(size_t(std::max(1, Tuning().length)));
    for (int& way : seq) way = rng.Next(4);
}

void SequenceMemory::Swipe(Vec2 direction) {
    if (!CanAnswer()) return;
    if (WayOf(direction) == seq[size_t(index)]) Answered();
    else if (!IsUnaware()) Finish(false);
}

std::string SequenceMemory::GetInstruction() const { return IsAsking() ? Localize("HACK_REPEAT", "Repeat") : WatchText(); }

std::string SequenceMemory::GetExtra() const {
    if (IsAsking()) return GetInstruction();
    std::string arrows;
    for (int way : seq) arrows += "^v><"[way];
    return arrows;
}

MicroGamePicture SequenceMemory::GetPicture() const { return {.finger = IsAsking() ? Sign::AnyWay : Sign::None, .steps = int(seq.size())}; }
MicroGamePicture::Step SequenceMemory::GetStep(int i) const {
    const bool isShown = IsLit(i) || IsSeen(i) || IsFinished();
    return {.lit = IsLit(i), .sign = isShown ? MicroGamePicture::Ways[seq[size_t(i)]] : Sign::None, .letter = IsAsking() && !isShown ? "?" : ""};
}

// ---- colours ----

void ColorMatchBlinkConfigSO::Describe(Fields& f) { FIELDS(sequenceLength, palette, showPhaseTime, totalTime, overrideProfile); }
ASSET(ColorMatchBlinkConfigSO)

static const std::vector<Color> PlainColors{{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}};

void ColorMatchBlink::ApplyConfig(ColorMatchBlinkConfigSO* cfg, MicroGameUIProfile* profileFromCatalog) {
    _cfg = cfg;
    catalogProfile = profileFromCatalog;
}

const MicroGameUIProfile* ColorMatchBlink::UIProfile() const {
    return Tuning().overrideProfile ? Tuning().overrideProfile.get() : catalogProfile.get();
}

void ColorMatchBlink::Begin(SeededRandom& rng) {
    Restart();
    const std::vector<Color>& palette = Tuning().palette.empty() ? PlainColors : Tuning().palette;
    seq.resize(size_t(Tuning().sequenceLength > 0 ? Tuning().sequenceLength : 3));
    for (Color& color : seq) color = palette[size_t(rng.Next(int(palette.size())))];
}

std::string ColorMatchBlink::GetInstruction() const { return IsAsking() ? Localize("HACK_REPEAT_TAPS", "Repeat taps") : WatchText(); }

std::string ColorMatchBlink::GetExtra() const {
    std::string letters;
    for (const Color& color : seq) letters += color == PlainColors[0] ? 'R' : color == PlainColors[1] ? 'G' : color == PlainColors[2] ? 'B' : '?';
    return letters;
}

MicroGamePicture ColorMatchBlink::GetPicture() const { return {.finger = IsAsking() ? Sign::Tap : Sign::None, .steps = int(seq.size())}; }
MicroGamePicture::Step ColorMatchBlink::GetStep(int i) const { return {.lit = IsLit(i), .color = seq[size_t(i)]}; }
