// The dialog in which a pet evolves: an operation of the purchase service, as it has a price.
#include "engine/scene/object.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"
#include "game/store/EvolutionTimelineBuilder.h"
#include "game/store/PurchaseDialogService.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/ToastManager.h"

static std::function<void(RectTransform*)> Body(const PetData* pet, int stage, const std::string& top, const std::string& bottom) {
    return [pet = Ref(pet), stage, top, bottom](RectTransform* area) {
        const auto* look = EvolutionTimelineSettingsSO::Instance();
        if (!look || !look->evolutionBodyPrefab) return;
        auto* column = area->gameObject->AddComponent<Column>();
        column->controlWidth = column->controlHeight = column->expandWidth = true;
        GameObject* body = Instantiate(look->evolutionBodyPrefab.get(), area->gameObject);
        body->FindChild("topText")->GetComponent<Text>()->text = top;
        EvolutionTimelineBuilder::Build(body->FindChild("timeline"), pet.get(), stage);
        body->FindChild("bottomText")->GetComponent<Text>()->text = bottom;
    };
}

void PurchaseDialogService::ShowPetEvolutionPanel(const PetData* pet, const Then& onEvolved) {
    auto* player = PlayerManager::Instance.get();
    if (!pet || !pet->evolution || !player) return;
    PlaySfx(buttonClickSound.get());
    const PetProgressManager& progress = player->PetProgress();
    const int current = pet->egg && !player->IsUnlocked(pet) ? -1 : progress.GetStage(pet->petName), target = current + 1;
    const EvolutionStage* stage = pet->evolution->GetStage(current);

    const std::string suffix = stage && !stage->displaySuffix.empty() ? stage->displaySuffix : Format("Stage {0}", current);
    const std::string top = "<b>" + pet->petName + "</b>\n" + LocalizeFormat("PET_EVOLUTION_STAGE", target, suffix);
    std::string details;
    auto add = [&](const std::string& line) { details += (details.empty() ? "" : "\n") + line; };
    const auto strengthAt = [&](int number) {
        const EvolutionStage* at = pet->evolution->GetStage(number);
        return FillIn("{0:F1}", at ? at->specialMultiplier : 1.f);
    };

    DialogArgs dialog{.Title = Localize("PET_EVOLUTION_INFO_TITLE")};
    if (current >= pet->evolution->MaxStageIndex()) {
        if (stage && stage->specialMultiplier > 1) add(LocalizeFormat("PET_EVOLUTION_SPECIAL", strengthAt(current)));
        add("<color=#E6CC33>" + Localize("PET_EVOLUTION_MAX_STAGE") + "</color>");
    } else if (current < 0) {
        const OwnedEggEntry* egg = progress.GetEgg(pet->egg->eggId);
        const int metres = int(std::ceil(pet->Tier().hatchDistance - (egg ? egg->progress : 0)));
        if (metres > 0) add(LocalizeFormat(egg ? "SUMMARY_TO_HATCH" : "PET_EGG_DISTANCE", metres));
        if (const Price price = pet->egg->HatchPrice(); !price.IsFree()) add(LocalizeFormat("PET_EGG_COST", price.GetFormattedPrice()));
    } else {
        const RarityTier& tier = pet->Tier();
        const int distance = tier.GetEvolutionDistance(target), xp = progress.GetXP(pet->petName);
        const Price price{tier.GetEvolutionPrice(target), tier.evolutionCurrency};
        const bool canPay = price.CanAfford(), ready = pet->evolution->CanEvolve(current, xp, distance);
        add(LocalizeFormat("PET_EVOLUTION_XP", distance > 0 ? std::min(xp, distance) : xp, distance));
        if (strengthAt(current) != strengthAt(target)) add(LocalizeFormat("PET_EVOLUTION_GAIN", strengthAt(current), strengthAt(target)));
        if (!price.IsFree()) {
            const std::string cost = LocalizeFormat("PET_EVOLUTION_COST", price.GetFormattedPrice());
            add(canPay ? cost : "<color=#FF6666>" + cost + "</color>");
        }
        if (canPay && ready) {
            add(Localize("PET_EVOLUTION_READY"));
            dialog.ConfirmLabel = Localize("BTN_EVOLVE");
            dialog.OnConfirm = [self = Ref(this), pet = Ref(pet), target, price, distance, onEvolved] { self->ExecutePetEvolution(pet.get(), target, price, distance, onEvolved); };
            dialog.OnCancel = [] {};
        }
    }
    dialog.ContentBuilder = Body(pet, current, top, details);
    ShowScreen(ScreenNames::Dialog, dialog);
}

void PurchaseDialogService::ExecutePetEvolution(const PetData* pet, int targetStage, const Price& price, int requiredDistance, const Then& onEvolved) {
    auto& player = *PlayerManager::Instance;
    PetProgressManager& progress = player.PetProgress();
    if (progress.GetStage(pet->petName) != targetStage - 1) return;   // a second tap on the same button
    if (player.Trade(price, [&] { return progress.TryEvolve(pet->petName, pet->evolution.get(), requiredDistance); }) != TradeResult::Done) return PlaySfx(purchaseFailedSound.get());
    price.TellSpent(pet->petName, "evolution");
    PlaySfx(purchaseSuccessSound.get());
    const std::string& suffix = pet->evolution->GetStage(targetStage)->displaySuffix;
    const std::string reached = suffix.empty() ? std::to_string(targetStage) : suffix;
    if (auto* toasts = ToastManager::Instance.get()) toasts->Show(LocalizeFormat("TOAST_PET_EVOLVED", pet->petName, reached));
    if (onEvolved) onEvolved();
}
