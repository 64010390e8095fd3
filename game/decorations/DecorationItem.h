// The base of everything that only decorates a segment, without effect on the run. Used by itself it makes a template usable in
// spawn points.
#pragma once
#include "game/core/LevelItemBase.h"

class DecorationItem : public LevelItemBase {};
