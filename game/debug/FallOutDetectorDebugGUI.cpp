#include "game/debug/FallOutDetectorDebugGUI.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/draw/line.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/IPlayerController.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"

static constexpr float LongestWait = 3;                   // the seconds that fill the bar
static constexpr float LineTime = 0.5f;                   // seconds

COMPONENT(FallOutDetectorDebugGUI)
void FallOutDetectorDebugGUI::Describe(Fields& f) {
    FIELDS(showGUI, toggleKey, safeColor, warningColor, dangerColor, coolingColor, panel, waitingBar, waitingFill, labels, values, report);
}

void FallOutDetectorDebugGUI::OnEnable() { _heard.Add(FallOutDetector::OnDebugLine, this, &FallOutDetectorDebugGUI::DrawLine); }

void FallOutDetectorDebugGUI::OnDisable() {
    _heard.Clear();
    panel->SetActive(false);
}

void FallOutDetectorDebugGUI::DrawLine(Vec2 from, Vec2 to, const Color& color) {
    if (!panel->ActiveSelf()) return;
    auto* line = (new GameObject("DebugLine"))->AddComponent<LineRenderer>();
    line->SetPoints({from, to});
    line->color = color;
    line->sortingLayer = "Foreground";
    Destroy(line->gameObject, LineTime);
}

void FallOutDetectorDebugGUI::Update() {
    if (Input::KeyDown(toggleKey)) showGUI = !showGUI;
    panel->SetActive(showGUI && GameplayManager::Instance);
    if (panel->ActiveSelf()) ShowDetector();
}

void FallOutDetectorDebugGUI::AddRow(const std::string& label, const std::string& value, const Color& color) {
    auto part = [](float share) { return Clamp(RoundHalfEven(share * 255), 0, 255); };
    char tag[24];
    std::snprintf(tag, sizeof tag, "<color=#%02x%02x%02x>", part(color.r), part(color.g), part(color.b));
    labels->text += label + "\n";
    values->text += tag + value + "</color>\n";
}
void FallOutDetectorDebugGUI::AddSection(const std::string& title) { AddRow("\n<b>" + title + "</b>", "\n"); }

// Reads a private field by its name in the detector's Describe.
template <class T> static T Read(const FallOutDetector& detector, const char* field) {
    const Field* f = TypeInfoOf<FallOutDetector>().Find(field);
    return *reinterpret_cast<const T*>(reinterpret_cast<const char*>(&detector) + f->offset);
}

void FallOutDetectorDebugGUI::ShowDetector() {
    auto& run = *GameplayManager::Instance;
    auto& detector = run.fallOutDetector;
    const auto* config = run.config ? run.config->fallOutConfig.get() : nullptr;
    auto* player = run.GetPlayer();
    const Body* body = player ? player->FindComponent<Body>() : nullptr;
    const float y = player ? player->SceneObject()->Position().y : 0, speed = player ? player->VelocityY() : 0, gravity = body ? body->gravityScale : 0;
    const float threshold = Read<float>(detector, "_thresholdY"), above = y - threshold, cooldown = Read<float>(detector, "_cooldown");
    const bool waits = Read<FallState>(detector, "_state") == FallState::WaitingGround;
    const int falls = Read<int>(detector, "_fallCount");
    const Color& height = above > 3 ? safeColor : above > 0 ? warningColor : dangerColor;
    auto number = [](float v) { return Format("{0:F2}", v); };

    labels->text = values->text = "";
    AddRow("<b>Fall Detector</b>", "[" + toggleKey + "]");
    if (waits) AddRow("", "WAITING", warningColor);
    else if (cooldown > 0) AddRow("", "COOLDOWN", coolingColor);
    else AddRow("", above > 3 ? "SAFE" : above > 0 ? "WARNING" : "FALLING", height);

    AddSection("PLAYER");
    AddRow("Position Y", number(y));
    AddRow("Velocity Y", number(speed), std::abs(speed) < 10 ? safeColor : std::abs(speed) < 30 ? warningColor : dangerColor);
    AddRow("Gravity", Format("{0:F1}", gravity), gravity > 0 ? safeColor : warningColor);
    AddRow("Ground Y", number(Read<float>(detector, "_segmentMinY")));
    AddRow("Threshold Y", number(threshold));
    AddRow("Distance", number(above), height);
    if (y < -30) AddRow("DANGER", "Below -50 = Emergency!", dangerColor);

    AddSection("SEGMENT");
    AddRow("Cached", detector.CachedSegmentName());
    AddRow("Target X", Format("{0:F1}", Read<float>(detector, "_waitingTargetX")));

    AddSection("CONFIG");
    const bool enabled = !config || config->enabled;
    AddRow("Enabled", enabled ? "ON" : "OFF", enabled ? safeColor : dangerColor);
    AddRow("Fall Offset", number(config ? config->fallBelowAnchorsOffset : 0.5f));

    AddSection("STATS");
    AddRow("Falls", std::to_string(falls));
    AddRow("Respawns", std::to_string(Read<int>(detector, "_respawnCount")));
    AddRow("Cooldown", cooldown > 0 ? Format("{0:F2}s", cooldown) : "Ready");
    if (falls > 0) AddRow("Last Fall", Format("{0:F1}s ago", Time::time - Read<float>(detector, "_lastFallTime")));

    const float waited = Read<float>(detector, "_stateTimer");
    if (waits) {
        AddSection("Waiting for Ground");
        AddRow("Time", Format("{0:F1}s / 3.0s", waited));
    }
    waitingBar->SetActive(waits);
    waitingFill->fillAmount = Clamp(waited / LongestWait, 0.f, 1.f);
    waitingFill->color = waited < LongestWait / 2 ? warningColor : dangerColor;
    report->text = "<b>STATUS</b>\n" + detector.LastCheckResult() + "\n<size=80%>" + detector.LastRaycastDebug() + "</size>";
}
