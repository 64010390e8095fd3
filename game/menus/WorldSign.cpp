#include "game/menus/WorldSign.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/SegmentThemeSO.h"
#include "game/profile/PlayerManager.h"

COMPONENT(WorldSign)
void WorldSign::Describe(Fields& f) { FIELDS(world, lit); SHOW(_isLit); }

void WorldSign::Awake() {
    _isLit = IsFinished();
    if (lit) lit->SetActive(_isLit);
}

bool WorldSign::IsFinished() const {
    auto* player = PlayerManager::Instance.get();
    auto& content = GameManager::Content();
    for (int i = 0; player && i < content.LevelCount(); i++) {
        const LevelInfoSO* level = content.GetLevelByIndex(i);
        if (level && level->levelConfig && level->levelConfig->segmentTheme == world && player->GetLevelStars(i) == 0) return false;
    }
    return player;
}
