/*
 * Checks the trajectory readers against small tables whose results can be worked out by hand. The
 * spline reader takes a file name, so its numbers go to disk as raw bytes; the ellipse reader gets
 * its text directly. Good input is read first, then damaged input must be refused. Further tests
 * look at motion between records: how corrections blend in and how a body passes from one ellipse
 * to the next.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <cstring>
#include <filesystem>

#include "astronomy/motion/EllipseTable.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "tests/astronomy/motion/CachedModel.h"

using namespace Corvane::Astronomy;
using Corvane::MathLib::Vector3D;

namespace {

/// A file in the packaged data folder for the time of one test.
class PackagedFile {
public:
    // The process ID in the name keeps test processes that run side by side off each other's file.
    // Two objects alive in one process would share it, so the loops below build one per pass.
    // `cut` drops bytes from the end and must not exceed the table's size.
    explicit PackagedFile(const std::vector<double>& numbers, size_t cut = 0)
        : name_(fmt::format("test-{}.bin", getpid())) {
        std::string bytes(numbers.size() * sizeof(double), ' ');
        std::memcpy(bytes.data(), numbers.data(), bytes.size());
        bytes.resize(bytes.size() - cut);
        Engine::Files::WriteAtomically(Engine::Application::PackagedDataPath() / name_, bytes);
    }
    ~PackagedFile() { std::filesystem::remove(Engine::Application::PackagedDataPath() / name_); }
    const std::string& Name() const { return name_; }

private:
    std::string name_;
};

// A record has 14 numbers: date, period, nine coefficients and the position at its date. Two
// numbers close the table, which makes 3 * 14 + 2 = 44 numbers or 352 bytes.
std::vector<double> ThreeRecords() {
    std::vector<double> table;
    for (int i = 0; i < 3; ++i)
        for (const double value :
             {100. + 10 * i, 5. + i, 0., 0., 0., 0., 0., 0., 0.1, 0., 0., 1. + i, 2., 3.})
            table.push_back(value);
    table.insert(table.end(), {6.28, 42});
    return table;
}

std::string EllipseLine(double epoch, double e, double axis, double period) {
    const std::pair<int, double> values[] = {{51, e},   {99, 5},     {123, 10},    {147, 20},
                                             {219, 30}, {267, axis}, {315, period}};
    std::string line(340, ' ');
    const auto put = [&](int column, const std::string& text) {
        line.replace(column, text.size(), text);
    };
    put(0, fmt::format("{:.6f}", epoch));
    for (const auto& [column, value] : values)
        put(column, fmt::format("{:.15E}", value));
    return line;
}

}  // namespace

TEST(SplineBodyMath, ReadsATable) {
    const PackagedFile file(ThreeRecords());
    SplineBodyMath flight(file.Name());
    EXPECT_EQ(flight.OrbitSize(0), 42);
    EXPECT_EQ(flight.MinValidDate(), 100);
    EXPECT_EQ(flight.LastJD(), 120);
    // The second record stores (2, 2, 3); it comes back as (-x, z, -y).
    EXPECT_EQ(flight.GetPosition(110), Vector3D(-2, 3, -2));
    // Two days at the linear coefficient 0.1 add 0.2 to the stored x.
    EXPECT_EQ(flight.GetPosition(112), Vector3D(-2.2, 3, -2));
    // Halfway between the periods 5 and 6; after the last record its period 7 holds.
    EXPECT_DOUBLE_EQ(flight.OrbitPeriod(105), 5.5);
    EXPECT_DOUBLE_EQ(flight.OrbitPeriod(500), 7);
}

TEST(SplineBodyMath, RefusesDamagedTables) {
    // 349 bytes are no whole count of doubles, 43 numbers no whole count of records, and 4 numbers
    // less than one record.
    for (const size_t cut : {3, 8, 40 * 8}) {
        const PackagedFile file(ThreeRecords(), cut);
        EXPECT_THROW(SplineBodyMath{file.Name()}, Engine::FormatError) << cut;
    }
    for (const double date : {std::nan(""), 90.0}) {
        std::vector<double> table = ThreeRecords();
        // Index 14 is the second record's date. NaN fails every ordered comparison, and 90 lies
        // before the first date, 100.
        table[14] = date;
        const PackagedFile file(table);
        EXPECT_THROW(SplineBodyMath{file.Name()}, Engine::FormatError) << date;
    }
    EXPECT_THROW(SplineBodyMath{"missing.bin"}, Engine::IoError);
    EXPECT_THROW(SplineBodyMath{"MissionOrbits/missing"}, Engine::IoError);
}

TEST(SplineBodyMath, CorrectionsCloseTheGapAndFadeOut) {
    const std::vector<Vector3D> positions{{0, 0, 0}, {10, 0, 0}, {20, 0, 0}}, speeds(3, {1, 0, 0});
    CachedModel<SplineBodyMath> flight(positions, speeds, std::vector<double>{0, 10, 20});
    flight.At(4);  // Samples from before a correction must not survive it.
    flight.model->StartCorrection(Vector3D{0, 8, 0}, 0, 4);
    flight.model->FinishCorrection(Vector3D{20, 0, 6}, 20, 4);
    // The gap at the start is 8 and fades within 4 days: half of it is left at day 2, none at day
    // 4. The end mirrors this, with 3 of 6 at day 18.
    const std::pair<double, Vector3D> cases[] = {{0, {0, 8, 0}},   {2, {2, 4, 0}},
                                                 {4, {4, 0, 0}},   {16, {16, 0, 0}},
                                                 {18, {18, 0, 3}}, {20, {20, 0, 6}}};
    for (const auto& [jd, expected] : cases)
        EXPECT_LT(Vector3D::Distance(flight.At(jd), expected), 1e-9) << jd;
}

TEST(EllipseTable, ReadsLinesWithAnyEnd) {
    const std::string text =
        EllipseLine(2451545, 0.1, 2, 1000) + "\r\n" + EllipseLine(2451600, 0.2, 3, 1900) + "\n\n";
    const auto ellipses = ReadEllipseTable(text, "table");
    ASSERT_EQ(ellipses.size(), 2u);
    EXPECT_DOUBLE_EQ(ellipses[1].epoch, 2451600);
    EXPECT_DOUBLE_EQ(ellipses[1].eccentricity, 0.2);
    EXPECT_NEAR(ellipses[1].pericenterDistance, 0.8 * 3 * 149597870.7, 1e-3);
    EXPECT_DOUBLE_EQ(ellipses[1].period, 1900);
}

TEST(EllipseTable, NamesTheFaultyLine) {
    const std::string good = EllipseLine(2451545, 0.1, 2, 1000);
    // Blank lines are skipped, so a text of nothing else gets a message without a line number.
    const std::pair<std::string, std::string> cases[] = {
        {good + "\n" + good.substr(0, 200), "table:2: semi-major axis"},
        {good.substr(0, 320), "table:1: period"},  // The rest of its number reads well.
        {"x" + good.substr(1), "table:1: epoch"},
        {"\n", "table: no ellipse"}};
    for (const auto& [text, message] : cases) {
        try {
            ReadEllipseTable(text, "table");
            ADD_FAILURE() << "accepted: " << message;
        } catch (const Engine::FormatError& error) {
            EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
        }
    }
}

TEST(MultiEllipseBodyMath, ArrivesOnTheNextEllipseAtItsEpoch) {
    auto ellipses = ReadEllipseTable(
        EllipseLine(1000, 0.1, 1, 365) + "\n" + EllipseLine(1050, 0.15, 1.1, 400), "table");
    const auto parent = std::make_shared<PathBodyMath>([](double) { return Vector3D::zero; });
    MultiEllipseBodyMath flight(ellipses, nullptr, nullptr, parent);
    EXPECT_LT(Vector3D::Distance(flight.GetPosition(1050 - 1e-6), flight.GetPosition(1050)), 0.01);
    EXPECT_EQ(flight.OrbitIndex(900), 0);
    EXPECT_EQ(flight.OrbitIndex(1050), 1);
    EXPECT_DOUBLE_EQ(flight.OrbitPeriod(1100), 400);
}
