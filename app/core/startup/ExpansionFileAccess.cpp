/*
 * Gets the two storage permissions in turn, then looks for the archive and starts its download if
 * there is none. Obtain waits frame by frame, and the request flags keep its loops from asking
 * again each time round. Update is polled separately and does its own search, so it also notices
 * an archive that arrives later.
 */
#include "app/core/startup/ExpansionFileAccess.h"

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "foundation/device/AndroidPermissions.h"

namespace Corvane::Initializer {

using AndroidPermissions::HasPermissions;
using Engine::Log::Info;

namespace {

std::optional<std::string> Folder() {
    std::optional<std::string> folder = Engine::Bridge::Current().ExpansionFiles().Folder();
    if (!folder)
        Info("External storage is not available!");
    return folder;
}

}  // namespace

Engine::Routine ExpansionFileAccess::Obtain() {
    while (!HasPermissions(AndroidPermissions::READ_STORAGE)) {
        AskToRead();
        Info("WaitForEndOfFrame Start (read)");
        co_await Engine::EndOfFrame();
    }
    while (!HasPermissions(AndroidPermissions::WRITE_STORAGE)) {
        AskToWrite();
        Info("WaitForEndOfFrame Start (write)");
        co_await Engine::EndOfFrame();
    }
    StartMissingDownload();
}

bool ExpansionFileAccess::Update() {
    // The search stops once the archive is found. If the permissions are lost, isReady_ falls back
    // to false and the next call searches again.
    if (!isReady_) {
        const std::optional<std::string> folder = Folder();
        isReady_ = folder && Engine::Bridge::Current().ExpansionFiles().MainFile(*folder);
    }
    isReady_ = isReady_ && HasPermissions(AndroidPermissions::STORAGE);
    return isReady_;
}

void ExpansionFileAccess::AskToRead() {
    if (permissionRequested_)
        return;
    if (!plugin_)
        plugin_ = Engine::Bridge::Current().StoragePermission().GetInstance();
    // Without a plugin the flag stays unset, so the next frame tries to get it again.
    if (!plugin_)
        return;
    permissionRequested_ = true;
    plugin_->CheckPermissionsAndShowAlert();
}

void ExpansionFileAccess::AskToWrite() {
    if (secondPermissionsRequested_)
        return;
    secondPermissionsRequested_ = true;
    AndroidPermissions::RequestPermissions(AndroidPermissions::STORAGE,
                                           AndroidPermissions::RequestCode::STORAGE);
}

void ExpansionFileAccess::StartMissingDownload() const {
    const std::optional<std::string> folder = Folder();
    if (!folder)
        return;
    Engine::Android::ExpansionFiles& files = Engine::Bridge::Current().ExpansionFiles();
    const std::optional<std::string> file = files.MainFile(*folder);
    // Logs the path without its folder, which must be its beginning: "/a/b/main.x" in "/a/b" gives
    // ".../main.x".
    Info("Main = ..." + (file ? file->substr(folder->size()) : " NOT AVAILABLE"));
    if (!file)
        files.StartDownload();
}

}  // namespace Corvane::Initializer
