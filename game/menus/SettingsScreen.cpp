#include "game/menus/SettingsScreen.h"
#include "engine/draw/sprite.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/LocalizationManager.h"
#include "game/core/RunResult.h"
#include "game/core/SettingsManager.h"
#include "game/core/SoundManager.h"
#include "game/core/TimeManager.h"
#include "game/core/calls.h"
#include "game/run/GameplayManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/ui/DialogScreen.h"
#include "game/ui/ScreenNames.h"

namespace {
constexpr float MutedUpTo = 0.01f, LowBelow = 0.5f;       // the icon of a volume changes at these values
constexpr float SampleStep = 0.08f;                       // change of a volume after which the sample sound plays again
constexpr const char* SampleSound = "coin";
}

COMPONENT(SettingsScreen)
void SettingsScreen::VolumeLook::Describe(Fields& f) { FIELDS(volMuted, volLow, volHigh); }
void SettingsScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(masterSlider, musicSlider, sfxSlider, vibrationButton, vibrationLabelOn, vibrationLabelOff, languagePrevButton, languageNextButton,
           languageValueLabel, replayTutorialButton, vibrationOnColor, vibrationOffColor, vibrationOnGradient, vibrationOffGradient, masterIcon, musicIcon,
           sfxIcon, masterLook, musicLook, sfxLook);
}

void SettingsScreen::Awake() {
    AnimatedUIScreen::Awake();
    SettingsManager::EnsureLoaded();
}

void SettingsScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    if (auto* sound = SoundManager::Instance.get()) sound->KeepMusicUp(this);
    LoadSettings();

    _handlers.Clear();                                    // it may be shown twice before it closes
    struct { Slider* slider; void (SettingsScreen::*change)(float); } sliders[] = {
        {masterSlider.get(), &SettingsScreen::OnMasterChanged}, {musicSlider.get(), &SettingsScreen::OnMusicChanged}, {sfxSlider.get(), &SettingsScreen::OnSFXChanged}};
    for (auto& s : sliders) if (s.slider) _handlers.Add(s.slider->onValueChanged, this, s.change);
    struct { Button* button; void (SettingsScreen::*click)(); } buttons[] = {
        {vibrationButton.get(), &SettingsScreen::ToggleVibrationClicked},
        {languagePrevButton.get(), &SettingsScreen::CyclePrevious}, {languageNextButton.get(), &SettingsScreen::CycleNext},
        {replayTutorialButton.get(), &SettingsScreen::OnReplayTutorialClicked}};
    for (auto& b : buttons) if (b.button) _handlers.Add(b.button->onClick, this, b.click);
}

void SettingsScreen::OnClose(const ScreenArgs&) { _handlers.Clear(); }

void SettingsScreen::LoadSettings() {
    struct { Slider* slider; Image* icon; const VolumeLook& look; float value; } volumes[] = {
        {masterSlider.get(), masterIcon.get(), masterLook, SettingsManager::MasterVolume()},
        {musicSlider.get(), musicIcon.get(), musicLook, SettingsManager::MusicVolume()},
        {sfxSlider.get(), sfxIcon.get(), sfxLook, SettingsManager::SFXVolume()}};
    for (auto& v : volumes) {
        if (v.slider) v.slider->SetValue(v.value, false);
        UpdateVolumeIcon(v.icon, v.look, v.value);
    }
    UpdateVibrationUI(SettingsManager::Vibration());
    SetupLanguages();
    RefreshLanguageLabel();
    if (replayTutorialButton) replayTutorialButton->gameObject->SetActive(bool(GameManager::Content().tutorialLevelConfig));
}

// ---- volumes ----

void SettingsScreen::OnMasterChanged(float value) {
    SettingsManager::SetMasterVolume(value);
    UpdateVolumeIcon(masterIcon.get(), masterLook, value);
    LetHear(value);
}

void SettingsScreen::OnMusicChanged(float value) {        // no sample sound: the music itself is heard
    SettingsManager::SetMusicVolume(value);
    UpdateVolumeIcon(musicIcon.get(), musicLook, value);
}

