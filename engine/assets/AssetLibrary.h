#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Ref.h"
#include "engine/runtime/AsyncOperation.h"

namespace Engine {

class AssetLibrary;

/// A file that is to become an asset.
struct AssetFile {
    AssetLibrary& library;
    std::string file;  ///< place in the library: "Textures/Flares.png"
    std::string path;  ///< what callers ask for: "Textures/Flares"
    std::string part;  ///< "ring" when they ask for "Textures/Flares#ring", else empty
    std::string bytes;
    const std::type_info& wanted;  ///< for files that may become assets of several types

    /// Bytes of another file in the same folder; none when it is missing.
    std::optional<std::string> ReadBeside(std::string_view name) const;
};

enum class LoadOn {
    AnyThread,   ///< asynchronous loads call the loader on a worker thread
    MainThread,  ///< the loader makes nodes or asks for other assets
};

/// Makes an asset of a file's bytes. Null when the file holds none of the wanted type; an exception
/// becomes an error line with the file's name.
using AssetLoader = std::function<Ref<Asset>(const AssetFile&)>;

/// Files that become assets when somebody asks for them: the built-in resources or one bundle.
/// An asset is made once and shared by all who ask while anybody holds it.
class AssetLibrary : public std::enable_shared_from_this<AssetLibrary> {
public:
    /// `extension` with its dot, ".png" or ".template.json"; the longest one that fits a file's
    /// name counts. Call it from a static object, before anything is loaded.
    static bool RegisterKind(std::string extension, AssetLoader loader,
                             LoadOn thread = LoadOn::AnyThread);

    AssetLibrary() = default;
    AssetLibrary(const AssetLibrary&) = delete;
    AssetLibrary& operator=(const AssetLibrary&) = delete;
    virtual ~AssetLibrary();

    /// Null when missing or of another type. The main thread gets the shared object. Other threads
    /// get one of their own, and only of kinds that load on any thread.
    Ref<Asset> Load(std::string_view path, const WantedType& wanted);
    template <class T>
    Ref<T> Load(std::string_view path) {
        return Load(path, WantedType::Of<T>()).template As<T>();
    }
    /// The same with the work on other threads, as far as the kind allows; higher priorities come
    /// first. Main thread.
    template <class T>
    AsyncOperation<Ref<T>> LoadAsync(std::string_view path, int priority = 0) {
        // Remote, since this one only waits: the work behind it counts as local.
        const AsyncSource<Ref<T>> source(AsyncKind::Remote);
        LoadLater(path, WantedType::Of<T>(), priority,
                  [source](const Ref<Asset>& asset) { source.Finish(asset.template As<T>()); });
        return source.Operation();
    }
    bool Contains(std::string_view path) const { return Find(path).files != nullptr; }

    /// Destroys everything that was loaded and is still alive. Nothing more can be loaded.
    void Close();

    /// Bytes of a file by its place in the library. Any thread.
    virtual std::optional<std::string> Read(const std::string& file) const = 0;
    /// The file's name for messages.
    virtual std::string Describe(const std::string& file) const = 0;

protected:
    /// Makes `file` available as `path`, when its extension belongs to a kind of asset.
    void AddFile(std::string file, std::string path);
    /// The name without the extension of its kind; without any when no kind has it.
    static std::string WithoutExtension(std::string_view file);

private:
    struct Kind;
    struct File {
        std::string name;
        const Kind* kind;
    };
    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const {
            return std::hash<std::string_view>()(text);
        }
    };
    template <class V>
    using Map = std::unordered_map<std::string, V, Hash, std::equal_to<>>;
    struct Place {
        const std::vector<File>* files = nullptr;  // Null when there is nothing.
        std::string_view path;
        std::string_view part;
    };
    /// What became of one path. It doesn't keep the assets alive.
    struct Loaded {
        Loaded() = default;
        Loaded(const Loaded&) = delete;
        ~Loaded();
        std::vector<ObjectLink*> links;
        std::vector<std::type_index> refused;
        std::vector<std::type_index> loading;
    };
    using Report = std::function<void(const Ref<Asset>&)>;
    /// An asynchronous load and all who wait for it.
    struct Request {
        std::string path;
        WantedType wanted;
        std::vector<Report> reports;
    };
    /// A file that was read on another thread, and what its loader made of it there.
    struct Prepared {
        const File* file;
        std::string bytes;
        Ref<Asset> asset;
    };

    static std::vector<std::unique_ptr<Kind>>& Kinds();
    static const Kind* KindOf(std::string_view file);
    Place Find(std::string_view path) const;
    void LoadLater(std::string_view path, const WantedType& wanted, int priority, Report report);
    std::vector<Prepared> Prepare(const Place& place, const WantedType& wanted);
    void Finish(const std::shared_ptr<Request>& request, std::vector<Prepared> prepared);

    Ref<Asset> FindLoaded(std::string_view path, const WantedType& wanted) const;
    /// Makes the asset of the first file that gives one, and remembers it.
    Ref<Asset> MakeShared(std::string_view path, const Place& place, const WantedType& wanted,
                          std::vector<Prepared> prepared);
    /// Null when the file gives none of this type; faults are logged.
    Ref<Asset> MakeAsset(const Place& place, const File& file, const WantedType& wanted,
                         std::optional<std::string> bytes = std::nullopt);

    Map<std::vector<File>> files_;
    // Main thread only, like what follows.
    Map<Loaded> loaded_;
    std::vector<std::shared_ptr<Request>> requests_;
    bool closed_ = false;
};

}  // namespace Engine
