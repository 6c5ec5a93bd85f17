/*
 * Finds the files behind an asset's path, has the loader registered for their extension make the
 * object, and shares that object between callers. On the main thread a load goes straight through
 * the table of loaded assets. An asynchronous one queues by priority, reads or makes what it can
 * on a pool thread, and returns to the main thread, where the same sharing code takes over. The
 * tables of loaded assets and of requests have no lock, so only the main thread may touch them;
 * the queue has its own.
 */
#include "engine/assets/AssetLibrary.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Application.h"

namespace Engine {

namespace {

std::string_view LastPart(std::string_view path) {
    return path.substr(path.rfind('/') + 1);
}

/// Hands waiting loads to the thread pool, the highest priority first.
class LoadQueue {
public:
    static void Add(int priority, std::function<void()> load) {
        {
            const std::scoped_lock lock(Shared().mutex_);
            Shared().loads_.emplace(priority, std::move(load));
        }
        // A task isn't tied to the load that was added with it: it takes the most urgent one
        // waiting when it starts. There are as many tasks as loads, and a task that finds the
        // queue emptied by a reset does nothing.
        ThreadPool::Run([] {
            if (const auto next = Shared().Take())
                next();
        });
    }

private:
    static LoadQueue& Shared() {
        // Never destroyed, so pool threads can still use it while the program ends.
        static LoadQueue& queue = *new LoadQueue;
        static const bool reset = (Application::OnReset([] {
                                       // Taking loads out one by one destroys them outside the
                                       // lock.
                                       while (Shared().Take()) {
                                       }
                                   }),
                                   true);
        (void)reset;
        return queue;
    }

    std::function<void()> Take() {
        const std::scoped_lock lock(mutex_);
        if (loads_.empty())
            return nullptr;
        // The map sorts from high to low and keeps equal priorities in the order they were added.
        return std::move(loads_.extract(loads_.begin()).mapped());
    }

