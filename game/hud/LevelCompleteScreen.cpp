#include "game/hud/LevelCompleteScreen.h"
#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/ContentList.h"
#include "game/core/CountUp.h"
#include "game/core/Logger.h"
#include "game/core/RunResult.h"
#include "game/core/SoundEventSO.h"
#include "game/core/TimeManager.h"
#include "game/core/calls.h"
#include "game/hud/LevelCompleteObjectiveRow.h"
#include "game/hud/NextGoal.h"
#include "game/level/LevelInfoSO.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/menus/MainMenuInitializer.h"
#include "game/player/SpineCharacterViewUI.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"
#include "game/ui/OptionalParts.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIAnimator.h"
#include "game/ui/UIManager.h"
#include "game/uifx/CurrencyFX.h"
#include "game/uifx/CurrencyRewardSequence.h"
#include "game/uifx/Tint.h"

namespace {
constexpr int MostObjectives = 3;                         // as many as fit
constexpr float HiddenRowScale = 0.96f;
constexpr float ResultsRise = 12;                         // units
constexpr float ShortestAnimation = 0.01f;
constexpr float ShakeDuration = 0.16f;

void ShowName(const Ref<Text>& label, const LevelInfoSO* level) {
    if (!label) return;
    label->text = level ? ToUpper(Localize(level->LevelName())) : "";
    label->gameObject->SetActive(level);
}
}

COMPONENT(LevelCompleteScreen)
void LevelCompleteScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(starImages, starBursts, starSounds, starFilledSprite, starEmptySprite, starsContainer, filledStarColor, emptyStarColor, starRevealDelay, starDropScale,
           starDropDuration, starPunchScale, starPunchDuration, starShake, stageOffset, stageScale, stageMoveDuration);
    FIELDS(levelNameText, nextLevelNameText, lockedLevelNameText, nextGoalText, coinsText, gemsText, coinsSource, coinsIcon, coinsFlight, characterView, resultsGroup, objectivesContainer,
           objectiveRowTemplate, objectiveRevealDelay, objectiveRevealDuration, countDelay, countDuration, tickSoundInterval, countTickSound, countCompleteSound);
    FIELDS(nextLevelButton, mainMenuButton, levelMapButton, againButton, cover, showDelay, buttonRevealDuration, revealCurve);
}

// ---- the life of the screen ----

void LevelCompleteScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (starsContainer) _starsPlace = starsContainer->AnchoredPosition();
    if (resultsGroup) _resultsPlace = RectTransform::Of(resultsGroup->gameObject)->AnchoredPosition();
    if (cover) cover->onClick.Add(this, &LevelCompleteScreen::OnCoverClicked);
    for (auto* button : {&nextLevelButton, &againButton}) if (*button) (*button)->onClick.Add(this, &LevelCompleteScreen::OnNextLevelClicked);
    if (levelMapButton) levelMapButton->onClick.Add(this, &LevelCompleteScreen::OnLevelMapClicked);
    if (mainMenuButton) mainMenuButton->onClick.Add(this, &LevelCompleteScreen::OnMainMenuClicked);
}

void LevelCompleteScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    if (auto* time = TimeManager::Instance.get()) time->PauseGame();
    auto* run = GameplayManager::Instance.get();
    auto& session = RunSessionManager::Ensure();
    _coins = run ? run->SessionCoins() : 0;
    _coinsBefore = run ? session.ComputeCoinsWithGlobalBonus(run->SessionBaseCoins() - run->LocalCoins()) : 0;
    ShowCoins(_coinsBefore);
    SetText(gemsText, FillIn("{0:N0}", run ? run->LocalGems() : 0));
    ShowLevelNames();
    ShowEmptyStars();
    ShowObjectives();
    ShowCharacter();
    ArrangeStage(0);

    for (auto& button : _buttons) button->gameObject->GetOrAddComponent<CanvasGroup>()->alpha = 0;
    SetButtonsTouchable(false);
}

