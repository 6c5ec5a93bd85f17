#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

/// Values under keys, kept in one file. One entry a key: setting another type replaces it, and
/// asking for another type finds nothing.
class PreferenceStore {
public:
    /// Reads the file. A damaged one is put aside and the store starts empty.
    explicit PreferenceStore(std::filesystem::path file);

    template <class T>
    void Set(std::string_view key, T value) {
        values_.insert_or_assign(std::string(key), Value(std::move(value)));
        changed_ = true;
    }

    template <class T>
    std::optional<T> Get(std::string_view key) const {
        const auto found = values_.find(key);
        const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? std::optional<T>(*value) : std::nullopt;
    }

    bool Contains(std::string_view key) const { return values_.contains(key); }
    void Remove(std::string_view key);
    void Clear();

    /// True when the file holds what the store does. A failure gives an error line.
    bool Save();

private:
    using Value = std::variant<bool, int, float, std::string>;

    void Read();
    void PutAside(std::string_view reason);

    std::filesystem::path file_;
    std::map<std::string, Value, std::less<>> values_;
    bool changed_ = false;
};

}  // namespace Engine
