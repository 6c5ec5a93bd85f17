#pragma once

#include <iterator>
#include <string>
#include <vector>

#include "sky/model/database/Statement.h"

namespace Corvane::SQLite {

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
    constexpr const char* Type = std::is_same_v<M, std::string> ? "varchar"
                                 : std::is_floating_point_v<M>  ? "float"
                                                                : "integer";
    return {name, Type, isKey,
            [](T& row, const Statement& from, int column) { row.*Member = from.Get<M>(column); },
            [](const T& row) { return Value(row.*Member); }};
}

/// What a plain struct needs to be a row: `static constexpr const char* Table` and `static const
/// std::vector<Column<T>>& Columns()`.
template <class T>
struct RowTraits;

/// Takes rows from a statement's columns of the same names, which may stand in any order among
/// others.
template <class T>
class RowReader {
public:
    /// Looks at the columns from `first` up to `end`.
    RowReader(const Statement& statement, int first, int end) {
        for (int i = first; i < end; ++i)
            for (const Column<T>& column : RowTraits<T>::Columns())
                if (statement.ColumnName(i) == column.name)
                    columns_.emplace_back(&column, i);
    }
    void Read(T& row, const Statement& statement) const {
        for (const auto& [column, index] : columns_)
            column->read(row, statement, index);
    }

private:
    std::vector<std::pair<const Column<T>*, int>> columns_;
};

/// The rows that a statement finds, read one by one while a loop asks for them; they can be gone
/// through once.
template <class T>
class LazyRows {
public:
    explicit LazyRows(Statement statement)
        : statement_(std::move(statement)), reader_(statement_, 0, statement_.ColumnCount()) {}

    class Iterator {
    public:
        explicit Iterator(LazyRows& rows) : rows_(&rows) {}
        T& operator*() const { return rows_->row_; }
        Iterator& operator++() {
            rows_->Next();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return !rows_->hasRow_; }

    private:
        LazyRows* rows_;
    };
    Iterator begin() {
        Next();
        return Iterator(*this);
    }
    std::default_sentinel_t end() const { return {}; }

private:
    void Next() {
        hasRow_ = statement_.Step();
        if (hasRow_)
            reader_.Read(row_, statement_);
    }

    Statement statement_;
    RowReader<T> reader_;
    T row_;
    bool hasRow_ = false;
};

}  // namespace Corvane::SQLite
