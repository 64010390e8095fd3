// For managers of which there is one. In Awake:  if (!BecomeInstance(this)) return;
// The handle and the service locator drop a destroyed manager by themselves.
#pragma once
#include "engine/scene/object.h"

// False if another instance exists already: then this one's object is destroyed.
template <class T> bool BecomeInstance(T* self) {
    if (T::Instance && T::Instance != self) { Destroy(self->gameObject); return false; }
    T::Instance = self;
    // All above it, as the parts of a scene only become roots once the scene is complete.
    for (GameObject* object = self->gameObject; object; object = object->Parent()) object->surviveSceneLoads = true;
    return true;
}
