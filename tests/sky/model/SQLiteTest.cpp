/*
 * Checks the database layer on real files: typed queries, joins, changes by key, transactions,
 * locking between connections and tracing. Moon and Planet are plain rows, and their RowTraits
 * tell the layer which table and columns they map to. The fixture gives each test its own folder
 * and database with the same two planets and five moons, so a test may change or drop tables
 * freely. The last test works without the fixture, as it needs a database that does not exist yet.
 */
#include "sky/model/database/SQLite.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Log.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane::SQLite;

namespace {

struct Moon {
    int id = 0;
    std::string name;
    int planet = 0;
    double radius = 0;
};
struct Planet {
    int id = 0;
    std::string name;
};

}  // namespace

// Specialisations have to stand in a namespace that encloses the template, so the unnamed one is
// closed before them. They must also come before the first use of the row type. The `true` marks
// the key column, by which Get, Update and Delete find a row.
template <>
struct Corvane::SQLite::RowTraits<Moon> {
    static constexpr const char* Table = "Moon";
    static const std::vector<Column<Moon>>& Columns() {
        // Built on the first call and kept, so the returned reference stays valid.
        static const std::vector<Column<Moon>> columns{
            Field<Moon, &Moon::id>("id", true), Field<Moon, &Moon::name>("name"),
            Field<Moon, &Moon::planet>("planet"), Field<Moon, &Moon::radius>("radius")};
        return columns;
    }
};
template <>
struct Corvane::SQLite::RowTraits<Planet> {
    static constexpr const char* Table = "Planet";
    static const std::vector<Column<Planet>>& Columns() {
        static const std::vector<Column<Planet>> columns{Field<Planet, &Planet::id>("id", true),
                                                         Field<Planet, &Planet::name>("name")};
        return columns;
    }
};

namespace {

class SQLiteTest : public testing::Test {
protected:
    SQLiteTest() {
        database->CreateTable<Planet>();
        database->InsertAll<Planet>({{4, "Mars"}, {5, "Jupiter"}});
        database->CreateTable<Moon>();
        // Lost belongs to planet 0, which has no row in Planet. It shows what a join does with
        // such a row.
        database->InsertAll<Moon>({{41, "Phobos", 4, 11.1},
                                   {42, "Deimos", 4, 6.2},
                                   {53, "Europa", 5, 1560.8},
                                   {54, "Io", 5, 1821.6},
                                   {99, "Lost", 0, 1}});
    }

    // Each name is followed by a space, the last one too, so the number of spaces equals the
    // number of rows, and no rows give an empty string.
    static std::string Names(const ITableQuery<Moon>& moons) {
        std::string names;
        for (const Moon& moon : moons.Deferred())
            names += moon.name + " ";
        return names;
    }

    // The order of these members matters: the path of the database is taken from the folder, and
    // on destruction the connection goes before the folder.
    TemporaryFolder folder;
    std::unique_ptr<ISQLiteConnection> database =
        SQLiteFactory::Instance().CreateConnection((folder / "moons.sqlite").string(), false);
};

}  // namespace

TEST_F(SQLiteTest, QueriesNarrowDownWithoutChangingTheirSource) {
    const ITableQuery<Moon> all = database->Table<Moon>();
    const ITableQuery<Moon> small = all.Where({"radius", Less, 1000});
    const ITableQuery<Moon> bySize = all.OrderByDescending("radius");
    // By size the order is Io, Europa, Phobos, Deimos, Lost. Limits apply in the order of the
    // calls: Take(3).Skip(1) leaves the second and third, and a Where after Take(3) searches only
    // those three, so Deimos is not found. A second OrderBy sorts within the first. A quote in a
    // value is plain text and matches no name. The last row shows that `all` is still unchanged.
    const std::pair<ITableQuery<Moon>, const char*> cases[] = {
        {small, "Phobos Deimos Lost "},
        {small.Where({"planet", Equal, 4}).OrderBy("name"), "Deimos Phobos "},
        {all.OrderBy("planet").OrderByDescending("name"), "Lost Phobos Deimos Io Europa "},
        {bySize.Take(2), "Io Europa "},
        {bySize.Skip(1).Take(2), "Europa Phobos "},
        {bySize.Take(3).Skip(1), "Europa Phobos "},
        {bySize.Take(3).Where({"planet", Equal, 4}), "Phobos "},
        {all.Where({"name", Equal, "x' OR 1 --"}), ""},
        {all, "Phobos Deimos Europa Io Lost "},
    };
    for (const auto& [query, names] : cases) {
        EXPECT_EQ(Names(query), names);
        // Count has to respect Take and Skip as well, not just the conditions.
        EXPECT_EQ(query.Count(), std::count(names, names + std::strlen(names), ' ')) << names;
    }
    // ElementAt counts from 0.
    EXPECT_EQ(bySize.ElementAt(1).name, "Europa");
    EXPECT_EQ(small.Select<int>("id"), (std::vector{41, 42, 99}));
    // A column name becomes part of the statement's text, so an unknown one is refused by Where
    // itself, before a query runs.
    EXPECT_THROW(all.Where({"id; DROP TABLE Moon", Equal, 1}), SQLiteError);
}

