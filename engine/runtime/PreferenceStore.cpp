#include "engine/runtime/PreferenceStore.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace fs = std::filesystem;

PreferenceStore::PreferenceStore(fs::path file) : file_(std::move(file)) {
    try {
        Read();
    } catch (const Json::exception& error) {
        values_.clear();
        PutAside(error.what());
    }
}

void PreferenceStore::Read() {
    const auto content = Files::TryRead(file_);
    if (!content)
        return;
    const Json json = Json::parse(*content);
    for (const auto& [key, value] : json.get_ref<const Json::object_t&>()) {
        if (value.is_boolean())
            values_[key] = value.get<bool>();
        else if (value.is_number_integer())
            values_[key] = value.get<int>();
        else if (value.is_number())
            values_[key] = value.get<float>();
        else if (value.is_string())
            values_[key] = value.get<std::string>();
    }
}

void PreferenceStore::PutAside(std::string_view reason) {
    fs::path aside = file_;
    aside += ".damaged";
    std::error_code error;
    fs::rename(file_, aside, error);
    Log::Error(fmt::format("{}: damaged, kept as {}: {}", file_.string(), aside.filename().string(),
                           reason));
}

void PreferenceStore::Remove(std::string_view key) {
    const auto found = values_.find(key);
    if (found == values_.end())
        return;
    values_.erase(found);
    changed_ = true;
}

void PreferenceStore::Clear() {
    changed_ |= !values_.empty();
    values_.clear();
}

bool PreferenceStore::Save() {
    if (!changed_)
        return true;
    Json json = Json::object();
    for (const auto& [key, value] : values_)
        std::visit([&](const auto& plain) { json[key] = plain; }, value);
    try {
        Files::WriteAtomically(file_,
                               json.dump(2, ' ', false, Json::error_handler_t::replace) + "\n");
        changed_ = false;
    } catch (const IoError& error) {
        Log::Exception("Preferences", error);
    }
    return !changed_;
}

}  // namespace Engine
