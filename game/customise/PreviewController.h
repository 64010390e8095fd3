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
    void ShowPet(const PetData* pet, const SkinData* skin);   // at its stage
    void ShowEgg(const EggDefinitionSO* egg);             // takes the pet's place
    bool ShowEntity(const EntityItemData& data);          // a character, pet or egg, in its current skin; false: it has no visuals
    void CheerCharacter();                                // plays its happy animation
    void CheerPet();
    void Cheer();                                         // both, if they are shown

    void Show();
    void Hide();
    void DestroyCharacterPreview();
    void DestroyPetPreview();
    void Clear();                                         // both
    void Describe(Fields& f);
private:
    void CelebrateAt(GameObject* figure);
    GameObject* MakePlace(const std::string& name, const Ref<GameObject>& container);

    Ref<GameObject> characterPreviewContainer, petPreviewContainer, previewPanelRoot;   // without: its own object
    float previewScaleMultiplier = 2.5f;                  // of pets and eggs
    Ref<Template> cheerEffect;                            // round the figure's feet
    Ref<GameObject> currentCharacterPreview, currentPetPreview;
};
