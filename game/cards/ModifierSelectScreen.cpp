#include "game/cards/ModifierSelectScreen.h"
#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/cards/ModifierSlotUI.h"
#include "game/core/Logger.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/level/background/NightLights.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/AdvancedCarousel.h"

static constexpr float FirstTurn = 0.5f, BetweenTurns = 0.14f;   // seconds

COMPONENT(ModifierSelectScreen)
void ModifierSelectScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(carousel, modifierSlotTemplate, confirmButton, detailContainer, detailDescTemplate, positiveColor, negativeColor, neutralColor, selectionConfig, turnSound);
    SHOW(_centeredIndex);
}

void ModifierSelectScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (confirmButton) confirmButton->onClick.Add(this, &ModifierSelectScreen::OnConfirmClicked);
    if (carousel) carousel->OnCenteredChanged.Add(this, &ModifierSelectScreen::OnCarouselCenteredChanged);
}

// Rules that would change nothing in this run, or take away what the player's own card gives.
static std::vector<GameplayModifierType> UnfitRules() {
    using enum GameplayModifierType;
    constexpr auto IsActive = GameplayModifierManager::Active;
    auto* player = PlayerManager::Instance.get();
    std::vector<GameplayModifierType> unfit;
    const bool hasPet = player && player->GetSelectedPetData();
    if (!hasPet) unfit.push_back(PetArmy);
    if (!hasPet || IsActive(PetArmy)) unfit.push_back(GiantPet);   // it would hide the army
    if (FindFirst<NightLights>()) unfit.push_back(DarkMode);
    if (IsActive(TripleJump)) unfit.push_back(NoDoubleJump);
    if (IsActive(InfiniteDash) || IsActive(DashDurationMultiplier)) unfit.push_back(NoDash);
    return unfit;
}

void ModifierSelectScreen::OnOpen(const ScreenArgs& args) {
    if (auto* onComplete = args.As<std::function<void()>>()) _onComplete = *onComplete;
    if (auto* modifiers = GameplayModifierManager::Instance.get()) modifiers->Choose({});   // ends the previous choice
    if (selectionConfig) _cards = selectionConfig->GenerateCards(UnfitRules());
    else Logger::LogWarning("[ModifierSelect] No ModifierSelectionConfigSO assigned.", Tags::UI);
    if (_cards.empty() || !carousel || !modifierSlotTemplate) return Finish();   // without a choice the run starts all the same

    _slots.clear();
    DestroyChildren(carousel->gameObject);                // it may be open already
    for (const ModifierCard& card : _cards) {
        _slots.push_back(Instantiate(modifierSlotTemplate.get(), carousel->gameObject)->GetComponent<ModifierSlotUI>());
        _slots.back()->Initialize(card);
    }
    const int middle = int(_cards.size()) / 2;
    carousel->Rebuild();
    carousel->SetSelectedImmediate(middle);
    OnCarouselCenteredChanged(middle);
    StopRoutine(_turning);
    _turning = StartRoutine(TurnUpCards());
}

Routine ModifierSelectScreen::TurnUpCards() {
    if (detailContainer) detailContainer->SetActive(false);   // it would give the cards away
    if (confirmButton) confirmButton->interactable = false;   // no choice before the cards are seen
    size_t turned = 0;
    for (float time = 0; turned < _slots.size(); time += Time::unscaledDeltaTime) {
        const bool hurry = Input::TouchDown();
        for (; turned < _slots.size() && (hurry || time >= FirstTurn + BetweenTurns * float(turned)); turned++) {
            _slots[turned]->TurnUp();
            PlaySfx(turnSound.get());
        }
        co_await NextFrame();
    }
    if (detailContainer) detailContainer->SetActive(true);
    co_await RealSeconds{BetweenTaps};                    // so that the tap that turned them doesn't confirm as well
    if (confirmButton) confirmButton->interactable = true;
}

// ---- the card in the middle ----

void ModifierSelectScreen::OnCarouselCenteredChanged(int index) {
    _centeredIndex = index;
    if (!detailContainer || !detailDescTemplate || index < 0 || index >= int(_cards.size())) return;
    DestroyChildren(detailContainer.get());
    AddLine(_cards[size_t(index)].Positive.get());
    AddLine(_cards[size_t(index)].Negative.get());
}

void ModifierSelectScreen::AddLine(const GameplayModifierSO* modifier) {
    if (!modifier) return;
    auto line = Instantiate(detailDescTemplate.get(), detailContainer.get())->GetComponent<Text>();
    line->key = modifier->descriptionKey;
    line->color = ColorOf(modifier->sentiment);
}

Color ModifierSelectScreen::ColorOf(ModifierSentiment sentiment) const {
    return sentiment == ModifierSentiment::Positive ? positiveColor : sentiment == ModifierSentiment::Negative ? negativeColor : neutralColor;
}

// ---- confirming the choice ----

void ModifierSelectScreen::OnConfirmClicked() {
    auto* modifiers = GameplayModifierManager::Instance.get();
    if (modifiers && _centeredIndex >= 0 && _centeredIndex < int(_cards.size())) {
        const ModifierCard& card = _cards[size_t(_centeredIndex)];
        modifiers->Choose({card.Positive, card.Negative});
    }
    Finish();
}

void ModifierSelectScreen::Finish() {
    const auto onComplete = std::exchange(_onComplete, nullptr);
    HideScreen(Id);
    if (onComplete) onComplete();
}