void LevelCompleteScreen::OnShowCompleted() {
    StopRoutine(_revealing);
    if (cover) { cover->gameObject->SetActive(true); cover->interactable = true; }
    _revealing = StartRoutine(PlayReveal());
}

void LevelCompleteScreen::OnHide(const ScreenArgs& args) {
    StopAllRoutines();
    SetButtonsTouchable(false);
    AnimatedUIScreen::OnHide(args);
}

void LevelCompleteScreen::SetButtonsTouchable(bool touchable) {
    for (auto& button : _buttons) button->interactable = touchable;
}

// ---- what it shows ----

void LevelCompleteScreen::ShowLevelNames() {
    auto& session = RunSessionManager::Ensure();
    auto* player = PlayerManager::Instance.get();
    ShowName(levelNameText, GameManager::Content().GetLevelByIndex(session.LastCompletedLevelIndex));
    const int current = player ? player->SelectedLevel() : 0, next = player ? player->GetNextLevelInLoop(current) : -1;
    ShowName(nextLevelNameText, GameManager::Content().GetLevelByIndex(next));
    for (auto& button : {nextLevelButton, againButton}) {
        if (!button) continue;
        if (auto label = button->GetComponentInChildren<Text>(true)) label->key = next > current ? "LEVEL_NEXT" : "LEVEL_FIRST_AGAIN";
    }
    const int following = session.LastCompletedLevelIndex + 1;
    const LevelInfoSO* locked = player && !player->IsLevelUnlocked(following) ? GameManager::Content().GetLevelByIndex(following) : nullptr;
    SetText(nextGoalText, locked ? locked->AsGoal(locked->IsGems() ? session.SessionGems : _coins) : NextGoal::After(RunResult()).Text());
    ChooseButtons(locked);
}

void LevelCompleteScreen::ChooseButtons(const LevelInfoSO* locked) {
    const bool toMap = locked && levelMapButton;
    if (toMap) ShowName(lockedLevelNameText, locked);
    if (toMap) _buttons = {levelMapButton, againButton, mainMenuButton}; else _buttons = {nextLevelButton, mainMenuButton};
    std::erase_if(_buttons, [](auto& button) { return !button; });
    for (auto& button : {nextLevelButton, levelMapButton, againButton}) SetShown(button, std::ranges::find(_buttons, button) != _buttons.end());
}

void LevelCompleteScreen::ShowEmptyStars() {
    auto& session = RunSessionManager::Ensure();
    const bool isKnown = session.LastCompletedLevelIndex >= 0;
    _starsEarned = isKnown ? Clamp(session.LastLevelStarsEarned, 0, int(starImages.size())) : 0;
    if (starsContainer) starsContainer->gameObject->SetActive(_starsEarned > 0 || (isKnown && GameplayManager::GetStarConfigForLevel(session.LastCompletedLevelIndex)));
    for (auto& star : starImages) {
        if (!star) continue;
        star->sprite = starEmptySprite;
        Tint(star, emptyStarColor);
        star->gameObject->SetLocalScale({1, 1, 1});
    }
    for (auto& burst : starBursts) if (burst) burst->SetActive(false);
}

void LevelCompleteScreen::ShowObjectives() {
    if (!objectivesContainer || !objectiveRowTemplate) return;
    _objectiveRowGroups.clear();
    while (!objectivesContainer->Children().empty()) Destroy(objectivesContainer->Children().front());

    auto& session = RunSessionManager::Ensure();
    auto* stars = GameplayManager::GetStarConfigForLevel(session.LastCompletedLevelIndex);
    for (int i = 0; stars && i < MostObjectives; i++) {
        const StarConditionSO* condition = stars->GetCondition(i);
        if (!condition) continue;
        GameObject* row = Instantiate(objectiveRowTemplate.get(), objectivesContainer.get());
        if (LevelCompleteObjectiveRow* objective = row->GetComponent<LevelCompleteObjectiveRow>())
            objective->Setup(condition, session.LastStarContext, condition->Evaluate(session.LastStarContext));
        auto* group = row->GetOrAddComponent<CanvasGroup>();
        group->alpha = 0;
        row->SetLocalScale(Vec3{1, 1, 1} * HiddenRowScale);
        _objectiveRowGroups.push_back(group);
    }
    objectivesContainer->SetActive(!_objectiveRowGroups.empty());
}

