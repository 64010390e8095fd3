// For parts of a screen that its template may leave out.
#pragma once
#include "engine/scene/object.h"

inline void SetShown(const Ref<GameObject>& part, bool shown) { if (part) part->SetActive(shown); }
template <class T> void SetShown(const Ref<T>& part, bool shown) { if (part) part->gameObject->SetActive(shown); }
