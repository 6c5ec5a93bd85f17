#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

/// Typed access to SQLite files. A row class is a plain struct with a `RowTraits` that lists its
/// columns; they are matched by name, so a table may hold them in any order and more of them.
/// Values are always bound, never written into a statement. One thread at a time.
namespace Corvane::SQLite {

struct SQLiteError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

using Value = std::variant<std::monostate, int64_t, double, std::string>;
using Values = std::vector<Value>;

class Statement {
public:
    Statement(sqlite3* database, const std::string& sql);

    void Bind(const Values& values);
    /// False after the last row.
    bool Step();
    void Reset();

    int ColumnCount() const;
    std::string_view ColumnName(int column) const;
    int64_t Integer(int column) const;
    double Real(int column) const;
    std::string Text(int column) const;

private:
    [[noreturn]] void Fail() const;
    struct Finalize {
        void operator()(sqlite3_stmt* statement) const;
    };
    std::unique_ptr<sqlite3_stmt, Finalize> statement_;
};

template <class T>
struct Column {
    const char* name;
    const char* type;
    bool isKey;
    void (*read)(T& row, const Statement& from, int column);
    Value (*value)(const T& row);
};

/// The column behind a member: `Field<Row, &Row::radius>("radius")`.
template <class T, auto Member>
Column<T> Field(const char* name, bool isKey = false) {
    using M = std::remove_cvref_t<decltype(std::declval<T>().*Member)>;
    if constexpr (std::is_same_v<M, std::string>)
        return {name, "varchar", isKey,
                [](T& row, const Statement& from, int column) { row.*Member = from.Text(column); },
                [](const T& row) { return Value(row.*Member); }};
    else if constexpr (std::is_floating_point_v<M>)
        return {name, "float", isKey,
                [](T& row, const Statement& from, int column) {
                    row.*Member = static_cast<M>(from.Real(column));
                },
                [](const T& row) { return Value(static_cast<double>(row.*Member)); }};
    else
        return {name, "integer", isKey,
                [](T& row, const Statement& from, int column) {
                    row.*Member = static_cast<M>(from.Integer(column));
                },
                [](const T& row) { return Value(static_cast<int64_t>(row.*Member)); }};
}

/// For each row class: `static constexpr const char* Table` and `static const
/// std::vector<Column<T>>& Columns()`.
template <class T>
struct RowTraits;

template <class T>
class TableQuery;

class Connection {
public:
    /// Makes an empty database where there is no file. `threadSafe`: any thread may use it.
    explicit Connection(const std::string& path, bool threadSafe = false);
    ~Connection();

    const std::string& DatabasePath() const { return path_; }
    Statement Prepare(const std::string& sql) const { return Statement(database_.get(), sql); }
    /// How many rows it changed.
    int Execute(const std::string& sql, const Values& values = {});

    template <class T>
    std::vector<T> Query(const std::string& sql, const Values& values = {}) const;
    template <class T>
    TableQuery<T> Table() const {
        return TableQuery<T>(*this);
    }
    /// The row with this primary key.
    template <class T>
    std::optional<T> Find(const Value& key) const;
    /// The same; a missing row is an error.
    template <class T>
    T Get(const Value& key) const;

    // `table` other than the row class's own name
    template <class T>
    void CreateTable(const std::string& table = RowTraits<T>::Table);
    template <class T>
    void InsertAll(const std::vector<T>& rows, const std::string& table = RowTraits<T>::Table) {
        Write("INSERT", rows, table);
    }
    template <class T>
    void Insert(const T& row) {
        InsertAll(std::vector<T>{row});
    }
    /// Takes the place of the row with the same primary key.
    template <class T>
    void InsertOrReplace(const T& row) {
        Write("INSERT OR REPLACE", std::vector<T>{row}, RowTraits<T>::Table);
    }
    template <class T>
    int Delete(const Value& key);

    /// All of the action's changes or, when it throws, none.
    void RunInTransaction(const std::function<void()>& action);

private:
    template <class T>
    static const Column<T>& Key();
    template <class T>
    void Write(const std::string& verb, const std::vector<T>& rows, const std::string& table);

    struct Close {
        void operator()(sqlite3* database) const;
    };
    std::string path_;
    std::unique_ptr<sqlite3, Close> database_;
};

/// A part of a table. Its operations give a new query and leave the old one as it was.
template <class T>
class TableQuery {
public:
    explicit TableQuery(const Connection& connection) : connection_(&connection) {}

