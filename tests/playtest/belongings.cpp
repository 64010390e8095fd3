#include "tests/playtest/belongings.h"
#include "engine/base/time.h"
#include "engine/storage/storage.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SettingsManager.h"
#include "game/economy/CurrencyManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/run/ExploitOffer.h"
#include <algorithm>
#include <sstream>

static constexpr double Memory = 2;                       // seconds for which changes are remembered
static constexpr double Haste = 0.3;                      // seconds: two purchases within this time count as a double tap
static constexpr char Between = '|', Part = ';';          // between the moments, and between their separately saved parts

Belongings::Moment Belongings::Look() {
    auto* player = PlayerManager::Instance.get();
    if (!player || !player->IsReady()) return {};
    const PlayerData data = player->GetDataSnapshot();
    Moment now;
    now.coins = player->Currency().Coins() + (data.unpaidRun ? data.unpaidRun->coins : 0);
    now.gems = player->Currency().Gems() + (data.unpaidRun ? data.unpaidRun->gems : 0);

    auto add = [&](const std::string& name, int count) { (((now.all += name) += ' ') += std::to_string(count)) += ' '; return count; };
    auto list = [&](const char* what, const std::vector<std::string>& names) {
        (now.all += what) += ": ";
        for (auto& name : names) (now.all += name) += ' ';
        return int(names.size());
    };
    add("coins", now.coins);
    add("gems", now.gems);
    now.kept += add("levels", player->UnlockedLevelCount());
    for (auto& level : data.levelStars) now.kept += add("stars-" + std::to_string(level.levelIndex), level.stars);
    now.kept += list("achievements", data.completedAchievements);
    now.kept += list("tutorials", data.completedTutorials);
    now.kept += list("characters", data.unlockedCharacters);
    now.kept += list("skins", data.unlockedSkins);
    now.kept += list("pets", data.ownedPets);
    for (auto& pet : data.petProgress) if (pet.stage > 0) now.kept += add(pet.petId + "-stage", pet.stage);
    for (auto& upgrade : data.upgradeLevels) if (upgrade.level > 0) now.kept += add(upgrade.id, upgrade.level);
    for (auto& thing : data.placeables) if (thing.amount > 0) now.others += add(thing.id, thing.amount);
    for (auto& egg : data.ownedEggs) now.others += add(egg.eggId, 1);
    std::vector<std::string> cards = data.exploitInventory;
    if (auto* card = ExploitOffer::ForNextLevel()) cards.push_back(card->id);
    std::istringstream undecided(Preferences::GetString("OfferedExploit"));
    for (std::string id; undecided >> id;) cards.push_back(id);
    std::ranges::sort(cards);
    list("cards", cards);
    now.all += Part;
    list("chosen", {data.selectedCharacter, data.selectedCharacterSkin, data.selectedPet, data.selectedEggId});
    now.all += Part;
    add("volume", int(SettingsManager::MasterVolume() * 100));
    add("music", int(SettingsManager::MusicVolume() * 100));
    add("sounds", int(SettingsManager::SFXVolume() * 100));
    add("vibration", SettingsManager::Vibration());
    now.all += Part;
    add("language", int(LocalizationManager::Instance->GetLanguage()));
    return now;
}

void Belongings::Note() {
    _loss.clear();
    Moment now = Look();
    if (now.all.empty()) return;
    now.since = Time::realtime;
    if (_moments.empty() || _moments.back().all != now.all) {
        if (!_moments.empty()) Compare(_moments.back(), now);
        _moments.push_back(std::move(now));
    }
    while (_moments.size() > 1 && _moments[1].since <= Time::realtime - Memory) _moments.pop_front();
}

void Belongings::Compare(const Moment& before, const Moment& now) {
    const bool paid = now.coins < before.coins || now.gems < before.gems;
    const bool got = now.coins > before.coins || now.gems > before.gems || now.kept > before.kept || now.others > before.others;
    if (now.kept < before.kept) _loss = "something is gone";
    else if (paid && !got) _loss = "something was paid for nothing";
    else if (paid && now.since < _paid + Haste) _loss = "something was paid twice";
    if (paid) _paid = now.since;
    if (!_loss.empty()) _loss += ": the player had " + before.all + "and now has " + now.all;
}

std::string Belongings::Lately() const {
    std::string lately;
    for (auto& moment : _moments) (lately += moment.all) += Between;
    return lately;
}

bool Belongings::Match(const std::string& lately) {
    auto split = [](const std::string& text, char at) {
        std::vector<std::string> all;
        std::istringstream rest(text);
        for (std::string one; std::getline(rest, one, at);) all.push_back(one);
        return all;
    };
    const auto now = split(Now(), Part);
    std::vector<bool> known(now.size());
    for (auto& moment : split(lately, Between)) {
        const auto then = split(moment, Part);
        for (size_t i = 0; i < now.size(); i++) known[i] = known[i] || then[i] == now[i];
    }
    return std::ranges::all_of(known, std::identity());
}
