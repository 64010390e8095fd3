#include "game/pickups/CollectFXConfigSO.h"

void CollectFXConfigSO::Describe(Fields& f) {
    FIELDS(animationType, startDelay, squashUpScale, squashUpDuration, squashDownScale, squashDownDuration, punchScale, punchDuration, totalDuration,
           shrinkDuration, shrinkEndScale, shrinkCurve, floatUp, floatDistance, floatDuration, floatCurve,
           fadeOutDuringShrink, rotateWhileShrinking, rotateSpeed, collectParticlePrefab, particleOffset, particlesFollowObject);
}
ASSET(CollectFXConfigSO)
