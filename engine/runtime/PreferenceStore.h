#pragma once

#include <atomic>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/JsonForward.h"

namespace Engine {

/// Values under keys, kept in one file. One entry a key: setting another type replaces it, and
/// asking for another type finds nothing.
class PreferenceStore {
public:
    /// Reads the file. A damaged one is put aside and the store starts empty. One that is there but
    /// can't be read now stays as it is until it can: what was set meanwhile joins it then.
    explicit PreferenceStore(std::filesystem::path file);

    template <class T>
    void Set(std::string_view key, T value) {
        Value& stored = values_[std::string(key)];
        changed_ |= stored != Value(value);
        stored = std::move(value);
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
    /// The same on another thread, which nobody has to wait for.
    void SaveSoon();

private:
    using Value = std::variant<bool, int, float, std::string>;

    /// Writes one text after the other; it may outlive the store.
    struct Writer {
        explicit Writer(std::filesystem::path path) : file(std::move(path)) {}
        void Hand(std::string text);
        /// What was handed over last, unless another thread has written it.
        void Write();

        const std::filesystem::path file;
        std::mutex mutex;  // held while writing, so that the latest text comes last
        std::optional<std::string> text;
        std::atomic<bool> failed = false;
    };

    void Read();
    void Take(const Json& json);
    void PutAside(std::string_view reason);
    /// Hands the text to the writer.
    void Prepare();

    std::filesystem::path file_;
    std::map<std::string, Value, std::less<>> values_;
    std::shared_ptr<Writer> writer_;
    bool isRead_ = false;
    bool changed_ = false;
};

}  // namespace Engine
