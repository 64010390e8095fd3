#include "game/profile/PlayerManager.h"
#include "engine/base/time.h"
#include "engine/storage/storage.h"
#include "game/GameContentCatalogSO.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/core/Note.h"
#include "game/core/PlayerEvents.h"
#include "game/core/RunResult.h"
#include "game/core/Saturate.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SingleInstance.h"
#include "game/core/calls.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PlaceableInventory.h"
#include "game/economy/Price.h"
#include "game/economy/UpgradeIdMigration.h"
#include "game/economy/UpgradeManager.h"
#include "game/exploits/ExploitManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerData.h"
#include <algorithm>

static constexpr float SaveDelay = 0.5f;                  // real seconds in which further changes join a save

COMPONENT(PlayerManager)
void PlayerManager::Describe(Fields& f) {
    FIELDS(useAggregatePlayerDataLoadedEvent);
    f.Add(true, "GodMode", _godMode);
    f["GodMode"].Editable([](void* player, const void* on) { static_cast<PlayerManager*>(player)->SetGodMode(*static_cast<const bool*>(on)); });
}

PlayerManager::PlayerManager() : PlayerManager(std::make_unique<PlayerData>()) {}
PlayerManager::PlayerManager(std::unique_ptr<PlayerData> data)
    : PlayerAppearance(*data, _catalog), PlayerProgress(*data, _catalog), _data(std::move(data)),
      _wallet(std::make_unique<CurrencyManager>()), _placeables(std::make_unique<PlaceableInventory>()), _exploits(std::make_unique<ExploitManager>()),
      _petProgress(std::make_unique<PetProgressManager>(*_data)) {}
PlayerManager::~PlayerManager() = default;

template <class... Args> void PlayerManager::SaveAfter(Event<Args...>& event) {
    _heard.push_back(event.Listen([this](Args...) { SavePlayerData(); }));
}

void PlayerManager::Awake() {
    if (!BecomeInstance(this)) return;
    ServiceLocator::Register<IPlayerManager>(this);
    CurrencyManager::OfPlayer = _wallet.get();
    PlaceableInventory::OfPlayer = _placeables.get();
    SaveAfter(_wallet->OnCurrencyChanged);
    SaveAfter(_placeables->OnPlaceableChanged);
    IRun::OnResult.Add(this, &PlayerManager::FinishRun);
    SaveAfter(_petProgress->OnPetEvolved);
    SaveAfter(_petProgress->OnPetHatched);
    _heard.push_back(_petProgress->OnPetEvolved.Listen([](const std::string& pet, int stage) { AnalyticsManager::LogPetEvolved(pet, stage); }));
    _heard.push_back(_petProgress->OnPetHatched.Listen([](const std::string& egg, const std::string& pet) { AnalyticsManager::LogPetHatched(egg, pet); }));
    _heard.push_back(OnSaveFailed.Listen([](const std::string& file, const std::string& reason) {
        const bool isProfile = file == ProfileStore::RunFile || Preferences::CantBeWritten();
        if (IRun* run = IRun::Current(); run && isProfile) run->ErrorHandler.ReportCriticalError("SavePlayerDataLocal exception: " + reason, "Błąd zapisu lokalnego.");
    }));
}

// ---- content ----

void PlayerManager::InitContent(GameContentCatalogSO* catalog) {
    if (!catalog) return;
    _catalog = catalog;
    if (catalog->exploitDatabase) {
        auto cards = std::make_unique<ExploitManager>(catalog->exploitDatabase.get());
        cards->LoadFromPlayerData(_exploits->GetInventoryIds(), _exploits->SlotCount());
        _exploits = std::move(cards);
        SaveAfter(_exploits->OnExploitAdded);
        SaveAfter(_exploits->OnExploitConsumed);
        SaveAfter(_exploits->OnExploitDiscarded);
    }
    EnsureMinimumPlayerData();
    EnsureDefaultSelections();
    OnPlayerDataLoaded();
}

