// Files that become textures, sprites, meshes and materials. README.md shows their formats.

#include <fmt/format.h>

#include "engine/assets/Resources.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/ValueFields.h"
#include "engine/render/ImageCodec.h"
#include "engine/render/Material.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture2D.h"

namespace Engine {

namespace {

// "walls/brick.png" gives "brick". Only the last extension goes: "brick.material.json" gives
// "brick.material". Without a slash rfind returns npos, and adding 1 wraps to 0, which keeps the
// whole name.
std::string FileName(const AssetFile& file) {
    const std::string name = file.file.substr(file.file.rfind('/') + 1);
    return name.substr(0, name.rfind('.'));
}

// --- Textures ---

struct ImportSettings {
    // These defaults hold when there is no settings file. ReadSettings repeats them for single
    // missing keys, so both places have to change together.
    WrapMode wrap = WrapMode::Repeat;
    FilterMode filter = FilterMode::Trilinear;
    bool mips = true;
    int anisotropy = 1;
};

// A missing key gives the fallback, but an unknown name throws and lists the accepted ones, so a
// typing error doesn't pass for a default.
template <class E>
E ReadEnum(const Json& json, const char* name, E missing) {
    if (!json.contains(name))
        return missing;
    const auto value = EnumValue<E>(json[name].get<std::string>());
    if (!value)
        throw FormatError(fmt::format("{}: expected one of {}, got {}", name, EnumNameList<E>(),
                                      json[name].dump()));
    return *value;
}

ImportSettings ReadSettings(const AssetFile& file) {
    // The picture's own settings file goes first, and the folder's "_import.json" is read only
    // when there is none. They aren't merged: a key that the own file leaves out gets the default,
    // not the folder's value.
    auto text = file.ReadBeside(FileName(file) + ".import.json");
    if (!text)
        text = file.ReadBeside("_import.json");
    if (!text)
        return {};
    const Json json = Json::parse(*text);
    return {ReadEnum(json, "wrap", WrapMode::Repeat),
            ReadEnum(json, "filter", FilterMode::Trilinear), json.value("mips", true),
            json.value("anisotropy", 1)};
}

// Asks the library for the texture under the same path instead of decoding the picture here.
// Without a part the sprite covers the whole picture; with one, its rectangle comes from
// "brick.sprites.json" for "brick.png". An unknown part, or one without that file, gives null.
Ref<Asset> MakeSprite(const AssetFile& file) {
    const Ref<Texture2D> texture = file.library.Load<Texture2D>(file.path);
    if (!texture)
        return nullptr;
    if (file.part.empty())
        return Make<Sprite>(texture, Rect{0, 0, static_cast<float>(texture->Width()),
                                          static_cast<float>(texture->Height())});
    const auto text = file.ReadBeside(FileName(file) + ".sprites.json");
    const Json json = text ? Json::parse(*text) : Json::object();
    if (!json.contains(file.part))
        return nullptr;
    Rect rect;
    ReadValue(rect, json[file.part]);
    return Make<Sprite>(texture, rect);
}

Ref<Asset> LoadTexture(const AssetFile& file) {
    // Sprites are sorted out first because only they may name a part of a picture; a texture that
    // is asked for with a part gives null.
    if (file.wanted == typeid(Sprite))
        return MakeSprite(file);
    if (!file.part.empty())
        return nullptr;
    const ImportSettings settings = ReadSettings(file);
    // The size of 1 by 1 is only a start; the decoded picture is taken over once the settings are
    // in place.
    const auto texture = Make<Texture2D>(1, 1, TextureFormat::RGBA32, settings.mips);
    texture->SetWrap(settings.wrap);
    texture->SetFilter(settings.filter);
    texture->SetAnisotropy(settings.anisotropy);
    texture->TakeImage(ImageCodec::Decode(file.bytes));
    return texture;
}

// --- Meshes ---

Ref<Asset> LoadMesh(const AssetFile& file) {
    // Meshes have no parts, so a path that names one finds nothing.
    return file.part.empty() ? MeshFile::Read(file.bytes) : nullptr;
}

// --- Materials ---

void ReadTexture(Material& material, const std::string& name, const Json& value,
                 const AssetFile& file) {
    // A JSON null clears the texture. A path with "./" in front is looked up in the material's own
    // library without these two characters; any other goes through Resources. A texture that isn't
    // found throws, which costs the material only this property.
    if (value.is_null())
        return material.SetTexture(name, nullptr);
    const auto path = value.get<std::string>();
    const Ref<Texture> texture = path.starts_with("./") ? file.library.Load<Texture>(path.substr(2))
                                                        : Resources::Load<Texture>(path);
    if (!texture)
        throw FormatError(fmt::format("{}: there is no texture \"{}\"", name, path));
    material.SetTexture(name, texture);
}

void ReadProperty(Material& material, const std::string& name, const Json& value,
                  const AssetFile& file) {
    // "_MainTex_ST": scale x, y and offset x, y of a texture
    if (name.ends_with("_ST") && material.HasProperty(name.substr(0, name.size() - 3))) {
        Vector4 scaleOffset;
        ReadValue(scaleOffset, value);
        const std::string texture = name.substr(0, name.size() - 3);
        material.SetTextureScale(texture, {scaleOffset.x, scaleOffset.y});
        material.SetTextureOffset(texture, {scaleOffset.z, scaleOffset.w});
        return;
    }
    const Shader& shader = *material.GetShader();
    const int place = shader.FindProperty(name);
    if (place < 0)
        throw FormatError(fmt::format("the shader {} has no property {}", shader.Name(), name));
    // The shader's declaration decides how the value is read, not the look of the JSON; a value of
    // the wrong kind throws.
    switch (shader.Properties()[place].type) {
        case PropertyType::Float:
            return material.SetFloat(name, value.get<float>());
        case PropertyType::Int:
            return material.SetInt(name, value.get<int>());
        case PropertyType::Color: {
            Color color;
            ReadValue(color, value);
            return material.SetColor(name, color);
        }
        case PropertyType::Vector: {
            Vector4 vector;
            ReadValue(vector, value);
            return material.SetVector(name, vector);
        }
        case PropertyType::Matrix: {
            Matrix4x4 matrix;
            ReadValue(matrix, value);
            return material.SetMatrix(name, matrix);
        }
        // The types that are left are taken as textures.
        default:
            ReadTexture(material, name, value, file);
    }
}

// The shader comes first, since ReadProperty looks up each name and type in it. Broken JSON or a
// missing or unknown shader fails the whole file.
Ref<Asset> LoadMaterial(const AssetFile& file) {
    if (!file.part.empty())
        return nullptr;
    const Json json = Json::parse(file.bytes);
    const auto shaderName = json.at("shader").get<std::string>();
    Shader* shader = Shader::Find(shaderName);
    if (!shader)
        throw FormatError(fmt::format("there is no shader \"{}\"", shaderName));
    const auto material = Make<Material>(shader);
    material->SetName("");  // The file's name will do.
    material->SetShared(true);
    material->SetRenderQueue(json.value("queue", -1));
    material->SetKeywords(json.value("keywords", std::vector<std::string>()));
    for (const auto& [name, value] : json.items()) {
        // These keys are already read; each other key has to be a property of the shader.
        if (name == "shader" || name == "queue" || name == "keywords")
            continue;
        // Caught for each property, so one bad value is logged with the file's name and the rest
        // of the material still loads.
        try {
            ReadProperty(*material, name, value, file);
        } catch (const std::exception& error) {
            Log::Error(fmt::format("{}: {}", file.library.Describe(file.file), error.what()));
        }
    }
    return material;
}

// Initialising this constant registers the loaders; its value is never read. Sprites have no kind
// of their own, because they come from the picture files through LoadTexture.
[[maybe_unused]] const bool Registered = [] {
    for (const char* extension : {".png", ".jpg", ".jpeg", ".webp"})
        Resources::RegisterKind(extension, LoadTexture);
    Resources::RegisterKind(".mesh", LoadMesh);
    Resources::RegisterKind(".material.json", LoadMaterial, LoadOn::MainThread);
    return true;
}();

}  // namespace

}  // namespace Engine