    enum Operator { Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };
    TableQuery Where(std::string_view column, Operator op, Value value) const {
        static constexpr const char* Signs[] = {" = ?", " <> ?", " < ?", " <= ?", " > ?", " >= ?"};
        TableQuery query = *this;
        query.where_ += (where_.empty() ? " WHERE " : " AND ") + Checked(column) + Signs[op];
        query.values_.push_back(std::move(value));
        return query;
    }
    TableQuery OrderBy(std::string_view column, bool descending = false) const {
        TableQuery query = *this;
        query.order_ += (order_.empty() ? " ORDER BY " : ", ") + Checked(column);
        query.order_ += descending ? " DESC" : "";
        return query;
    }

    std::vector<T> ToList() const { return Read(""); }
    std::optional<T> FirstOrDefault() const {
        std::vector<T> rows = Read(" LIMIT 1");
        return rows.empty() ? std::nullopt : std::optional<T>(std::move(rows.front()));
    }
    T First() const {
        if (std::optional<T> row = FirstOrDefault())
            return *std::move(row);
        throw SQLiteError(std::string(RowTraits<T>::Table) + ": the query has no rows");
    }
    int64_t Count() const {
        Statement count = connection_->Prepare(std::string("SELECT count(*) FROM ") +
                                               RowTraits<T>::Table + where_);
        count.Bind(values_);
        count.Step();
        return count.Integer(0);
    }

private:
    static std::string Checked(std::string_view column) {
        for (const Column<T>& known : RowTraits<T>::Columns())
            if (column == known.name)
                return std::string(column);
        throw SQLiteError(std::string(RowTraits<T>::Table) + " has no column " +
                          std::string(column));
    }
    std::vector<T> Read(const char* end) const {
        return connection_->Query<T>(
            std::string("SELECT * FROM ") + RowTraits<T>::Table + where_ + order_ + end, values_);
    }

    const Connection* connection_;
    std::string where_, order_;
    Values values_;
};

template <class T>
std::vector<T> Connection::Query(const std::string& sql, const Values& values) const {
    Statement statement = Prepare(sql);
    statement.Bind(values);
    std::vector<std::pair<const Column<T>*, int>> columns;
    for (int i = 0; i < statement.ColumnCount(); ++i)
        for (const Column<T>& column : RowTraits<T>::Columns())
            if (statement.ColumnName(i) == column.name)
                columns.emplace_back(&column, i);

    std::vector<T> rows;
    while (statement.Step()) {
        T& row = rows.emplace_back();
        for (const auto& [column, index] : columns)
            column->read(row, statement, index);
    }
    return rows;
}

template <class T>
const Column<T>& Connection::Key() {
    for (const Column<T>& column : RowTraits<T>::Columns())
        if (column.isKey)
            return column;
    throw SQLiteError(std::string(RowTraits<T>::Table) + " has no primary key");
}

template <class T>
std::optional<T> Connection::Find(const Value& key) const {
    return Table<T>().Where(Key<T>().name, TableQuery<T>::Equal, key).FirstOrDefault();
}

template <class T>
T Connection::Get(const Value& key) const {
    return Table<T>().Where(Key<T>().name, TableQuery<T>::Equal, key).First();
}

template <class T>
int Connection::Delete(const Value& key) {
    return Execute(
        std::string("DELETE FROM ") + RowTraits<T>::Table + " WHERE " + Key<T>().name + " = ?",
        {key});
}

template <class T>
void Connection::CreateTable(const std::string& table) {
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
    Execute("CREATE TABLE " + table + "(" + columns + ")");
}

template <class T>
void Connection::Write(const std::string& verb, const std::vector<T>& rows,
                       const std::string& table) {
    std::string names, marks;
    for (const Column<T>& column : RowTraits<T>::Columns()) {
        names += (names.empty() ? "" : ", ") + std::string(column.name);
        marks += marks.empty() ? "?" : ", ?";
    }
    Statement statement =
        Prepare(verb + " INTO " + table + "(" + names + ") VALUES (" + marks + ")");
    Values values;
    for (const T& row : rows) {
        values.clear();
        for (const Column<T>& column : RowTraits<T>::Columns())
            values.push_back(column.value(row));
        statement.Bind(values);
        statement.Step();
        statement.Reset();
    }
}

}  // namespace Corvane::SQLite
