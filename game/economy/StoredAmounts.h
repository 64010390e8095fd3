// What the player has of each currency, placeable item and upgrade, as the profile stores it.
#pragma once
#include "engine/base/describe.h"

struct CurrencyEntry { std::string id; int amount = 0; void Describe(Fields& f); };
struct PlaceableEntry { std::string id; int amount = 0; void Describe(Fields& f); };
struct UpgradeLevelEntry { std::string id; int level = 0; void Describe(Fields& f); };
