#include "game/economy/StoredAmounts.h"

void CurrencyEntry::Describe(Fields& f) { FIELDS(id, amount); }
void PlaceableEntry::Describe(Fields& f) { FIELDS(id, amount); }
void UpgradeLevelEntry::Describe(Fields& f) { FIELDS(id, level); }
