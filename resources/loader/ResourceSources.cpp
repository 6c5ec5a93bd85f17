/*
 * Fetches one resource from built-in assets, asset bundles or texture files, on disk or from a
 * server. LoadFromSource copies the request into an Order and picks the function for its source;
 * the Order then travels by value through the callbacks until its work is finished. Where no file
 * can be found or the request doesn't fit, the work is just marked completed without calling done,
 * so the caller must look at the returned work as well as wait for the callback.
 */
#include <filesystem>

#include "foundation/Utils.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/AssetBundleLoader.h"
#include "resources/loader/EngineResourcesLoader.h"
#include "resources/loader/LoadSteps.h"
#include "resources/loader/LodHandles.h"
#include "resources/loader/LodResourceLoader.h"
#include "resources/net/DownloadFile.h"
#include "resources/textures/TextureManager.h"

namespace Corvane::LoadSteps {

namespace {

using Helper = LodResourceLoaderHelper;
using Complete = std::function<void(const Engine::Ref<Engine::Asset>&)>;

/// What a source needs of a record, which goes on changing.
struct Order {
    ResourceKind kind;
    std::string name;
    std::optional<int> lod;
    ResourceSourceType source;
    // A path, or the address when the source is a download; empty means that one is built from the
    // name.
    std::string customFullName;
    Work work;
    Done done;

    std::string NameWithLod() const { return Helper::CombineNameWithLOD(name, lod); }

