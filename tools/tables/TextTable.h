#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane::Catalog {

/// A table for people to read and write: tab-separated columns, `#` comments, one head line.
class TextTable {
public:
    /// Throws Engine::FormatError with file and line when a row has another number of columns.
    static TextTable Read(const std::filesystem::path& file);

    explicit TextTable(std::vector<std::string> columns) : columns_(std::move(columns)) {}

    /// `comment` may have several lines.
    void Write(const std::filesystem::path& file, std::string_view comment) const;

    void Add(std::vector<std::string> row);

    /// One row; values are asked for by the name of their column.
    class Row {
    public:
        const std::string& Text(std::string_view column) const;
        /// Throws with file and line when the value doesn't parse.
        double Number(std::string_view column) const;
        /// The same, but an empty value gives `absent`.
        double Number(std::string_view column, double absent) const;
        int Integer(std::string_view column) const;
        /// "small-bodies.tsv:12"
        std::string Place() const;
        [[noreturn]] void Fail(std::string_view reason) const;

    private:
        friend class TextTable;
        Row(const TextTable& table, size_t index) : table_(table), index_(index) {}
        const TextTable& table_;
        size_t index_;
    };

    size_t Size() const { return rows_.size(); }
    Row operator[](size_t index) const { return Row(*this, index); }

private:
    std::string file_;
    std::vector<std::string> columns_;
    std::vector<std::vector<std::string>> rows_;
    std::vector<int> lines_;
};

/// The shortest text that reads back to the same number after rounding to `digits` digits.
std::string Rounded(double value, int digits);

}  // namespace Corvane::Catalog
