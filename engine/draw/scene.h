// All enabled renderers, for the .cpp files of this folder only.
#pragma once
#include "engine/draw/renderer.h"

std::vector<Renderer*>& VisibleRenderers();               // in the order in which they were enabled; null for those disabled during drawing