void SettingsScreen::OnSFXChanged(float value) {
    SettingsManager::SetSFXVolume(value);
    UpdateVolumeIcon(sfxIcon.get(), sfxLook, value);
    LetHear(value);
}

void SettingsScreen::LetHear(float value) {
    if (std::abs(value - _heardVolume) < SampleStep) return;
    _heardVolume = value;
    PlaySfx(SampleSound);
}

void SettingsScreen::UpdateVolumeIcon(Image* icon, const VolumeLook& look, float value) {
    if (icon) icon->sprite = value <= MutedUpTo ? look.volMuted : value < LowBelow ? look.volLow : look.volHigh;
}

// ---- vibration ----

void SettingsScreen::ToggleVibrationClicked() {
    SettingsManager::SetVibration(!SettingsManager::Vibration());
    UpdateVibrationUI(SettingsManager::Vibration());
    Vibrate();                                            // lets the player feel it when it was switched on
}

void SettingsScreen::UpdateVibrationUI(bool on) {
    struct { Text* label; bool holds; } states[] = {{vibrationLabelOn.get(), on}, {vibrationLabelOff.get(), !on}};
    for (auto& s : states) {
        if (s.holds) SetLabelStyle(s.label, vibrationOnGradient.get(), vibrationOnColor);
        else SetLabelStyle(s.label, vibrationOffGradient.get(), vibrationOffColor);
    }
}

void SettingsScreen::SetLabelStyle(Text* label, TextGradient* gradient, Color fallbackColor) {
    if (!label) return;
    label->gradient = gradient;
    label->color = gradient ? Color() : fallbackColor;
}

// ---- the language ----

void SettingsScreen::SetupLanguages() {
    auto* texts = LocalizationManager::Instance.get();
    cachedSupportedLanguages = texts ? texts->GetSupportedLanguages() : std::vector{SystemLanguage::English, SystemLanguage::Polish};
    if (cachedSupportedLanguages.empty()) cachedSupportedLanguages = {SystemLanguage::English};
    auto& all = cachedSupportedLanguages;
    auto current = std::ranges::find(all, texts ? texts->GetLanguage() : SystemLanguage::English);
    currentLanguageIndex = current == all.end() ? 0 : int(current - all.begin());
}

void SettingsScreen::RefreshLanguageLabel() {
    if (!languageValueLabel || cachedSupportedLanguages.empty()) return;
    SystemLanguage language = cachedSupportedLanguages[size_t(currentLanguageIndex)];
    languageValueLabel->text = language == SystemLanguage::English ? "EN" : language == SystemLanguage::Polish ? "PL" : EnumName(language);
}

void SettingsScreen::CycleLanguage(int dir) {
    int count = int(cachedSupportedLanguages.size());
    if (count == 0) return;
    currentLanguageIndex = (currentLanguageIndex + dir + count) % count;
    if (LocalizationManager::Instance) LocalizationManager::Instance->SetLanguage(cachedSupportedLanguages[size_t(currentLanguageIndex)]);
    RefreshLanguageLabel();
}

// ---- the first lesson ----

// A run that is paused behind this screen ends here, so its coins are paid first.
static void LeaveForTutorial() {
    if (auto* run = GameplayManager::Instance.get()) run->EndRun(run->CollectResult(RunEnd::Quit, "quit"));
    if (TimeManager::Instance) TimeManager::Instance->ResetTimeScale();
    TutorialLevelLauncher::ReplayTutorialFromSettings();
}

void SettingsScreen::OnReplayTutorialClicked() {
    DialogArgs question{.Title = Localize("SETTINGS_REPLAY_TUTORIAL_TITLE"), .Message = Localize("SETTINGS_REPLAY_TUTORIAL_MESSAGE")};
    question.OnConfirm = LeaveForTutorial;
    question.OnCancel = [] {};
    ShowScreen(ScreenNames::Dialog, question);
}
