#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

struct zip;

namespace Engine {

/// A zip archive to read from. Names in it are only compared, never used as paths. Any thread.
class ZipArchive {
public:
    /// Both throw an IoError when it is no archive or damaged.
    explicit ZipArchive(const std::filesystem::path& file);
    explicit ZipArchive(std::string bytes);

    /// "folder/name.txt", in the archive's order; folders are left out.
    const std::vector<std::string>& Names() const { return names_; }
    bool Contains(const std::string& name) const;
    /// None when there is no such entry. Throws an IoError when it is damaged.
    std::optional<std::string> Read(const std::string& name) const;

    /// The bytes of an archive with these entries; the same entries always give the same bytes.
    /// Pictures are better left as they are: packing them again saves nothing.
    static std::string Pack(const std::map<std::string, std::string>& entries,
                            bool compressed = true);

private:
    struct Close {
        void operator()(zip* archive) const;
    };
    void ListNames();

    mutable std::mutex mutex_;
    std::string bytes_;
    std::unique_ptr<zip, Close> archive_;
    uint64_t size_ = 0;
    std::vector<std::string> names_;
};

}  // namespace Engine
