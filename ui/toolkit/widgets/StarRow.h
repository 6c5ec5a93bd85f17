#pragma once

#include <vector>

#include "ui/toolkit/widgets/CheckBox.h"

/// Stars to rate with, from the first to the last. Missing ones are skipped.
namespace Corvane::Interface::StarRow {

using Stars = std::vector<Engine::Ref<CheckBox>>;

/// All are on. From now on a tap on one turns on all up to it, and off those behind it.
void Init(const Stars& stars);
int CountOn(const Stars& stars);

}  // namespace Corvane::Interface::StarRow
