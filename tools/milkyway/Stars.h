#pragma once

#include <array>
#include <filesystem>

#include "tools/milkyway/SkyGrid.h"

namespace Corvane::MilkyWay {

/// What the stars that nobody sees singly give together, per solid angle.
struct StarSums {
    std::array<SkyGrid, 3> light;  // red, green, blue
    SkyGrid count;
};

/// `folder` holds the files tyc2.dat.00 and so on of Debian's source package tycho2. Throws when
/// there are none.
StarSums AddUpStars(const std::filesystem::path& folder);

}  // namespace Corvane::MilkyWay
