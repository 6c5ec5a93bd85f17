#pragma once

#include <functional>

/// Runs frames of the current layer, if there is one, until the condition holds, and says whether
/// it does. Made for what other threads and servers bring: it gives up only after a minute, so that
/// no busy machine fails a test.
bool StepUntil(const std::function<bool()>& condition);
