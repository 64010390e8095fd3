// The base of all platforms. Its object keeps its size: only pictures and colliders are made as wide as the platform, so that
// what rides on it isn't stretched.
#pragma once
#include "engine/scene/component.h"

struct PlatformRuntimeOverrides;

class PlatformBase : public Component {
public:
    float defaultLength = 1;                              // of its template

    virtual void Initialize() {}                          // it has been put in its place, the first time or again
    virtual void ApplyOverrides(const PlatformRuntimeOverrides&) {}
    void OnEnable() override { Initialize(); }
    void Describe(Fields& f);
};

void FitPlatform(GameObject& platform, float width);

// A plain one, which only carries.
class TilePlatform final : public PlatformBase {};
