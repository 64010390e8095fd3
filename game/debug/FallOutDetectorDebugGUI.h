// Shows what the run's fall-out detector sees: how far the player is above the height at which he counts as fallen. F7 shows and hides it.
#pragma once
#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

class FallOutDetector;
class Image;
class Text;

class FallOutDetectorDebugGUI final : public Component {
public:
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    void ShowDetector();
    void DrawLine(Vec2 from, Vec2 to, const Color& color);
    void AddSection(const std::string& title);
    void AddRow(const std::string& label, const std::string& value) { AddRow(label, value, Color()); }
    void AddRow(const std::string& label, const std::string& value, const Color& color);

    bool showGUI = true;
    std::string toggleKey = "F7";
    Color safeColor{0.2f, 0.9f, 0.2f, 1}, warningColor{1, 0.9f, 0.2f, 1}, dangerColor{1, 0.3f, 0.3f, 1}, coolingColor{0.7f, 0.7f, 0.7f, 1};
    Ref<GameObject> panel, waitingBar;
    Ref<Image> waitingFill;
    Ref<Text> labels, values, report;                     // the lines of `values` stand beside those of `labels`
    Subscriptions _heard;
};
