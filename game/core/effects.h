// Effects that are played once and then forgotten.
#pragma once
#include "engine/base/math.h"

class Template;

void PlayParticlesOnce(const Template* source, Vec3 position);   // gone when the last particle is, unless they loop
