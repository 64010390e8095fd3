#include "game/boot/FirstPicture.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"
#include "game/ui/AnimHelper.h"

COMPONENT(FirstPicture)
void FirstPicture::Describe(Fields& f) { FIELDS(later, fadeDuration); }

void FirstPicture::Awake() { for (auto& part : later) if (part) part->SetActive(false); }
void FirstPicture::Start() { StartRoutine(ShowTheRest()); }

Routine FirstPicture::ShowTheRest() {
    for (auto& part : later) {
        co_await NextFrame();
        if (!part) continue;
        part->SetActive(true);
        AnimHelper::FadeIn(this, part->GetOrAddComponent<CanvasGroup>(), fadeDuration);
    }
}
