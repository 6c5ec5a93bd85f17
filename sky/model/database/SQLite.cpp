/*
 * Opens SQLite files and serves them through the connection interface. The factory picks the open
 * flags, the connection owns the handle, and Prepare turns SQL text into a Statement on it.
 * Transactions are built from savepoints, which can nest, so RunInTransaction also works inside
 * another one.
 */
#include "sky/model/database/SQLite.h"

#include <fmt/format.h>
#include <sqlite3.h>

#include "engine/core/Log.h"

namespace Corvane::SQLite {

namespace {

class SQLiteConnection final : public ISQLiteConnection {
public:
    SQLiteConnection(const std::string& path, int flags) : path_(path) {
        sqlite3* database = nullptr;
        const int result = sqlite3_open_v2(path.c_str(), &database, flags, nullptr);
        database_.reset(database);  // It exists even when it couldn't be opened.
        // The handle is closed on this throw too, since database_ is a finished member by now and
        // holds it.
        if (result != SQLITE_OK)
            throw SQLiteError(fmt::format("{}: {}", path, sqlite3_errstr(result)));
    }

    const std::string& DatabasePath() const override { return path_; }
    Statement Prepare(const std::string& sql, const Values& values) const override {
        return Statement(database_.get(), sql, values);
    }
    bool IsInTransaction() const override { return !sqlite3_get_autocommit(database_.get()); }

    int BusyTimeout() const override { return ExecuteScalar<int>("PRAGMA busy_timeout"); }
    void SetBusyTimeout(int milliseconds) override {
        sqlite3_busy_timeout(database_.get(), milliseconds);
    }

    bool Trace() const override { return events_ & SQLITE_TRACE_STMT; }
    void SetTrace(bool on) override { LogEvents(SQLITE_TRACE_STMT, on); }
    bool TimeExecution() const override { return events_ & SQLITE_TRACE_PROFILE; }
    void SetTimeExecution(bool on) override { LogEvents(SQLITE_TRACE_PROFILE, on); }

private:
    void LogEvents(unsigned event, bool on) {
        // SQLite keeps one trace callback per connection and a new call replaces its mask, so the
        // mask must carry the other event as well. A mask of 0 ends the tracing.
        events_ = on ? events_ | event : events_ & ~event;
        sqlite3_trace_v2(database_.get(), events_, &LogEvent, nullptr);
    }
    static int LogEvent(unsigned event, void*, void* statement, void* detail) {
        const char* sql = sqlite3_sql(static_cast<sqlite3_stmt*>(statement));
        // The detail of a profile event points to nanoseconds: 2500000 is logged as 2.5 ms. The
        // SQL appears with its "?" signs, not with the bound values.
        if (event == SQLITE_TRACE_STMT)
            Engine::Log::Info(fmt::format("SQLite: {}", sql));
        else
            Engine::Log::Info(
                fmt::format("SQLite: {} ms for {}", *static_cast<int64_t*>(detail) / 1e6, sql));
        return 0;
    }

    struct Close {
        // Closing waits for the last statement to be finalized, so a Statement may outlive its
        // connection.
        void operator()(sqlite3* database) const { sqlite3_close_v2(database); }
    };
    std::string path_;
    std::unique_ptr<sqlite3, Close> database_;
    unsigned events_ = 0;
};

std::string Quoted(std::string name) {
    // Steps over both quotes of a pair, or it would find the second one again without end: a"b
    // becomes "a""b".
    for (size_t at = 0; (at = name.find('"', at)) != std::string::npos; at += 2)
        name.insert(at, 1, '"');
    return '"' + name + '"';
}

}  // namespace

std::string ISQLiteConnection::SaveTransactionPoint() {
    const std::string name = "point" + std::to_string(++savepoints_);
    Execute("SAVEPOINT " + name);
    return name;
}

void ISQLiteConnection::Release(const std::string& savepoint) {
    Execute("RELEASE " + Quoted(savepoint));
}

void ISQLiteConnection::RollbackTo(const std::string& savepoint) {
    Execute("ROLLBACK TO " + Quoted(savepoint));
}

void ISQLiteConnection::RunInTransaction(const std::function<void()>& action) {
    const std::string start = SaveTransactionPoint();
    try {
        action();
        // Releasing the outermost savepoint commits, which can fail as well, so it belongs inside
        // the try.
        Release(start);
    } catch (...) {
        // Some errors, such as a full disk, have taken everything back already.
        if (IsInTransaction()) {
            // ROLLBACK TO undoes the changes but leaves the savepoint open, hence the Release
            // after it. A Release alone would keep the changes.
            RollbackTo(start);
            Release(start);
        }
        throw;
    }
}

ISQLiteFactory& SQLiteFactory::Instance() {
    static SQLiteFactory factory;
    return factory;
}

std::unique_ptr<ISQLiteConnection> SQLiteFactory::CreateConnection(const std::string& databasePath,
                                                                   bool threadSafe) {
    return std::make_unique<SQLiteConnection>(
        databasePath, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE |
                          (threadSafe ? SQLITE_OPEN_FULLMUTEX : SQLITE_OPEN_NOMUTEX));
}

std::unique_ptr<ISQLiteConnection> SQLiteFactory::OpenReadOnly(const std::string& databasePath) {
    // Without SQLITE_OPEN_CREATE a missing file is an error, thrown by the constructor.
    return std::make_unique<SQLiteConnection>(databasePath,
                                              SQLITE_OPEN_READONLY | SQLITE_OPEN_NOMUTEX);
}

}  // namespace Corvane::SQLite
