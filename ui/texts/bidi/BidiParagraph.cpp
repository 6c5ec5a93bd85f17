/*
 * Works out in which order the characters of one paragraph stand on a line, by the Unicode
 * Bidirectional Algorithm. The constructor does all the work: it finds the explicit levels, splits
 * the text into sequences of one level, resolves each of them, and then corrects the levels of
 * removed characters and blanks. Order only reads the finished levels. The classes as given stay
 * untouched beside the resolved ones, since later steps still ask what a character was at first.
 */
#include "ui/texts/bidi/BidiParagraph.h"

#include <algorithm>

#include "engine/core/Errors.h"

namespace Corvane {

using enum BidiClass;

namespace {

constexpr int MaxDepth = 125;     // of levels (BD2)
constexpr size_t MaxOpened = 63;  // brackets that wait for their partner (BD16)

constexpr bool IsOneOf(BidiClass c, std::initializer_list<BidiClass> classes) {
    return std::ranges::find(classes, c) != classes.end();
}

constexpr bool IsIsolateInitiator(BidiClass c) {
    return IsOneOf(c, {LRI, RLI, FSI});
}

/// What takes no further part once its effect is known (X9).
constexpr bool IsRemoved(BidiClass c) {
    return IsOneOf(c, {LRE, RLE, LRO, RLO, PDF, BN});
}

constexpr bool IsNeutral(BidiClass c) {
    return IsOneOf(c, {B, S, WS, ON, LRI, RLI, FSI, PDI});
}

constexpr BidiClass DirectionOf(int level) {
    return level % 2 == 0 ? L : R;
}

/// As neutrals see a character: numbers count as R, and neutrals as nothing.
constexpr std::optional<BidiClass> StrongOf(BidiClass c) {
    if (IsOneOf(c, {R, AL, EN, AN}))
        return R;
    return c == L ? std::optional(L) : std::nullopt;
}

/// The embeddings and isolates around a character. Those that lie too deep count only until they
/// end.
class Embeddings {
public:
    // The paragraph's own level lies at the bottom and is never taken off, so Level and Override
    // always find an entry.
    explicit Embeddings(int level) : stack_{{level, ON, false}} {}

    int Level() const { return stack_.back().level; }
    /// ON: none.
    BidiClass Override() const { return stack_.back().override; }

    void Embed(BidiClass direction, BidiClass override) {
        // Inside an isolate that is itself too deep nothing is counted, as EndEmbedding ignores
        // every PDF there.
        if (!Push(direction, override, false) && overflowIsolates_ == 0)
            ++overflowEmbeddings_;
    }

    void Isolate(BidiClass direction) {
        if (!Push(direction, ON, true))
            ++overflowIsolates_;
    }

    // Undoes the latest embedding, counted or stacked. It stops at an isolate, so a PDF inside one
    // can't end an embedding outside it.
    void EndEmbedding() {
        if (overflowIsolates_ > 0)
            return;
        if (overflowEmbeddings_ > 0)
            --overflowEmbeddings_;
        else if (!stack_.back().isIsolate && stack_.size() > 1)
            stack_.pop_back();
    }

    void EndIsolate() {
        if (overflowIsolates_ > 0) {
            --overflowIsolates_;
            return;
        }
        // Searched from the top for the innermost isolate. All above it are embeddings left open
        // inside, and they end with it, as do those that were only counted.
        const auto isolate = std::find_if(stack_.rbegin(), stack_.rend(),
                                          [](const Embedding& e) { return e.isIsolate; });
        if (isolate == stack_.rend())
            return;
        overflowEmbeddings_ = 0;
        // `base()` points one behind the element that the reverse iterator means, hence the - 1.
        stack_.erase(isolate.base() - 1, stack_.end());
    }

private:
    struct Embedding {
        int level;
        BidiClass override;
        bool isIsolate;
    };

    bool Push(BidiClass direction, BidiClass override, bool isIsolate) {
        // The next higher odd level for R, the next higher even one for L: from 0 they are 1 and
        // 2, from 1 they are 3 and 2.
        const int level = direction == R ? (Level() + 1) | 1 : (Level() + 2) & ~1;
        // Once one has overflowed, none is pushed until it ends, even if it would fit: at 124 an
        // LRE needs 126 and fails, and an RLE inside it, which needs only 125, is refused too.
        // Otherwise the ends would close the wrong ones.
        if (level > MaxDepth || overflowIsolates_ > 0 || overflowEmbeddings_ > 0)
            return false;
        stack_.push_back({level, override, isIsolate});
        return true;
    }

