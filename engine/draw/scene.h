// What there is to draw in the world, for the .cpp files of this folder only.
#pragma once
#include "engine/draw/renderer.h"

std::vector<Renderer*>& VisibleRenderers();               // in the order of their enabling; one that goes while they are drawn leaves a hole
