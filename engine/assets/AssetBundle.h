#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/AssetLibrary.h"

namespace Engine {

/// Assets packed into one file, "….bundle": a zip archive whose entries have the same extensions as
/// built-in files. An asset's name is its entry's name without folder and extension. Main thread.
class AssetBundle : public Asset {
public:
    /// Both throw an IoError when it is no bundle or damaged.
    explicit AssetBundle(const std::filesystem::path& file);
    /// `name` is for messages.
    AssetBundle(std::string name, std::string bytes);
    ~AssetBundle() override;

    /// Null when missing or of another type.
    template <class T>
    Ref<T> LoadAsset(std::string_view name) {
        return library_->Load<T>(name);
    }
    /// The same with the work on other threads; done in a later frame. Higher priorities come
    /// first.
    template <class T>
    AsyncOperation<Ref<T>> LoadAssetAsync(std::string_view name, int priority = 0) {
        return library_->LoadAsync<T>(name, priority);
    }
    /// Destroys every object that was loaded from it. Nothing more can be loaded.
    void Unload();

    /// The bytes of a bundle with all files below a folder. The same files always give the same
    /// bytes. Throws an IoError.
    static std::string Pack(const std::filesystem::path& folder);

private:
    std::shared_ptr<AssetLibrary> library_;
};

}  // namespace Engine
