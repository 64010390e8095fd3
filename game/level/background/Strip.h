// Pictures side by side that move to the left. Those that have left the view are moved behind the last one.
#pragma once
#include "engine/scene/object.h"

using Strip = std::vector<Ref<GameObject>>;

Strip FindStrip(const GameObject& parent, bool includeInactive);   // its children with a sprite, from left to right; none unless there are two
float ElementWidth(const Strip& strip);                   // width of the first picture, in the world; 0 if there is none
void MoveStrip(const Strip& strip, float distance);       // moves the strip to the left
void WrapStrip(const Strip& strip, float elementWidth, float line);   // moves those left of `line` behind the last one
