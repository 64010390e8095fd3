// The grid that things are placed on: it lies behind the road, and spreads from the player when the edit mode begins.
#pragma once
#include "engine/draw/sprite.h"
#include "game/editmode/EditModeSettings.h"

class EditModeGridController {
public:
    EditModeGridController(const EditModeSettings& settings, GameObject* parent) : _settings(settings), _parent(parent) {}

    void Show(Vec3 from);                                 // `from` is the place from which the grid spreads
    void Tick(float way);                                 // `way` is how far the road has scrolled since Show
    void Mark(std::optional<Vec3> place, Color color);    // highlights the place where the finger points. Without a place, nothing is highlighted
    void Hide();

    Rect CalculateBounds() const;                         // the area that the grid should cover
    int CalculateMajorLineFrequency() const;              // cells from one strong line to the next
private:
    float GetPlatformWidth() const;                       // the width of the default platform
    void Rebuild();

    const EditModeSettings& _settings;
    Ref<GameObject> _parent;
    Ref<SpriteRenderer> _picture;
    Vec3 _lastCameraPos;
    float _age = 0;                                       // real seconds since it was shown
};
