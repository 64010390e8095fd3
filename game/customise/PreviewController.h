// Shows an animated character and a pet or its egg on a canvas: the chosen ones beside the lists, and the one in the middle of a list.
#pragma once
#include "engine/scene/assets.h"

class CharacterData;
class EggDefinitionSO;
class PetData;
class SkinData;
struct EntityItemData;

class PreviewController final : public Component {
public:
    void ShowCharacter(const CharacterData* character, const SkinData* skin);
    void ShowPet(const PetData* pet, const SkinData* skin);   // shows the pet at its stage
    void ShowEgg(const EggDefinitionSO* egg);             // the egg takes the pet's place
    bool ShowEntity(const EntityItemData& data);          // shows a character, pet or egg in its current skin. Returns false if it has no visuals
    void CheerCharacter();                                // plays the character's happy animation
    void CheerPet();
    void Cheer();                                         // lets both cheer, if they are shown
    void SetColor(const Color& color);                    // tints both until others are shown

    void Show();
    void Hide();
    void DestroyCharacterPreview();
    void DestroyPetPreview();
    void Clear();                                         // removes both
    void Describe(Fields& f);
private:
    void CelebrateAt(GameObject* figure);
    GameObject* MakePlace(const std::string& name, const Ref<GameObject>& container);

    Ref<GameObject> characterPreviewContainer, petPreviewContainer, previewPanelRoot;   // without one of them, it is this object
    float previewScaleMultiplier = 2.5f;                  // a factor for pets and eggs
    Ref<Template> cheerEffect;                            // it appears round the figure's feet
    Ref<GameObject> currentCharacterPreview, currentPetPreview;
};
