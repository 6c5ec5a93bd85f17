/*
 * Keeps typed values in a map and mirrors them in one JSON file. Reading merges the file into the
 * map; saving turns the whole map into text and hands it to the writer, which writes on the
 * calling thread or in the thread pool. The map and its flags have no lock, so one thread must own
 * the store.
 */
#include "engine/runtime/PreferenceStore.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace fs = std::filesystem;

PreferenceStore::PreferenceStore(fs::path file)
    : file_(std::move(file)), writer_(std::make_shared<Writer>(file_)) {
    try {
        Read();
    } catch (const IoError& error) {
        Log::Exception("Preferences", error);
    }
}

// An IoError leaves before the last line, so `isRead_` stays false and `Prepare` tries again. A
// missing or damaged file counts as read.
void PreferenceStore::Read() {
    std::error_code unknown;
    if (fs::status(file_, unknown).type() != fs::file_type::not_found) {
        const std::string content = Files::Read(file_);
        try {
            Take(ParseJson(content));
        } catch (const std::exception& error) {
            PutAside(error.what());
        }
    }
    isRead_ = true;
}

void PreferenceStore::Take(const Json& json) {
    // What was set before the file could be read is newer.
    for (const auto& [key, value] : json.get_ref<const Json::object_t&>()) {
        // Integers must be asked for before numbers in general, which include them: 3 becomes an
        // int, 3.0 a float. Null, arrays and nested objects are skipped.
        if (value.is_boolean())
            values_.try_emplace(key, value.get<bool>());
        else if (value.is_number_integer())
            values_.try_emplace(key, value.get<int>());
        else if (value.is_number())
            values_.try_emplace(key, value.get<float>());
        else if (value.is_string())
            values_.try_emplace(key, value.get<std::string>());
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

void PreferenceStore::Prepare() {
    // Without this, a text made of the new values alone would replace a file that couldn't be read
    // at the start.
    if (!isRead_)
        Read();
    Json json = Json::object();
    for (const auto& [key, value] : values_)
        std::visit([&](const auto& plain) { json[key] = plain; }, value);
    writer_->Hand(json.dump(2, ' ', false, Json::error_handler_t::replace) + "\n");
    changed_ = false;
}

bool PreferenceStore::Save() {
    try {
        // A failed write has used up its text, so that is built again even without a change.
        // `Write` runs in either case, for a text from `SaveSoon` that may still be waiting.
        if (changed_ || writer_->failed)
            Prepare();
        writer_->Write();
    } catch (const IoError& error) {
        Log::Exception("Preferences", error);
        return false;
    }
    return !writer_->failed;
}

void PreferenceStore::SaveSoon() {
    if (!changed_)
        return;
    try {
        Prepare();
        ThreadPool::Run([writer = writer_] { writer->Write(); });
    } catch (const IoError&) {
        // The old file still can't be read, as the constructor has told.
    }
}

void PreferenceStore::Writer::Hand(std::string newText) {
    const std::scoped_lock lock(mutex);
    text = std::move(newText);
}

void PreferenceStore::Writer::Write() {
    const std::scoped_lock lock(mutex);
    if (!text)
        return;
    try {
        // The text is taken out before writing, so of two queued calls the second finds none and
        // returns.
        Files::WriteAtomically(file, *std::exchange(text, std::nullopt));
        failed = false;
    } catch (const IoError& error) {
        failed = true;
        Log::Exception("Preferences", error);
    }
}

}  // namespace Engine
