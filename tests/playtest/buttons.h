// Finds buttons by their name or their label.
#pragma once
#include "engine/base/math.h"
#include <string>
#include <vector>

// The centre of the button with this name or label, in pixels. "Dialog/Yes" finds it only below an object called Dialog.
// Throws StepFailed with a list of the buttons that can be tapped when this one can't.
Vec2 FindButton(const std::string& name);

struct ButtonInReach { std::string name; Vec2 middle; };
std::vector<ButtonInReach> ButtonsInReach();              // all that can be tapped now
