/*
 * Splits text lines at their bars into rows of cells and converts cells on demand. A row remembers
 * its file and line, and the accessors report through Fail, so that a bad cell can be found in the
 * table. Number and Integer build on Text, which checks that the column is there.
 */
#include "tools/missions/BarTable.h"

#include <fmt/format.h>

#include <charconv>
#include <sstream>

#include "astronomy/time/DateText.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"

namespace Corvane::Missions {

const std::string& BarRow::Text(size_t column) const {
    if (column >= cells_.size())
        Fail(fmt::format("expected {} columns or more, got {}", column + 1, cells_.size()));
    return cells_[column];
}

double BarRow::Number(size_t column) const {
    const std::string& text = Text(column);
    double value = 0;
    // The whole cell must be the number: an empty one, "1.5x" or one with spaces around it fails.
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || stop != text.data() + text.size())
        Fail(fmt::format("column {}: expected a number, got \"{}\"", column + 1, text));
    return value;
}

int BarRow::Integer(size_t column) const {
    const double value = Number(column);
    // "3.0" passes as 3, while "3.5" fails.
    if (value != static_cast<int>(value))
        Fail(fmt::format("column {}: expected a whole number, got {}", column + 1, value));
    return static_cast<int>(value);
}

double BarRow::Date(size_t column) const {
    try {
        return Astronomy::ParseDate(Text(column));
    } catch (const Engine::FormatError& error) {
        Fail(error.what());
    }
}

void BarRow::Fail(const std::string& reason) const {
    throw Engine::FormatError(fmt::format("{}:{}: {}", file_, line_, reason));
}

std::vector<BarRow> ReadBarTable(const std::filesystem::path& file) {
    std::istringstream text(Engine::Files::Read(file));
    std::vector<BarRow> rows;
    int number = 0;
    for (std::string line; std::getline(text, line);) {
        // Skipped lines count as well, so that messages name the line an editor shows.
        ++number;
        if (line.empty() || line[0] == '#')
            continue;
        // Starting with one cell makes "a||b" three cells, the middle one empty, and keeps an
        // empty cell after a closing bar. Spaces stay in the cells.
        std::vector<std::string> cells(1);
        for (const char c : line)
            if (c == '|')
                cells.emplace_back();
            else
                cells.back() += c;
        rows.emplace_back(file.string(), number, std::move(cells));
    }
    return rows;
}

}  // namespace Corvane::Missions
