#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Corvane::SQLite {

struct SQLiteError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What a column can hold; monostate stands for NULL.
struct Value : std::variant<std::monostate, int64_t, double, std::string> {
    Value() = default;
    Value(std::string text) : variant(std::move(text)) {}
    Value(const char* text) : variant(std::string(text)) {}
    Value(std::floating_point auto number) : variant(static_cast<double>(number)) {}
    template <class T>
    requires(std::integral<T> || std::is_enum_v<T>) Value(T number)
        : variant(static_cast<int64_t>(number)) {}
};
using Values = std::vector<Value>;

/// SQL text with a "?" for each value. Values are only ever bound, never part of the text.
class Statement {
public:
    Statement(sqlite3* database, const std::string& sql, const Values& values);

    /// For another run.
    void Bind(const Values& values);
    /// False after the last row.
    bool Step();
    /// Goes through to the end; answers how many rows it changed.
    int Run();

    int ColumnCount() const;
    std::string_view ColumnName(int column) const;
    /// Of the present row. NULL is 0 or an empty text.
    template <class T>
    T Get(int column) const {
        if constexpr (std::is_same_v<T, std::string>)
            return Text(column);
        else if constexpr (std::is_floating_point_v<T>)
            return static_cast<T>(Real(column));
        else
            return static_cast<T>(Integer(column));
    }

private:
    int64_t Integer(int column) const;
    double Real(int column) const;
    std::string Text(int column) const;
    [[noreturn]] void Fail() const;

    struct Finalize {
        void operator()(sqlite3_stmt* statement) const;
    };
    std::unique_ptr<sqlite3_stmt, Finalize> statement_;
};

}  // namespace Corvane::SQLite
