#include "game/debug/DifficultyRhythmDebugOverlay.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/ui/image.h"
#include "game/debug/DifficultyTexts.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/run/GameplayManager.h"
#include <climits>

namespace {
constexpr float RefreshInterval = 0.25f;                  // seconds
constexpr int BarWidth = 14;                              // characters
constexpr int OverlayOrder = 32000;                       // above every screen

std::string AssetName(const Asset* asset) { return asset ? asset->name : "<none>"; }
}

COMPONENT(DifficultyRhythmDebugOverlay)
void DifficultyRhythmDebugOverlay::Describe(Fields& f) {
    FIELDS(startVisible, enableCornerTapToggle, tapZoneSize, tapCountToToggle, tapResetTime, compactPanelSize, fullPanelSize, panelOffset, compactFontSize,
           fullFontSize, panelColor, textColor, accentColor, warningColor, goodColor, showProfileSection, showRhythmSection, showLevelSection, detailMode,
           enableDetailModeCornerTapToggle, detailModeTapZoneSize, tapCountToToggleDetailMode, showTextBars);
}

void DifficultyRhythmDebugOverlay::Awake() {
    BuildUI();
    SetVisible(startVisible);
}

void DifficultyRhythmDebugOverlay::Update() {
    if (enableCornerTapToggle) HandleTaps();
    if (!IsVisible() || (_refreshTimer -= Time::unscaledDeltaTime) > 0) return;
    _refreshTimer = RefreshInterval;
    RefreshText();
}

void DifficultyRhythmDebugOverlay::HandleTaps() {
    if (IsVisible() && enableDetailModeCornerTapToggle && _detailTaps.Done(detailModeTapZoneSize, tapCountToToggleDetailMode, tapResetTime)) ToggleDetailMode();
    if (_toggleTaps.Done(tapZoneSize, tapCountToToggle, tapResetTime)) Toggle();
}

// ---- the panel ----

void DifficultyRhythmDebugOverlay::BuildUI() {
    if (_canvas) return;
    _canvas = (new GameObject("DifficultyRhythmDebugOverlayCanvas", gameObject))->AddComponent<Canvas>();
    _canvas->sortingOrder = OverlayOrder;
    _canvas->scaling = CanvasScaling::Match;
    _canvas->referenceSize = {1080, 1920};

    auto* safe = (new GameObject("Safe", _canvas->gameObject))->AddComponent<SafeArea>();
    auto* panel = (new GameObject("Panel", safe->gameObject))->AddComponent<Image>();
    panel->color = panelColor;
    panel->raycastTarget = false;
    _panelRect = panel->Transform();
    _panelRect->SetAnchors(Align::TopLeft);
    _panelRect->SetPivot(PointOf(Align::TopLeft));
    _panelRect->SetAnchoredPosition(panelOffset);

    _text = (new GameObject("Text", panel->gameObject))->AddComponent<Text>();
    _text->Transform()->Fill({18, 14, 18, 14});
    _text->color = textColor;
    _text->raycastTarget = false;
    ApplyPresentationMode();
}

void DifficultyRhythmDebugOverlay::ApplyPresentationMode() {
    bool full = detailMode == OverlayDetailMode::Full;
    if (_panelRect) _panelRect->SetSize(full ? fullPanelSize : compactPanelSize);
    if (_text) _text->size = full ? fullFontSize : compactFontSize;
}

void DifficultyRhythmDebugOverlay::SetVisible(bool visible) {
    BuildUI();
    _canvas->gameObject->SetActive(visible);
    if (!visible) return;
    _refreshTimer = 0;
    RefreshText();
}

void DifficultyRhythmDebugOverlay::ToggleDetailMode() {
    detailMode = detailMode == OverlayDetailMode::Full ? OverlayDetailMode::Compact : OverlayDetailMode::Full;
    ApplyPresentationMode();
    if (IsVisible()) SetVisible(true);
}

LevelGenerator* DifficultyRhythmDebugOverlay::GetLevelGenerator() { return DifficultyTexts::GetLevelGenerator(); }

// ---- what it says ----

void DifficultyRhythmDebugOverlay::RefreshText() {
    if (!_text) return;
    auto* dm = GameDifficultyManager::Instance.get();
    auto* gen = GetLevelGenerator();
    auto* sc = gen ? gen->SequenceController() : nullptr;

    std::string text;
    auto add = [&](const std::string& section) { text += (text.empty() ? "" : "\n\n") + section; };
    if (showProfileSection) add(BuildDifficultyText(dm));
    if (showRhythmSection) add(BuildRhythmText(dm, sc));
    if (showLevelSection) add(BuildGeneratorText(gen));
    _text->text = Heading("DIFFICULTY / RHYTHM") + "\n" + (text.empty() ? "No sections enabled." : text);
}