void LevelCompleteScreen::ShowCharacter() {
    auto* player = PlayerManager::Instance.get();
    CharacterData* character = player ? player->GetSelectedCharacterData() : nullptr;
    if (!characterView || !character) return;
    CharacterAssetLoader::Load(character);                // the level may have been played by another one
    characterView->Initialize(character);
    characterView->SetSkin(player->SelectedCharacterSkin());
    characterView->PlayIdle();
}

void LevelCompleteScreen::ShowCoins(int coins) {
    SetText(coinsText, FillIn("{0:N0}", coins));
}

void LevelCompleteScreen::ArrangeStage(float part) {
    if (starsContainer) {
        starsContainer->SetAnchoredPosition(_starsPlace + stageOffset * (1 - part));
        starsContainer->gameObject->SetLocalScale(Vec3{1, 1, 1} * Lerp(stageScale, 1.f, part));
    }
    if (!resultsGroup) return;
    resultsGroup->alpha = part;
    RectTransform::Of(resultsGroup->gameObject)->SetAnchoredPosition(_resultsPlace - Vec2{0, ResultsRise * (1 - part)});
}

// ---- the reveal ----

Routine LevelCompleteScreen::PlayReveal() {
    co_await RealSeconds{showDelay};
    for (int i = 0; i < _starsEarned; i++)
        if (starImages[size_t(i)]) co_await RevealStar(i);

    co_await MakeRoom();
    StartRoutine(CountCoins());
    if (characterView) characterView->Celebrate();
    for (size_t i = 0; i < _objectiveRowGroups.size(); i++) {
        if (i > 0 && objectiveRevealDelay > 0) co_await RealSeconds{objectiveRevealDelay};
        co_await Reveal(_objectiveRowGroups[i], objectiveRevealDuration, true);
    }
    for (auto& button : _buttons) co_await Reveal(button->gameObject->GetComponent<CanvasGroup>(), buttonRevealDuration, false);
    LeadOn();
}

Routine LevelCompleteScreen::LeadOnAfterSkip() {
    auto appear = [this](float part) {
        for (auto& button : _buttons) {
            auto group = button->gameObject->GetComponent<CanvasGroup>();
            group->alpha = std::max(group->alpha, part);
        }
    };
    co_await TweenSteps(BetweenTaps, appear);
    LeadOn();
}

void LevelCompleteScreen::LeadOn() {
    if (cover) cover->gameObject->SetActive(false);
    SetButtonsTouchable(true);
    if (!_buttons.empty()) StartRoutine(UIAnimator::AnimatePunch(RectTransform::Need(_buttons[0]->gameObject), InvitationScale, InvitationDuration));
}

// Skips to the end of the reveal.
void LevelCompleteScreen::OnCoverClicked() {
    StopAllRoutines();
    for (int i = 0; i < _starsEarned; i++) FillStar(i);
    ArrangeStage(1);
    for (auto& row : _objectiveRowGroups) {
        row->alpha = 1;
        row->gameObject->SetLocalScale({1, 1, 1});
    }
    ShowCoins(_coins);
    PlaySfx(countCompleteSound.get());
    if (characterView) characterView->Celebrate();
    cover->interactable = false;
    _revealing = StartRoutine(LeadOnAfterSkip());
}

void LevelCompleteScreen::FillStar(int index) {
    Image* star = starImages[size_t(index)].get();
    if (!star) return;
    star->sprite = starFilledSprite;
    Tint(star, filledStarColor);
    star->gameObject->SetLocalScale({1, 1, 1});
}

