/*
 * Settles which folders the program works with. Choose prefers a path given to SetFolders, then
 * the environment variable, then a finder, and stores the result in the shared state, so that
 * later questions get the same answer until SetFolders replaces it. The three folders for writing
 * also go through Made at each call.
 */
#include <cstdlib>
#include <mutex>

#include "engine/runtime/Application.h"
#include "engine/runtime/DesktopFolder.h"

namespace Engine::Application {

namespace fs = std::filesystem;

namespace {

struct State {
    std::mutex mutex;
    Folders folders;
};

State& Shared() {
    static State& state = *new State;
    // Registered once, at the first use. Emptying the folders makes the next question read the
    // environment again.
    static const bool reset = (OnReset([] { SetFolders({}); }), true);
    (void)reset;
    return state;
}

fs::path FromEnvironment(const char* name) {
    const char* value = std::getenv(name);
    // An unset variable gives the same empty path as an empty one, and Choose then goes on to its
    // finder.
    return value ? value : "";
}

/// The folder itself, made if it is missing: callers write into it without asking. Others on the
/// machine have no business there.
fs::path Made(fs::path path) {
    std::error_code ignored;  // Whoever writes there reports the failure with the file's name.
    // True only if the folder is new, so one that was there before keeps its permissions.
    if (fs::create_directories(path, ignored))
        fs::permissions(path, fs::perms::owner_all, ignored);
    return path;
}

/// The program lies in a build folder of the project, or in bin/ beside share/kelvara2.
fs::path FindContent() {
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    // Walks upwards: a program at /opt/bin/app tries /opt/bin, then /opt. The root has no relative
    // path and ends the loop, as does the empty path of a link that couldn't be read.
    for (fs::path folder = program.parent_path(); folder.has_relative_path();
         folder = folder.parent_path()) {
        for (const char* place : {"share/kelvara2", "content"}) {
            if (fs::is_directory(folder / place, error))
                return folder / place;
        }
    }
    return fs::absolute("content");
}

// The lock is held while `find` runs, so a finder must not ask for a folder of this state itself.
fs::path Choose(fs::path Folders::*member, const char* variable, fs::path (*find)()) {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    fs::path& folder = state.folders.*member;
    if (folder.empty())
        folder = FromEnvironment(variable);
    // A relative path is bound to the working directory of the first question; changing directory
    // later doesn't move it.
    folder = folder.empty() ? find() : fs::absolute(folder);
    return folder;
}

}  // namespace

void SetFolders(Folders folders) {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    state.folders = std::move(folders);
}

fs::path DataPath() {
    return Choose(&Folders::content, "KELVARA2_CONTENT", FindContent);
}

fs::path PackagedDataPath() {
    return DataPath() / "data";
}

fs::path PersistentDataPath() {
    return Made(Choose(&Folders::data, "KELVARA2_DATA",
                       [] { return DesktopFolder("XDG_DATA_HOME", ".local/share") / "kelvara2"; }));
}

fs::path TemporaryCachePath() {
    return Made(Choose(&Folders::cache, "KELVARA2_CACHE",
                       [] { return DesktopFolder("XDG_CACHE_HOME", ".cache") / "kelvara2"; }));
}

fs::path ConfigPath() {
    return Made(Choose(&Folders::config, "KELVARA2_CONFIG",
                       [] { return DesktopFolder("XDG_CONFIG_HOME", ".config") / "kelvara2"; }));
}

std::string ProductName() {
    return "Kelvara 2";
}

std::string BundleId() {
    return KELVARA_BUNDLE_ID;
}

std::string Version() {
    return KELVARA_VERSION;
}

}  // namespace Engine::Application
