// For parts of a screen that its template may leave out.
#pragma once
#include "engine/scene/object.h"
#include "engine/ui/text.h"

inline void SetShown(const Ref<GameObject>& part, bool shown) { if (part) part->SetActive(shown); }
template <class T> void SetShown(const Ref<T>& part, bool shown) { if (part) part->gameObject->SetActive(shown); }
inline void SetText(const Ref<Text>& label, const std::string& text) { if (label) label->text = text; }
