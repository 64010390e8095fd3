// What the player's finger did. Published on the event bus, one for each finished gesture.
#pragma once

struct SwipeUpEvent {};
struct SwipeDownEvent {};
struct SwipeRightEvent {};
struct SwipeLeftEvent {};
struct TapEvent {};