// What every player has: the free levels and characters, the egg of the first pet and the free eggs.
void PlayerManager::EnsureMinimumPlayerData() {
    EnsureBaselineUnlocked();
    UnlockFreeItems();
    if (!_catalog) return;
    bool isFirst = true;
    for (PetData* pet : _catalog->Pets()) {
        const EggDefinitionSO* egg = pet->egg.get();
        if (!egg || egg->eggId.empty()) continue;
        bool given = (std::exchange(isFirst, false) || egg->HatchPrice().IsFree()) && !IsUnlocked(pet);   // no second egg for a pet that has hatched
        if (given && _petProgress->AddEgg(egg->eggId)) Logger::LogInfo("[PlayerManager] Auto-added free egg '" + egg->eggId + "' to inventory.", Tags::Player);
    }
}

bool PlayerManager::IsReady() const { return _store.IsLoaded() && _catalog && _catalog->characterList; }

Routine PlayerManager::WaitUntilReady(float timeoutSeconds) {
    for (double end = Time::realtime + timeoutSeconds; !IsReady() && Time::realtime < end;) co_await NextFrame();
    if (!IsReady()) Logger::LogWarning("[PlayerManager] WaitUntilReadyAsync timed out", Tags::Player);
}

// ---- buying ----

TradeResult PlayerManager::Trade(const Price& price, const std::function<bool()>& give) {
    if (!price.TryPurchase()) return TradeResult::TooExpensive;
    bool given = give();
    if (!given) _wallet->SetCurrency(price.CurrencyId(), SaturatingAdd(price.GetPlayerCurrencyAmount(), price.Cost()));
    SavePlayerDataImmediateLocal();
    SavePlayerData();                                     // to the cloud as well
    return given ? TradeResult::Done : TradeResult::NothingGiven;
}

// ---- the end of a run ----

// First it is paid, then it is counted. The screen that follows shows coins and stars as the player's, so they are saved before he
// could see them, together with what achievements add to them in this frame.
void PlayerManager::FinishRun(const RunResult& run) {
    if (run.runIsOver) PayRun(run);
    RecordRun(run);
    RaisePet(run.distance);
    _data->unpaidRun = run.runIsOver ? std::nullopt : std::optional(run.LeftAfterLevel());
    StopRoutine(_saving);
    _saving = StartRoutine(SaveIn(0));
}

void PlayerManager::SecureRun(const RunResult& earned) {
    _data->unpaidRun = earned;
    if (_saving) SavePlayerDataImmediateLocal();          // other changes wait, too, such as a gadget that was used up in this run
    else _store.SaveRun(earned);
}

void PlayerManager::PayRun(const RunResult& run) {
    if (run.coins > 0) {
        _wallet->AddCoins(run.coins);
        Note(Tags::Player, "[CurrencyCommit] Granted coins: base={0}, bonus={1}, total={2}", run.baseCoins, run.coins - run.baseCoins, run.coins);
        AnalyticsManager::LogCurrencyEarned("coin", run.coins, "run_end");
    }
    if (run.gems > 0) {
        _wallet->AddGems(run.gems);
        Note(Tags::Player, "[CurrencyCommit] Granted gems: {0}", run.gems);
        AnalyticsManager::LogCurrencyEarned("gem", run.gems, "run");
    }
}

std::optional<float> PlayerManager::MetresToHatch() const {
    const OwnedEggEntry* owned = _petProgress->GetEgg(SelectedEggId());
    const EggDefinitionSO* egg = owned ? FindEggDefinition(owned->eggId) : nullptr;
    if (!egg) return {};
    return std::max(0.f, egg->Tier().hatchDistance - owned->progress);
}

void PlayerManager::RaisePet(float metres) {
    auto find = [this](std::string_view eggId) { return FindEggDefinition(eggId); };
    auto tell = [](const std::string& eggId) { Note(Tags::Player, "[GameplayManager] Egg ready to hatch: {0}", eggId); };
    const PetData* pet = GetSelectedPetData();
    if (HasActiveEgg()) _petProgress->AddIncubationProgress(metres, SelectedEggId(), find, tell);
    else if (pet) _petProgress->AddXP(pet->petName, RoundHalfEven(metres), pet->evolution.get());
}

// ---- loading ----

void PlayerManager::LoadPlayerData(std::function<void()> onLoaded) {
    _store.Load([this, onLoaded = std::move(onLoaded)](PlayerData data, bool differs) {
        Apply(std::move(data));
        if (std::optional<RunResult> killed = _data->unpaidRun) {   // over now, as if the player had left it then
            killed->end = RunEnd::Quit;
            killed->runIsOver = true;
            FinishRun(*killed);
        }
        if (differs) SavePlayerData();
        if (onLoaded) onLoaded();
    });
}

