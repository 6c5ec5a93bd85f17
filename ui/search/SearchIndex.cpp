/*
 * Finds rows through a trie of their prepared texts. New rows wait in a queue until `UpdateIndex`
 * numbers them and files their texts; the node where a text ends points to the list of rows that
 * have it. A query first files what still waits, prepares its own text the same way, walks the
 * trie with a stack of its own and keeps the best figure for each row number, which `List` turns
 * into sorted rows. Exact search hands a small state down from node to node, the two searches for
 * words with mistakes a row of figures.
 */
#include "ui/search/SearchIndex.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <limits>

#include "engine/core/Text.h"
#include "engine/runtime/Application.h"
#include "foundation/texts/AsTyped.h"
#include "ui/search/SearchItem.h"

namespace Corvane::Interface {

namespace {

// Multiplier times factor gives four tiers: 1000000 for a name matched at the start of a word,
// 100000 inside one, 10000 and 1000 for other texts. `Priority` is added to that and can lift a
// row across a tier.
constexpr int NameMultiplier = 100;
constexpr int TextMultiplier = 1;
constexpr int WordStart = 10000;
constexpr int InsideWord = 1000;

// Costs of a change
constexpr float Missing = 4;
// Dearer than one missing letter, but cheaper than the 8 for taking a letter out and putting
// another in.
constexpr float Wrong = 5;

bool IsDelimiter(char16_t c) {
    return std::u16string_view(u"–() /-\"«»„“”").find(c) != std::u16string_view::npos;
}

/// Whether a blank comes between the two.
bool AreApart(char16_t a, char16_t b) {
    return u_isdigit(a) != u_isdigit(b) && !u_isUWhiteSpace(a) && !u_isUWhiteSpace(b);
}

// Only the first delimiter of a run adds a blank: "a - b" becomes "a b". A run at either end
// leaves a blank there, too.
std::u16string JoinDelimiters(std::u16string_view text) {
    std::u16string joined;
    for (size_t i = 0; i < text.size(); ++i)
        if (!IsDelimiter(text[i]))
            joined += text[i];
        else if (i == 0 || !IsDelimiter(text[i - 1]))
            joined += u' ';
    return joined;
}

/// Pairs don't share a character: "a1b" becomes "a 1b".
std::u16string PartNumbers(std::u16string_view text) {
    std::u16string parted;
    for (size_t i = 0; i < text.size(); ++i) {
        parted += text[i];
        if (i + 1 < text.size() && AreApart(text[i], text[i + 1])) {
            parted += u' ';
            parted += text[++i];
        }
    }
    return parted;
}

}  // namespace

SearchIndex& SearchIndex::Instance() {
    return Engine::Application::Shared<SearchIndex>();
}

void SearchIndex::Clear() {
    Instance() = SearchIndex();
}

std::u16string SearchIndex::PrepareString(std::string_view input) {
    // The hyphen of "apollo-11" and the step from letter to digit in "apollo11" both end as the
    // one blank of "apollo 11". Filed texts and queries must both pass through here, or they won't
    // meet in the trie.
    return PartNumbers(JoinDelimiters(AsTyped(Engine::Text::ToUtf16(input))));
}

std::u16string SearchIndex::PrepareWord(std::string_view input) {
    const std::u16string text = PrepareString(input);
    const size_t first = text.find_first_not_of(u' ');
    // Text of blanks only is returned as it is, so that a lone blank can still be looked for.
    return first == text.npos ? text : text.substr(first, text.find_last_not_of(u' ') + 1 - first);
}

// Counts reserved room, used or not. The queue, the list of filed rows and the set beside it are
// left out.
size_t SearchIndex::Memory() const {
    size_t bytes =
        nodes_.capacity() * sizeof(TrieNode) + wordInfo_.capacity() * sizeof(wordInfo_[0]);
    for (const auto& word : wordInfo_)
        bytes += word.capacity() * sizeof(word[0]);
    return bytes;
}

// --- Filing ---

void SearchIndex::AddItem(SearchRow item) {
    searchItemsToAdd_.push_back(std::move(item));
}

void SearchIndex::UpdateIndex() {
    UpdateIndex(std::numeric_limits<int>::max());
}

void SearchIndex::UpdateIndex(int maxItems) {
    for (int filed = 0; filed < maxItems && !searchItemsToAdd_.empty();) {
        SearchRow item = std::move(searchItemsToAdd_.front());
        searchItemsToAdd_.pop_front();
        // Rows are told apart by address. That works because `indexedItems_` keeps each filed row
        // alive, so its address can't come back as another row's.
        if (!isIndexed_.insert(item.get()).second)
            continue;
        indexedItems_.push_back(std::move(item));
        IndexItem(static_cast<int>(indexedItems_.size()) - 1);
        ++filed;
    }
}

// The flags are read only now; changing them after filing has no effect. A row that is turned away
// still keeps its number.
void SearchIndex::IndexItem(int item) {
    const SearchItem& row = *indexedItems_[item];
    if (!row.isSelectable || !row.isSearchable)
        return;
    File(row.displayName(), item, NameMultiplier);
    for (const std::string& text : row.searchTexts())
        File(text, item, TextMultiplier);
}

void SearchIndex::File(std::string_view text, int item, int multiplier) {
    if (text.empty())
        return;
    // The reference is taken after `AddWord` has grown `nodes_`, and stays good because only
    // `wordInfo_` grows below.
    int32_t& word = nodes_[AddWord(PrepareString(text))].word;
    if (word == None) {
        word = static_cast<int32_t>(wordInfo_.size());
        wordInfo_.emplace_back();
    }
    // A text that a row has twice is entered once. If it is also the row's name, there are two
    // entries, and the queries keep the better.
    const PrioritySearchItem entry = {multiplier, item};
    if (std::vector<PrioritySearchItem>& rows = wordInfo_[word]; !std::ranges::count(rows, entry))
        rows.push_back(entry);
}

int32_t SearchIndex::AddWord(std::u16string_view word) {
    int32_t node = 0;
    for (const char16_t character : word)
        node = AddChild(node, character);
    return node;
}

int32_t SearchIndex::AddChild(int32_t parent, char16_t character) {
    int32_t last = None;
    for (int32_t child = nodes_[parent].child; child != None; child = nodes_[child].sibling) {
        if (nodes_[child].character == character)
            return child;
        last = child;
    }
    // Nodes are linked by index because `push_back` may move them all; a reference taken before it
    // would dangle.
    const auto added = static_cast<int32_t>(nodes_.size());
    nodes_.push_back({character});
    (last == None ? nodes_[parent].child : nodes_[last].sibling) = added;
    return added;
}

// --- Exact search ---

/// How far the query has come on the way from the root to a node.
struct SearchIndex::ExactMatchInfo {
    bool hasMatched = false;             // wholly
    size_t currentMatchIndex = 0;        // letters that fit
    bool previousWhiteSpace = true;      // the next letter begins a word
    bool startedFromWhiteSpace = false;  // the match began with a word
};

// Takes the state one letter further. `word` must not be empty, as its first letter is read at
// once.
SearchIndex::ExactMatchInfo SearchIndex::Match(const TrieNode& node, const ExactMatchInfo& before,
                                               std::u16string_view word) const {
    ExactMatchInfo after = before;
    after.previousWhiteSpace = u_isUWhiteSpace(node.character);
    // A match holds for all nodes below, so "apo" also reaches the end of "apollo 11".
    if (before.hasMatched)
        return after;
    // The root's state counts as after a blank, so the beginning of a text is the beginning of a
    // word.
    if (before.currentMatchIndex == 0)
        after.startedFromWhiteSpace = before.previousWhiteSpace;
    // The letter that breaks a match isn't tried as a new beginning: for "ab" in "aab", the second
    // "a" resets the count and "b" then fails against "a".
    if (word[before.currentMatchIndex] != node.character) {
        after.currentMatchIndex = 0;
        after.startedFromWhiteSpace = false;
    } else
        after.hasMatched = ++after.currentMatchIndex == word.size();
    return after;
}

void SearchIndex::FindExactSubsting(std::string_view word, SearchRows& result) {
    result.clear();
    if (word.empty())
        return;
    UpdateIndex();
    const std::u16string prepared = PrepareWord(word);
    struct Step {
        int32_t node;
        ExactMatchInfo before;
    };
    std::vector<Step> waiting;
    waiting.reserve(200);
    if (nodes_[0].child != None)
        waiting.push_back({nodes_[0].child, {}});
    Keys<int> bestKeys;
    while (!waiting.empty()) {
        const Step step = waiting.back();
        waiting.pop_back();
        const TrieNode& node = nodes_[step.node];
        const ExactMatchInfo after = Match(node, step.before, prepared);
        if (after.hasMatched)
            CollectWord(node, after.startedFromWhiteSpace ? WordStart : InsideWord, bestKeys);
        // A sibling shares the parent, so it starts from the state before this node; the child
        // starts from the one after it.
        if (node.sibling != None)
            waiting.push_back({node.sibling, step.before});
        if (node.child != None)
            waiting.push_back({node.child, after});
    }
    List(bestKeys, result);
}

void SearchIndex::CollectWord(const TrieNode& node, int factor, Keys<int>& bestKeys) const {
    if (node.word == None)
        return;
    for (const auto& [multiplier, item] : wordInfo_[node.word]) {
        // A negative `Priority` can drop weak matches: with -5000, a further text matched inside a
        // word gives -4000 and is left out, while one at the start of a word still gives 5000.
        const int key = indexedItems_[item]->Priority + multiplier * factor;
        if (key > 0)
            bestKeys[item] = std::max(bestKeys[item], key);
    }
}

template <class Key>
void SearchIndex::List(const Keys<Key>& keys, SearchRows& result) const {
    std::vector<std::pair<Key, int>> sorted;
    sorted.reserve(keys.size());
    for (const auto& [item, key] : keys)
        sorted.emplace_back(-key, item);
    // Keys are negated, so ascending order puts the largest first, and equal ones follow the row
    // number, which is the order of filing.
    std::ranges::sort(sorted);
    result.clear();
    result.reserve(sorted.size());
    for (const auto& [key, item] : sorted)
        result.push_back(indexedItems_[item]);
}

// --- Words with mistakes ---

template <class Step>
void SearchIndex::WalkWithRows(std::vector<float> firstRow, Step&& step) const {
    // A node comes after its parent and all below earlier siblings, so the row above is the
    // parent's.
    std::vector<std::vector<float>> rows = {std::move(firstRow)};
    std::vector<std::pair<int32_t, size_t>> waiting;  // node, depth
    if (nodes_[0].child != None)
        waiting.emplace_back(nodes_[0].child, 1);
    while (!waiting.empty()) {
        const auto [index, depth] = waiting.back();
        waiting.pop_back();
        const TrieNode& node = nodes_[index];
        // The first visit to a depth adds its row; the copy only sets the width. Later nodes of
        // that depth find old figures in it, so `step` must write every one.
        if (rows.size() == depth)
            rows.push_back(rows[0]);
        // Pushed before the child to be taken after it. The other way round, the sibling would
        // overwrite `rows[depth]` before the child had read it.
        if (node.sibling != None)
            waiting.emplace_back(node.sibling, depth);
        if (step(node, depth, rows[depth - 1], rows[depth]) && node.child != None)
            waiting.emplace_back(node.child, depth + 1);
    }
}

void SearchIndex::Score(const TrieNode& node, float score, Keys<float>& scores) const {
    for (const auto& entry : wordInfo_[node.word])
        scores[entry.item] = std::max(scores[entry.item], score);
}

// Figure `i` of a row is the lowest cost of turning the first `i` letters of the query into the
// path down to the node. "cat" against "cut" costs 5 and scores 1/6; an equal text costs 0 and
// scores 1.
float SearchIndex::FindMinDiff(std::string_view word, SearchRows& resultList) {
    UpdateIndex();
    const std::u16string prepared = PrepareString(word);
    std::vector<float> firstRow(prepared.size() + 1);
    for (size_t i = 0; i < firstRow.size(); ++i)
        firstRow[i] = Missing * static_cast<float>(i);
    // Also the answer when no text is filed.
    float smallest = 100000;
    Keys<float> scores;
    WalkWithRows(std::move(firstRow), [&](const TrieNode& node, size_t /*depth*/,
                                          const std::vector<float>& above,
                                          std::vector<float>& row) {
        row[0] = above[0] + Missing;
        for (size_t i = 1; i < row.size(); ++i)
            row[i] =
                prepared[i - 1] == node.character
                    ? above[i - 1]
                    : std::min({above[i] + Missing, above[i - 1] + Wrong, row[i - 1] + Missing});
        if (node.word != None) {
            smallest = std::min(smallest, row.back());
            Score(node, 1 / (row.back() + 1), scores);
        }
        // The smallest figure never falls on the way down, so a branch above the limit can't hold
        // a better text. The 1 on top keeps texts of cost 5 when the best costs 4.
        return std::ranges::min(row) <= smallest + 1;
    });
    List(scores, resultList);
    return smallest;
}

float SearchIndex::FindMaxSubstring(std::string_view word, SearchRows& resultList) {
    UpdateIndex();
    const std::u16string prepared = PrepareString(word);
    float largest = 0;
    Keys<float> scores;
    // The last figure of a row is the longest match so far, the others those that end here.
    WalkWithRows(std::vector<float>(prepared.size() + 1),
                 [&](const TrieNode& node, size_t depth, const std::vector<float>& above,
                     std::vector<float>& row) {
                     row.back() = above.back();
                     for (size_t i = 0; i < prepared.size(); ++i) {
                         // Extends the run that ended one letter earlier in both texts; the first
                         // letter has none before it.
                         row[i] = prepared[i] != node.character ? 0 : i == 0 ? 1 : above[i - 1] + 1;
                         row.back() = std::max(row.back(), row[i]);
                     }
                     if (node.word != None && row.back() > 0) {
                         const auto length = static_cast<float>(std::max(depth, prepared.size()));
                         // The fraction is at most 1, so it only decides between runs of equal
                         // length, for the shorter text: "moon" scores 400.25 with "moon" and
                         // about 400.11 with "moon base".
                         const float score = row.back() * 100 + 1 / length;
                         largest = std::max(largest, score);
                         Score(node, score, scores);
                     }
                     // No branch is cut, because a longer run may begin at any depth.
                     return true;
                 });
    List(scores, resultList);
    return largest;
}

void SearchIndex::FindMaxSubstring(const std::vector<std::string>& words, SearchRows& resultList) {
    SearchRows best;
    float largest = 0;
    for (const std::string& word : words) {
        SearchRows rows;
        const float score = FindMaxSubstring(word, rows);
        // A score above 0 means that `rows` isn't empty, so `front` is valid. On a tie the earlier
        // word wins; if nothing fits, the result is empty.
        if (score > largest) {
            largest = score;
            best = {rows.front()};
        }
    }
    resultList = std::move(best);
}

}  // namespace Corvane::Interface
