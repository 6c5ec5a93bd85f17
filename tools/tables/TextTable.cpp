/*
 * Reads, writes and queries tab-separated tables. Read takes the first line that is neither empty
 * nor a comment as the head and keeps the later ones as rows, with their line numbers in a
 * parallel list. A Row finds a cell by the name of its column and converts it on request; what
 * goes wrong there passes through Fail, which puts file and line before the reason.
 */
#include "tools/tables/TextTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <fstream>

#include "engine/core/Errors.h"

namespace Corvane::Catalog {

namespace {

std::vector<std::string> Split(std::string_view line) {
    std::vector<std::string> parts;
    // Empty cells are kept, also at the end: "a", tab gives "a" and "". Read relies on this when
    // it counts columns.
    for (size_t end = 0; end != std::string_view::npos; line.remove_prefix(end + 1)) {
        end = line.find('\t');
        parts.emplace_back(line.substr(0, end));
        if (end == std::string_view::npos)
            break;
    }
    return parts;
}

std::string Join(const std::vector<std::string>& parts) {
    return fmt::format("{}\n", fmt::join(parts, "\t"));
}

}  // namespace

TextTable TextTable::Read(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream)
        throw Engine::IoError(fmt::format("{}: can't be read", file.string()));
    TextTable table({});
    table.file_ = file.string();
    int number = 0;
    for (std::string line; std::getline(stream, line);) {
        ++number;
        // A "#" counts as a comment just in the first place of a line; further on it belongs to
        // the cell.
        if (line.empty() || line[0] == '#')
            continue;
        std::vector<std::string> parts = Split(line);
        if (table.columns_.empty()) {
            table.columns_ = std::move(parts);
            continue;
        }
        if (parts.size() != table.columns_.size())
            throw Engine::FormatError(fmt::format("{}:{}: expected {} columns, got {}", table.file_,
                                                  number, table.columns_.size(), parts.size()));
        table.Add(std::move(parts));
        table.lines_.push_back(number);
    }
    return table;
}

void TextTable::Write(const std::filesystem::path& file, std::string_view comment) const {
    std::filesystem::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    // Each line of the comment gets its own "# ", so that Read skips it. A line break at the very
    // end adds no further line.
    while (!comment.empty()) {
        const size_t end = comment.find('\n');
        stream << "# " << comment.substr(0, end) << '\n';
        comment.remove_prefix(end == std::string_view::npos ? comment.size() : end + 1);
    }
    stream << Join(columns_);
    for (const auto& row : rows_)
        stream << Join(row);
    if (!stream.flush())
        throw Engine::IoError(fmt::format("{}: can't be written", file.string()));
}

// The row needs a cell for each column, because Text uses the column's position as the index into
// it.
void TextTable::Add(std::vector<std::string> row) {
    rows_.push_back(std::move(row));
}

// The answer refers to the cell inside the table, so the table must outlive it. If two columns
// share a name, the first one counts.
const std::string& TextTable::Row::Text(std::string_view column) const {
    const auto& columns = table_.columns_;
    const auto found = std::find(columns.begin(), columns.end(), column);
    if (found == columns.end())
        Fail(fmt::format("no column \"{}\"", column));
    return table_.rows_[index_][found - columns.begin()];
}

double TextTable::Row::Number(std::string_view column) const {
    const std::string& text = Text(column);
    double value = 0;
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole cell must be the number: "12 km", " 12" and an empty cell fail.
    if (error != std::errc() || stop != text.data() + text.size())
        Fail(fmt::format("{}: expected a number, got \"{}\"", column, text));
    return value;
}

double TextTable::Row::Number(std::string_view column, double absent) const {
    // `absent` stands in for an empty cell; a column that doesn't exist still fails in Text.
    return Text(column).empty() ? absent : Number(column);
}

int TextTable::Row::Integer(std::string_view column) const {
    const double value = Number(column);
    // The test is on the value, not the spelling: "3.0" and "1e2" pass, 2.5 fails.
    if (value != static_cast<int>(value))
        Fail(fmt::format("{}: expected a whole number, got {}", column, value));
    return static_cast<int>(value);
}

std::string TextTable::Row::Place() const {
    const int line = index_ < table_.lines_.size() ? table_.lines_[index_] : 0;
    return fmt::format("{}:{}", table_.file_, line);
}

void TextTable::Row::Fail(std::string_view reason) const {
    throw Engine::FormatError(fmt::format("{}: {}", Place(), reason));
}

// The digits are significant ones. 1234567 with three digits is first 1.23e+06, which reads back
// as 1230000 and is then written without the exponent.
std::string Rounded(double value, int digits) {
    return fmt::format("{}", std::stod(fmt::format("{:.{}g}", value, digits)));
}

}  // namespace Corvane::Catalog