std::string DifficultyRhythmDebugOverlay::BuildDifficultyText(const GameDifficultyManager* dm) const {
    if (!dm) return "DifficultyManager: n/a";
    const DifficultyProfileSO* profile = dm->ActiveProfile();
    std::string flags = dm->IsBeginnerOverrideActive() ? "Beginner override" : dm->IsVeteranOverrideActive() ? "Veteran override" : "";
    if (!profile) flags += "brak profilu";

    const std::string difficulty = BuildValueWithBar(dm->CurrentDifficulty(), profile ? profile->max : 3, goodColor);
    const std::string ramp = BuildDifficultyRampText(*dm, profile), reason = GetProfileReasonText(*dm), adaptive = BuildAdaptiveProgressText(*dm);
    const std::string requested = dm->RequestedProfile() ? "\nProfil z levelu: " + dm->RequestedProfile()->name : "";

    std::string text = Heading("PROFIL TRUDNOŚCI") + "\nAktywny profil: " + Colored(goodColor, AssetName(profile)) + FormatFlags(flags, warningColor);
    if (detailMode == OverlayDetailMode::Compact)
        return text + Format("\nTrudność: {0} | Ulga po stracie życia: {1:F2}", difficulty, dm->LastEffectivePenalty())
            + "\nRampa: " + ramp
            + "\nPowód: " + reason
            + "\nAwans profilu: " + adaptive
            + requested;
    return text + requested
        + "\nDlaczego ten profil: " + reason
        + "\nTrudność teraz: " + difficulty
        + "\nRampa: " + ramp
        + "\nAwans profilu: " + adaptive
        + Format("\nWartość bazowa: {0:F2} | Ulga po stracie życia: {1:F2}", dm->LastBaseDifficulty(), dm->LastEffectivePenalty());
}

std::string DifficultyRhythmDebugOverlay::BuildRhythmText(const GameDifficultyManager* dm, const SegmentSequenceController* sc) const {
    if (!sc) return "Rhythm: n/a";
    const float difficulty = dm ? dm->CurrentDifficulty() : 0;
    const RhythmPoolDebugInfo info = sc->GetDebugInfo(difficulty);
    auto percent = [&](int weight) { return info.availableWeight >= 1 ? float(weight) / float(info.availableWeight) * 100 : 0; };
    const float rest = percent(info.availableBreatherWeight), neutral = percent(info.availableNeutralWeight), hard = percent(info.availableHardWeight);
    const int hardTier = sc->RhythmHardTierThreshold();

    const bool forced = sc->IsBreatherForced();
    const std::string state = forced ? Colored(warningColor, "WYMUSZONY REST") : Colored(goodColor, "normalny wybór");
    const std::string when = forced ? Colored(warningColor, "teraz")
        : "za " + FormatSegments(sc->SegmentsUntilForcedBreather()) + " (" + sc->NextBreatherTriggerLabel() + ")";
    const std::string hardInRow = BuildValueWithBar(float(sc->ConsecutiveHard()), float(sc->RhythmMaxConsecutiveHard()), warningColor);
    const std::string sinceRest = BuildValueWithBar(float(sc->SegmentsSinceBreather()), float(sc->RhythmBreatherInterval()), accentColor);

    const std::string heading = Heading("RYTM SEGMENTÓW");
    if (detailMode == OverlayDetailMode::Compact)
        return heading
            + "\nStan: " + state + " | Rest wymuszony: " + when
            + "\nTrudne segmenty z rzędu: " + hardInRow
            + Format("\nOd restu: {0} | Próg trudnego segmentu: tier {1}", sinceRest, hardTier)
            + Format("\nOstatni rest: po {0} seg. ({1})", sc->LastSegmentsBeforeBreather(), sc->LastBreatherReasonLabel())
            + Format("\nPula: {0}/{1} | Rest: {2:F0}% | Neutralne: {3:F0}% | Trudne: {4:F0}%", info.availableEntries, info.totalEntries, rest, neutral, hard)
            + Format("\n<size=80%><i>(Trudne = wpisy puli z tier ≥ {0} dostępne przy obecnej trudności; Rest = breather/tier 0)</i></size>", hardTier);

    const std::string reason = sc->PendingBreatherReasonLabel();
    return heading
        + "\nStan wyboru: " + state
        + "\nOstatni wylosowany segment: " + info.lastSpawnedName
        + "\nRest wymuszony: " + when + " | Powód następnego restu: " + (forced ? Colored(warningColor, reason) : reason)
        + "\nTrudne segmenty z rzędu: " + hardInRow
        + "\nSegmenty od restu: " + sinceRest
        + Format("\nOstatni odstęp do restu: {0} segmentów | Powód ostatniego restu: {1}", sc->LastSegmentsBeforeBreather(), sc->LastBreatherReasonLabel())
        + Format("\nPróg hard: tier {0} | Dostępna pula przy diff {1:F2}: {2}/{3}", hardTier, difficulty, info.availableEntries, info.totalEntries)
        + Format("\nZablokowane: difficulty {0}, rhythm {1}", info.difficultyBlockedEntries, info.rhythmBlockedEntries)
        + "\nForced rest może ignorować difficulty: " + (sc->IsForcedBreatherDifficultyBypassActive()
            ? Format("tak ({0} entries, waga {1})", info.forcedBreatherDifficultyBypassEntries, info.forcedBreatherDifficultyBypassWeight) : "nieaktywny")
        + Format("\nŁączna waga dostępnej puli: {0}/{1} | Resty: {2} ({3:F0}%) | Neutralne: {4} ({5:F0}%) | Trudne: {6} ({7:F0}%)",
                 info.availableWeight, info.totalWeight, info.availableBreathers, rest, info.availableNeutral, neutral, info.availableHard, hard)
        + Format("\n<size=80%><i>(Trudne = wpisy puli z tier ≥ {0} dostępne przy obecnej trudności; Rest = breather/tier 0; "
                 "Neutralne = pozostałe niebreathery)</i></size>", hardTier);
}

