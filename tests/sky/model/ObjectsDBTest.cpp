#include "sky/model/database/ObjectsDB.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/Versions.h"
#include "sky/model/Constellation.h"
#include "sky/model/Objects.h"
#include "sky/model/Star.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane::Sky;
namespace fs = std::filesystem;

namespace {

constexpr const char* CopyLine = "Database updated from bundle";

/// All tests here look at the copy or write into it.
const bool IsProgram = (ObjectsDB::KeepCopy(true), true);

/// Starts the layer, opens the database, tells whether it was copied.
bool IsCopied(const std::function<void()>& before = [] {}) {
    Engine::Runtime runtime;
    before();
    const Engine::Log::Capture log;
    EXPECT_EQ(ObjectsDB::GetPlanet(6)->name, "Saturn");
    return log.Has(Engine::LogLevel::Info, CopyLine);
}

fs::path CopyPath() {
    return Engine::Application::PersistentDataPath() / ObjectsDB::databaseName;
}

EllipticalObject Row(int32_t id, bool fromServer) {
    EllipticalObject row;
    row.id = id;
    row.type = SkyObjectType::Asteroid;
    row.name = "Body " + std::to_string(id);
    row.fromServer = fromServer;
    return row;
}

/// A table for one test: other tests get a new copy.
struct EmptyTable {
    EmptyTable() { ObjectsDB::Database().Execute("DELETE FROM EllipticalObject"); }
    ~EmptyTable() {
        ObjectsDB::CloseDB();
        fs::remove(CopyPath());
    }
};

std::vector<int32_t> Ids(const ObjectsDB::EllipticalRows& rows) {
    std::vector<int32_t> ids;
    for (const EllipticalObject& row : rows)
        ids.push_back(row.id);
    return ids;
}

}  // namespace

TEST(ObjectsDB, CopiesThePackagedFileWhenNeeded) {
    const auto change = [](const char* sql) {
        return [sql] { ObjectsDB::Database().Execute(sql), ObjectsDB::CloseDB(); };
    };
    const std::pair<const char*, std::function<void()>> reasons[] = {
        {"first start", [] { fs::remove(CopyPath()); }},
        {"new version",
         [] {
             Versions::Current().version = VersionNumber{99, 0, 0};
         }},
        {"the former version", [] {}},
        {"cut short", [] { fs::resize_file(CopyPath(), 100000); }},
        {"no database", [] { std::ofstream(CopyPath()) << "no database"; }},
        {"a page of zeros in its middle",
         [] {
             std::fstream file(CopyPath(), std::ios::in | std::ios::out | std::ios::binary);
             file.seekp(24 * 4096).write(std::string(4096, '\0').data(), 4096);
         }},
        {"a missing table", change("DROP TABLE EllipticalObject")},
        {"a copy that wasn't finished", change("PRAGMA user_version = 0")},
    };
    for (const auto& [reason, prepare] : reasons) {
        EXPECT_TRUE(IsCopied(prepare)) << reason;
        if (reason != std::string("new version")) {
            EXPECT_FALSE(IsCopied()) << "after " << reason;
        }
    }
}

TEST(ObjectsDB, ToolsReadThePackagedFileWhateverWasCopied) {
    const Engine::Runtime runtime;
    ObjectsDB::Database().Execute("UPDATE PlanetObject SET name = 'Old'");
    ObjectsDB::CloseDB();
    ObjectsDB::KeepCopy(false);
    EXPECT_EQ(ObjectsDB::GetPlanet(6)->name, "Saturn");
    ObjectsDB::CloseDB();
    ObjectsDB::KeepCopy(true);
    EXPECT_EQ(ObjectsDB::GetPlanet(6)->name, "Old");
    ObjectsDB::CloseDB();
    fs::remove(CopyPath());
}

TEST(ObjectsDB, ReadsThePackagedFileWhereNoneCanBeWritten) {
    const TemporaryFolder folder;
    const Engine::Runtime runtime;
    // A folder in the way of the copy stops root, too, unlike missing rights.
    fs::create_directories(folder / "data/objects.sqlite/x");
    Engine::Application::SetFolders({.data = folder / "data"});
    EXPECT_EQ(ObjectsDB::GetPlanet(6)->name, "Saturn");
    EXPECT_THROW(ObjectsDB::UpdateEllipticalsFromServer({Row(2, true)}),
                 Corvane::SQLite::SQLiteError);
}

TEST(ObjectsDB, OneOfSeveralProgramsMakesTheCopy) {
    const TemporaryFolder folder;
    std::vector<pid_t> programs;
    for (int i = 0; i < 4; ++i) {
        programs.push_back(fork());
        if (programs.back() != 0)
            continue;
        setenv("KELVARA2_DATA", (folder / "data").c_str(), true);
        _exit(IsCopied() ? 1 : 0);
    }
    int copies = 0;
    for (const pid_t program : programs) {
        int status = 0;
        waitpid(program, &status, 0);
        ASSERT_TRUE(WIFEXITED(status));
        copies += WEXITSTATUS(status);
    }
    EXPECT_EQ(copies, 1);
}

