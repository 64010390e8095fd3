// How much the phone can do: rated once, from its hardware.
#pragma once
#include "engine/scene/component.h"
#include <string>

class DeviceQuality {
public:
    static constexpr int LOW = 0, MEDIUM = 1, HIGH = 2;   // ./playtest and ./bench call these phones weak, usual and strong

    static int Tier();
    static void SetTier(int tier);
    static inline int Score = 0;                          // 0 to 100; 0 until DetectTier has run
    static int DetectTier();
    static std::string GetDebugInfo();
private:
    static inline int _tier = -1;
};

ENUM(QualityGateMode, WholeObject, Components)

// Switches its object off where the phone is too weak for it, or only some of its components. A pool switches its objects on again: in
// their templates, it belongs on an inner object, or switches off components.
class QualityGate final : public Component {
public:
    int minTier = DeviceQuality::LOW;                     // the weakest tier on which everything stays as it is
    QualityGateMode mode = QualityGateMode::WholeObject;
    std::vector<Ref<Component>> components;

    void Awake() override;
    void Describe(Fields& f);
};
