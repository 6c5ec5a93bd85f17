/*
 * Checks that the readers of missions and flights refuse faulty tables with a message that tells
 * what is wrong. A helper builds a small content folder for each case, reads it and hands back the
 * message, or an empty text if the tables pass. The cases differ from a valid row in one respect
 * each, so the message can be traced to that fault.
 */
#include "tools/missions/Catalogue.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/missions/Plan.h"

using namespace Corvane::Missions;
using Engine::Files::WriteAtomically;
using testing::HasSubstr;

namespace {

constexpr const char* Carrier =
    "197006001|VenusPassing|2|1|1970-08-17|1970-12-15|||flyby|Venera|Venera 7\n";

/// What the tables' reader says about missions and flights.
std::string Complaint(const std::string& missions, const std::string& flights = "") {
    // The folder holds one launch site, with number 1, and one model, Venera; the cases for
    // unknown sites and models rest on that.
    const TemporaryFolder content;
    WriteAtomically(content / "catalog/launch-sites.txt", "1|Baikonur|45.96|63.31\n");
    WriteAtomically(content / "catalog/missions.txt", missions);
    WriteAtomically(content / "catalog/mission-satellites.txt", "");
    WriteAtomically(content / "catalog/flights.txt", flights);
    WriteAtomically(content / "models/Missions/Venera.txt", "");
    try {
        // The catalogue is an argument and so is read first: a fault in the missions is reported
        // before the flights are looked at. Errors other than a FormatError pass through and fail
        // the test.
        ReadPlans(content / "catalog/flights.txt", Catalogue::Read(content.Path()));
        return "";
    } catch (const Engine::FormatError& error) {
        return error.what();
    }
}

}  // namespace

TEST(Catalogue, FaultsAreNamedWithTheirLine) {
    const std::string carrier = Carrier;
    // The row by itself must pass, or the complaints below could come from the row and not from
    // what was changed.
    EXPECT_EQ(Complaint(carrier), "");
    const std::pair<std::string, const char*> cases[] = {
        {carrier + "\n" + carrier, "missions.txt:3: 197006001 stands here twice"},
        {"1|Far|0|2|1970-01-01||||flyby|Venera|A\n", "unknown launch site 2"},
        {"1|Far|0|1|1970-01-01|1969-01-01|||flyby|Venera|A\n", "it ends before its launch"},
        {"1|Fly|0|1|1970-01-01||||flyby|Venera|A\n", "unknown kind Fly"},
        {"1|Far|0|1|1970-01-01||||flyby|Kite|A\n", "there is no model Kite"},
        {"1|Far|0|1|1970-01-01||91|0|flyby|Venera|A\n", "there is no such landing place"},
        {"1|Far|0|1|1970-01-01||||flyby|Venera|A/B\n", "the name can't be part of a file name"},
        {"197006002|Probe|2|1|1970-12-12|1970-12-15|-5|-9|lander|Venera|A\n" + carrier,
         "missions.txt:1: 197006001, which carries it, must stand before it"}};
    for (const auto& [missions, complaint] : cases)
        EXPECT_THAT(Complaint(missions), HasSubstr(complaint));
    EXPECT_THAT(Complaint(carrier, "flight|Venera 8\n"),
                HasSubstr("flights.txt:1: there is no spacecraft Venera 8"));
}
