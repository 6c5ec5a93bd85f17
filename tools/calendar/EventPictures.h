#pragma once

#include <filesystem>

#include "tools/calendar/Event.h"

namespace Corvane::Calendar {

/// Gives each event the picture of content/catalog/gallery.tsv that fits it best:
/// "calendar_Opposition_5" of its kind and objects, that of its spacecraft,
/// "calendar_TotalSolarEclipse" of its name, or of the world that a birthday or discovery is about.
/// The others show that of their kind.
void ChoosePictures(const std::filesystem::path& content, Events& events);

}  // namespace Corvane::Calendar
