#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane::Markdown {

/// A regular expression for UTF-8 texts from outside. Line feeds alone end lines. When a text would
/// take too long, or isn't UTF-8, nothing matches and one line in the log says why.
class Pattern {
public:
    enum Options { None = 0, MultiLine = 1, SingleLine = 2, FreeSpacing = 4 };

    /// Throws std::invalid_argument.
    explicit Pattern(const std::string& expression, int options = None);

    struct Match {
        size_t begin, end;
        std::vector<std::string_view> groups;  // 0 is the whole match; absent ones are empty
    };
    /// `from` is where the match before ended.
    std::optional<Match> Find(std::string_view text, size_t from = 0) const;

    /// Each match gives way to what `replacement` makes of it.
    std::string Replace(const std::string& text,
                        const std::function<std::string(const Match&)>& replacement) const;

private:
    std::shared_ptr<const struct CompiledPattern> compiled_;
};

}  // namespace Corvane::Markdown
