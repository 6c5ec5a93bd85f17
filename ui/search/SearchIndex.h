#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace Corvane::Interface {

class SearchItem;
using SearchRow = std::shared_ptr<SearchItem>;
using SearchRows = std::vector<SearchRow>;

/// Finds rows by any part of their names and further texts. Rows wait until `UpdateIndex` files
/// them, a few in each frame; a query files the rest first.
///
/// Texts are kept in a trie of UTF-16 units, in a form (`PrepareString`) that makes no difference
/// between "Apollo-11" and "apollo11". Main thread.
class SearchIndex {
public:
    /// Made at its first use.
    static SearchIndex& Instance();
    /// The next `Instance` is a new, empty one.
    static void Clear();

    /// As people type it (see `AsTyped`); dashes, brackets and slashes become blanks, and numbers
    /// stand apart from words.
    static std::u16string PrepareString(std::string_view input);
    /// What somebody looks for: people and keyboards put blanks behind a word. Alone, one stays.
    static std::u16string PrepareWord(std::string_view input);

    void AddItem(SearchRow item);
    void UpdateIndex();
    /// A row that was filed before costs nothing.
    void UpdateIndex(int maxItems);

    /// Rows with the text in one of theirs, best first: names before other texts, the beginning of
    /// a word before its inside, and equal ones as they were filed. After a mismatch a text is
    /// compared from its next letter on, so that "ab" isn't found in "aab".
    void FindExactSubsting(std::string_view word, SearchRows& result);

    // For words with mistakes

    /// Those first that need the fewest changes of a whole text. The answer is the smallest cost: 4
    /// for a letter too many or missing, 5 for a wrong one.
    float FindMinDiff(std::string_view word, SearchRows& resultList);
    /// Those first that share the longest part with the word. The answer is the best score, 100 for
    /// each letter.
    float FindMaxSubstring(std::string_view word, SearchRows& resultList);
    /// The one row that fits one of the words best.
    void FindMaxSubstring(const std::vector<std::string>& words, SearchRows& resultList);

    size_t NodeCount() const { return nodes_.size(); }
    /// Bytes that trie and rows take.
    size_t Memory() const;

private:
    static constexpr int32_t None = -1;

    struct TrieNode {
        char16_t character = 0;
        int32_t child = None;    // the first one
        int32_t sibling = None;  // the next one
        int32_t word = None;     // what ends here, in `wordInfo_`
    };
    struct PrioritySearchItem {
        int multiplier;
        int item;  // in `indexedItems_`
        bool operator==(const PrioritySearchItem&) const = default;
    };
    struct ExactMatchInfo;
    /// What speaks for a row, by its place in `indexedItems_`.
    template <class Key>
    using Keys = std::unordered_map<int, Key>;

    void IndexItem(int item);
    void File(std::string_view text, int item, int multiplier);
    /// The node of its last letter.
    int32_t AddWord(std::u16string_view word);
    int32_t AddChild(int32_t parent, char16_t character);

    ExactMatchInfo Match(const TrieNode& node, const ExactMatchInfo& before,
                         std::u16string_view word) const;
    void CollectWord(const TrieNode& node, int factor, Keys<int>& bestKeys) const;
    /// Largest key first.
    template <class Key>
    void List(const Keys<Key>& keys, SearchRows& result) const;
    /// Gives each node a row of figures, made from that of its parent: `step(node, depth,
    /// parentsRow, row)` says whether to go on below it.
    template <class Step>
    void WalkWithRows(std::vector<float> firstRow, Step&& step) const;
    void Score(const TrieNode& node, float score, Keys<float>& scores) const;

    std::vector<TrieNode> nodes_ = {TrieNode()};  // the root first
    std::vector<std::vector<PrioritySearchItem>> wordInfo_;
    std::deque<SearchRow> searchItemsToAdd_;
    SearchRows indexedItems_;  // in the order in which they were filed
    std::unordered_set<const SearchItem*> isIndexed_;
};

}  // namespace Corvane::Interface
