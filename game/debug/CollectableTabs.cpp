// POWER-UPY, MODYFIKATORY and EXPLOITY: gives the developer power-ups, modifiers and cards at once.
#include "engine/base/random.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/exploits/ExploitManager.h"
#include "game/exploits/ExploitSO.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/powerups/PowerUpManager.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/run/ModifierVisualApplier.h"

// "magnet, shield", or `none` for an empty list.
template <class List, class NameOf> static std::string Names(const List& list, const char* none, NameOf nameOf) {
    std::string all;
    for (auto& entry : list) (all += all.empty() ? "" : ", ") += nameOf(entry);
    return all.empty() ? none : all;
}

// ---- POWER-UPY ----

void DebugScreenDynamic::RenderPowerUpyTab() {
    AddSectionHeader("POWER-UPY");
    auto* run = GameplayManager::Instance.get();
    if (!run) return AddLabel("GameplayManager niedostępny.");
    if (powerUps.empty()) return AddLabel("Brak PowerUpów na liście.");
    AddLabel("Aktywne: " + Names(run->PowerUps().GetActivePowerUps(), "Brak", [](auto& active) { return active.powerUp->powerUpName; }));

    AddSectionHeader("CZASOWE");
    for (auto& powerUp : powerUps) if (auto* timed = dynamic_cast<TimedPowerUpBaseSO*>(powerUp.get())) RenderTimedPowerUpEntry(timed);
    AddSectionHeader("NATYCHMIASTOWE");
    for (auto& powerUp : powerUps)
        if (powerUp && powerUp->IsInstant()) AddButton(powerUp->powerUpName, 60, [=] { GameplayManager::Instance->PowerUps().CollectPowerUp(powerUp.get()); });
}

void DebugScreenDynamic::RenderTimedPowerUpEntry(TimedPowerUpBaseSO* powerUp) {
    auto chosen = std::make_shared<float>(powerUp->duration);
    const bool active = GameplayManager::Instance->PowerUps().IsPowerUpActive(powerUp);
    AddButton(powerUp->powerUpName + (active ? " ▶" : ""), 60, [=, this] {
        const float own = std::exchange(powerUp->duration, *chosen);   // read when the power-up begins
        SafeCall([=] { GameplayManager::Instance->PowerUps().CollectPowerUp(powerUp); });
        powerUp->duration = own;
    });
    AddSlider(1, 30, *chosen, [=](float v) { return Format("{0}: {1:0}s", powerUp->powerUpName, v); }, [=](float v) { *chosen = v; });
}

// ---- MODYFIKATORY ----

static GameplayModifierManager& Rules() { return *GameplayModifierManager::Instance; }
static void RefreshLooks() { if (ModifierVisualApplier::Instance) ModifierVisualApplier::Instance->RefreshActiveEffects(); }

void DebugScreenDynamic::RenderModyfikatoryTab() {
    static constexpr std::pair<ModifierCategory, const char*> categories[] = {
        {ModifierCategory::Reward, "NAGRODY"}, {ModifierCategory::Penalty, "KARY"}, {ModifierCategory::Gameplay, "ROZGRYWKA"}, {ModifierCategory::Cosmetic, "KOSMETYCZNE"}};

    AddSectionHeader("MODYFIKATORY ROZGRYWKI");
    if (!GameplayModifierManager::Instance) return AddLabel("GameplayModifierManager niedostępny");
    AddLabel("Aktywne: " + Names(Rules().ActiveModifiers(), "Brak aktywnych", [](auto* active) { return active->id; }));
    AddButton("Wyczyść wszystkie", 60, [this] {
        Rules().Clear();
        RefreshLooks();
        RenderActiveTab();
    });
    auto* database = modifierDatabase ? modifierDatabase.get() : Rules().Database();
    if (!database || database->modifiers.empty()) return AddLabel("Brak ModifierDatabaseSO lub pusta lista.");
    for (auto& [category, title] : categories) {
        const auto modifiers = database->ByCategory(category);
        if (!modifiers.empty()) AddSectionHeader(title);
        for (auto* modifier : modifiers) RenderModifierSOEntry(modifier);
    }
}

