/*
 * Loads raw textures on a work queue and shares them by path and wanted size, with a count of
 * links. `GetTexture` answers from `loaded` or gathers callbacks, so that requests for the same
 * item wait for one load. The queue only reads the file; making the texture and calling back go
 * through the Dispatcher. No lock guards `State`, so the public functions that use it belong on
 * the thread where the Dispatcher runs its work. A delivered texture enters `loaded` only when
 * somebody calls `AddRef`.
 */
#include "resources/textures/TextureManager.h"

#include <fstream>
#include <map>
#include <memory>
#include <sstream>
#include <utility>
#include <vector>

#include "engine/assets/UrlLoad.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/threads/BackgroundWorkQueue.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/textures/RawReader.h"

namespace Corvane::TextureManager {

namespace {

using Engine::Ref;
using Engine::Texture;
using EngineRawLoader::RawReader;
using Item = std::pair<std::string, int>;  // path and wanted size

struct TextureWithInfo {
    Ref<Texture> texture;
    int links = 0;
};

// `loaded` holds textures with links, `callbacks` those who wait for a load that isn't delivered
// yet. The key has the size as asked for, so 256 and 300 are separate entries even if both get the
// same level.
struct State {
    std::map<Item, TextureWithInfo> loaded;
    std::map<Item, std::vector<Complete>> callbacks;
    BackgroundWorkQueue queue;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

/// What the other thread read. Null with an error line when that failed.
std::shared_ptr<RawReader> Read(const std::string& file, int size) {
    try {
        std::shared_ptr<RawReader> reader;
        if (file.ends_with(".dds"))
            reader = std::make_shared<EngineRawLoader::DDSImage>();
        else
            reader = std::make_shared<EngineRawLoader::PVRImage>();
        std::unique_ptr<std::istream> stream;
        // These are read whole into memory, and the wait blocks, which is why `Read` belongs on
        // the queue. Both kinds of stream can seek, as `ReadDataLevel` requires.
        if (Utils::IsFilePath(file)) {
            const auto entry = Engine::UrlLoad::OpenAndWait(file);
            if (!entry.Error().empty())
                throw Engine::IoError(entry.Error());
            stream = std::make_unique<std::istringstream>(entry.Bytes());
        } else
            stream = std::make_unique<std::ifstream>(file, std::ios::binary);
        reader->Parse(*stream);
        reader->ReadDataLevel(*stream, size);
        return reader;
    } catch (const std::exception& fault) {
        Engine::Log::Exception(file, fault);
        return nullptr;
    }
}

Ref<Texture> MakeTexture(const std::string& file, const RawReader& level) {
    // Reading a format doesn't mean that the card can show it, so this is asked before a texture
    // is made.
    if (!Engine::Texture2D::Supports(level.TexFormat())) {
        Engine::Log::Error(file + ": textures of the format " +
                           std::string(Engine::FormatName(level.TexFormat())) +
                           " can't be shown here");
        return nullptr;
    }
    const auto texture = Engine::Make<Engine::Texture2D>(level.LevelWidth(), level.LevelHeight(),
                                                         level.TexFormat(), false);
    texture->SetFilter(Engine::FilterMode::Bilinear);
    texture->LoadRaw(level.ImageData());
    texture->Apply(false);
    return texture;
}

void Deliver(const Item& item, const Ref<Texture>& texture) {
    // Taken out before the calls: a callback may ask for the same item again, and that must start
    // a new list instead of growing the one being walked.
    const auto waiting = Shared().callbacks.extract(item);
    if (!waiting)
        return;
    for (const Complete& complete : waiting.mapped())
        complete(texture);
}

std::string WithoutScheme(const std::string& path) {
    constexpr std::string_view Scheme = "file://";
    return path.starts_with(Scheme) ? path.substr(Scheme.size()) : path;
}

/// Empty when there is neither.
std::string FileOf(const std::string& path) {
    // The order is the preference: with both files present, ".dds" wins.
    for (const char* extension : {".dds", ".pvr"})
        if (FileExists(path + extension))
            return WithoutScheme(path) + extension;
    return "";
}

}  // namespace

bool FileExists(const std::string& path) {
    return Utils::IsFileExists(WithoutScheme(path));
}

void GetTexture(const std::string& path, int desiredSize, Complete complete) {
    const Item item(path, desiredSize);
    if (const auto loaded = Shared().loaded.find(item); loaded != Shared().loaded.end()) {
        // Answered inside the call. The callback gets a copy of the reference, since it may call
        // `RemoveRef` and so erase the entry it came from.
        complete(Ref<Texture>(loaded->second.texture));
        return;
    }
    std::vector<Complete>& waiting = Shared().callbacks[item];
    waiting.push_back(std::move(complete));
    // Somebody is already waiting, so the load is under way and `Deliver` will serve this request
    // too.
    if (waiting.size() > 1)
        return;
    const std::string file = FileOf(path);
    if (file.empty()) {
        Engine::Log::Error("File not found: " + path);
        // Even this answer comes through the Dispatcher, so requests made until then join the list
        // and get the same null.
        Dispatcher::Add([item] { Deliver(item, nullptr); });
        return;
    }
    // Captures copies, because the work outlives this call and its arguments.
    Shared().queue.EnqueueWork([=] {
        const std::shared_ptr<RawReader> level = Read(file, desiredSize);
        Dispatcher::Add([=] { Deliver(item, level ? MakeTexture(file, *level) : nullptr); });
    });
}

void AddRef(const std::string& path, int desiredSize, const Ref<Texture>& texture) {
    // Makes the entry if there is none. Only the first link stores its texture; later ones just
    // raise the count.
    TextureWithInfo& info = Shared().loaded[{path, desiredSize}];
    if (info.links++ == 0)
        info.texture = texture;
}

void RemoveRef(const std::string& path, int desiredSize) {
    const auto loaded = Shared().loaded.find({path, desiredSize});
    // After two calls of `AddRef`, the first removal leaves one link and returns, and the second
    // reaches 0 and destroys the texture. Unknown items are ignored.
    if (loaded == Shared().loaded.end() || --loaded->second.links > 0)
        return;
    // Held here because erasing the entry drops the reference in the map before `Destroy` needs
    // the texture.
    const Ref<Texture> texture = loaded->second.texture;
    Shared().loaded.erase(loaded);
    Engine::Destroy(texture.Get());
}

}  // namespace Corvane::TextureManager
