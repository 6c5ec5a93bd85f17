#pragma once

#include <istream>
#include <ostream>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "foundation/texts/IStringReader.h"

enum class StringListToken {
    Invalid,
    Eof,
    String,
    Semicolon,
    Identity,
    CommentLine,
    CommentMultiline
};

/// A table of texts by key, in the order in which the keys came.
///
/// Its files hold entries `"key" = "value";` with comments as in C++ between any two pieces.
/// Strings may run over lines; a backslash starts `\" \' \/ \\ \b \f \n \r \t` or `\u00e9`.
/// Of two entries with one key the later holds, unless it is empty.
class StringList {
public:
    using Pair = std::pair<std::string, std::string>;

    StringList() = default;
    explicit StringList(const std::vector<Pair>& items);

    /// A malformed text is a FormatError, and nothing of it comes out.
    static StringList Read(std::string_view text);
    static StringList Read(std::istream& reader);
    static StringList Read(IStringReader& reader);
    static StringListToken ReadNextToken(IStringReader& reader);

    int Count() const { return static_cast<int>(items_.size()); }
    const std::vector<Pair>& Items() const { return items_; }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }

    /// An ArgumentError when the key is missing.
    const std::string& Item(const std::string& key) const;
    bool Contains(const std::string& key) const { return index_.contains(key); }
    bool TryGetValue(const std::string& key, std::string& value) const;
    std::vector<std::string> GetKeys() const;
    /// With escapes, as it stands in a file.
    std::string GetSecureStringValue(const std::string& key) const;

    /// Leaves the value of a known key alone when the new one is empty.
    void Add(const std::string& key, const std::string& value);
    bool Remove(const std::string& key);
    void Clear();

    /// Appends the table as `Read` takes it.
    void Write(std::string& output) const;
    /// The same with an empty line after each entry.
    void Write(std::ostream& output) const;
    std::string ToString() const;

private:
    std::vector<Pair> items_;
    std::unordered_map<std::string, size_t> index_;
};
