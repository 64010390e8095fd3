#include "game/boot/FirstPicture.h"
#include "engine/draw/sprite.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/GameManager.h"
#include "game/menus/LoadingScreenConfigSO.h"
#include "game/menus/TipsListSO.h"
#include "game/ui/AnimHelper.h"

COMPONENT(FirstPicture)
void FirstPicture::Describe(Fields& f) { FIELDS(later, runner, backgroundImage, backgrounds, tipText, readingTime, fadeDuration, patience); }

void FirstPicture::Awake() {
    for (auto& part : later) if (part) part->SetActive(false);
    if (runner) runner->SetActive(false);
    auto* today = backgrounds ? backgrounds->GetBackgroundSource() : nullptr;
    if (Sprite* sprite = today && backgroundImage ? today->LoadResourcesSprite() : nullptr) backgroundImage->sprite = sprite;
}

void FirstPicture::Start() {
    StartRoutine(ShowTheRest());
    StartRoutine(ShowRunner());
}

Routine FirstPicture::ShowTheRest() {
    co_await RealSeconds{readingTime};
    for (auto& part : later) {
        co_await NextFrame();
        FadeIn(part.get());
    }

    while (!GameManager::Instance) co_await NextFrame();  // the texts only exist from then on
    co_await RealSeconds{patience};
    if (!tipText) co_return;
    tipText->text = NextTip();
    FadeIn(tipText->gameObject);
}

Routine FirstPicture::ShowRunner() {
    co_await RealSeconds{patience};
    FadeIn(runner.get());
}

void FirstPicture::FadeIn(GameObject* part) {
    if (!part) return;
    part->SetActive(true);
    AnimHelper::FadeIn(this, part->GetOrAddComponent<CanvasGroup>(), fadeDuration);
}