void PlayerManager::Apply(PlayerData data) {
    data.MigrateIfNeeded();
    data.Validate();
    data.RemoveDuplicates();
    data.version = PlayerData::CurrentVersion;            // a newer version's record was backed up before

    bool isOld = data.currencies.empty();                 // with coins and gems only in their own fields
    _wallet->Reset(isOld ? data.coins : 0, isOld ? data.gems : 0);
    _wallet->LoadFromEntries(data.currencies);
    _placeables->LoadFromEntries(data.placeables);
    _exploits->LoadFromPlayerData(data.exploitInventory, data.exploitSlotCount);
    const int renamed = UpgradeIdMigration::MigrateEntries(data.upgradeLevels);
    if (renamed > 0) Note(Tags::Player, "[PlayerManager] Migrated {0} upgrade ID(s) to new format", renamed);
    if (UpgradeManager::Instance) UpgradeManager::Instance->ApplyUpgradeLevelEntries(data.upgradeLevels);

    *_data = std::move(data);
    RestoreNames();
    RestoreLevels();
    EnsureMinimumPlayerData();
    EnsureDefaultSelections();
    PublishDataLoadedEvents();
    OnSelectedLevelChanged(SelectedLevel(), IsLevelUnlocked(SelectedLevel()));
}

void PlayerManager::PublishDataLoadedEvents() {
    using namespace PlayerEvents;
    int coins = _wallet->Coins(), gems = _wallet->Gems();
    if (useAggregatePlayerDataLoadedEvent)
        return EventBus::Instance().Publish(PlayerDataAggregateEvent{.Coins = coins, .Gems = gems, .Character = SelectedCharacter(), .Pet = SelectedPet(), .Level = SelectedLevel()});
    for (auto& [id, amount] : _wallet->GetSnapshot())
        EventBus::Instance().Publish(PlayerCurrencyChangedEvent{.CurrencyId = id, .NewValue = amount, .Coins = coins, .Gems = gems});
    EventBus::Instance().Publish(PlayerDataLoadedEvent{.Data = _data.get()});
}

// ---- saving ----

PlayerData PlayerManager::GetDataSnapshot() const {
    PlayerData data = *_data;
    data.currencies = _wallet->GetAllCurrencyEntries();
    data.coins = _wallet->Coins();
    data.gems = _wallet->Gems();
    data.placeables = _placeables->GetEntries();
    data.exploitInventory = _exploits->GetInventoryIds();
    data.exploitSlotCount = _exploits->SlotCount();
    if (UpgradeManager::Instance) data.upgradeLevels = UpgradeManager::Instance->GetUpgradeLevelEntries();
    return data;
}

std::string PlayerManager::SaveToJson() {
    EnsureMinimumPlayerData();
    PlayerData data = GetDataSnapshot();
    data.Validate();
    data.RemoveDuplicates();
    return ToJson(data);
}

void PlayerManager::SavePlayerData() { if (!_saving) _saving = StartRoutine(SaveIn(SaveDelay)); }

Routine PlayerManager::SaveIn(float seconds) {
    co_await RealSeconds(seconds);
    _store.Save(SaveToJson());
}

void PlayerManager::SavePlayerDataImmediateLocal() { _store.SaveLocal(SaveToJson()); }
void PlayerManager::OnApplicationPause(bool paused) { if (paused) SavePlayerDataImmediateLocal(); }
void PlayerManager::OnApplicationQuit() { SavePlayerDataImmediateLocal(); }

void PlayerManager::DeletePlayerSave(bool resetInMemory, bool forceCloud) {
    StopRoutine(_saving);
    _store.Delete(forceCloud);
    if (resetInMemory) ResetInMemoryState();
}

void PlayerManager::ResetPlayerData() {
    ResetInMemoryState();
    SavePlayerData();
}

// Placeables, exploits and upgrades stay.
void PlayerManager::ResetInMemoryState() {
    *_data = PlayerData();
    _wallet->Reset();
    ResetUnlocks();
    RestoreLevels();
    EnsureMinimumPlayerData();                            // gives the egg that is selected next
    EnsureDefaultSelections();
    PublishDataLoadedEvents();
    OnSelectedLevelChanged(SelectedLevel(), true);
}
