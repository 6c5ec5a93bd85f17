/*
 * Keeps files of several plain kinds as raw bytes, which are decoded only when a caller asks for
 * text.
 */
#include "engine/assets/TextAsset.h"

#include "engine/assets/AssetLibrary.h"
#include "engine/core/Text.h"

namespace Engine {

namespace {

Ref<Asset> LoadText(const AssetFile& file) {
    if (!file.part.empty())
        return nullptr;
    return Make<TextAsset>(file.bytes);
}

const bool registered = [] {
    // The longest fitting extension counts, so ".json" doesn't take files that end in
    // ".template.json".
    for (const char* extension : {".txt", ".json", ".strings", ".csv", ".bytes", ".bin"})
        AssetLibrary::RegisterKind(extension, LoadText);
    return true;
}();

}  // namespace

std::string TextAsset::Text() const {
    return Engine::Text::Decode(bytes_);
}

}  // namespace Engine
