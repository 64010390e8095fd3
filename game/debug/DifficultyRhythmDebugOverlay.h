// Why the road is as it is, in a panel over everything: the run's difficulty, the rhythm of its segments, and what they are drawn from.
// Three taps in the lower left corner of the screen show or hide it; while it is shown, two in the upper left one switch between
// more and less detail.
#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/debug/CornerTaps.h"

class DifficultyProfileSO;
class GameDifficultyManager;
class LevelGenerator;
class SegmentSequenceController;

ENUM(OverlayDetailMode, Compact, Full)

class DifficultyRhythmDebugOverlay final : public Component {
public:
    bool IsVisible() const { return _canvas && _canvas->gameObject->ActiveSelf(); }
    void SetVisible(bool visible);
    void Toggle() { SetVisible(!IsVisible()); }
    void ToggleDetailMode();
    static LevelGenerator* GetLevelGenerator();           // the run's generator, or nullptr

    bool startVisible = false;
    bool enableCornerTapToggle = true;                    // off: taps do nothing at all
    float tapZoneSize = 0.1f;                             // the size of the corners, as a part of the screen
    int tapCountToToggle = 3;
    float tapResetTime = 1.5f;                            // seconds after which the count of taps restarts, for both corners
    bool enableDetailModeCornerTapToggle = true;
    float detailModeTapZoneSize = 0.1f;
    int tapCountToToggleDetailMode = 2;

    Vec2 compactPanelSize{760, 430}, fullPanelSize{840, 680};
    Vec2 panelOffset{18, -18};                            // counted from the upper left corner
    float compactFontSize = 28, fullFontSize = 24;
    Color panelColor{0, 0, 0, 0.62f}, textColor{0.85f, 1, 0.85f, 1};
    Color accentColor{1, 0.92f, 0.3f, 1}, warningColor{1, 0.45f, 0.45f, 1}, goodColor{0.55f, 1, 0.7f, 1};
    bool showProfileSection = true, showRhythmSection = true, showLevelSection = true, showTextBars = true;
    OverlayDetailMode detailMode = OverlayDetailMode::Compact;

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);

private:
    void HandleTaps();
    void BuildUI();
    void ApplyPresentationMode();
    void RefreshText();
    std::string BuildDifficultyText(const GameDifficultyManager* dm) const;
    std::string BuildRhythmText(const GameDifficultyManager* dm, const SegmentSequenceController* sc) const;
    std::string BuildGeneratorText(const LevelGenerator* gen) const;

    // ---- pieces of the texts ----
    static std::string ToHtml(Color color);               // #RRGGBBAA
    static std::string Colored(Color color, const std::string& text);
    static std::string FormatFlags(const std::string& flags, Color color);
    static std::string FormatSegments(int count);
    static std::string GetProfileReasonText(const GameDifficultyManager& dm);
    static std::string BuildDifficultyRampText(const GameDifficultyManager& dm, const DifficultyProfileSO* profile);
    std::string Heading(const std::string& title) const;
    std::string BuildValueWithBar(float value, float max, Color color) const;
    std::string BuildAdaptiveProgressText(const GameDifficultyManager& dm) const;

    Ref<Canvas> _canvas;
    Ref<RectTransform> _panelRect;
    Ref<Text> _text;
    float _refreshTimer = 0;                              // seconds until the text is updated
    CornerTaps _toggleTaps{Align::BottomLeft}, _detailTaps{Align::TopLeft};
};