TEST_F(SQLiteTest, JoinsRowsOfTwoTables) {
    // The conditions of both sides hold in the joined result: radius above 10 drops Deimos and
    // Lost, and both planets have an id of at most 5.
    const auto lines = database->Table<Moon>()
                           .Where({"radius", Greater, 10})
                           .Join(database->Table<Planet>().Where({"id", LessOrEqual, 5}), "planet",
                                 "id", [](const Moon& moon, const Planet& planet) {
                                     return moon.name + " of " + planet.name;
                                 });
    EXPECT_EQ(lines,
              (std::vector<std::string>{"Phobos of Mars", "Europa of Jupiter", "Io of Jupiter"}));
}

TEST_F(SQLiteTest, FindsAndChangesRowsByTheirKey) {
    EXPECT_EQ(database->Get<Moon>(53).name, "Europa");
    EXPECT_EQ(database->Find<Moon>(Condition{"name", Equal, "Io"})->id, 54);
    // Find answers a missing key with an empty result, where Get throws.
    EXPECT_FALSE(database->Find<Moon>(7));
    EXPECT_THROW(database->Get<Moon>(7), SQLiteError);

    EXPECT_EQ(database->Update(Moon{53, "Europa", 5, 1}), 1);
    // The result counts the rows changed. No moon has the key 7, so the list of two changes one,
    // and that is no error.
    EXPECT_EQ(database->UpdateAll<Moon>({{54, "Io", 5, 2}, {7, "Nobody", 0, 0}}), 1);
    // Delete goes by the key alone: the other fields given here differ from the stored row 99.
    EXPECT_EQ(database->Delete(Moon{99, "", 0, 0}) + database->Delete<Moon>(42), 2);
    EXPECT_EQ(database->InsertOrReplace(Moon{41, "Fear", 4, 3}), 1);
    // The key 41 is taken, so OR IGNORE writes nothing and returns 0 instead of throwing.
    EXPECT_EQ(database->Insert(Moon{41, "Phobos", 4, 0}, "OR IGNORE"), 0);
    // The radii are now 1, 2 and 3, so this order proves that the changes above were written.
    EXPECT_EQ(Names(database->Table<Moon>().OrderBy("radius")), "Europa Io Fear ");

    EXPECT_EQ(database->DeleteAll<Moon>(), 3);
    database->DropTable<Moon>();
    EXPECT_THROW(database->Table<Moon>().Count(), SQLiteError);
}

TEST_F(SQLiteTest, TakesBackWhatFailed) {
    const auto count = [&] { return database->Table<Moon>().Count(); };
    // One bad row, and none of the list is written.
    EXPECT_THROW(database->InsertAll<Moon>({{1, "New", 4, 0}, {41, "Phobos", 4, 0}}), SQLiteError);
    EXPECT_EQ(count(), 5);

    // The inner exception is caught inside the outer function, which then ends normally and is
    // committed. Only Phobos is gone: 5 - 1 = 4.
    database->RunInTransaction([&] {
        database->Delete<Moon>(41);
        EXPECT_THROW(database->RunInTransaction([&] {
            database->DeleteAll<Moon>();
            throw std::runtime_error("no");
        }),
                     std::runtime_error);
    });
    EXPECT_EQ(count(), 4) << "the inner part is taken back, the outer one stays";

    database->BeginTransaction();
    database->Delete<Moon>(42);
    // The point is set after Deimos is deleted, so going back to it restores the other three moons
    // but not him.
    const std::string point = database->SaveTransactionPoint();
    database->DeleteAll<Moon>();
    database->RollbackTo(point);
    EXPECT_EQ(count(), 3);
    // Releasing the point forgets it, but the transaction around it stays open until Rollback,
    // which brings Deimos back.
    database->Release(point);
    EXPECT_TRUE(database->IsInTransaction());
    database->Rollback();
    EXPECT_FALSE(database->IsInTransaction());
    EXPECT_EQ(count(), 4);
}

TEST_F(SQLiteTest, WaitsForOthersAndTellsWhatItDoes) {
    const auto other = SQLiteFactory::Instance().CreateConnection(database->DatabasePath(), true);
    EXPECT_EQ(other->ExecuteScalar<std::string>("SELECT name FROM Planet WHERE id = ?", {4}),
              "Mars");
    // A short wait lets the insert below give up soon instead of holding up the test.
    other->SetBusyTimeout(1);
    EXPECT_EQ(other->BusyTimeout(), 1);
    // Takes the write lock at once, without writing anything. Other connections can still read, as
    // the counts below do, but not write.
    database->Execute("BEGIN IMMEDIATE");
    EXPECT_THROW(other->Insert(Planet{6, "Saturn"}), SQLiteError);
    // A failed insert must not leave a transaction open on its connection.
    EXPECT_FALSE(other->IsInTransaction());

    const Engine::Log::Capture log;
    other->SetTrace(true);
    other->SetTimeExecution(true);
    other->Table<Planet>().Count();
    other->SetTrace(false);
    other->SetTimeExecution(false);
    other->Table<Planet>().Count();
    // One message for the statement and one for its time, both from the first Count. The second
    // runs with both switched off and adds none.
    EXPECT_EQ(log.Texts(Engine::LogLevel::Info).size(), 2u);
}

TEST(SQLite, MakesAMissingDatabase) {
    const TemporaryFolder folder;
    const auto path = folder / "new.sqlite";
    SQLiteFactory::Instance().CreateConnection(path.string(), false);
    EXPECT_TRUE(std::filesystem::exists(path));
    // A folder cannot be opened as a database file, and that must throw rather than give a dead
    // connection.
    EXPECT_THROW(SQLiteFactory::Instance().CreateConnection(folder.Path().string(), false),
                 SQLiteError);
}
