// What the player may set: volumes, vibration, the language. Every change holds at once, and can be heard or felt; there is
// nothing to confirm. It also offers to play the first lesson again.
#pragma once
#include "engine/base/event.h"
#include "game/core/LocalizationDatabaseSO.h"
#include "game/ui/AnimatedUIScreen.h"

class Button;
class Image;
class Slider;
class Sprite;
class Text;
class TextGradient;

class SettingsScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnClose(const ScreenArgs& args) override;
    void Describe(Fields& f);
private:
    void LoadSettings();
    void OnMasterChanged(float value);
    void OnMusicChanged(float value);
    void OnSFXChanged(float value);
    void LetHear(float value);
    struct VolumeLook { Ref<Sprite> volMuted, volLow, volHigh; void Describe(Fields& f); };
    void UpdateVolumeIcon(Image* icon, const VolumeLook& look, float value);
    void ToggleVibrationClicked();
    void UpdateVibrationUI(bool on);
    void SetLabelStyle(Text* label, TextGradient* gradient, Color fallbackColor);
    void CyclePrevious() { CycleLanguage(-1); }
    void CycleNext() { CycleLanguage(1); }
    void CycleLanguage(int dir);
    void SetupLanguages();
    void RefreshLanguageLabel();
    void OnReplayTutorialClicked();

    Ref<Slider> masterSlider, musicSlider, sfxSlider;
    Ref<Button> vibrationButton;
    Ref<Text> vibrationLabelOn, vibrationLabelOff;
    Ref<Button> languagePrevButton, languageNextButton;
    Ref<Text> languageValueLabel;
    Ref<Button> replayTutorialButton;
    Color vibrationOnColor{0.2f, 0.9f, 0.5f, 1}, vibrationOffColor{0.8f, 0.2f, 0.2f, 1};   // the label of the active state has the first
    Ref<TextGradient> vibrationOnGradient, vibrationOffGradient;   // if set, they are used instead of the colours
    Ref<Image> masterIcon, musicIcon, sfxIcon;
    VolumeLook masterLook, musicLook, sfxLook;            // the pictures for these icons, by volume

    std::vector<SystemLanguage> cachedSupportedLanguages;
    int currentLanguageIndex = 0;
    float _heardVolume = -1;                              // the volume of the last sample that was played
    Subscriptions _handlers;
};
