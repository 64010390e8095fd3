// Effects come out of their pools. One that is played gives itself back when its last particle is gone, whatever has become
// of who asked for it by then.
#pragma once
#include "engine/base/math.h"

class GameObject;
class Template;

// Once, at a place or on something that takes it along. Nullptr without a template.
GameObject* PlayEffect(const Template* source, Vec3 place);
GameObject* PlayEffect(const Template* source, GameObject* carrier, float size = 1);

// Effects that last until their owner ends them.
struct VfxSpawner {
    static bool CanPlay();                                // not while the player edits the level
    static GameObject* Spawn(const Template* source, GameObject* parent);   // at the parent's place. Nullptr without a template
    static void Return(GameObject* instance);             // at once
    static void StopLoopedVfx(GameObject* instance);      // what flies, flies on, and then it is given back. Also for one that is played
};
