// Whether and how the phone is online.
#pragma once
#include "engine/platform/device.h"

struct NetworkChecker {
    static bool IsNetworkReachable() { return Device::CurrentNetwork() != Network::None; }
    static bool IsOnWifi() { return Device::CurrentNetwork() == Network::Local; }
    static bool IsOnMobileData() { return Device::CurrentNetwork() == Network::Mobile; }
    static const char* ConnectionType() { return IsOnWifi() ? "WiFi" : IsOnMobileData() ? "Mobile" : "None"; }
};
