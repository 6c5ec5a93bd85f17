/*
 * Answers for the device as a desktop can, and keeps what the program was opened with. `Open`
 * merges a launch into `launch_` and then raises `Opened`, whose listeners fetch the details. The
 * link stays until it is cleared or replaced, while a shortcut or notification is gone once taken.
 * `mutex_` guards `launch_`, as these calls may come from several threads.
 */
#include "engine/bridge/Activity.h"

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"

namespace Engine::Android {

namespace {

// The launch of the first start takes the same way through `Open` as later ones.
const bool atStart = Runtime::AtStart(
    [](const Options& options) { Bridge::Current().Activity().Open(options.launch); });

}  // namespace

std::optional<std::string> Activity::ExternalFilesDir() {
    return Application::PersistentDataPath().string();
}

std::string Activity::FilesDir() {
    const auto folder = Application::PersistentDataPath() / "files";
    std::error_code ignored;  // Whoever reads there finds nothing.
    std::filesystem::create_directories(folder, ignored);
    return folder.string();
}

void Activity::MoveTaskToBack(bool) {
    Application::Quit();
}

std::string Activity::IntentData() {
    const std::scoped_lock lock(mutex_);
    return launch_.link;
}

void Activity::ClearIntentData() {
    SetIntentData("");
}

void Activity::SetIntentData(std::string link) {
    const std::scoped_lock lock(mutex_);
    launch_.link = std::move(link);
}

std::string Activity::TakeShortcut() {
    const std::scoped_lock lock(mutex_);
    // Reading and emptying happen under one lock, so of two threads only one gets the shortcut.
    return std::exchange(launch_.shortcut, "");
}

std::string Activity::TakeNotification() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(launch_.notification, "");
}

void Activity::Open(const Launch& launch) {
    {
        const std::scoped_lock lock(mutex_);
        // Only what isn't empty replaces the old: a launch with just a shortcut leaves a waiting
        // link in place.
        for (const auto member : {&Launch::link, &Launch::shortcut, &Launch::notification})
            if (!(launch.*member).empty())
                launch_.*member = launch.*member;
    }
    // Raised after the lock is released, because a listener that calls `IntentData` or
    // `TakeShortcut` locks the same mutex, which isn't recursive.
    Opened.Raise();
}

bool Activity::OpenAppSettings() {
    Log::Info("This desktop has no settings page for the program");
    return false;
}

int Activity::WidthPixels() {
    return Screen::Width();
}

float Activity::Density() {
    return Screen::Dpi() / 160;
}

}  // namespace Engine::Android
