// The player's egg on the button that leads to it, while it wants to hatch.
#include "engine/scene/object.h"
#include "engine/ui/image.h"
#include "game/core/EventBus.h"
#include "game/core/PlayerEvents.h"
#include "game/profile/PetData.h"
#include "game/profile/PlayerManager.h"

class ReadyEggSign final : public Component {
public:
    void OnEnable() override {
        EventBus::Instance().Subscribe(_heard, this, &ReadyEggSign::OnPetChanged);
        EventBus::Instance().Subscribe(_heard, this, &ReadyEggSign::OnEggChanged);
        Show();
    }
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f) { FIELDS(icon); }
private:
    void OnPetChanged(const PlayerEvents::PlayerPetChangedEvent&) { Show(); }
    void OnEggChanged(const PlayerEvents::PlayerEggSelectionChangedEvent&) { Show(); }
    void Show() {
        auto* player = PlayerManager::Instance.get();
        const EggDefinitionSO* egg = player && player->MetresToHatch() == 0.f ? player->FindEggDefinition(player->SelectedEggId()) : nullptr;
        icon->gameObject->SetActive(egg);
        if (egg) icon->sprite = egg->eggIcon;
    }
    Ref<Image> icon;
    Subscriptions _heard;
};
COMPONENT(ReadyEggSign)
