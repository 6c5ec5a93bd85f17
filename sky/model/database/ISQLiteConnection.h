#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "sky/model/database/RowTraits.h"

namespace Corvane::SQLite {

template <class T>
class TableQuery;
/// A query is a value: there is nothing to hide behind it.
template <class T>
using ITableQuery = TableQuery<T>;

enum Operator { Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };

/// `{"radius", Greater, 1000}`
struct Condition {
    std::string_view column;
    Operator op;
    Value value;
};

/// An open database; it closes with the object. Rows are written to the table of their class and
/// found again by its primary key. Operations that change rows answer how many.
class ISQLiteConnection {
public:
    virtual ~ISQLiteConnection() = default;

    virtual const std::string& DatabasePath() const = 0;
    virtual Statement Prepare(const std::string& sql, const Values& values = {}) const = 0;
    /// For how many milliseconds a statement waits while somebody else has locked the file.
    virtual int BusyTimeout() const = 0;
    virtual void SetBusyTimeout(int milliseconds) = 0;
    // Whether each statement and its duration are logged
    virtual bool Trace() const = 0;
    virtual void SetTrace(bool on) = 0;
    virtual bool TimeExecution() const = 0;
    virtual void SetTimeExecution(bool on) = 0;

    // Transactions

    virtual bool IsInTransaction() const = 0;
    void BeginTransaction() { Execute("BEGIN"); }
    void Commit() { Execute("COMMIT"); }
    void Rollback() { Execute("ROLLBACK"); }
    /// Begins a part that can be taken back by the name that it answers; without a transaction it
    /// is one.
    std::string SaveTransactionPoint();
    void Release(const std::string& savepoint);
    /// Takes back what came after it; the savepoint stays.
    void RollbackTo(const std::string& savepoint);
    /// All of the action's changes or, when it throws, none. One may run inside another.
    void RunInTransaction(const std::function<void()>& action);

    // SQL

    int Execute(const std::string& sql, const Values& values = {}) {
        return Prepare(sql, values).Run();
    }
    /// The first value of the first row; 0 or an empty text when there is none.
    template <class T>
    T ExecuteScalar(const std::string& sql, const Values& values = {}) const {
        Statement statement = Prepare(sql, values);
        return statement.Step() ? statement.Get<T>(0) : T();
    }
    template <class T>
    LazyRows<T> DeferredQuery(const std::string& sql, const Values& values = {}) const {
        return LazyRows<T>(Prepare(sql, values));
    }
    template <class T>
    std::vector<T> Query(const std::string& sql, const Values& values = {}) const {
        std::vector<T> rows;
        for (T& row : DeferredQuery<T>(sql, values))
            rows.push_back(std::move(row));
        return rows;
    }

    // Rows

    template <class T>
    ITableQuery<T> Table() const {
        return ITableQuery<T>(*this);
    }
    template <class T>
    std::optional<T> Find(const Condition& condition) const {
        return Table<T>().Where(condition).FirstOrDefault();
    }
    template <class T>
    std::optional<T> Find(const Value& primaryKey) const {
        return Find<T>(Condition{KeyOf<T>(), Equal, primaryKey});
    }
    // The same two; a missing row is an error.
    template <class T>
    T Get(const Condition& condition) const {
        return Table<T>().Where(condition).First();
    }
    template <class T>
    T Get(const Value& primaryKey) const {
        return Get<T>(Condition{KeyOf<T>(), Equal, primaryKey});
    }

    /// `extra` is what SQL allows behind INSERT, such as "OR IGNORE".
    template <class T>
    int Insert(const T& row, const std::string& extra = "") {
        return InsertAll(std::vector<T>{row}, extra);
    }
    template <class T>
    int InsertAll(const std::vector<T>& rows, const std::string& extra = "");
    /// Takes the place of the row with the same primary key.
    template <class T>
    int InsertOrReplace(const T& row) {
        return Insert(row, "OR REPLACE");
    }
    template <class T>
    int Update(const T& row);
    template <class T>
    int UpdateAll(const std::vector<T>& rows);
    template <class T>
    int Delete(const T& row);
    template <class T>
    int Delete(const Value& primaryKey);
    template <class T>
    int DeleteAll() {
        return Execute(std::string("DELETE FROM ") + RowTraits<T>::Table);
    }

