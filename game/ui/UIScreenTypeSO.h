// The definition of a screen: its id, its layer, its template, its animations, and what the top bar shows.
#pragma once
#include "engine/scene/assets.h"

class PanelAnimationConfigSO;

// The layers. Only screens and dialogs are stacked. From the back to the front: Screen, HUD, Overlay, Dialog, Notification, Banner.
ENUM(UIGroupType, Screen, HUD, Dialog, Overlay, Notification, Banner)

// What the menus' top bar shows while a screen is the active one. Texts are keys; the fallback stands in for a missing text.
struct TopBarScreenContext {
    bool showContext = true, showBackButton = false;
    std::string titleKey, subtitleKey, fallbackTitle, fallbackSubtitle;
    static const TopBarScreenContext Hidden;
    void Describe(Fields& f);
};

class UIScreenTypeSO final : public Asset {
public:
    std::string id;                                       // see ScreenNames
    std::string prefabResourcePath;                       // the name of its template; by default the id
    UIGroupType group = UIGroupType::Screen;
    Ref<PanelAnimationConfigSO> animationConfig;          // for opening and closing
    TopBarScreenContext topBarContext;

    bool HasResourcePath() const { return !prefabResourcePath.empty(); }
    const Template* LoadPrefab() const;                   // nullptr, with a message in the log, when there is none
    void OnValidate() override { if (!HasResourcePath()) prefabResourcePath = id; }
    void Describe(Fields& f);
};

class UIScreenTypeListSO final : public Asset {
public:
    std::vector<Ref<UIScreenTypeSO>> screens;
    UIScreenTypeSO* GetScreenById(const std::string& id) const;   // the first of them, or nullptr
    void SetScreens(std::vector<Ref<UIScreenTypeSO>> newScreens) { screens = std::move(newScreens); }
    void Describe(Fields& f);
};
