#include "game/ads/NetworkChecker.h"
#include "engine/scene/answer.h"
#include "engine/scene/object.h"

void NetworkChecker::CheckConnectivity(Component* runner, std::function<void(bool)> onResult) {
    if (runner && runner->gameObject->ActiveInHierarchy()) runner->StartRoutine(CheckConnectivityAsync(std::move(onResult)));
    else onResult(IsNetworkReachable());
}

Routine NetworkChecker::CheckConnectivityAsync(std::function<void(bool)> onResult) {
    if (!IsNetworkReachable()) { onResult(false); co_return; }
    const Answer<bool> answer = Device::Ping(PING_URL);
    co_await answer.Within(PING_TIMEOUT);
    onResult(answer.Arrived() && *answer);
}
