// Pictures side by side that wander to the left. What has left the view goes on behind the last one.
// The x of a picture is its left edge.
#pragma once
#include "engine/scene/object.h"

using Strip = std::vector<Ref<GameObject>>;

Strip FindStrip(const GameObject& parent, bool includeInactive);   // its children with a sprite, from left to right; none unless there are two
float ElementWidth(const Strip& strip);                   // of the first one's picture, in the world; 0 without
void MoveStrip(const Strip& strip, float distance);       // to the left
void WrapStrip(const Strip& strip, float elementWidth, float line);   // those that stand left of the line go behind the last one
