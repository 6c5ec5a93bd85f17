#include "sky/model/database/SQLite.h"

#include <fmt/format.h>
#include <sqlite3.h>

namespace Corvane::SQLite {

Statement::Statement(sqlite3* database, const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
        throw SQLiteError(fmt::format("{}: {}: {}", sqlite3_db_filename(database, "main"),
                                      sqlite3_errmsg(database), sql));
    statement_.reset(statement);
}

void Statement::Finalize::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

void Statement::Fail() const {
    sqlite3* database = sqlite3_db_handle(statement_.get());
    throw SQLiteError(fmt::format("{}: {}: {}", sqlite3_db_filename(database, "main"),
                                  sqlite3_errmsg(database), sqlite3_sql(statement_.get())));
}

void Statement::Bind(const Values& values) {
    int result = SQLITE_OK;
    for (int i = 0; i < static_cast<int>(values.size()) && result == SQLITE_OK; ++i) {
        const Value& value = values[i];
        if (const auto* integer = std::get_if<int64_t>(&value))
            result = sqlite3_bind_int64(statement_.get(), i + 1, *integer);
        else if (const auto* real = std::get_if<double>(&value))
            result = sqlite3_bind_double(statement_.get(), i + 1, *real);
        else if (const auto* text = std::get_if<std::string>(&value))
            result = sqlite3_bind_text64(statement_.get(), i + 1, text->data(), text->size(),
                                         SQLITE_TRANSIENT, SQLITE_UTF8);
        else
            result = sqlite3_bind_null(statement_.get(), i + 1);
    }
    if (result != SQLITE_OK)
        Fail();
}

bool Statement::Step() {
    const int result = sqlite3_step(statement_.get());
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        Fail();
    return result == SQLITE_ROW;
}

void Statement::Reset() {
    sqlite3_reset(statement_.get());
}

int Statement::ColumnCount() const {
    return sqlite3_column_count(statement_.get());
}

std::string_view Statement::ColumnName(int column) const {
    return sqlite3_column_name(statement_.get(), column);
}

int64_t Statement::Integer(int column) const {
    return sqlite3_column_int64(statement_.get(), column);
}

double Statement::Real(int column) const {
    return sqlite3_column_double(statement_.get(), column);
}

std::string Statement::Text(int column) const {
    const auto* text = sqlite3_column_text(statement_.get(), column);
    return text ? std::string(reinterpret_cast<const char*>(text),
                              sqlite3_column_bytes(statement_.get(), column))
                : std::string();
}

Connection::Connection(const std::string& path, bool threadSafe) : path_(path) {
    sqlite3* database = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE |
                      (threadSafe ? SQLITE_OPEN_FULLMUTEX : SQLITE_OPEN_NOMUTEX);
    const int result = sqlite3_open_v2(path.c_str(), &database, flags, nullptr);
    database_.reset(database);  // It holds the message even when it couldn't be opened.
    if (result != SQLITE_OK)
        throw SQLiteError(fmt::format("{}: {}", path, sqlite3_errstr(result)));
}

Connection::~Connection() = default;

void Connection::Close::operator()(sqlite3* database) const {
    sqlite3_close_v2(database);
}

int Connection::Execute(const std::string& sql, const Values& values) {
    Statement statement = Prepare(sql);
    statement.Bind(values);
    while (statement.Step()) {
    }
    return sqlite3_changes(database_.get());
}

void Connection::RunInTransaction(const std::function<void()>& action) {
    Execute("BEGIN");
    try {
        action();
        Execute("COMMIT");
    } catch (...) {
        // Some errors, such as a full disk, have rolled it back already.
        if (!sqlite3_get_autocommit(database_.get()))
            Execute("ROLLBACK");
        throw;
    }
}

}  // namespace Corvane::SQLite
