#include "game/uifx/GameVersionLabel.h"
#include "engine/ui/text.h"

COMPONENT(GameVersionLabel)
void GameVersionLabel::Describe(Fields& f) { FIELDS(prefix, refreshOnEnable, setInAwake, tmp); }

void GameVersionLabel::Refresh() {
    if (!tmp) tmp = GetComponent<Text>();
    SetText(tmp, prefix + GAME_VERSION);
}

void GameVersionLabel::SetPrefix(const std::string& newPrefix, bool autoRefresh) {
    prefix = newPrefix;
    if (autoRefresh) Refresh();
}
