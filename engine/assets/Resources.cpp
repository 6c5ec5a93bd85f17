/*
 * Serves the files of the resource folder through one shared AssetLibrary. Library() makes it on
 * first use, and its constructor lists the folder without reading any contents; Read fetches those
 * later. A reset hook lets go of the library, so the next call lists the folder anew.
 */
#include "engine/assets/Resources.h"

#include <fmt/format.h>

#include <filesystem>
#include <memory>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

namespace Engine::Resources {

namespace fs = std::filesystem;

namespace {

class ResourceFolder : public AssetLibrary {
public:
    explicit ResourceFolder(fs::path root) : root_(std::move(root)) {
        std::error_code error;
        // With an error_code the iterator reports faults instead of throwing. A fault ends the
        // listing, and the files added until then stay available.
        for (fs::recursive_directory_iterator file(root_, error), end; !error && file != end;
             file.increment(error)) {
            if (file->is_directory(error))
                continue;
            std::string name = file->path().lexically_relative(root_).generic_string();
            // Taken before the name is moved away. With ".png" registered, "Textures/Flares.png"
            // gives "Textures/Flares".
            std::string path = WithoutExtension(name);
            AddFile(std::move(name), std::move(path));
        }
        // Without the folder there is nothing to load, and whoever needs something will say so.
        if (error && error != std::errc::no_such_file_or_directory)
            Log::Error(fmt::format("{}: {}", root_.string(), error.message()));
    }

    std::optional<std::string> Read(const std::string& file) const override {
        return Files::TryRead(root_ / file);
    }
    std::string Describe(const std::string& file) const override { return "resources/" + file; }

private:
    fs::path root_;
};

struct State {
    std::mutex mutex;
    std::shared_ptr<ResourceFolder> library;
};

State& Shared() {
    // Never deleted, so static destructors that still ask for the library find a live mutex.
    static State& state = *new State;
    static const bool reset = (Application::OnReset([] {
                                   const std::scoped_lock lock(Shared().mutex);
                                   Shared().library.reset();
                               }),
                               true);
    (void)reset;
    return state;
}

}  // namespace

AssetLibrary& Library() {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    // Checked under the lock, so two threads that ask at once get the same library. The returned
    // reference doesn't keep it alive past a reset.
    if (!state.library)
        state.library = std::make_shared<ResourceFolder>(Application::DataPath() / "resources");
    return *state.library;
}

void Unload(Asset* asset) {
    Destroy(asset);
}

void UnloadUnused() {
    Object::FreeReleased();
}

}  // namespace Engine::Resources
