#include <fmt/format.h>
#include <fnmatch.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <filesystem>
#include <system_error>

#include "engine/assets/UrlLoad.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"

namespace fs = std::filesystem;

namespace Utils {

namespace {

/// None when the operation throws, whatever the reason is.
template <class Operation>
auto Safely(const Operation& operation) -> std::optional<decltype(operation())> {
    try {
        return operation();
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

/// Our wildcards know only * and ?.
std::string AsPattern(const std::string& wildcard) {
    std::string pattern;
    for (const char letter : wildcard) {
        if (letter == '[' || letter == '\\')
            pattern += '\\';
        pattern += letter;
    }
    return pattern;
}

/// By name, so that two machines give one order.
std::vector<fs::directory_entry> Entries(const fs::path& folder) {
    std::error_code error;
    fs::directory_iterator iterator(folder, error);
    if (error)
        throw Engine::IoError(
            fmt::format("{}: can't be listed: {}", folder.string(), error.message()));
    std::vector<fs::directory_entry> entries(iterator, {});
    std::sort(entries.begin(), entries.end());
    return entries;
}

void AddFiles(const fs::path& folder, const std::string& pattern, std::vector<std::string>& files) {
    const auto entries = Entries(folder);
    for (const fs::directory_entry& entry : entries) {
        const std::string name = entry.path().filename().string();
        if (!entry.is_directory() && fnmatch(pattern.c_str(), name.c_str(), 0) == 0)
            files.push_back(entry.path().string());
    }
    for (const fs::directory_entry& entry : entries) {
        if (entry.is_directory() && !entry.is_symlink())
            AddFiles(entry.path(), pattern, files);
    }
}

bool MoveAcrossFileSystems(const fs::path& source, const fs::path& destination) {
    std::error_code error;
    fs::path beside = destination;
    beside += ".new";
    if (fs::copy_file(source, beside, fs::copy_options::overwrite_existing, error))
        fs::rename(beside, destination, error);
    if (error) {
        DeleteFileSafe(beside);
        return false;
    }
    DeleteFileSafe(source);
    return true;
}

}  // namespace

std::optional<std::string> LoadTextFromStreamingAssets(const std::string& path) {
    const auto bytes = LoadBinaryFromStreamingAssets(path);
    return bytes ? std::optional(Engine::Text::Decode(*bytes)) : std::nullopt;
}

std::optional<std::string> LoadBinaryFromStreamingAssets(const std::string& path) {
    if (path.find("://") == path.npos && !IsFilePath(path))
        return ReadAllBytesSafe(path);
    const Engine::UrlLoad load = Engine::UrlLoad::OpenAndWait(path);
    return load.Error().empty() ? std::optional(load.Bytes()) : std::nullopt;
}

void CopyFileFromStreamingAssets(const std::string& sourceFilePath,
                                 const std::string& destFilePath) {
    const auto bytes = LoadBinaryFromStreamingAssets(sourceFilePath);
    if (!bytes)
        throw Engine::ArgumentError("CopyFileFromStreamingAssets: can't load " + sourceFilePath);
    WriteAllBytes(destFilePath, *bytes);
}

bool IsFileExists(const std::string& path) {
    if (path.starts_with("jar:file:"))
        return Engine::Bridge::Current().PackageFiles().Exists(path);
    std::error_code error;
    const fs::file_status status = fs::status(path, error);
    return fs::exists(status) && !fs::is_directory(status);
}

std::optional<bool> IsFileExists(const std::string& path,
                                 const std::function<void()>& falseAction) {
    if (IsFilePath(path))
        return std::nullopt;
    if (IsFileExists(path))
        return true;
    falseAction();
    return false;
}

bool IsFilePath(std::string_view path) {
    return path.starts_with("file:") || path.starts_with("jar:file:");
}

std::string AddFileScheme(const std::string& path) {
    return IsFilePath(path) ? path : "file://" + path;
}

std::string AddAssetBundlePrefix(const std::string& path) {
    return AddFileScheme(path);
}

std::string ChangeExtension(const std::string& path, const std::string& extension) {
    if (path.empty() || extension.empty())
        return path;
    const size_t name = path.rfind('/') + 1;  // 0 when there is no slash.
    const size_t dot = path.rfind('.');
    const bool hasExtension = dot != path.npos && dot >= name;
    return path.substr(0, hasExtension ? dot : path.npos) + (extension[0] == '.' ? "" : ".") +
           extension;
}

std::string GetParentDirectory(const std::string& path, int parentCount) {
    fs::path folder = path;
    for (int i = 0; i < parentCount && !folder.empty(); ++i)
        folder = folder.has_relative_path() ? folder.parent_path() : "";
    return folder.string();
}

std::string ReadAllText(const std::string& path, const char* encoding) {
    const std::string bytes = Engine::Files::Read(path);
    if (!encoding)
        return Engine::Text::Decode(bytes);
    const icu::UnicodeString decoded(bytes.data(), static_cast<int32_t>(bytes.size()), encoding);
    if (decoded.isBogus())
        throw Engine::ArgumentError(fmt::format("{}: unknown encoding \"{}\"", path, encoding));
    std::string text;
    return decoded.toUTF8String(text);
}

std::string ReadAllBytes(const std::string& path) {
    return Engine::Files::Read(path);
}

void WriteAllText(const std::string& path, std::string_view contents) {
    Engine::Files::WriteAtomically(path, contents);
}

void WriteAllBytes(const std::string& path, std::string_view bytes) {
    Engine::Files::WriteAtomically(path, bytes);
}

std::optional<std::string> ReadAllTextSafe(const std::string& path, const char* encoding) {
    return Safely([&] { return ReadAllText(path, encoding); });
}

std::optional<std::string> ReadAllBytesSafe(const std::string& path) {
    return Safely([&] { return ReadAllBytes(path); });
}

bool WriteAllTextSafe(const std::string& path, std::string_view contents) {
    return WriteAllBytesSafe(path, contents);
}

bool WriteAllBytesSafe(const std::string& path, std::string_view bytes) {
    return Safely([&] { return WriteAllBytes(path, bytes), true; }).has_value();
}

bool DeleteFileSafe(const std::string& path) {
    std::error_code error;
    if (!fs::is_directory(fs::symlink_status(path, error)))
        fs::remove(path, error);
    return !error || error == std::errc::no_such_file_or_directory;
}

bool MoveFileSafe(const std::string& srcPath, const std::string& dstPath) {
    std::error_code error;
    if (!fs::is_regular_file(srcPath, error) || fs::is_directory(dstPath, error))
        return false;
    if (const fs::path folder = fs::path(dstPath).parent_path(); !folder.empty())
        fs::create_directories(folder, error);
    fs::rename(srcPath, dstPath, error);
    return error == std::errc::cross_device_link ? MoveAcrossFileSystems(srcPath, dstPath) : !error;
}

std::vector<std::string> GetAllFiles(const std::string& targetDirectory,
                                     const std::string& pattern) {
    std::vector<std::string> files;
    AddFiles(targetDirectory, AsPattern(pattern), files);
    return files;
}

void DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName,
                   bool copySubDirs) {
    const auto entries = Entries(sourceDirName);
    std::error_code error;
    fs::create_directories(destDirName, error);
    for (const fs::directory_entry& entry : entries) {
        const fs::path target = fs::path(destDirName) / entry.path().filename();
        if (!entry.is_directory())
            fs::copy_file(entry.path(), target, fs::copy_options::overwrite_existing, error);
        else if (copySubDirs)
            DirectoryCopy(entry.path(), target, true);
        if (error)
            throw Engine::IoError(
                fmt::format("{}: can't be written: {}", target.string(), error.message()));
    }
}

void SetNoBackupFlag(const std::string&) {}

std::string GetSizeString(int64_t size) {
    constexpr std::array Names{"b", "kb", "mb", "gb", "tb"};
    size = std::max<int64_t>(size, 0);
    size_t unit = 0;
    while (unit < 4 && size >> (10 * unit) > 1024)
        ++unit;
    const float value = unit == 0 ? static_cast<float>(size)
                                  : static_cast<float>(size >> (10 * (unit - 1))) * (1 / 1024.0f);
    return Engine::Culture::Current().FormatNumber(value, "0.0") + " " + Names[unit];
}

}  // namespace Utils