    template <class T>
    void CreateTable();
    /// Nothing happens when there is none.
    template <class T>
    void DropTable() {
        Execute(std::string("DROP TABLE IF EXISTS ") + RowTraits<T>::Table);
    }

private:
    /// The one column of the primary key.
    template <class T>
    static const char* KeyOf();

    int savepoints_ = 0;
};

/// "id = ? AND parent = ?": the primary key's columns, or the others.
template <class T>
std::string Assignments(bool ofKey, const char* separator) {
    std::string text;
    for (const Column<T>& column : RowTraits<T>::Columns())
        if (column.isKey == ofKey)
            text += (text.empty() ? "" : separator) + std::string(column.name) + " = ?";
    if (text.empty() && ofKey)
        throw SQLiteError(std::string(RowTraits<T>::Table) + " has no primary key");
    return text;
}

template <class T>
void AddValues(Values& values, const T& row, bool ofKey) {
    for (const Column<T>& column : RowTraits<T>::Columns())
        if (column.isKey == ofKey)
            values.push_back(column.value(row));
}

template <class T>
const char* ISQLiteConnection::KeyOf() {
    const char* key = nullptr;
    for (const Column<T>& column : RowTraits<T>::Columns())
        if (column.isKey && std::exchange(key, column.name))
            throw SQLiteError(std::string(RowTraits<T>::Table) + " has a key of several columns");
    if (!key)
        throw SQLiteError(std::string(RowTraits<T>::Table) + " has no primary key");
    return key;
}

template <class T>
int ISQLiteConnection::InsertAll(const std::vector<T>& rows, const std::string& extra) {
    std::string names, marks;
    for (const Column<T>& column : RowTraits<T>::Columns()) {
        names += (names.empty() ? "" : ", ") + std::string(column.name);
        marks += marks.empty() ? "?" : ", ?";
    }
    int inserted = 0;
    RunInTransaction([&] {
        Statement statement = Prepare("INSERT " + extra + " INTO " + RowTraits<T>::Table + "(" +
                                      names + ") VALUES (" + marks + ")");
        Values values;
        for (const T& row : rows) {
            values.clear();
            for (const Column<T>& column : RowTraits<T>::Columns())
                values.push_back(column.value(row));
            statement.Bind(values);
            inserted += statement.Run();
        }
    });
    return inserted;
}

template <class T>
int ISQLiteConnection::Update(const T& row) {
    Values values;
    AddValues(values, row, false);
    AddValues(values, row, true);
    return Execute(std::string("UPDATE ") + RowTraits<T>::Table + " SET " +
                       Assignments<T>(false, ", ") + " WHERE " + Assignments<T>(true, " AND "),
                   values);
}

template <class T>
int ISQLiteConnection::UpdateAll(const std::vector<T>& rows) {
    int updated = 0;
    RunInTransaction([&] {
        for (const T& row : rows)
            updated += Update(row);
    });
    return updated;
}

template <class T>
int ISQLiteConnection::Delete(const T& row) {
    Values key;
    AddValues(key, row, true);
    return Execute(std::string("DELETE FROM ") + RowTraits<T>::Table + " WHERE " +
                       Assignments<T>(true, " AND "),
                   key);
}

template <class T>
int ISQLiteConnection::Delete(const Value& primaryKey) {
    return Execute(
        std::string("DELETE FROM ") + RowTraits<T>::Table + " WHERE " + KeyOf<T>() + " = ?",
        {primaryKey});
}

template <class T>
void ISQLiteConnection::CreateTable() {
    std::string columns, keys;
    for (const Column<T>& column : RowTraits<T>::Columns()) {
        columns += std::string(column.name) + " " + column.type + ", ";
        if (column.isKey)
            keys += (keys.empty() ? "" : ", ") + std::string(column.name);
    }
    if (keys.empty())
        columns.resize(columns.size() - 2);
    else
        columns += "primary key(" + keys + ")";
    Execute(std::string("CREATE TABLE ") + RowTraits<T>::Table + "(" + columns + ")");
}

}  // namespace Corvane::SQLite
