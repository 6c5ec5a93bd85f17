#pragma once

#include "engine/runtime/Runtime.h"

// Parts of the group "skylight"

struct FrameCost {
    double processor = 0, card = 0;  // milliseconds
    double allocations = 0;
};
/// The mean of some frames, after a few that aren't counted.
FrameCost MeasureFrames(Engine::Runtime& runtime);

void MeasureLineCosts();
void MeasureEffectCosts();