Routine LevelCompleteScreen::RevealStar(int index) {
    co_await RealSeconds{starRevealDelay};
    const Ref<Image> star = starImages[size_t(index)];
    FillStar(index);
    auto drop = [&](float t) { star->gameObject->SetLocalScale(Vec3{1, 1, 1} * Lerp(starDropScale, 1.f, Clamp01(t * t))); };
    co_await TweenSteps(starDropDuration, drop);
    drop(1);

    PlaySfx(EntryAt(starSounds, index));
    if (auto* burst = EntryAt(starBursts, index)) burst->SetActive(true);
    if (starsContainer) StartRoutine(UIAnimator::AnimateShake(starsContainer, ShakeDuration, starShake * float(index + 1)));
    Routine punch = UIAnimator::AnimatePunch(star->Transform(), starPunchScale, starPunchDuration);
    co_await std::move(punch);
}

Routine LevelCompleteScreen::MakeRoom() {
    auto step = [&](float t) { ArrangeStage(Along(revealCurve, Clamp01(t))); };
    co_await TweenSteps(stageMoveDuration, step);
    step(1);
}

// The coins fly to their counter, which starts when the first ones arrive.
Routine LevelCompleteScreen::CountCoins() {
    if (_coins == _coinsBefore) co_return;
    CurrencyFX::PlayCoins(coinsSource.get(), coinsIcon.get(), _coins - _coinsBefore, nullptr, coinsFlight.get());
    co_await RealSeconds{countDelay};

    auto count = [this](float part) {
        ShowCoins(_coinsBefore + RoundHalfEven(part * float(_coins - _coinsBefore)));
        return true;
    };
    const AlongCurve along{&revealCurve};
    co_await CountUp(countDuration, along, countTickSound, tickSoundInterval, count);
    PlaySfx(countCompleteSound.get());
}

Routine LevelCompleteScreen::Reveal(Ref<CanvasGroup> group, float duration, bool scales) {
    if (!group) co_return;
    const Vec3 from = group->gameObject->LocalScale();
    auto step = [&](float t) {
        float part = Along(revealCurve, Clamp01(t));
        group->alpha = part;
        if (scales) group->gameObject->SetLocalScale(Lerp(from, {1, 1, 1}, part));
    };
    co_await TweenSteps(std::max(ShortestAnimation, duration), step);
    step(1);
}

// ---- the buttons ----

void LevelCompleteScreen::OnNextLevelClicked() {
    Logger::LogInfo("LevelComplete -> NextLevel", Tags::UI);
    if (auto* time = TimeManager::Instance.get()) time->ForceResume();
    HideScreen(ScreenNames::LevelComplete);
    if (auto* run = GameplayManager::Instance.get()) run->ContinueToNextLevel();
}

void LevelCompleteScreen::OnLevelMapClicked() {
    MainMenuInitializer::opensLevelMap = true;
    OnMainMenuClicked();
}

// The map will open at the next level. Who leaves for the menu stays at this one while the next one is too expensive.
static void SelectNextLevel(PlayerManager& player) {
    const int next = RunSessionManager::Ensure().LastCompletedLevelIndex + 1;
    const LevelInfoSO* level = GameManager::Content().GetLevelByIndex(next);
    if (level && (MainMenuInitializer::opensLevelMap || player.IsLevelUnlocked(next) || level->CanAfford())) player.SetSelectedLevel(next);
}

void LevelCompleteScreen::OnMainMenuClicked() {
    Logger::LogInfo("LevelComplete -> MainMenu", Tags::UI);
    if (auto* time = TimeManager::Instance.get()) time->ForceResume();
    if (auto* run = GameplayManager::Instance.get()) run->CommitAndSaveRunProgress();   // leaving for the menu ends the run
    if (auto* player = PlayerManager::Instance.get()) SelectNextLevel(*player);
    if (auto* screens = UIManager::Instance.get()) screens->HideAll();
    ShowScreen(ScreenNames::Loading, "MainMenu");
}
