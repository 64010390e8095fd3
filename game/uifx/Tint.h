// Gives graphics another colour; each keeps its own opacity.
#pragma once
#include "engine/ui/graphic.h"

inline void Tint(const Ref<Graphic>& target, Color color) { if (target) target->color = color.WithAlpha(target->color.a); }
inline void Tint(const std::vector<Ref<Graphic>>& targets, Color color) { for (auto& target : targets) Tint(target, color); }

// Hues go once around the circle from 0 to 1, from red over green and blue.
float HueOf(Color color);
Color WithHue(Color color, float hue);                    // keeps how pure and bright the colour was
