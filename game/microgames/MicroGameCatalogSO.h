// Which hacks there are, how often each comes, and how they are tuned.
#pragma once
#include "engine/base/curve.h"
#include "engine/draw/sprite.h"
#include "game/microgames/IMicroGame.h"
#include <functional>

// How the screen shows a game. Without one, the game's own defaults apply.
class MicroGameUIProfile final : public Asset {
public:
    bool showInstruction = true, showProgressBar = true, showExtraText = false, showIcon = false;
    MicroGameProgressMode forcedMode = MicroGameProgressMode::None;   // with None, the game's own mode applies
    Color panelBackground{0, 0, 0, 0.55f}, progressFill{0.2f, 0.9f, 0.9f, 1}, progressBg{1, 1, 1, 0.15f};
    Gradient progressGradient;                            // it replaces the one colour of the bar
    Ref<Sprite> icon;
    float customFadeTime = -1;                            // real seconds of the panel's fade in and out; 0 or less: the screen's own
    void Describe(Fields& f);
};

struct MicroGameChoice {
    std::string id;
    float weight = 1;                                     // with 0, it never comes by chance
    void Describe(Fields& f);
};

class MicroGameCatalogSO final : public Asset {
public:
    struct Entry {
        std::string id;                                   // the id of one of the built-in games
        bool enabled = true;
        float weight = 1;
        Ref<MicroGameUIProfile> profile;
        Ref<Asset> config;                                // it has to be of the type that the game expects
        void Describe(Fields& f);
    };
    std::vector<Entry> entries;
    void Describe(Fields& f);
};

using MicroGameFactory = std::function<std::unique_ptr<IMicroGame>()>;

struct BuiltInMicroGame {
    const char* id;
    std::unique_ptr<IMicroGame> (*make)(Asset* config, MicroGameUIProfile* profile);
    static const std::vector<BuiltInMicroGame> All;
};
