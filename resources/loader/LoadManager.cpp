/*
 * Opens a bundle in a routine started through the Dispatcher and hands it to the callback, or null
 * on an error.
 */
#include "resources/loader/LoadManager.h"

#include <utility>

#include "engine/assets/UrlLoad.h"
#include "foundation/Utils.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane::LoadManager {

namespace {

Engine::Routine Load(std::string path, CompleteDelegate complete) {
    const Engine::UrlLoad file = Engine::UrlLoad::Open(path);
    co_await file;
    complete(file.Error().empty() ? file.Bundle() : nullptr);
}

}  // namespace

void LoadAsset(const std::string& path, CompleteDelegate complete) {
    // Checked without the prefix; when the check has no answer, opening the file decides.
    if (Utils::IsFileExists(path, [&] { complete(nullptr); }).value_or(true))
        Dispatcher::Add(Load(Utils::AddAssetBundlePrefix(path), std::move(complete)));
}

}  // namespace Corvane::LoadManager
