#pragma once

#include <filesystem>
#include <functional>

namespace Corvane::Catalog {

/// One of the 2.5 million stars of the Tycho-2 catalogue.
struct TychoStar {
    float ra, dec;    // degrees, J2000
    float magnitude;  // V
    float bv;
};

/// Calls `use` for all of them and answers how many there are. `folder` holds the files tyc2.dat.00
/// and so on of Debian's source package tycho2; throws when there are none.
int ForEachTychoStar(const std::filesystem::path& folder,
                     const std::function<void(const TychoStar&)>& use);

}  // namespace Corvane::Catalog
