// Gives graphics another colour; each keeps its own opacity.
#pragma once
#include "engine/ui/graphic.h"

inline void Tint(const Ref<Graphic>& target, Color color) { if (target) target->color = color.WithAlpha(target->color.a); }
inline void Tint(const std::vector<Ref<Graphic>>& targets, Color color) { for (auto& target : targets) Tint(target, color); }
