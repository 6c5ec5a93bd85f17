#include "foundation/texts/StringList.h"

#include <fmt/format.h>

#include <optional>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "foundation/texts/StringHelper.h"

using Engine::FormatError;

namespace {

std::string Text(std::u16string_view characters) {
    return Engine::Text::FromUtf16(characters);
}

std::string Place(const IStringReader& reader) {
    return fmt::format("({}:{})", reader.Line(), reader.LineOffset());
}

/// Reads the string whose opening quotation mark is current.
std::string ReadString(IStringReader& reader) {
    std::u16string characters, number;
    int lastLine, lastOffset;
    const auto status =
        StringHelper::ReadStringChars(reader, characters, number, false, lastLine, lastOffset);
    const std::string current = Text(std::u16string(1, reader.CurrentChar()));
    switch (status) {
        case StringHelperStatusCode::Success:
            break;
        case StringHelperStatusCode::UnexpectedEoF:
            throw FormatError("Unexpected end of file while reading a string: \"" +
                              Text(characters) + "\"");
        case StringHelperStatusCode::UnexpectedNewLine:
            throw FormatError("Unexpected new line character in the middle of a string: \"" +
                              Text(characters) + "\"");
        case StringHelperStatusCode::UnknownEscapedChar:
            throw FormatError(fmt::format("Unknown escape combination: {} at line {}", current,
                                          reader.Line() + 1));
        case StringHelperStatusCode::TooShortEscapedChar:
            throw FormatError("Invalid escape definition of Unicode character: " + current);
        case StringHelperStatusCode::TooLongEscapedChar:
            throw FormatError("Too long Unicode number definition: " + Text(number));
    }
    return Text(characters);
}

/// Puts tokens together to entries; each function takes one kind of token.
class EntryReader {
public:
    explicit EntryReader(StringList& list) : list_(list) {}

    void TakeString(IStringReader& reader) {
        if (key_ && value_)
            throw FormatError("Invalid definition found at: " + Place(reader));
        std::string text = ReadString(reader);
        if (!afterIdentity_ && key_)
            throw FormatError("Missing identity operator");
        (afterIdentity_ ? value_ : key_) = std::move(text);
    }

    void TakeIdentity() {
        if (afterIdentity_)
            throw FormatError("Double identity operator found");
        if (!HasKey())
            throw FormatError("Empty assignment found");
        afterIdentity_ = true;
    }

    void TakeSemicolon(const IStringReader& reader) {
        if (!HasKey())
            return;
        if (!afterIdentity_)
            throw FormatError("Single text without valid assignment found: \"" + *key_ + "\"");
        if (!value_)
            throw FormatError("Incomplete definition at: " + Place(reader));
        list_.Add(*key_, *value_);
        key_.reset();
        value_.reset();
        afterIdentity_ = false;
    }

    void TakeEnd() const {
        if (afterIdentity_)
            throw FormatError("Missing value for key at the end of the file");
        if (HasKey())
            throw FormatError("Missing definition for key at the of the file");
    }

private:
    bool HasKey() const { return key_ && !key_->empty(); }

    StringList& list_;
    std::optional<std::string> key_;
    std::optional<std::string> value_;
    bool afterIdentity_ = false;
};

}  // namespace

StringList::StringList(const std::vector<Pair>& items) {
    for (const auto& [key, value] : items)
        Add(key, value);
}

StringList StringList::Read(std::string_view text) {
    return Read(*StringHelper::CreateReader(text));
}

StringList StringList::Read(std::istream& reader) {
    return Read(*StringHelper::CreateReader(reader));
}

StringList StringList::Read(IStringReader& reader) {
    StringList list;
    if (reader.IsEmpty())
        return list;
    EntryReader entries(list);
    while (true) {
        switch (const StringListToken token = ReadNextToken(reader)) {
            case StringListToken::Invalid:
                throw FormatError("Invalid token found at " + Place(reader));
            case StringListToken::Eof:
                entries.TakeEnd();
                return list;
            case StringListToken::String:
                entries.TakeString(reader);
                break;
            case StringListToken::Semicolon:
                entries.TakeSemicolon(reader);
                break;
            case StringListToken::Identity:
                entries.TakeIdentity();
                break;
            case StringListToken::CommentLine:
            case StringListToken::CommentMultiline:
                StringHelper::ReadCommentChars(reader, token == StringListToken::CommentMultiline);
                break;
        }
    }
}

StringListToken StringList::ReadNextToken(IStringReader& reader) {
    if (StringHelper::ReadWhiteChars(reader) == StringHelperStatusCode::UnexpectedEoF)
        return StringListToken::Eof;
    switch (reader.CurrentChar()) {
        case u';':
            return StringListToken::Semicolon;
        case u'=':
            return StringListToken::Identity;
        case u'"':
            return StringListToken::String;
        case u'/':
            break;
        default:
            return StringListToken::Invalid;
    }
    const std::string slash = Place(reader);
    switch (reader.ReadNext()) {
        case u'*':
            return StringListToken::CommentMultiline;
        case u'/':
            return StringListToken::CommentLine;
        default:
            throw FormatError("Invalid comment token at " + slash);
    }
}

const std::string& StringList::Item(const std::string& key) const {
    const auto found = index_.find(key);
    if (found == index_.end())
        throw Engine::ArgumentError("StringList: there is no key \"" + key + "\"");
    return items_[found->second].second;
}

bool StringList::TryGetValue(const std::string& key, std::string& value) const {
    const auto found = index_.find(key);
    if (found == index_.end())
        return false;
    value = items_[found->second].second;
    return true;
}

std::vector<std::string> StringList::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, value] : items_)
        keys.push_back(key);
    return keys;
}

std::string StringList::GetSecureStringValue(const std::string& key) const {
    return StringHelper::GetSecureString(Item(key));
}

void StringList::Add(const std::string& key, const std::string& value) {
    const auto [place, isNew] = index_.try_emplace(key, items_.size());
    if (isNew)
        items_.emplace_back(key, value);
    else if (!value.empty())
        items_[place->second].second = value;
}

bool StringList::Remove(const std::string& key) {
    const auto found = index_.find(key);
    if (found == index_.end())
        return false;
    const size_t removed = found->second;
    index_.erase(found);
    items_.erase(items_.begin() + static_cast<std::ptrdiff_t>(removed));
    for (size_t i = removed; i < items_.size(); ++i)
        index_[items_[i].first] = i;
    return true;
}

void StringList::Clear() {
    items_.clear();
    index_.clear();
}

void StringList::Write(std::string& output) const {
    for (const auto& [key, value] : items_)
        output += "\"" + StringHelper::GetSecureString(key) + "\" = \"" +
                  StringHelper::GetSecureString(value) + "\";\r\n";
}

void StringList::Write(std::ostream& output) const {
    for (const auto& [key, value] : items_)
        output << '"' << StringHelper::GetSecureString(key) << "\" = \""
               << StringHelper::GetSecureString(value) << "\";\r\n\n";
}

std::string StringList::ToString() const {
    std::string text;
    Write(text);
    return text;
}
