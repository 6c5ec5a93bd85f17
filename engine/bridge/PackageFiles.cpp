#include "engine/bridge/PackageFiles.h"

#include <zip.h>

namespace Engine::Android {

bool PackageFiles::Exists(const std::string& path) {
    constexpr std::string_view Scheme = "jar:file:";
    const size_t mark = path.rfind("!/");
    if (!path.starts_with(Scheme) || mark == path.npos)
        return false;
    std::string archive = path.substr(Scheme.size(), mark - Scheme.size());
    if (archive.starts_with("//"))
        archive.erase(0, 2);
    zip_t* zip = zip_open(archive.c_str(), ZIP_RDONLY, nullptr);
    if (!zip)
        return false;
    const bool exists = zip_name_locate(zip, path.c_str() + mark + 2, 0) >= 0;
    zip_discard(zip);
    return exists;
}

}  // namespace Engine::Android
