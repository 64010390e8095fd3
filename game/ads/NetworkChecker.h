// Whether and how the phone is online.
#pragma once
#include "engine/platform/device.h"
#include "engine/scene/routine.h"
#include <functional>

struct NetworkChecker {
    static inline const char* PING_URL = "example.com/";  // see Device::Ping
    static constexpr float PING_TIMEOUT = 5;              // seconds

    static bool IsNetworkReachable() { return Device::CurrentNetwork() != Network::None; }
    static bool QuickCheck() { return IsNetworkReachable(); }
    static bool IsOnWifi() { return Device::CurrentNetwork() == Network::Local; }
    static bool IsOnMobileData() { return Device::CurrentNetwork() == Network::Mobile; }
    static const char* ConnectionType() { return IsOnWifi() ? "WiFi" : IsOnMobileData() ? "Mobile" : "None"; }

    // Asks PING_URL each time, as a network may lead nowhere. The page where one logs in to a network counts as an answer, too.
    // Without an active runner, it only tells whether there is a network.
    static void CheckConnectivity(Component* runner, std::function<void(bool)> onResult);
    static Routine CheckConnectivityAsync(std::function<void(bool)> onResult);
};
