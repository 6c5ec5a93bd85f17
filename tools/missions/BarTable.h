#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Corvane::Missions {

/// A line of a hand-written table whose columns stand between bars. Empty lines and such that begin
/// with "#" belong to none.
class BarRow {
public:
    BarRow(const std::string& file, int line, std::vector<std::string> cells)
        : file_(file), line_(line), cells_(std::move(cells)) {}

    size_t Size() const { return cells_.size(); }
    const std::string& Text(size_t column) const;
    // These throw with file and line when the value doesn't parse.
    double Number(size_t column) const;
    int Integer(size_t column) const;
    /// A date in UTC as a Julian date.
    double Date(size_t column) const;
    [[noreturn]] void Fail(const std::string& reason) const;

private:
    std::string file_;
    int line_;
    std::vector<std::string> cells_;
};

/// Throws when the file can't be read.
std::vector<BarRow> ReadBarTable(const std::filesystem::path& file);

}  // namespace Corvane::Missions
