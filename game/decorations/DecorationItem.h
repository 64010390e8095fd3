// The base of whatever only dresses a segment and leaves the run as it is. It is enough by itself to let a spawn point place
// a template.
#pragma once
#include "game/core/LevelItemBase.h"

class DecorationItem : public LevelItemBase {};
