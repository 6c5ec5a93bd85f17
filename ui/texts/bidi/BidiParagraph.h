#pragma once

#include <optional>
#include <vector>

#include "ui/texts/bidi/BidiClass.h"

namespace Corvane {

/// The order of one paragraph by the Unicode Bidirectional Algorithm (UAX #9, revision 46). The
/// code names its rules. Even levels run from left to right, odd ones from right to left.
class BidiParagraph {
public:
    /// One value for each UTF-16 unit. Throws an ArgumentError when the paragraph ends (B) before
    /// its last one.
    BidiParagraph(std::vector<BidiClass> classes, std::vector<BracketType> bracketTypes,
                  std::vector<char16_t> bracketValues);

    /// What stands at each place from the left.
    std::vector<size_t> Order() const;

private:
    using Indices = std::vector<size_t>;
    class Sequence;

    int ImplicitLevel(size_t from, size_t to) const;
    void MatchIsolates();
    void FindExplicitLevels();
    std::vector<Indices> LevelRuns() const;
    std::vector<Indices> IsolatingRunSequences() const;
    /// The stronger of the sequence's level and that of its neighbour, as a direction.
    BidiClass Border(int level, std::optional<size_t> neighbour) const;
    void ResolveSequence(const Indices& indices);
    void LevelRemoved();
    void ResetWhitespace();

    const std::vector<BidiClass> classes_;  // as the characters have them
    const std::vector<BracketType> bracketTypes_;
    const std::vector<char16_t> bracketValues_;
    std::vector<BidiClass> resolved_;  // after overrides
    // Of the first of an isolate's two signs, the second; and the other way round.
    std::vector<std::optional<size_t>> partners_;
    int level_ = 0;               // of the paragraph
    std::vector<int> embedding_;  // before the characters themselves count
    std::vector<int> levels_;
};

}  // namespace Corvane
