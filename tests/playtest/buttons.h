// Finds what can be tapped by its name, as a player reads it from the screen.
#pragma once
#include "engine/base/math.h"
#include <string>
#include <vector>

// The middle of a button that is called or labelled so, in pixels. "Dialog/Yes" is the one below an object of that name.
// Throws StepFailed, naming what can be tapped, when there is none that a finger reaches.
Vec2 FindButton(const std::string& name);

struct ButtonInReach { std::string name; Vec2 middle; };
std::vector<ButtonInReach> ButtonsInReach();              // all that a finger could tap now
