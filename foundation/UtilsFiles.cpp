#include <filesystem>
#include <system_error>

#include "foundation/Utils.h"

namespace fs = std::filesystem;

namespace Utils {

bool DeleteFileSafe(const std::string& path) {
    std::error_code error;
    fs::remove(path, error);
    return !error;
}

bool MoveFileSafe(const std::string& srcPath, const std::string& dstPath) {
    std::error_code error;
    if (const fs::path folder = fs::path(dstPath).parent_path(); !folder.empty())
        fs::create_directories(folder, error);
    fs::rename(srcPath, dstPath, error);
    if (error != std::errc::cross_device_link)
        return !error;
    const std::string beside = dstPath + ".new";
    if (fs::copy_file(srcPath, beside, fs::copy_options::overwrite_existing, error))
        fs::rename(beside, dstPath, error);
    if (error) {
        DeleteFileSafe(beside);
        return false;
    }
    DeleteFileSafe(srcPath);
    return true;
}

void SetNoBackupFlag(const std::string&) {}

}  // namespace Utils
