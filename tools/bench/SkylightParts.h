#pragma once

// Further parts of the group "skylight"

void MeasureLineCosts();
void MeasureEffectCosts();
