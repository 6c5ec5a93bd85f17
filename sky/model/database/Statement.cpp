/*
 * Carries one prepared statement through its life: the constructor compiles and binds, Step moves
 * to a row, the column readers take values from it, and Bind rewinds for another run. A failing
 * prepare, bind or step becomes an SQLiteError with file name, message and SQL.
 */
#include "sky/model/database/Statement.h"

#include <fmt/format.h>
#include <sqlite3.h>

namespace Corvane::SQLite {

namespace {

SQLiteError ErrorOf(sqlite3* database, const std::string& sql) {
    return SQLiteError(fmt::format("{}: {}: {}", sqlite3_db_filename(database, "main"),
                                   sqlite3_errmsg(database), sql));
}

}  // namespace

Statement::Statement(sqlite3* database, const std::string& sql, const Values& values) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
        throw ErrorOf(database, sql);
    statement_.reset(statement);
    Bind(values);
}

void Statement::Finalize::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

void Statement::Fail() const {
    throw ErrorOf(sqlite3_db_handle(statement_.get()), sqlite3_sql(statement_.get()));
}

void Statement::Bind(const Values& values) {
    // SQLite refuses to bind to a statement that is under way, so the reset comes first. It keeps
    // older bindings: a shorter list leaves the remaining parameters as they were.
    sqlite3_reset(statement_.get());
    int result = SQLITE_OK;
    for (int i = 0; i < static_cast<int>(values.size()) && result == SQLITE_OK; ++i) {
        const Value& value = values[i];
        // Parameters count from 1, so values[0] goes to the first "?". A value too many ends the
        // loop with an error.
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

int Statement::Run() {
    while (Step()) {
    }
    // sqlite3_changes still holds the count of an earlier write, so a statement that only reads
    // must not ask it.
    return sqlite3_stmt_readonly(statement_.get())
               ? 0
               : sqlite3_changes(sqlite3_db_handle(statement_.get()));
}

int Statement::ColumnCount() const {
    return sqlite3_column_count(statement_.get());
}

std::string_view Statement::ColumnName(int column) const {
    // The view points into SQLite's memory and is gone with the statement at the latest.
    return sqlite3_column_name(statement_.get(), column);
}

int64_t Statement::Integer(int column) const {
    return sqlite3_column_int64(statement_.get(), column);
}

double Statement::Real(int column) const {
    return sqlite3_column_double(statement_.get(), column);
}

std::string Statement::Text(int column) const {
    // Must come before sqlite3_column_bytes: it may convert the value to text, and the length has
    // to be that of the converted form.
    const auto* text = sqlite3_column_text(statement_.get(), column);
    return text ? std::string(reinterpret_cast<const char*>(text),
                              sqlite3_column_bytes(statement_.get(), column))
                : std::string();
}

}  // namespace Corvane::SQLite
