// The renderers of the world, for the .cpp files of this folder only.
#pragma once
#include "engine/draw/renderer.h"

std::vector<Renderer*>& VisibleRenderers();               // in the order in which they were enabled; nullptr for one that is disabled after the call
