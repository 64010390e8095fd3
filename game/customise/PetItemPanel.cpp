#include "game/customise/PetItemPanel.h"
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

static constexpr float BackgroundShade = 0.5f, BackgroundAlpha = 0.7f;   // factors for the rarity's colour

COMPONENT(PetItemPanel)
void PetItemPanel::Describe(Fields& f) {
    EntityItemPanel::Describe(f);
    FIELDS(evolutionReadyIndicator, progressBarRoot, progressBarFill, frameImage, backgroundImage, progressBarText, rarityText);
}

void PetItemPanel::OnEntitySetup() {
    const EntityItemData& pet = Data();
    if (progressBarRoot) progressBarRoot->SetActive(pet.showProgress);
    if (progressBarFill) progressBarFill->fillAmount = pet.progressFill;
    SetText(progressBarText, pet.progressText);
    if (evolutionReadyIndicator) evolutionReadyIndicator->SetActive(pet.isEvolutionReady && IsUnlocked());

    const Color c = PetRarityHelper::GetColor(PetRarity(pet.rarity));
    if (rarityText) {
        rarityText->text = PetRarityHelper::GetLocalizedName(PetRarity(pet.rarity));
        rarityText->color = c;
    }
    if (frameImage) frameImage->color = c;
    if (backgroundImage) backgroundImage->color = {c.r * BackgroundShade, c.g * BackgroundShade, c.b * BackgroundShade, BackgroundAlpha};
}