    /// Wraps the asset even when the load was cancelled: the handle then gives it back.
    Complete Completion() const {
        // Copies the Order, since the asset may arrive after the caller's own is gone. A null
        // asset finishes the work with a null handle.
        return [order = *this](const Engine::Ref<Engine::Asset>& asset) {
            Result handle;
            if (asset)
                handle = WithTypeOf(order.kind, [&]<class T>(std::type_identity<T>) -> Result {
                    return std::make_shared<LodSimpleResource<T>>(asset.As<T>(), order.name,
                                                                  order.lod, order.source);
                });
            Finish(order.work, handle, order.done);
        };
    }
};

void LoadBuiltIn(const Order& order) {
    const std::string path = order.customFullName.empty()
                                 ? Helper::GetBuiltInResourcePath(order.NameWithLod(), order.kind)
                                 : order.customFullName;
    WithTypeOf(order.kind, [&]<class T>(std::type_identity<T>) {
        EngineResourcesLoader::LoadAsync<T>(path, order.Completion());
    });
}

/// The asset in a bundle is named like the file.
void LoadFromBundle(const Order& order, const std::string& path) {
    // So dir/a.bundle must hold an asset called a.
    const std::string name = std::filesystem::path(path).stem();
    WithTypeOf(order.kind, [&]<class T>(std::type_identity<T>) {
        AssetBundleLoader::LoadAsset<T>(path, name, order.Completion());
    });
}

void LoadFromPackagedBundle(const Order& order) {
    LoadFromBundle(order, order.customFullName.empty() ? Helper::GetAssetBundleStreamingAssetsPath(
                                                             order.NameWithLod(), order.kind)
                                                       : order.customFullName);
}

void LoadFromLocalBundle(const Order& order) {
    std::string path = Helper::GetAssetBundleInPersistentDataPath(order.NameWithLod(), order.kind);
    if (!order.customFullName.empty()) {
        // The level goes before the extension: dir/a.x is cut to dir/a, joined with the level, and
        // then ends in .bundle whatever it had before.
        const auto bare = std::filesystem::path(order.customFullName).replace_extension();
        path = Helper::CombineNameWithLOD(bare, order.lod) + ".bundle";
    }
    if (Utils::IsFileExists(path))
        LoadFromBundle(order, path);
    else
        order.work->MarkCompleted();
}

/// Fetches a file, then loads it. The request's own address wins.
void Download(const Order& order, const std::string& address, const std::string& path,
              void (*load)(const Order& order, const std::string& path)) {
    using Network::DownloadFile::DownloadStatus;
    // The callback holds copies of all it needs, as this call may have returned by the time the
    // transfer ends. NotModified means that the stored file is still current, so it is loaded like
    // a fresh one.
    Network::DownloadFile::EnqueueLoadWithCheck(
        order.customFullName.empty() ? address : order.customFullName, path,
        [=](DownloadStatus status) {
            if (status == DownloadStatus::Complete || status == DownloadStatus::NotModified)
                load(order, path);
            else
                Finish(order.work, nullptr, order.done);
        });
}

void LoadFromDownloadedBundle(const Order& order) {
    // The path comes from the name and level even when a full name is set, because that one is the
    // address. A bundle already stored there is used without asking the server.
    const std::string path =
        Helper::GetAssetBundleInPersistentDataPath(order.NameWithLod(), order.kind);
    if (Utils::IsFileExists(path)) {
        LoadFromBundle(order, path);
        return;
    }
    const Helper& helper = LodResourceLoader::MainLoader().Helper;
    Download(order, helper.GetAssetBundleServerUri(order.NameWithLod(), "", order.kind), path,
             LoadFromBundle);
}

/// The level chooses the size that is read, not the file.
void LoadTextureFile(const Order& order, const std::string& path) {
    // The manager is asked by a name without extension; files outside the streaming assets also
    // get the file scheme.
    const std::string bare = std::filesystem::path(path).replace_extension();
    const std::string name =
        order.source == ResourceSourceType::StreamingAssetsFile ? bare : Utils::AddFileScheme(bare);
    // The level is present here because LoadFromFile turns away requests without one.
    const int size = Helper::LODToDesiredSize(*order.lod);
    TextureManager::GetTexture(name, size, [=](const Engine::Ref<Engine::Texture>& texture) {
        Result handle;
        if (texture)
            handle = std::make_shared<LodFileTexture>(texture, order.name, order.lod, order.source,
                                                      name, size);
        // A texture in use is delivered inside the call.
        Dispatcher::Add([=] { Finish(order.work, handle, order.done); });
    });
}

std::string TextureFileOf(const Order& order, const std::string& format) {
    const Helper& helper = LodResourceLoader::MainLoader().Helper;
    const std::string& own = order.customFullName;
    // A full name is joined to the streaming assets path; an absolute one would replace that path,
    // as joining with std::filesystem does.
    if (order.source == ResourceSourceType::StreamingAssetsFile)
        return own.empty()
                   ? helper.GetFileStreamingAssetsPath(order.name, format, order.kind)
                   : (std::filesystem::path(Utils::StreamingAssetBundlePath()) / own).string();
    // What a download calls its own is the address.
    if (order.source == ResourceSourceType::LocalFile && !own.empty())
        return own;
    return helper.GetFileInPersistentDataPath(order.name, format, order.kind);
}

void LoadFromFile(const Order& order, const std::string& format) {
    // Files serve textures alone, and the level is needed to choose the size.
    if (order.kind != ResourceKind::Texture || !order.lod) {
        order.work->MarkCompleted();
        return;
    }
    const std::string path = TextureFileOf(order, format);
    const Helper& helper = LodResourceLoader::MainLoader().Helper;
    // A file on disk ends the search. Only a downloadable one that is absent goes to the server;
    // other sources complete without a result.
    if (TextureManager::FileExists(path))
        LoadTextureFile(order, path);
    else if (order.source == ResourceSourceType::DownloadableFile)
        Download(order, helper.GetFileServerUri(order.name, format, "", order.kind), path,
                 LoadTextureFile);
    else
        order.work->MarkCompleted();
}

}  // namespace

Work LoadFromSource(ResourceKind kind, const SimpleParams& parameters, const Done& done) {
    // Reading the source type throws std::bad_optional_access when the request has none.
    const Order order{kind,
                      parameters->Name,
                      parameters->Lod,
                      parameters->SourceType.value(),
                      parameters->CustomFullName,
                      CreateLoadWork(kind),
                      done};
    switch (order.source) {
        case ResourceSourceType::BuiltInResource:
            LoadBuiltIn(order);
            break;
        case ResourceSourceType::StreamingAssetsAssetBundle:
            LoadFromPackagedBundle(order);
            break;
        case ResourceSourceType::LocalAssetBundle:
            LoadFromLocalBundle(order);
            break;
        case ResourceSourceType::DownloadableAssetBundle:
            LoadFromDownloadedBundle(order);
            break;
        // The remaining sources are read as files. The format stays empty when the parameters
        // aren't LodTextureLoadParams.
        default: {
            const auto texture = std::dynamic_pointer_cast<LodTextureLoadParams>(parameters);
            LoadFromFile(order, texture ? texture->TextureFormat : "");
        }
    }
    return order.work;
}

}  // namespace Corvane::LoadSteps
