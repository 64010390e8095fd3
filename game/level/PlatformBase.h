// The base of all platforms. The object keeps its scale: only sprites and colliders are made as wide as the platform, so that objects
// on it aren't stretched.
#pragma once
#include "engine/scene/component.h"

struct PlatformRuntimeOverrides;

class PlatformBase : public Component {
public:
    float defaultLength = 1;                              // the length of the template's platform

    virtual void Initialize() {}                          // called whenever the platform has been placed, also when it is reused
    virtual void ApplyOverrides(const PlatformRuntimeOverrides&) {}
    void OnEnable() override { Initialize(); }
    void Describe(Fields& f);
};

// Only for a new platform: what stands on it would be stretched, too. `length` is what it has now; 0: its defaultLength.
void FitPlatform(GameObject& platform, float width, float length = 0);

// A plain platform without any effect.
class TilePlatform final : public PlatformBase {};
