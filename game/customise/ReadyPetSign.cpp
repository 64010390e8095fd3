// Icon on the button to the pets: shows the player's egg if it is ready to hatch, or his pet if it can evolve and he can afford that.
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "game/core/EventBus.h"
#include "game/core/PlayerEvents.h"
#include "game/profile/PetData.h"
#include "game/profile/PetProgressManager.h"
#include "game/profile/PlayerManager.h"

class ReadyPetSign final : public Component {
public:
    void OnEnable() override {
        EventBus::Instance().Subscribe(_heard, this, &ReadyPetSign::OnPetChanged);
        EventBus::Instance().Subscribe(_heard, this, &ReadyPetSign::OnEggChanged);
        EventBus::Instance().Subscribe(_heard, this, &ReadyPetSign::OnCurrencyChanged);
        if (auto* player = PlayerManager::Instance.get()) _heard.Add(player->PetProgress().OnPetEvolved, this, &ReadyPetSign::OnPetEvolved);
        Show();
    }
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f) { FIELDS(icon); }
private:
    void OnPetChanged(const PlayerEvents::PlayerPetChangedEvent&) { Show(); }
    void OnEggChanged(const PlayerEvents::PlayerEggSelectionChangedEvent&) { Show(); }
    void OnCurrencyChanged(const PlayerEvents::PlayerCurrencyChangedEvent&) { Show(); }
    void OnPetEvolved(const std::string&, int) { Show(); }

    static Sprite* ReadyEgg(const PlayerManager& player) {
        const EggDefinitionSO* egg = player.MetresToHatch() == 0.f ? player.FindEggDefinition(player.SelectedEggId()) : nullptr;
        return egg ? egg->eggIcon.get() : nullptr;
    }
    static Sprite* ReadyPet(const PlayerManager& player) {
        const PetData* pet = player.GetSelectedPetData();
        if (!pet || !pet->evolution) return nullptr;
        const PetProgressManager& progress = player.PetProgress();
        const int stage = progress.GetStage(pet->petName), next = stage + 1;
        const RarityTier& tier = pet->Tier();
        const bool grown = pet->evolution->CanEvolve(stage, progress.GetXP(pet->petName), tier.GetEvolutionDistance(next));
        if (!grown || !Price{tier.GetEvolutionPrice(next), tier.evolutionCurrency}.CanAfford()) return nullptr;
        return pet->CurrentIcon();
    }
    void Show() {
        auto* player = PlayerManager::Instance.get();
        Sprite* egg = player ? ReadyEgg(*player) : nullptr;
        Sprite* ready = egg || !player ? egg : ReadyPet(*player);
        icon->gameObject->SetActive(ready);
        if (ready) icon->sprite = ready;
    }
    Ref<Image> icon;
    Subscriptions _heard;
};
COMPONENT(ReadyPetSign)
