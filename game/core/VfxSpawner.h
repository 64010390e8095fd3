// Visual effects from pools. A played effect returns itself to its pool after its last particle, even if its caller is destroyed
// by then.
#pragma once
#include "engine/base/math.h"

class GameObject;
class Template;

// All of them play an effect once, at a place or attached to `carrier`. Without a template, they return nullptr.
GameObject* PlayEffect(const Template* source, Vec3 place);
GameObject* PlayEffect(const Template* source, Vec3 place, float duration);   // ends after that many seconds; 0: it stays
GameObject* PlayEffect(const Template* source, GameObject* carrier, float size = 1);

// Effects that last until their owner ends them.
struct VfxSpawner {
    static bool CanPlay();                                // false while the player edits the level
    static GameObject* Spawn(const Template* source, GameObject* parent);   // puts the effect at the parent's place. Without a template, returns nullptr
    static void Return(GameObject* instance);             // returns the effect to its pool at once
    static void StopLoopedVfx(GameObject* instance);      // stops emitting, and returns the effect after its last particle. Also for those of PlayEffect
};
