// The scenery behind every menu: the world that the player has reached, lit as in his next level. Its camera sways a little for an
// impression of depth.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/object.h"

class LevelConfigSO;

class MenuBackdrop final : public Component {
public:
    static inline Ref<MenuBackdrop> Instance;             // empty outside the main menu's scene
    void ShowSigns(bool shown) { if (signs) signs->SetActive(shown); }

    Ref<LevelConfigSO> level;                             // used when the content has no levels
    Vec3 cameraPlace;                                     // the same view as in a run, when its camera is at rest
    Vec2 sway;                                            // how far the camera sways to each side, in units
    float swayTime = 12;                                  // seconds there and back
    Ref<GameObject> signs;                                // signs in the street. They are hidden on other screens, which would half cover them

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    const LevelConfigSO* ReachedLevel() const;
};
