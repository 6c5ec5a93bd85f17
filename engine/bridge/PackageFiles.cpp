#include "engine/bridge/PackageFiles.h"

#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"

namespace Engine::Android {

bool PackageFiles::Exists(const std::string& path) {
    constexpr std::string_view Scheme = "jar:file:";
    const size_t mark = path.find("!/");
    if (!path.starts_with(Scheme) || mark == path.npos)
        return false;
    std::string archive = path.substr(Scheme.size(), mark - Scheme.size());
    if (archive.starts_with("//"))
        archive.erase(0, 2);
    try {
        return ZipArchive(std::filesystem::path(archive)).Contains(path.substr(mark + 2));
    } catch (const IoError&) {
        return false;
    }
}

}  // namespace Engine::Android
