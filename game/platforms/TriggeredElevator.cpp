#include "game/platforms/TriggeredElevator.h"
#include "engine/base/time.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/core/contact.h"

static constexpr Vec3 UsualWay{0, 5};

void TriggeredElevator::Awake() {
    if (!platform) platform = gameObject;
    if (auto trigger = GetComponent<Collider>()) trigger->isTrigger = true;
}

void TriggeredElevator::OnTriggerEnter(Collider& other) {
    if (!TouchingPlayer(other) || (_ride && !reTrigger)) return;
    StopRoutine(_ride);
    _ride = StartRoutine(Ride());
}

Vec3 TriggeredElevator::PlaceOf(const Ref<GameObject>& stop, Vec3 otherwise) const {
    if (!stop) return otherwise;
    return platform->Parent() ? platform->Parent()->ToLocal(stop->Position()) : stop->Position();
}

Vec3 TriggeredElevator::WayIn(float seconds) const {
    const Vec3 top = PlaceOf(topPoint, _startPlace + UsualWay), now = platform->LocalPosition();
    return MoveTowards(now, top, Length(top - PlaceOf(bottomPoint, _startPlace)) * seconds / travelTime) - now;
}

Routine TriggeredElevator::Ride() {
    Vec3 bottom = PlaceOf(bottomPoint, _startPlace), top = PlaceOf(topPoint, _startPlace + UsualWay);
    co_await Travel(bottom, top);
    co_await Seconds(waitAtEnds);
    if (!autoReturn) co_return;
    co_await Travel(top, bottom);
    co_await Seconds(waitAtEnds);
}

Routine TriggeredElevator::Travel(Vec3 from, Vec3 to) {
    PlaySfx(moveSound.get());
    for (float t = 0; t < travelTime;) {
        t += Time::deltaTime;
        platform->SetLocalPosition(from + (to - from) * Clamp01(t / travelTime));
        co_await NextFrame();
    }
    platform->SetLocalPosition(to);
}

COMPONENT(TriggeredElevator)
void TriggeredElevator::Describe(Fields& f) { FIELDS(topPoint, bottomPoint, travelTime, waitAtEnds, autoReturn, reTrigger, platform, moveSound); }
