#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// Whole files as bytes. Any thread.
namespace Engine::Files {

/// Throws an IoError that names the file and the reason.
std::string Read(const std::filesystem::path& path);
/// None when the file is missing or can't be read.
std::optional<std::string> TryRead(const std::filesystem::path& path);

/// Puts the new content in place in one step: whatever happens, the file holds either all of the
/// old or all of the new. Makes missing folders. Throws an IoError. Every state file is written
/// with it.
void WriteAtomically(const std::filesystem::path& path, std::string_view bytes);

/// The same with the content of another file, of any size.
void CopyAtomically(const std::filesystem::path& source, const std::filesystem::path& target);

/// A name of its own beside the file, for what isn't whole yet.
std::filesystem::path UnfinishedName(const std::filesystem::path& path);
/// Removes what has such a name and whose program has ended, or that is older than a day.
void RemoveUnfinished(const std::filesystem::path& folder);

/// Keeps other programs, which ask for a lock on the same file, waiting until it goes. Where the
/// file can't be made, nobody waits.
class Lock {
public:
    explicit Lock(const std::filesystem::path& path);
    ~Lock();
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

private:
    int file_;
};

}  // namespace Engine::Files
