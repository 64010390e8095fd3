// A pet or its egg in a list: also shows how rare it is, and how far it is on its way to hatch or to evolve.
#pragma once
#include "game/customise/EntityItemPanel.h"

class PetItemPanel final : public EntityItemPanel {
public:
    void Describe(Fields& f);
private:
    void OnEntitySetup() override;

    Ref<GameObject> evolutionReadyIndicator, progressBarRoot;
    Ref<Image> progressBarFill, frameImage, backgroundImage;
    Ref<Text> progressBarText, rarityText;
};
