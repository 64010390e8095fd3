// Keeps a text readable: light before something dark, dark before something light.
#pragma once
#include "engine/ui/graphic.h"
#include <optional>

class AutoContrastText final : public Component {
public:
    Ref<Graphic> uiText;                                  // none: the one beside it
    std::vector<Ref<Graphic>> backgroundGraphics;         // their average counts
    std::optional<Color> fixedBackgroundColor;            // it is used instead of the graphics
    Color lightText, darkText{0, 0, 0, 1};
    float luminanceThreshold = 0.53f;
    bool autoUpdate = false;                              // checks again after each interval, in real time
    float updateInterval = 0.5f;

    void Apply();
    void OnEnable() override;
    void Update() override;
    void Describe(Fields& f);
private:
    Color Background() const;
    Color _lastBackgroundColor;
    double _nextUpdateTime = 0;
};