    std::vector<Embedding> stack_;
    int overflowIsolates_ = 0, overflowEmbeddings_ = 0;
};

}  // namespace

// --- A sequence of one level ---

/// Characters of one level that follow each other, but for isolates between them (BD13).
class BidiParagraph::Sequence {
public:
    // Works on a copy of the resolved classes and keeps `indices` by reference, so the list must
    // outlive the sequence. Positions in `classes_` count within the sequence; `indices_` leads
    // back to the paragraph.
    Sequence(BidiParagraph& paragraph, const Indices& indices, BidiClass before, BidiClass after)
        : paragraph_(paragraph), indices_(indices), before_(before), after_(after) {
        for (const size_t index : indices)
            classes_.push_back(paragraph.resolved_[index]);
    }

    // Each step relies on those before it. When SetLevels runs, only L, R, EN and AN are left.
    void Resolve() {
        ResolveMarks();
        ResolveNumbers();
        ResolveSeparators();
        ResolveBrackets();
        ResolveNeutrals();
        SetLevels();
    }

private:
    struct Pair {
        size_t opening, closing;
    };

    int Level() const { return paragraph_.embedding_[indices_[0]]; }

    /// W1
    void ResolveMarks() {
        BidiClass previous = before_;
        for (BidiClass& c : classes_) {
            // A mark takes the class of what stands before it, and since `previous` moves on, a
            // row of marks takes it as a whole: AL NSM NSM becomes AL AL AL. At the start
            // `before_` serves.
            if (c == NSM)
                c = IsIsolateInitiator(previous) || previous == PDI ? ON : previous;
            previous = c;
        }
    }

    /// W2, W3
    void ResolveNumbers() {
        BidiClass strong = before_;
        for (BidiClass& c : classes_) {
            if (IsOneOf(c, {L, R, AL}))
                strong = c;
            // `strong` still holds AL after the letter itself has become R, so AL EN gives R AN,
            // while R EN stays as it is.
            if (c == EN && strong == AL)
                c = AN;
            if (c == AL)
                c = R;
        }
    }

    /// W4 to W7
    void ResolveSeparators() {
        // Only a single separator between two numbers of one kind joins them: EN CS EN becomes EN
        // EN EN, but EN CS CS EN stays. The bound is written as i + 1 < size because size - 1
        // would wrap round for an empty list.
        for (size_t i = 1; i + 1 < classes_.size(); ++i) {
            const BidiClass number = classes_[i - 1];
            const bool isBetween = number == classes_[i + 1];
            if (isBetween && ((number == EN && IsOneOf(classes_[i], {ES, CS})) ||
                              (number == AN && classes_[i] == CS)))
                classes_[i] = number;
        }
        // Currency and percent signs on both sides of a number
        for (size_t i = 1; i < classes_.size(); ++i)
            if (classes_[i] == ET && classes_[i - 1] == EN)
                classes_[i] = EN;
        // Runs backwards, so that a whole row before the number is reached: ET ET EN becomes ET EN
        // EN, then EN EN EN.
        for (size_t i = classes_.size(); i-- > 1;)
            if (classes_[i] == EN && classes_[i - 1] == ET)
                classes_[i - 1] = EN;
        // Separators and signs that joined no number become neutral, and European numbers after an
        // L count as part of the left-to-right text.
        BidiClass strong = before_;
        for (BidiClass& c : classes_) {
            if (IsOneOf(c, {ES, ET, CS}))
                c = ON;
            if (IsOneOf(c, {L, R}))
                strong = c;
            if (c == EN && strong == L)
                c = L;
        }
    }

