#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Vector2.h"

namespace Engine {
class Material;
}

namespace Corvane {

/// Where a resource comes from. Raw files hold textures only.
enum class ResourceSourceType {
    BuiltInResource = 0,
    StreamingAssetsFile = 1,         // packaged with the program
    StreamingAssetsAssetBundle = 2,  // packaged with the program
    DownloadableFile = 3,            // fetched from the server unless it is there already
    DownloadableAssetBundle = 4,     // fetched from the server unless it is there already
    LocalFile = 5,                   // in the user's folder
    LocalAssetBundle = 6             // in the user's folder
};

/// A request record. What it holds wins over the arguments of the call. It belongs to one request,
/// which writes into it: make a new one for the next. Empty texts count as unset.
struct LodResourceLoadParams {
    virtual ~LodResourceLoadParams() = default;

    std::string Name;  // relative, with "/", without level and extension: "Planets/Earth"
    std::optional<int> Lod;
    std::optional<ResourceSourceType> SourceType;
};

struct LodSimpleResourceLoadParams : LodResourceLoadParams {
    /// Replaces the path or address made of the name. No lower level is tried then.
    std::string CustomFullName;
};

struct LodMeshLoadParams : LodSimpleResourceLoadParams {};
struct LodSceneObjectLoadParams : LodSimpleResourceLoadParams {};

struct LodTextureLoadParams : LodSimpleResourceLoadParams {
    std::string TextureFormat;  // extension of raw files, without its dot
};

struct LodMaterialTextureLoadParams : LodTextureLoadParams {
    std::optional<Engine::Vector2> TextureOffset;
    std::optional<Engine::Vector2> TextureScale;
};

struct LodMaterialLoadParams : LodResourceLoadParams {
    std::string ShaderName;
    Engine::Ref<Engine::Material> MaterialToFill;  // in place of a new one of the shader
    std::string TextureFormat;                     // carried for callers; the loader ignores it
    /// By slot: "Main", "Night" …
    std::map<std::string, std::shared_ptr<LodMaterialTextureLoadParams>>
        MaterialTextureNameToParams;
    std::optional<std::vector<std::string>> MaterialTextureNames;  // unset: all slots
};

}  // namespace Corvane
