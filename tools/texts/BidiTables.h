#pragma once

#include <map>
#include <string>

namespace Corvane::Texts {

/// The two tables with which `BidiConvert` orders texts that run from right to left, by their
/// places below content/. Their figures are those of ICU.
std::map<std::string, std::string> MakeBidiTables();

}  // namespace Corvane::Texts
