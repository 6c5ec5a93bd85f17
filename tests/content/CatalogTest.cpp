/*
 * Looks up well-known stars by their HIP number in the shipped object database and compares the
 * stored spectral class, a single letter, with the expected one.
 */
#include <gtest/gtest.h>

#include "sky/model/database/Rows.h"
#include "sky/model/database/SQLite.h"

namespace Corvane::Sky {
namespace {

using SQLite::Equal;

/// Colour alone calls red giants and near dwarfs K stars, and blue ones behind dust whatever comes.
TEST(Catalog, StarsHaveTheirPublishedClasses) {
    const struct {
        const char* star;
        int32_t hip;
        const char* spectralClass;
    } stars[] = {
        {"Sirius", 32349, "A"},    {"Rigel", 24436, "B"},   {"Zeta Ophiuchi", 81377, "O"},
        {"Polaris", 11767, "F"},   {"Capella", 24608, "G"}, {"Alpha Centauri B", 71681, "K"},
        {"Aldebaran", 21421, "K"}, {"Mirach", 5447, "M"},   {"Barnard's Star", 87937, "M"}};
    const auto database =
        SQLite::SQLiteFactory::Instance().OpenReadOnly("content/data/catalogs/objects.sqlite");
    // Comparing with a list of one also demands that exactly one row has the number: a star that
    // is absent or entered twice fails as well.
    for (const auto& [star, hip, spectralClass] : stars)
        EXPECT_EQ(database->Table<StarRow>()
                      .Where({"HIP", Equal, hip})
                      .Select<std::string>("spectralType"),
                  std::vector<std::string>{spectralClass})
            << star;
}

}  // namespace
}  // namespace Corvane::Sky
