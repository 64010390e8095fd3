// The player's profile: what he has, what he has done, and how it is saved.
//
//     auto* profile = PlayerManager::Instance.get();
//     profile->Currency().AddCoins(5);                   // saved by itself, like almost everything
//     profile->SelectCharacter("Courier");               // see PlayerAppearance.h
//     profile->SetLevelStars(3, 2);                      // see PlayerProgress.h
#pragma once
#include "engine/scene/component.h"
#include "game/core/IPlayerManager.h"
#include "game/profile/PlayerAppearance.h"
#include "game/profile/PlayerProgress.h"
#include "game/profile/ProfileStore.h"

struct Price;
class CurrencyManager;
class ExploitManager;
class GameContentCatalogSO;
class PetProgressManager;
class PlaceableInventory;

enum class TradeResult { Done, TooExpensive, NothingGiven };

class PlayerManager : public Component, public IPlayerManager, public PlayerAppearance, public PlayerProgress {
public:
    static inline Ref<PlayerManager> Instance;
    PlayerManager();
    ~PlayerManager() override;

    CurrencyManager& Currency() const { return *_wallet; }    // the player's wallet: a run has one of its own
    PlaceableInventory& Placeables() const { return *_placeables; }
    PetProgressManager& PetProgress() const { return *_petProgress; }
    std::optional<float> MetresToHatch() const;           // 0: the egg hatches in the next run; nullopt: the player carries no egg
    ExploitManager& Exploits() const { return *_exploits; }

    // ---- loading: once, when the game starts ----
    void InitContent(GameContentCatalogSO* catalog);
    void LoadPlayerData(std::function<void()> onLoaded = nullptr);   // calls back once, after 8 seconds at the latest
    bool IsReady() const;                                 // true when it is loaded and has the game's content
    Routine WaitUntilReady(float timeoutSeconds = 5);     // the routine ends in any case
    Event<> OnPlayerDataLoaded;                           // raised once the game's content is set

    // ---- buying: a character, an egg's hatching, an upgrade, whatever has a price ----
    // `give` hands the goods over and returns whether it did; if not, the money is refunded. Both are written to the disk at once,
    // so that the player never loses one of them when the game is killed.
    TradeResult Trade(const Price& price, const std::function<bool()>& give);

    // What a run has earned so far, in case the game is killed: then the next start pays it, otherwise the run itself at its end.
    void SecureRun(const RunResult& earned);

    // ---- saving ----
    void SavePlayerData() override;                       // saves it soon, together with later changes
    void SavePlayerDataImmediateLocal();                  // saves at once, and only on this device. Also called by itself on a pause and at the end
    PlayerData GetDataSnapshot() const;                   // the profile as everything stands now
    std::string SaveToJson();
    void DeletePlayerSave(bool resetInMemory, bool forceCloud);
    void ResetPlayerData();                               // starts a new profile

    void Awake() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;
    void Describe(Fields& f);
private:
    explicit PlayerManager(std::unique_ptr<PlayerData> data);
    void EnsureMinimumPlayerData();
    void Apply(PlayerData data);
    void PublishDataLoadedEvents();
    void ResetInMemoryState();
    Routine SaveIn(float seconds);
    void FinishRun(const RunResult& run);                 // pays the run and counts it
    void PayRun(const RunResult& run);
    void RaisePet(float metres);                          // raises the pet or the egg, whichever the player has with him
    template <class... Args> void SaveAfter(Event<Args...>& event);

    bool useAggregatePlayerDataLoadedEvent = false;       // when on, a loaded profile raises one event instead of one for each currency
    std::unique_ptr<PlayerData> _data;
    Ref<GameContentCatalogSO> _catalog;
    std::unique_ptr<CurrencyManager> _wallet;
    std::unique_ptr<PlaceableInventory> _placeables;
    std::unique_ptr<ExploitManager> _exploits;
    std::unique_ptr<PetProgressManager> _petProgress;
    ProfileStore _store;
    RoutineHandle _saving;
    std::vector<EventToken> _heard;
};