std::string DifficultyRhythmDebugOverlay::BuildGeneratorText(const LevelGenerator* gen) const {
    if (!gen) return "Generator: n/a";
    const LevelConfigSO* level = gen->LevelConfig();
    const std::string config = AssetName(level), pool = AssetName(level ? level->SharedPool() : nullptr);
    const std::string segments = Colored(goodColor, Format("{0}/{1}", gen->SpawnedSegmentCount(), gen->MaxActiveSegmentsRuntime()));
    return Heading("KONTEKST LEVELU") + (detailMode == OverlayDetailMode::Compact
        ? "\nLevel: " + config + " | Pool: " + pool + " | Segmenty: " + segments
        : "\nKonfiguracja levelu: " + config + "\nAktywna pula segmentów: " + pool + "\nSegmenty trzymane w świecie: " + segments);
}

// ---- pieces of the texts ----

std::string DifficultyRhythmDebugOverlay::ToHtml(Color color) {
    auto part = [](float share) { return unsigned(RoundHalfEven(Clamp01(share) * 255)); };
    char text[10];
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", part(color.r), part(color.g), part(color.b), part(color.a));
    return text;
}

std::string DifficultyRhythmDebugOverlay::Colored(Color color, const std::string& text) { return "<color=" + ToHtml(color) + ">" + text + "</color>"; }
std::string DifficultyRhythmDebugOverlay::Heading(const std::string& title) const { return "<b>" + Colored(accentColor, title) + "</b>"; }
std::string DifficultyRhythmDebugOverlay::FormatFlags(const std::string& flags, Color color) { return flags.empty() ? "" : " " + Colored(color, flags); }
std::string DifficultyRhythmDebugOverlay::FormatSegments(int count) { return count == INT_MAX ? "n/a" : std::to_string(count); }

std::string DifficultyRhythmDebugOverlay::BuildValueWithBar(float value, float max, Color color) const {
    std::string text = Format("{0:F2}/{1:F2}", value, max);
    if (max <= 0 || !showTextBars) return Colored(color, text);
    std::string bar;
    int filled = RoundHalfEven(Clamp01(value / max) * BarWidth);
    for (int i = 0; i < BarWidth; i++) bar += i < filled ? "█" : "░";
    return Colored(color, "[" + bar + "] " + text);
}

std::string DifficultyRhythmDebugOverlay::GetProfileReasonText(const GameDifficultyManager& dm) {
    switch (dm.ProfileSource()) {
        case DifficultyProfileSource::Requested: return "profil z levelu";
        case DifficultyProfileSource::Default: return "brak profilu w levelu, użyto domyślnego";
        case DifficultyProfileSource::BeginnerOverride: return "gracz początkujący, użyto profilu Beginner";
        case DifficultyProfileSource::VeteranOverride: return "gracz zaawansowany, użyto profilu Veteran";
        default: return "brak profilu trudności";
    }
}

std::string DifficultyRhythmDebugOverlay::BuildDifficultyRampText(const GameDifficultyManager& dm, const DifficultyProfileSO* profile) {
    if (!profile) return "n/a";
    auto* run = GameplayManager::Instance.get();
    std::string way = run && run->CurrentGameMode == GameMode::Endless
        ? Format("Endless {0:F0}/{1:F0} m", dm.LastScore(), dm.EndlessDistanceToFullDifficulty()) : "postęp levelu";
    return Format("krzywa {0}: {1:P0}", way, dm.LastTargetDistance());
}

std::string DifficultyRhythmDebugOverlay::BuildAdaptiveProgressText(const GameDifficultyManager& dm) const {
    const AdaptiveDifficultyDebugInfo info = dm.GetAdaptiveDebugInfo();
    if (!info.NextTier) return Colored(goodColor, "maksymalny profil adaptacyjny");
    const int missingStars = info.MissingStarsForNextTier, missingRuns = info.MissingRunsForNextTier;
    std::string stars = missingStars > 0 ? Format("brakuje {0} gw.", missingStars) : Colored(goodColor, "gwiazdki OK");
    std::string runs = missingRuns > 0 ? Format("brakuje {0} runów", missingRuns) : Colored(goodColor, "runy OK");
    return EnumName(info.CurrentTier) + " → " + (*info.NextTier == ExperienceTier::Normal ? "Default" : "Veteran") + ": " + stars
        + (info.HasRunsPathForNextTier ? " albo " + runs : "");
}
