// Sells what has a price outside the store: the next level of an upgrade, a character, a skin, an egg. It asks the player, then takes
// the money and gives the goods in one step, or says why not.
//
//     purchases->TryPurchaseCharacter(character, [this] { Refresh(); });     // only called after a purchase
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/calls.h"

class CharacterData;
class EggDefinitionSO;
class PetData;
class SkinData;
class SoundEventSO;
class Sprite;
struct Price;

class PurchaseDialogService final : public Component {
public:
    using Then = std::function<void()>;

    // ---- asks, and buys when the player says yes ----
    void ShowUpgradePanel(const std::string& upgradeId, const Then& onUpgraded);   // shows what the upgrade's next level brings, and costs
    void TryPurchaseCharacter(CharacterData* character, const Then& onSuccess);
    void TryPurchaseSkin(SkinData* skin, const Then& onSuccess);
    void TryPurchaseEgg(PetData* pet, const Then& onSuccess);
    void ShowPetEvolutionPanel(const PetData* pet, const Then& onEvolved);         // shows the pet's evolution so far, and its next stage

    // ---- only asks ----
    void ShowPurchaseConfirmation(const CharacterData* character, const Then& onConfirm);
    void ShowPurchaseConfirmation(const EggDefinitionSO* egg, const Then& onConfirm);
    void ShowPurchaseConfirmation(const PetData* pet, const Then& onConfirm);      // asks about the pet's egg
    void ShowHatchConfirmation(const EggDefinitionSO* egg, const Then& onConfirm);

    // ---- for code that sells something itself ----
    bool CanPay(const Price& price);                      // tells the player if he can't pay
    void ShowNotEnoughCurrencyDialog(const std::string& currencyName);
    template <class... Args> void ShowInfoDialog(const std::string& titleKey, const std::string& bodyKey, const Args&... args) {
        PlaySfx(buttonClickSound.get());
        Tell(Localize(titleKey), LocalizeFormat(bodyKey, args...));
    }
    void NotifyPurchaseSuccess();
    void NotifyPurchaseSuccessSilent();                   // shows no dialog
    void NotifyPurchaseFailed(const std::string& reason);

    Event<> OnPurchaseSuccess;
    Event<const std::string&> OnPurchaseFailed;
    Ref<SoundEventSO> buttonClickSound, purchaseSuccessSound, purchaseFailedSound;
    void Describe(Fields& f);
private:
    static std::string CurrencyName(const Price& price);
    void Tell(const std::string& title, const std::string& message);
    void Ask(const std::string& titleKey, const std::string& bodyKey, const Price& price, Sprite* picture, const Then& onConfirm, const std::string& name = "");
    void ExecutePetEvolution(const PetData* pet, int targetStage, const Price& price, int requiredDistance, const Then& onEvolved);
    void Buy(const Price& price, const std::function<bool()>& give, const Then& tell, const Then& onSuccess);
};