    std::mutex mutex_;
    std::multimap<int, std::function<void()>, std::greater<>> loads_;
};

}  // namespace

struct AssetLibrary::Kind {
    std::string extension;
    AssetLoader loader;
    LoadOn thread;
};

std::optional<std::string> AssetFile::ReadBeside(std::string_view name) const {
    // Without a slash rfind gives npos, and adding 1 makes that 0: the folder part is then empty.
    return library.Read(file.substr(0, file.rfind('/') + 1) + std::string(name));
}

std::vector<std::unique_ptr<AssetLibrary::Kind>>& AssetLibrary::Kinds() {
    static auto& kinds = *new std::vector<std::unique_ptr<Kind>>;  // Static objects use it.
    return kinds;
}

bool AssetLibrary::RegisterKind(std::string extension, AssetLoader loader, LoadOn thread) {
    // Held by pointer because libraries keep the address of a kind, which must survive growth of
    // the list.
    Kinds().push_back(
        std::make_unique<Kind>(Kind{std::move(extension), std::move(loader), thread}));
    return true;
}

// The longest matching extension wins, so ".atlas.json" would beat ".json"; between equal ones the
// first registered stays.
const AssetLibrary::Kind* AssetLibrary::KindOf(std::string_view file) {
    const Kind* best = nullptr;
    for (const auto& kind : Kinds())
        if (file.ends_with(kind->extension) &&
            (!best || kind->extension.size() > best->extension.size()))
            best = kind.get();
    return best;
}

std::string AssetLibrary::WithoutExtension(std::string_view file) {
    const Kind* kind = KindOf(file);
    return std::string(file.substr(0, file.size() - (kind ? kind->extension.size() : 0)));
}

void AssetLibrary::AddFile(std::string file, std::string path) {
    // A file whose kind isn't registered by now is left out for good. Several files may share a
    // path, and loads try them in the order of adding.
    if (const Kind* kind = KindOf(file))
        files_[std::move(path)].push_back({std::move(file), kind});
}

AssetLibrary::~AssetLibrary() = default;

// Gives back the hold that MakeShared took on each link.
AssetLibrary::Loaded::~Loaded() {
    for (ObjectLink* link : links)
        link->RemoveHolder();
}

// The whole path is tried first, so a name that contains '#' itself is still found. Otherwise
// "icons#star" means the part "star" of "icons". The result points into `path`, which has to
// outlive it.
AssetLibrary::Place AssetLibrary::Find(std::string_view path) const {
    if (const auto found = files_.find(path); found != files_.end())
        return {&found->second, path, {}};
    const size_t mark = path.rfind('#');
    if (mark == path.npos)
        return {};
    const auto found = files_.find(path.substr(0, mark));
    if (found == files_.end())
        return {};
    return {&found->second, path.substr(0, mark), path.substr(mark + 1)};
}

Ref<Asset> AssetLibrary::FindLoaded(std::string_view path, const WantedType& wanted) const {
    const auto found = loaded_.find(path);
    if (found == loaded_.end())
        return nullptr;
    // A link outlasts its object and then holds null. One path can have several objects, of
    // different types.
    for (const ObjectLink* link : found->second.links) {
        Object* object = link->object;
        if (object && wanted.fits(*object))
            return static_cast<Asset*>(object);
    }
    return nullptr;
}

Ref<Asset> AssetLibrary::Load(std::string_view path, const WantedType& wanted) {
    const Place place = Find(path);
    if (!place.files)
        return nullptr;
    // Other threads stay away from the shared tables: they get an object of their own, which is
    // not remembered, so a second call makes another.
    if (!MainThread::IsCurrent()) {
        for (const File& file : *place.files)
            if (Ref<Asset> asset = MakeAsset(place, file, wanted))
                return asset;
        return nullptr;
    }
    return MakeShared(path, place, wanted, {});
}

Ref<Asset> AssetLibrary::MakeShared(std::string_view path, const Place& place,
                                    const WantedType& wanted, std::vector<Prepared> prepared) {
    if (closed_)
        return nullptr;
    if (Ref<Asset> asset = FindLoaded(path, wanted))
        return asset;
    // This reference is used again after the loaders have run. They may load other assets and add
    // entries, so the table must not move its elements.
    Loaded& loaded = loaded_[std::string(path)];
    // A failure is remembered for each type, so asking again neither reads the file nor logs the
    // error a second time.
    if (std::ranges::count(loaded.refused, std::type_index(wanted.type)))
        return nullptr;
    // Still being made further up the call stack: its loader has, directly or through others,
    // asked for it again.
    if (std::ranges::count(loaded.loading, std::type_index(wanted.type))) {
        Log::Error(fmt::format("{}: refers to itself", Describe(place.files->front().name)));
        return nullptr;
    }

    Ref<Asset> asset;
    // By type: a sprite is made of the texture of the same path.
    loaded.loading.push_back(wanted.type);
    for (const File& file : *place.files) {
        // Matched by address, so no file may be added to this path between Prepare and here.
        const auto ready = std::ranges::find(prepared, &file, &Prepared::file);
        if (ready == prepared.end())
            asset = MakeAsset(place, file, wanted);
        else if (file.kind->thread == LoadOn::AnyThread)
            asset = ready->asset;
        else
            asset = MakeAsset(place, file, wanted, std::move(ready->bytes));
        if (asset)
            break;
    }
    loaded.loading.pop_back();
    if (!asset) {
        loaded.refused.push_back(wanted.type);
        return nullptr;
    }
    // Links of destroyed objects are dropped when a new one joins, and each must give back its
    // holder.
    std::erase_if(loaded.links, [](ObjectLink* link) {
        const bool gone = !link->object;
        if (gone)
            link->RemoveHolder();
        return gone;
    });
    asset.Link()->AddHolder();
    loaded.links.push_back(asset.Link());
    return asset;
}

Ref<Asset> AssetLibrary::MakeAsset(const Place& place, const File& file, const WantedType& wanted,
                                   std::optional<std::string> bytes) {
    try {
        // Thrown inside the try block, so it ends as an error line and null, like any failure of a
        // loader.
        if (file.kind->thread == LoadOn::MainThread && !MainThread::IsCurrent())
            throw ArgumentError("only the main thread can load this kind of file");
        if (!bytes)
            bytes = Read(file.name);
        if (!bytes)
            throw IoError("can't be read");
        Ref<Asset> asset =
            file.kind->loader({*this, file.name, std::string(place.path), std::string(place.part),
                               std::move(*bytes), wanted.type});
        // An object of the wrong type is no error; the caller goes on to the next file.
        if (!asset || !wanted.fits(*asset))
            return nullptr;
        // A name that the loader has set stays. Otherwise "ui/star" is named "star", and a part
        // gets the part's name.
        if (asset->Name().empty())
            asset->SetName(std::string(place.part.empty() ? LastPart(place.path) : place.part));
        return asset;
    } catch (const std::exception& fault) {
        Log::Error(fmt::format("{}: {}", Describe(file.name), fault.what()));
        return nullptr;
    }
}

// --- Asynchronous loads ---

void AssetLibrary::LoadLater(std::string_view path, const WantedType& wanted, int priority,
                             Report report) {
    const Place place = Find(path);
    // Nothing to wait for: the report comes before this function returns, with null when the path
    // is unknown.
    if (!place.files || FindLoaded(path, wanted)) {
        report(FindLoaded(path, wanted));
        return;
    }
    // A second request for the same path and type joins the first, and its own priority has no
    // effect.
    for (const auto& request : requests_) {
        if (request->path == path && request->wanted.type == wanted.type) {
            request->reports.push_back(std::move(report));
            return;
        }
    }
    const auto request = std::make_shared<Request>(Request{std::string(path), wanted, {}});
    request->reports.push_back(std::move(report));
    requests_.push_back(request);
    const AsyncSource<bool> work;
    // Holding `self` keeps the library alive until Finish has run; this needs a library owned by a
    // shared_ptr.
    LoadQueue::Add(priority, [self = shared_from_this(), request, work] {
        auto prepared = std::make_shared<std::vector<Prepared>>(
            self->Prepare(self->Find(request->path), request->wanted));
        work.OnMainThread([self, request, work, prepared] {
            self->Finish(request, std::move(*prepared));
            work.Finish(true);
        });
    });
}

std::vector<AssetLibrary::Prepared> AssetLibrary::Prepare(const Place& place,
                                                          const WantedType& wanted) {
    std::vector<Prepared> prepared;
    for (const File& file : *place.files) {
        if (file.kind->thread == LoadOn::AnyThread) {
            // An attempt that failed is kept too, with a null asset, so that MakeShared doesn't
            // repeat it and log the error twice.
            prepared.push_back({&file, {}, MakeAsset(place, file, wanted)});
            if (prepared.back().asset)
                break;
        } else if (auto bytes = Read(file.name)) {
            // Only the bytes are read here; the loader runs later, on the main thread. A file that
            // can't be read gets no entry, so MakeShared tries it again and logs the failure.
            prepared.push_back({&file, std::move(*bytes), {}});
        }
    }
    return prepared;
}

void AssetLibrary::Finish(const std::shared_ptr<Request>& request, std::vector<Prepared> prepared) {
    // Removed first, so that no later request can join a list whose reports are about to be
    // called.
    std::erase(requests_, request);
    // Goes through the sharing code because a direct load may have made the asset meanwhile; that
    // one is then used and the prepared one dropped.
    const Ref<Asset> asset =
        MakeShared(request->path, Find(request->path), request->wanted, std::move(prepared));
    const auto reportAll = [asset, request] {
        for (const Report& report : request->reports)
            report(asset);
    };
    if (asset)
        asset->WhenReady(reportAll);
    else
        reportAll();
}

void AssetLibrary::Close() {
    // Loads still under way meet this flag in MakeShared and report null.
    closed_ = true;
    for (const auto& [path, loaded] : loaded_)
        for (const ObjectLink* link : loaded.links)
            Destroy(link->object);
    // Comes last, because the links are the way to the objects destroyed above.
    loaded_.clear();
}

}  // namespace Engine