TEST(ObjectsDB, MergesAServersElements) {
    const Engine::Runtime runtime;
    const EmptyTable table;
    for (const auto& [id, fromServer] : {std::pair{1, false}, {3, true}, {5, false}, {7, true}})
        ObjectsDB::Database().Insert(Row(id, fromServer));

    ObjectsDB::EllipticalRows inserted, updated, removed;
    ObjectsDB::OnUpdateEllipticals() = [&](const auto& i, const auto& u, const auto& r) {
        inserted = i;
        updated = u;
        removed = r;
    };
    ObjectsDB::UpdateEllipticalsFromServer(
        {Row(8, true), Row(3, true), Row(2, true), Row(5, true)});
    EXPECT_EQ(Ids(inserted), (std::vector{8, 2}));
    EXPECT_EQ(Ids(updated), (std::vector{3, 5}));
    EXPECT_EQ(Ids(removed), (std::vector{7}));
    EXPECT_FALSE(ObjectsDB::GetElliptical(5)->fromServer);
    EXPECT_EQ(Ids(ObjectsDB::EllipticalObjects()), (std::vector{1, 2, 3, 5, 8}));
}

TEST(ObjectsDB, ABrokenMergeChangesNothing) {
    const Engine::Runtime runtime;
    const EmptyTable table;
    ObjectsDB::Database().Insert(Row(1, true));
    ObjectsDB::Database().Execute(
        "CREATE TEMP TRIGGER Refuse BEFORE INSERT ON EllipticalObject WHEN NEW.id = 3 "
        "BEGIN SELECT RAISE(ABORT, 'no'); END");
    EXPECT_THROW(ObjectsDB::UpdateEllipticalsFromServer({Row(2, true), Row(3, true)}),
                 Corvane::SQLite::SQLiteError);
    EXPECT_EQ(Ids(ObjectsDB::EllipticalObjects()), std::vector{1});
}

TEST(Objects, ReadsAServersAnswers) {
    const Engine::Runtime runtime;
    const EmptyTable table;
    const std::string elements = R"({"rows":[{"value":{"_id":"a","elements":{"JD":2461000.5,
        "PR":"365.25","A":1,"EC":0.1,"IN":2,"OM":3,"W":4,"MA":5,"QR":0.9,"Tp":2460990,"N":0.98,
        "TA":6,"AD":1.1}}}]})";
    const std::string info = R"({"rows":[7,
        {"value":{"_id":"a","spk_id":"2000099","subtype":"asteroid","name":"Dike",
                  "info":"one\\ntwo","info_url":"https://example.org"}},
        {"value":{"_id":"b","spk_id":1,"subtype":"comet","name":"Lost","info":"","info_url":""}}]})";
    EXPECT_TRUE(Objects::ParseObjects(elements, info));
    const auto row = ObjectsDB::GetElliptical(2000099);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->period, 1);
    EXPECT_EQ(row->info, "one\ntwo");

    // Elements of no orbit leave the old ones.
    const size_t at = elements.find("\"EC\":0.1");
    EXPECT_TRUE(Objects::ParseObjects(std::string(elements).replace(at, 8, "\"EC\":1.1"), info));
    EXPECT_EQ(ObjectsDB::GetElliptical(2000099)->eccentricity, 0.1);
    // Nor do figures that are none.
    for (const char* value : {"\"nan\"", "\"inf\"", "1e99", "\"1e99\""}) {
        EXPECT_TRUE(Objects::ParseObjects(
            std::string(elements).replace(elements.find("\"MA\":5") + 5, 1, value), info));
        EXPECT_EQ(ObjectsDB::GetElliptical(2000099)->meanAnomaly, 5) << value;
    }

    // A comet that never returns
    std::string leaving = elements, comet = info;
    for (const auto& [old, now] : {std::pair{"\"A\":1,", "\"A\":-9,"},
                                   {"\"EC\":0.1", "\"EC\":1.1"},
                                   {"\"365.25\"", "9.99e99"},
                                   {"\"AD\":1.1", "\"AD\":9.99e99"}})
        leaving.replace(leaving.find(old), std::string(old).size(), now);
    comet.replace(comet.find("asteroid"), 8, "comet");
    EXPECT_TRUE(Objects::ParseObjects(leaving, comet));
    EXPECT_EQ(ObjectsDB::GetElliptical(2000099)->period, 27);

    const Engine::Log::Capture log;
    for (const char* broken : {"", "[]", "{\"rows\":[{}]}", "{\"rows\":5}", "{\"rows\":[]}"})
        EXPECT_FALSE(Objects::ParseObjects(elements, broken)) << broken;
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 5u);
    EXPECT_TRUE(ObjectsDB::GetElliptical(2000099));
}

TEST(ObjectsDB, ReadsTheFigureOfAConstellation) {
    const Engine::Runtime runtime;
    Objects::Instance().FillConstellations();
    Constellation* orion = nullptr;
    for (Constellation* constellation : Objects::Instance().constellations)
        if (constellation->tag() == "Ori")
            orion = constellation;
    ASSERT_NE(orion, nullptr);
    const auto figure = ObjectsDB::GetStarsPairs(*orion);
    ASSERT_TRUE(figure);
    EXPECT_GT(figure->arcs.size(), 10u);
    for (const auto& [from, to] : figure->arcs) {
        ASSERT_TRUE(from && to);
        EXPECT_EQ(from->constellation, "Ori");
    }
}
