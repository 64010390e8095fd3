// A line of light between two things on a canvas, for instance a selected card and its details. It follows both.
#pragma once
#include "engine/scene/component.h"
#include <array>

class Image;
class RectTransform;

ENUM(RoutingMode, Direct, LBendHorizontalFirst, LBendVerticalFirst, ZBendHorizontalFirst, ZBendVerticalFirst)

class UISelectedConnectionLine final : public Component {
public:
    bool IsActive() const;
    void ShowBetween(RectTransform* source, RectTransform* target);
    void Hide();

    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    Routine Fade(float to, float duration);
    int FindPath(Vec2 from, Vec2 to);                     // puts the path into _path, and returns the number of its pieces
    Image& Segment(size_t index);

    RoutingMode routing = RoutingMode::LBendHorizontalFirst;
    float bendBalance = 0.5f;                             // where a path with two bends turns: 0 at its start, 1 at its end
    float lineThickness = 4;
    float pulseSpeed = 4, minAlpha = 0.25f, maxAlpha = 0.85f;   // radians a second
    float showDuration = 0.18f, hideDuration = 0.14f;

    Ref<RectTransform> _source, _target;
    std::vector<Ref<Image>> _segments;                    // straight pieces; the first is the object's own image
    std::array<Vec2, 4> _path;
    bool _shown = false;                                  // or about to be, while it fades in
    float _currentAlpha = 0;
    RoutineHandle _routine;
};
