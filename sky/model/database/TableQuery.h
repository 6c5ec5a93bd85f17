/*
 * Builds a SELECT from separate pieces of text and a list of bound values, and runs it through the
 * connection when results are asked for. Where, ordering, Skip and Take each extend a copy, which
 * Settled first wraps into a subquery if it already has a limit. The values must stay in the order
 * of their "?" signs in the text.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "sky/model/database/ISQLiteConnection.h"

namespace Corvane::SQLite {

/// Some rows of a table. Its operations give a new query and leave the old one as it was; the
/// database is asked when rows are wanted.
template <class T>
class TableQuery {
public:
    explicit TableQuery(const ISQLiteConnection& connection)
        : connection_(&connection), source_(RowTraits<T>::Table) {}

    /// Several conditions must all hold.
    TableQuery Where(const Condition& condition) const {
        // The operator's number picks the sign, 0 giving " = ?", so both orders must agree.
        // Against NULL none of these signs is ever true, and such a condition leaves no rows.
        static constexpr const char* Signs[] = {" = ?", " <> ?", " < ?", " <= ?", " > ?", " >= ?"};
        TableQuery query = Settled();
        query.where_ += (query.where_.empty() ? " WHERE " : " AND ") + Checked(condition.column) +
                        Signs[condition.op];
        query.values_.push_back(condition.value);
        return query;
    }
    /// A second order counts where the first leaves rows equal.
    TableQuery OrderBy(std::string_view column) const { return Ordered(column, ""); }
    TableQuery OrderByDescending(std::string_view column) const { return Ordered(column, " DESC"); }
    TableQuery Skip(int64_t count) const {
        TableQuery query = Settled();
        // SQLite takes an OFFSET only after a LIMIT, and -1 means no limit.
        query.limit_ = " LIMIT -1 OFFSET " + std::to_string(count);
        return query;
    }
    TableQuery Take(int64_t count) const {
        TableQuery query = Settled();
        query.limit_ = " LIMIT " + std::to_string(count);
        return query;
    }

    /// One column of all rows.
    template <class R>
    std::vector<R> Select(std::string_view column) const {
        std::vector<R> values;
        Statement statement = connection_->Prepare(Sql(Checked(column)), values_);
        while (statement.Step())
            values.push_back(statement.Get<R>(0));
        return values;
    }
    /// What `result` makes of each row and each one of `inner` with the same value in the two
    /// columns.
    template <class Inner, class Result>
    auto Join(const TableQuery<Inner>& inner, std::string_view outerKey, std::string_view innerKey,
              Result result) const {
        // The outer query stands first in the text, so its values go first.
        Values values = values_;
        values.insert(values.end(), inner.values_.begin(), inner.values_.end());
        Statement statement = connection_->Prepare(
            "SELECT * FROM (" + Sql("*") + ") AS Outside JOIN (" + inner.Sql("*") +
                ") AS Inside ON Outside." + Checked(outerKey) + " = Inside." +
                TableQuery<Inner>::Checked(innerKey),
            values);
        // The joined row holds the outer columns, then the inner ones: with 9 and 5 of them, 0 to
        // 8 and 9 to 13. The count comes from preparing the outer query alone, without running it,
        // as "*" may give more columns than the row class knows.
        const int middle = connection_->Prepare(Sql("*"), values_).ColumnCount();
        const RowReader<T> readOuter(statement, 0, middle);
        const RowReader<Inner> readInner(statement, middle, statement.ColumnCount());
        std::vector<std::invoke_result_t<Result, const T&, const Inner&>> results;
        // Both rows are reused for each match, so `result` must copy what it wants to keep.
        T outerRow;
        Inner innerRow;
        while (statement.Step()) {
            readOuter.Read(outerRow, statement);
            readInner.Read(innerRow, statement);
            results.push_back(result(outerRow, innerRow));
        }
        return results;
    }

    LazyRows<T> Deferred() const {
        return connection_->template DeferredQuery<T>(Sql("*"), values_);
    }
    std::vector<T> ToList() const { return connection_->template Query<T>(Sql("*"), values_); }
    int64_t Count() const {
        // Counting around the whole query respects its limit. A LIMIT beside count(*) would only
        // limit the single row that holds the count.
        return connection_->template ExecuteScalar<int64_t>(
            "SELECT count(*) FROM (" + Sql("*") + ")", values_);
    }
    std::optional<T> FirstOrDefault() const {
        std::vector<T> rows = Take(1).ToList();
        return rows.empty() ? std::nullopt : std::optional<T>(std::move(rows.front()));
    }
    /// No row is an error.
    T First() const {
        if (std::optional<T> row = FirstOrDefault())
            return *std::move(row);
        throw SQLiteError(std::string(RowTraits<T>::Table) + ": the query has no rows");
    }
    // Counts from 0: ElementAt(3) skips three rows and gives the fourth. An index past the end
    // throws in First.
    T ElementAt(int64_t index) const { return Skip(index).First(); }

private:
    template <class Other>
    friend class TableQuery;

    // A column name can't be bound like a value and has to go into the text, so only names listed
    // in the row's traits pass. Upper and lower case must match.
    static std::string Checked(std::string_view column) {
        for (const Column<T>& known : RowTraits<T>::Columns())
            if (column == known.name)
                return std::string(column);
        throw SQLiteError(std::string(RowTraits<T>::Table) + " has no column " +
                          std::string(column));
    }
    std::string Sql(const std::string& columns) const {
        // SQL wants its clauses in this order, whichever order the calls came in.
        return "SELECT " + columns + " FROM " + source_ + where_ + order_ + limit_;
    }
    /// What follows concerns the rows that `Skip` and `Take` have left.
    TableQuery Settled() const {
        if (limit_.empty())
            return *this;
        TableQuery query(*connection_);
        // Skip(20).Take(10) on a table t becomes SELECT * FROM (SELECT * FROM t LIMIT -1 OFFSET
        // 20) LIMIT 10, rows 21 to 30. Conditions and order move inside, and their values must
        // come along.
        query.source_ = "(" + Sql("*") + ")";
        query.values_ = values_;
        return query;
    }
    TableQuery Ordered(std::string_view column, const char* direction) const {
        TableQuery query = Settled();
        query.order_ += (query.order_.empty() ? " ORDER BY " : ", ") + Checked(column) + direction;
        return query;
    }

    // Not owned: the connection must outlive the query and its copies.
    const ISQLiteConnection* connection_;
    std::string source_, where_, order_, limit_;
    Values values_;
};

}  // namespace Corvane::SQLite