    /// BD16, in the order of the opening ones
    std::vector<Pair> FindPairs() const {
        std::vector<Pair> pairs;
        std::vector<size_t> opened;
        const auto value = [&](size_t i) { return paragraph_.bracketValues_[indices_[i]]; };
        for (size_t i = 0; i < classes_.size(); ++i) {
            const BracketType type = paragraph_.bracketTypes_[indices_[i]];
            // Brackets whose class an override has changed are no longer ON and don't pair.
            if (classes_[i] != ON || type == BracketType::None)
                continue;
            if (type == BracketType::Opening) {
                // With too many open brackets, the pairs found so far are given up as well.
                if (opened.size() == MaxOpened)
                    return {};
                opened.push_back(i);
                continue;
            }
            const auto partner = std::find_if(opened.rbegin(), opened.rend(),
                                              [&](size_t o) { return value(o) == value(i); });
            if (partner == opened.rend())
                continue;
            pairs.push_back({*partner, i});
            // Also drops the brackets opened inside that were never closed: in "([)]" the round
            // ones pair, and "]" no longer finds its partner.
            opened.erase(partner.base() - 1, opened.end());
        }
        // Pairs are found by their closing bracket, inner ones first. ResolveBrackets needs the
        // outer first, because a bracket that has got its direction counts as a strong character
        // for the pairs after it.
        std::ranges::sort(pairs, {}, &Pair::opening);
        return pairs;
    }

    /// N0
    void ResolveBrackets() {
        for (const Pair& pair : FindPairs())
            if (const auto direction = DirectionOfPair(pair))
                for (const size_t bracket : {pair.opening, pair.closing})
                    SetBracket(bracket, *direction);
    }

    // One character inside that runs with the level settles it. With R as the level's direction, a
    // pair holding only L becomes L if the nearest strong character before it is L, else R. With
    // nothing strong inside, the pair stays neutral and goes to ResolveNeutrals.
    std::optional<BidiClass> DirectionOfPair(const Pair& pair) const {
        const BidiClass embedding = DirectionOf(Level());
        bool hasOther = false;
        for (size_t i = pair.opening + 1; i < pair.closing; ++i) {
            const auto strong = StrongOf(classes_[i]);
            if (strong == embedding)
                return embedding;
            hasOther |= strong.has_value();
        }
        if (!hasOther)
            return std::nullopt;
        // All within runs against the level: what stands before decides.
        for (size_t i = pair.opening; i-- > 0;)
            if (const auto strong = StrongOf(classes_[i]))
                return strong;
        return before_;
    }

    void SetBracket(size_t bracket, BidiClass direction) {
        classes_[bracket] = direction;
        // Marks after the bracket follow it. They are looked for in the paragraph's original
        // classes, since ResolveMarks has already turned them into ON here.
        for (size_t i = bracket + 1; i < classes_.size() && paragraph_.classes_[indices_[i]] == NSM;
             ++i)
            classes_[i] = direction;
    }

    /// N1, N2
    void ResolveNeutrals() {
        for (size_t begin = 0; begin < classes_.size(); ++begin) {
            if (!IsNeutral(classes_[begin]))
                continue;
            size_t end = begin;
            while (end < classes_.size() && IsNeutral(classes_[end]))
                ++end;
            // Neighbours within the sequence are L, R, EN or AN by now, so StrongOf finds a
            // direction for both and `*left` is there. R ON EN makes the neutral R; L ON R gives
            // it the direction of the level.
            const auto left = begin == 0 ? before_ : StrongOf(classes_[begin - 1]);
            const auto right = end == classes_.size() ? after_ : StrongOf(classes_[end]);
            std::fill(classes_.begin() + begin, classes_.begin() + end,
                      left == right ? *left : DirectionOf(Level()));
            begin = end;
        }
    }

    /// I1, I2
    void SetLevels() {
        // At level 0, L stays 0, R gets 1 and numbers get 2. At level 1, R stays 1, and L and
        // numbers get 2. Characters not written here keep the embedding level that the constructor
        // put in.
        const int level = Level();
        for (size_t i = 0; i < classes_.size(); ++i) {
            int& own = paragraph_.levels_[indices_[i]];
            if (level % 2 == 1)
                own = level + (classes_[i] == R ? 0 : 1);
            else if (classes_[i] != L)
                own = level + (classes_[i] == R ? 1 : 2);
        }
    }

