#include "game/hud/HUDCardModule.h"
#include "engine/ui/canvas.h"
#include "game/cards/ExploitSlot.h"
#include "game/exploits/ExploitSO.h"
#include "game/ui/Ease.h"
#include "game/uifx/FlyTo.h"
#include "game/uifx/UIScaleAnimator.h"

static constexpr float ArrivedSize = 0.4f, RulesPunch = 1.4f, PunchDuration = 0.25f;

COMPONENT(HUDCardModule)
void HUDCardModule::Describe(Fields& f) { FIELDS(card, group, size, entranceDuration, rest, flightDuration); }

void HUDCardModule::Bring(ExploitSO* exploit, RectTransform* rules) {
    if (!exploit || !rules || !card || !group) return;
    StopRoutine(_flight);
    card->SetExploit(exploit, 0);
    card->SetSelected(true);
    _flight = StartRoutine(Fly(rules));
}

void HUDCardModule::OnDisable() { if (group) group->alpha = 0; }

Routine HUDCardModule::Fly(Ref<RectTransform> rules) {
    GameObject* flying = group->gameObject;
    flying->SetLocalPosition({});
    auto grow = [&](float t) {
        const float scale = size * Ease::OutBack(t);
        flying->SetLocalScale({scale, scale, 1});
        group->alpha = t;
    };
    co_await TweenSteps(entranceDuration, grow);
    co_await RealSeconds{rest};
    co_await FlyTo(flying, rules->WorldPoint({1, 0.5f}), ArrivedSize / size, flightDuration);
    group->alpha = 0;
    rules->gameObject->GetOrAddComponent<UIScaleAnimator>()->Punch(RulesPunch, PunchDuration);
}