void DebugScreenDynamic::RenderModifierSOEntry(GameplayModifierSO* modifier) {
    const bool active = Rules().Has(modifier->type), flag = modifier->valueMode == ValueCalculationMode::Flag;
    const bool cosmetic = modifier->category == ModifierCategory::Cosmetic;
    const float start = modifier->debugDefault.value_or(modifier->value);
    auto value = std::make_shared<float>(active ? Rules().GetRuntimeValue(modifier) : start);
    auto switchOn = [=] {
        Rules().Add(modifier);
        Rules().SetRuntimeValue(modifier, flag ? start : *value);
    };

    AddLabel(modifier->id);
    AddToggle(modifier->id, active, [=, this](bool on) {
        if (on) switchOn(); else Rules().RemoveByType(modifier->type);
        if (cosmetic) RefreshLooks();
        RenderActiveTab();
    });
    if (flag && !cosmetic) return;
    AddSlider(modifier->debugMin, modifier->debugMax, *value, [=](float v) { return Format("{0} {1:0.##}", flag ? "Skala:" : modifier->id, v); }, [=](float v) {
        *value = v;
        Rules().SetRuntimeValue(modifier, v);
        if (!Rules().Has(modifier->type)) return;
        if (flag) return RefreshLooks();
        Rules().RemoveByType(modifier->type);             // removes all its stacks, then adds one
        switchOn();
    });
}

// ---- EXPLOITY ----

static ExploitManager& Cards() { return PlayerManager::Instance->Exploits(); }

static void FillWithCards() {
    std::vector<ExploitSO*> known;                        // that can be added
    for (auto& card : Cards().Database()->exploits) if (card && !Trim(card->id).empty()) known.push_back(card.get());
    while (!known.empty() && !Cards().IsInventoryFull()) Cards().AddToInventory(known[size_t(Random::Range(0, int(known.size())))]);
}

void DebugScreenDynamic::RenderExploityTab() {
    AddSectionHeader("EXPLOITY");
    if (!PlayerManager::Instance) return AddLabel("ExploitManager niedostępny.");
    auto* database = Cards().Database();
    if (!database || database->exploits.empty()) return AddLabel("ExploitDatabaseSO pusta lub nieprzypisana.");
    auto addButton = [this](const std::string& text, std::function<void()> action) { AddButton(text, 60, [=, this] { action(); RenderActiveTab(); }); };

    AddLabel(Format("Inventory: {0}/{1}  (max {2})", Cards().InventoryCount(), Cards().SlotCount(), ExploitManager::MaxSlotCount));
    AddLabel(Format("Pełny: {0}  |  W bazie: {1}", Cards().IsInventoryFull() ? "TAK" : "NIE", database->exploits.size()));
    AddSectionHeader("SLOTY");
    AddSlider(ExploitManager::DefaultSlotCount, ExploitManager::MaxSlotCount, float(Cards().SlotCount()), [](float v) { return Format("Sloty: {0}", RoundHalfEven(v)); },
              [](float v) { Cards().SetSlotCount(RoundHalfEven(v)); });

    AddSectionHeader("EKWIPUNEK");
    const auto held = Cards().GetInventoryExploits();
    if (held.empty()) AddLabel("Pusty ekwipunek.");
    for (auto* card : held)
        addButton(Format("[{0}] {1}  ({2}c)", EnumName(card->rarity)[0], card->id, ExploitManager::GetDiscardValue(card->rarity)), [=] { Cards().DiscardExploit(card->id); });

    AddSectionHeader("AKCJE");
    addButton("Wyczyść inventory", [] { while (Cards().InventoryCount() > 0) Cards().RemoveAt(0); });
    addButton("Wypełnij losowo", FillWithCards);

    for (auto rarity : {ExploitRarity::Common, ExploitRarity::Rare, ExploitRarity::Epic, ExploitRarity::Legendary}) {
        const auto cards = database->ByRarity(rarity);
        if (!cards.empty()) AddSectionHeader(ToUpper(EnumName(rarity)));
        for (auto* card : cards) {
            const int count = Cards().CountInInventory(card->id);
            addButton(card->id + (count > 0 ? Format(" (x{0})", count) : ""), [=] {
                if (!Cards().AddToInventory(card)) Logger::LogWarning("[DebugExploit] Inventory full, cannot add '" + card->id + "'.", Tags::Debug);
            });
        }
    }
}