    BidiParagraph& paragraph_;
    const Indices& indices_;
    const BidiClass before_, after_;
    std::vector<BidiClass> classes_;
};

// --- The paragraph ---

BidiParagraph::BidiParagraph(std::vector<BidiClass> classes, std::vector<BracketType> bracketTypes,
                             std::vector<char16_t> bracketValues)
    : classes_(std::move(classes)),
      bracketTypes_(std::move(bracketTypes)),
      bracketValues_(std::move(bracketValues)),
      resolved_(classes_),
      partners_(classes_.size()) {
    // A paragraph separator is allowed only as the last character.
    const size_t end = std::ranges::find(classes_, B) - classes_.begin();
    if (end + 1 < classes_.size())
        throw Engine::ArgumentError(fmt::format(
            "BidiParagraph: expected one paragraph, got the end of one at character {} of {}",
            end + 1, classes_.size()));
    // Comes first, as the paragraph level, the explicit levels and the sequences all look up
    // partners.
    MatchIsolates();
    level_ = ImplicitLevel(0, classes_.size());
    embedding_.assign(classes_.size(), level_);
    FindExplicitLevels();
    levels_ = embedding_;
    for (const Indices& sequence : IsolatingRunSequences())
        ResolveSequence(sequence);
    // After the sequences, whose levels the removed characters take over, and before the blanks,
    // which may still reset them.
    LevelRemoved();
    ResetWhitespace();
}

/// BD9
void BidiParagraph::MatchIsolates() {
    Indices opened;
    for (size_t i = 0; i < classes_.size(); ++i)
        if (IsIsolateInitiator(classes_[i]))
            opened.push_back(i);
        else if (classes_[i] == PDI && !opened.empty()) {
            // Linked both ways. A PDI closes the isolate opened last; those without a counterpart
            // keep an empty partner.
            partners_[i] = opened.back();
            partners_[opened.back()] = i;
            opened.pop_back();
        }
}

/// That of the first letter outside isolates (P2, P3).
int BidiParagraph::ImplicitLevel(size_t from, size_t to) const {
    for (size_t i = from; i < to; ++i) {
        if (IsOneOf(classes_[i], {L, R, AL}))
            return classes_[i] == L ? 0 : 1;
        // Jumps to the matching PDI, and the loop goes on behind it. Without one the isolate
        // reaches to the end, and the level is 0.
        if (IsIsolateInitiator(classes_[i]))
            i = partners_[i].value_or(to);
    }
    return 0;
}

/// X1 to X8
void BidiParagraph::FindExplicitLevels() {
    Embeddings stack(level_);
    // Needs the stack as it is outside an isolate for both of its ends: the initiator is placed
    // before Isolate, the PDI after EndIsolate. Both so get the same level, which lets
    // IsolatingRunSequences join the runs around the isolate.
    const auto place = [&](size_t i) {
        embedding_[i] = stack.Level();
        if (stack.Override() != ON)
            resolved_[i] = stack.Override();
    };
    for (size_t i = 0; i < classes_.size(); ++i) {
        const BidiClass c = classes_[i];
        if (IsOneOf(c, {LRE, RLE}))
            stack.Embed(c == RLE ? R : L, ON);
        else if (IsOneOf(c, {LRO, RLO}))
            stack.Embed(c == RLO ? R : L, c == RLO ? R : L);
        else if (c == PDF)
            stack.EndEmbedding();
        else if (c == PDI) {
            stack.EndIsolate();
            place(i);
        } else if (!IsOneOf(c, {B, BN}))
            place(i);
        // Takes its direction from its own content, up to the matching PDI or the end of the text.
        if (c == FSI)
            stack.Isolate(
                DirectionOf(ImplicitLevel(i + 1, partners_[i].value_or(classes_.size()))));
        else if (IsIsolateInitiator(c))
            stack.Isolate(c == RLI ? R : L);
    }
}

/// BD7, without what is removed
std::vector<BidiParagraph::Indices> BidiParagraph::LevelRuns() const {
    std::vector<Indices> runs;
    for (size_t i = 0; i < classes_.size(); ++i) {
        if (IsRemoved(classes_[i]))
            continue;
        // Compares with the last character that was kept, so removed ones don't part a run. Levels
        // 0 0 1 1 0 give three runs.
        if (runs.empty() || embedding_[runs.back().back()] != embedding_[i])
            runs.emplace_back();
        runs.back().push_back(i);
    }
    return runs;
}

/// X10: a run that ends with an isolate goes on behind it.
std::vector<BidiParagraph::Indices> BidiParagraph::IsolatingRunSequences() const {
    const std::vector<Indices> runs = LevelRuns();
    std::vector<size_t> runOf(classes_.size());
    for (size_t run = 0; run < runs.size(); ++run)
        for (const size_t i : runs[run])
            runOf[i] = run;
    std::vector<Indices> sequences;
    for (const Indices& run : runs) {
        // Such a run is appended to the one that ends with its initiator, so it begins no sequence
        // of its own.
        if (classes_[run[0]] == PDI && partners_[run[0]])
            continue;
        Indices& sequence = sequences.emplace_back(run);
        // For a, RLI, b, PDI, c at levels 0 0 1 0 0, the runs {0,1}, {2}, {3,4} become the
        // sequences {0,1,3,4} and {2}.
        while (IsIsolateInitiator(classes_[sequence.back()]) && partners_[sequence.back()]) {
            const Indices& next = runs[runOf[*partners_[sequence.back()]]];
            sequence.insert(sequence.end(), next.begin(), next.end());
        }
    }
    return sequences;
}

// The direction of the higher of two levels, with the paragraph's own where the text ends. It
// reads `embedding_`, not `levels_`, which sequences resolved earlier have already changed.
BidiClass BidiParagraph::Border(int level, std::optional<size_t> neighbour) const {
    return DirectionOf(std::max(level, neighbour ? embedding_[*neighbour] : level_));
}

void BidiParagraph::ResolveSequence(const Indices& indices) {
    const int level = embedding_[indices[0]];
    std::optional<size_t> before, after;
    for (size_t i = indices[0]; i-- > 0 && !before;)
        if (!IsRemoved(classes_[i]))
            before = i;
    // A sequence that still ends with an initiator has no matching PDI. What follows is the inside
    // of the isolate, so `after` stays empty and the paragraph level counts.
    if (!IsIsolateInitiator(classes_[indices.back()]))
        for (size_t i = indices.back() + 1; i < classes_.size() && !after; ++i)
            if (!IsRemoved(classes_[i]))
                after = i;
    Sequence(*this, indices, Border(level, before), Border(level, after)).Resolve();
}

/// They go with what stands before them.
void BidiParagraph::LevelRemoved() {
    for (size_t i = 0; i < classes_.size(); ++i)
        if (IsRemoved(classes_[i]))
            levels_[i] = i == 0 ? level_ : levels_[i - 1];
}

/// L1: blanks at the end and before tabs stand where the paragraph goes on.
void BidiParagraph::ResetWhitespace() {
    // Goes backwards from the end. In a, WS, S, WS, all but the first get the paragraph level; the
    // letter ends the row, while removed characters and isolate marks don't.
    bool isBeforeEnd = true;
    for (size_t i = classes_.size(); i-- > 0;) {
        const BidiClass c = classes_[i];
        if (c == S || c == B)
            isBeforeEnd = true;
        else if (!IsRemoved(c) && !IsOneOf(c, {WS, LRI, RLI, FSI, PDI}))
            isBeforeEnd = false;
        if (isBeforeEnd)
            levels_[i] = level_;
    }
}

/// L2
std::vector<size_t> BidiParagraph::Order() const {
    std::vector<size_t> order(levels_.size());
    for (size_t i = 0; i < order.size(); ++i)
        order[i] = i;
    // `max` needs at least one level.
    if (order.empty())
        return order;
    // From the highest level down, each row of characters at that level or above is turned round.
    // Levels 1 1 2 2 start as 0 1 2 3, become 0 1 3 2 at level 2 and 2 3 1 0 at level 1, so the
    // number keeps its reading order. Levels are read through `order`, as the row is already
    // rearranged.
    for (int level = std::ranges::max(levels_); level > 0; --level)
        for (size_t begin = 0; begin < order.size(); ++begin) {
            size_t end = begin;
            while (end < order.size() && levels_[order[end]] >= level)
                ++end;
            std::reverse(order.begin() + begin, order.begin() + end);
            begin = std::max(begin, end);
        }
    return order;
}

}  // namespace Corvane
