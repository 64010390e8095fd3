#include "game/ads/AdPlacementIdSO.h"

ASSET(AdPlacementIdSO)
void AdPlacementIdSO::Describe(Fields& f) { FIELDS(placementId); }
