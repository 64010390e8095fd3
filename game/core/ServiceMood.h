// How a stand-in for an outside service behaves: they can all fail, and stay silent. How slow they are is a number of seconds.
#pragma once
#include "engine/base/describe.h"

ENUM(ServiceMood, Answers, Fails, Silent)
