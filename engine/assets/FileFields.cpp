/*
 * Makes data assets from ".asset.json" files and finds the assets that fields name by path. The
 * loader looks up the class that the JSON names, makes an object of it and lets FileFields read
 * the same JSON into that object. It is registered for the main thread, since reading a field can
 * load further assets through Find.
 */
#include "engine/assets/FileFields.h"

#include <fmt/format.h>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace Engine {

namespace {

Ref<Asset> LoadData(const AssetFile& file) {
    if (!file.part.empty())
        return nullptr;
    const Json json = ParseJson(file.bytes);
    const std::string name = FieldValues::ClassName(json);
    const ClassInfo* info = Classes::Find(name);
    if (!info || info->Kind() != ClassKind::DataAsset)
        throw FormatError(fmt::format("expected the class of a data asset, got \"{}\"", name));
    const Ref<Object> object(info->Make());
    FileFields(file.library, file.library.Describe(file.file))
        .ReadFields(object.Get(), *info, json);
    return object.As<Asset>();
}

const bool registered = Resources::RegisterKind(".asset.json", LoadData, LoadOn::MainThread);

}  // namespace

FileFields::FileFields(AssetLibrary& library, std::string file)
    : library_(library), file_(std::move(file)) {}

Ref<Object> FileFields::Find(const std::string& text, const WantedType& wanted) {
    // "./Sun" loads "Sun" from the file's own library, while plain "Sun" comes from the built-in
    // resources whichever library holds the file.
    const Ref<Asset> asset = text.starts_with("./") ? library_.Load(text.substr(2), wanted)
                                                    : Resources::Library().Load(text, wanted);
    if (!asset)
        throw FormatError(fmt::format("no {} \"{}\"", Classes::NameOf(wanted.type), text));
    return asset;
}

void FileFields::Report(const std::string& place, const std::string& fault) {
    std::string line = file_;
    // An empty part drops out together with its colon: without a node the line is "FILE: FIELD:
    // FAULT".
    for (const std::string& part : {where_, place, fault})
        if (!part.empty())
            line += ": " + part;
    Log::Error(line);
}

}  // namespace Engine
