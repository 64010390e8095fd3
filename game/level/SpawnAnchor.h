// Marks the point of an item that lies on the spawn position, when that isn't the item's own origin.
#pragma once
#include "engine/scene/component.h"

class SpawnAnchor : public Component {};
