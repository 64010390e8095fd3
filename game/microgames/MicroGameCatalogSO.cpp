#include "game/microgames/MicroGameCatalogSO.h"
#include "game/microgames/MemoryGames.h"
#include "game/microgames/SwipingGames.h"
#include "game/microgames/TappingGames.h"
#include "game/microgames/TimingGames.h"

void MicroGameUIProfile::Describe(Fields& f) {
    FIELDS(showInstruction, showProgressBar, showExtraText, showIcon, forcedMode, panelBackground, progressFill, progressBg, progressGradient, icon,
           customFadeTime);
}
ASSET(MicroGameUIProfile)
void MicroGameChoice::Describe(Fields& f) { FIELDS(id, weight); }
void MicroGameCatalogSO::Entry::Describe(Fields& f) { FIELDS(id, enabled, weight, profile, config); }
void MicroGameCatalogSO::Describe(Fields& f) { FIELDS(entries); }
ASSET(MicroGameCatalogSO)

// A configuration of another game is ignored.
template <class Game> static BuiltInMicroGame BuiltIn() {
    return {Game::ID, [](Asset* config, MicroGameUIProfile* profile) -> std::unique_ptr<IMicroGame> {
        auto game = std::make_unique<Game>();
        if (auto* fitting = dynamic_cast<typename Game::Config*>(config)) game->ApplyConfig(fitting, profile);
        return game;
    }};
}

const std::vector<BuiltInMicroGame> BuiltInMicroGame::All = {
    BuiltIn<HackTimingGame>(), BuiltIn<QuickSwipeQTE>(), BuiltIn<BinaryGate>(), BuiltIn<ColorMatchBlink>(), BuiltIn<HoldReleaseCharge>(),
    BuiltIn<SymbolTap>(), BuiltIn<GestureTraceLite>(), BuiltIn<SequenceMemory>(), BuiltIn<RapidMash>(), BuiltIn<PathConnect>()};
