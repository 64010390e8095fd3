#include "game/uifx/GameVersionLabel.h"
#include "engine/ui/text.h"

COMPONENT(GameVersionLabel)
void GameVersionLabel::Describe(Fields& f) { FIELDS(prefix, refreshOnEnable, setInAwake); }

void GameVersionLabel::Refresh() { SetText(GetComponent<Text>(), prefix + GAME_VERSION); }

void GameVersionLabel::SetPrefix(const std::string& newPrefix, bool autoRefresh) {
    prefix = newPrefix;
    if (autoRefresh) Refresh();
}
