// Finds buttons by their name or their label.
#pragma once
#include "engine/base/math.h"
#include <string>
#include <vector>

class Finger;

// The centre of the button with this name or label, in pixels. "Dialog/Yes" finds it only below an object called Dialog.
// Throws StepFailed with a list of the buttons that can be tapped when this one can't.
Vec2 FindButton(const std::string& name);

void TapWhenReady(Finger& finger, const char* name);      // does nothing while the finger is busy, or the button is missing or disabled

struct ButtonInReach { std::string name; Vec2 middle; };
std::vector<ButtonInReach> ButtonsInReach();              // all that can be tapped now
