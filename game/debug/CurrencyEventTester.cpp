#include "game/debug/CurrencyEventTester.h"
#include "game/core/EventBus.h"
#include "game/core/Note.h"
#include "game/core/PlayerEvents.h"

COMPONENT(CurrencyEventTester)
void CurrencyEventTester::Describe(Fields& f) { FIELDS(testCoins, testGems); }

void CurrencyEventTester::PublishTestEvent() {
    EventBus::Instance().Publish(PlayerEvents::PlayerCurrencyChangedEvent{.NewValue = testCoins, .Coins = testCoins, .Gems = testGems});
    Note(Tags::Debug, "[CurrencyEventTester] Published PlayerCurrencyChangedEvent coins={0} gems={1}", testCoins, testGems);
}
