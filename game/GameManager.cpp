/*
 * Hands the content catalogue to the player and upgrade managers at the start, and gives other
 * code access to it through a static method. The managers' instances must exist before Awake runs,
 * because one that is absent is skipped without a message.
 */
#include "game/GameManager.h"
#include "game/GameContentCatalogSO.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/SingleInstance.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/UpgradeManager.h"
#include "game/profile/PlayerManager.h"

COMPONENT(GameManager)
void GameManager::Describe(Fields& f) { FIELDS(startingGold, startingGems, contentCatalog); }

const GameContentCatalogSO& GameManager::Content() {
    // Static, so that the returned reference stays valid after the call.
    static const GameContentCatalogSO none;
    return Instance && Instance->contentCatalog ? *Instance->contentCatalog : none;
}

// An object that does not become the instance stops here and does not hand its own catalogue to
// the managers.
void GameManager::Awake() { if (BecomeInstance(this)) InitializeFromCatalog(); }

void GameManager::InitializeFromCatalog() {
    if (!contentCatalog) return Logger::LogWarning("[GameManager] ContentCatalog not assigned!", Tags::Debug);
    contentCatalog->WarnOfDuplicates();
    if (PlayerManager::Instance) PlayerManager::Instance->InitContent(contentCatalog.get());
    if (UpgradeManager::Instance) UpgradeManager::Instance->InitializeFromCatalog(contentCatalog.get());
    Logger::LogInfo("[GameManager] Initialized managers from ContentCatalog", Tags::Debug);
}

void GameManager::NewGame() {
    if (!PlayerManager::Instance) return;
    PlayerManager::Instance->Currency().Reset(startingGold, startingGems);
    Note(Tags::Debug, "GameManager: Reset currencies to {0} gold, {1} gems.", startingGold, startingGems);
}
