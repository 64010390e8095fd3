// Visual effects from pools. A played effect returns itself to its pool after its last particle, even if its caller is destroyed
// by then.
#pragma once
#include "engine/base/math.h"

class GameObject;
class Template;

// Plays it once, at a place or attached to `carrier`. Nullptr without a template.
GameObject* PlayEffect(const Template* source, Vec3 place);
GameObject* PlayEffect(const Template* source, GameObject* carrier, float size = 1);

// Effects that last until their owner ends them.
struct VfxSpawner {
    static bool CanPlay();                                // not while the player edits the level
    static GameObject* Spawn(const Template* source, GameObject* parent);   // at the parent's place. Nullptr without a template
    static void Return(GameObject* instance);             // at once
    static void StopLoopedVfx(GameObject* instance);      // stops emitting, and returns it after the last particle. Also for a played one
};
