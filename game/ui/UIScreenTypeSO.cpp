#include "game/ui/UIScreenTypeSO.h"
#include "game/core/Logger.h"
#include "game/ui/UIAnimationSettings.h"

const TopBarScreenContext TopBarScreenContext::Hidden = {.showContext = false};
void TopBarScreenContext::Describe(Fields& f) { FIELDS(showContext, showBackButton, titleKey, subtitleKey, fallbackTitle, fallbackSubtitle); }

ASSET(UIScreenTypeSO)
void UIScreenTypeSO::Describe(Fields& f) { FIELDS(id, prefabResourcePath, group, animationConfig, topBarContext); }

const Template* UIScreenTypeSO::LoadPrefab() const {
    if (!HasResourcePath()) {
        Logger::LogWarning("[UIScreenTypeSO] Screen '" + id + "' has no prefabResourcePath set.");
        return nullptr;
    }
    auto prefab = Assets::Find<Template>(prefabResourcePath);
    if (!prefab) Logger::LogError("[UIScreenTypeSO] Failed to load prefab at Resources/" + prefabResourcePath + " for screen '" + id + "'.");
    return prefab;
}

ASSET(UIScreenTypeListSO)
void UIScreenTypeListSO::Describe(Fields& f) { FIELDS(screens); }
UIScreenTypeSO* UIScreenTypeListSO::GetScreenById(const std::string& id) const {
    for (auto& s : screens) if (s && s->id == id) return s.get();
    return nullptr;
}
