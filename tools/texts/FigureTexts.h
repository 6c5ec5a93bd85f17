#pragma once

#include <filesystem>
#include <vector>

#include "tools/texts/Texts.h"

namespace Corvane::Texts {

/// Figures about objects as people read them in each language, for the table "info". A figure that
/// has imperial units, too, stands there as RADIUS_TAG_VALUE_Mars and RADIUS_IMP_TAG_VALUE_Mars;
/// for objects with a plain table of figures as RADIUS_METRIC_… and RADIUS_IMPERIAL_….
/// Needs a running layer.
std::vector<Entry> DescribeFigures(const std::filesystem::path& content);

/// Titles for the keys with METRIC and IMPERIAL, which are those of the plain ones.
std::vector<Entry> TitlesOfUnits(const std::vector<Entry>& titles);

}  // namespace Corvane::Texts
