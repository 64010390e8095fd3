#include "tests/playtest/belongings.h"
#include "engine/base/time.h"
#include "game/core/SettingsManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/UpgradeManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"

static constexpr double Memory = 2;                       // seconds
static constexpr char Between = '|';

std::string Belongings::Now() {
    auto* player = PlayerManager::Instance.get();
    if (!player || !player->IsReady()) return "";
    std::string all;
    auto add = [&](const char* name, auto value) { ((all += name) += ' ') += std::to_string(int(value)) + ' '; };
    add("coins", player->Currency().Coins() + player->UnpaidRun().coins);
    add("gems", player->Currency().Gems() + player->UnpaidRun().gems);
    add("levels", player->UnlockedLevelCount());
    add("stars", player->GetTotalStars());
    add("achievements", player->CompletedAchievements().size());
    add("cards", player->Exploits().InventoryCount());
    add("characters", player->UnlockedCharacters().size());
    add("skins", player->UnlockedSkins().size());
    int levels = 0, things = 0, stages = 0;
    for (auto* pet : player->OwnedPets()) stages += player->PetProgress().GetStage(pet->petName);
    add("pets", player->OwnedPets().size());
    add("stages", stages);
    add("eggs", player->GetDataSnapshot().ownedEggs.size());
    for (auto& [id, level] : UpgradeManager::Instance->GetAllLevels()) levels += level;
    for (auto& [id, count] : player->Placeables().GetAll()) things += count;
    add("upgrades", levels);
    add("things", things);
    add("volume", SettingsManager::MasterVolume() * 100);
    add("music", SettingsManager::MusicVolume() * 100);
    add("sounds", SettingsManager::SFXVolume() * 100);
    add("vibration", SettingsManager::Vibration());
    return all;
}

void Belongings::Note() {
    std::string now = Now();
    if (now.empty()) return;
    if (_moments.empty() || _moments.back().all != now) _moments.push_back({Time::realtime, std::move(now)});
    while (_moments.size() > 1 && _moments[1].since <= Time::realtime - Memory) _moments.pop_front();
}

std::string Belongings::Lately() const {
    std::string lately;
    for (auto& moment : _moments) (lately += moment.all) += Between;
    return lately;
}

bool Belongings::Match(const std::string& lately) {
    std::string now = Now();
    return now.empty() || (Between + lately).find(Between + now + Between) != lately.npos;
}
