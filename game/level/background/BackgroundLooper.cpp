#include "game/level/background/BackgroundLooper.h"

void BackgroundLooper::Awake() { if (autoDetectChildren && backgrounds.empty()) backgrounds = FindStrip(*gameObject, true); }

void BackgroundLooper::Describe(Fields& f) { FIELDS(backgrounds, speedMultiplier, autoDetectChildren); }
COMPONENT(BackgroundLooper)
