/*
 * Backs a bundle with a zip archive and leaves finding, sharing and loading of assets to the
 * library base class. All entries are indexed when the bundle is opened, and an entry's bytes are
 * read only when a load asks for them. Packing goes the other way, from a folder to archive bytes.
 */
#include "engine/assets/AssetBundle.h"

#include <fmt/format.h>

#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace fs = std::filesystem;

namespace {

class ArchiveLibrary : public AssetLibrary {
public:
    template <class Source>
    ArchiveLibrary(std::string name, Source&& source)
        : name_(std::move(name)), archive_(std::forward<Source>(source)) {
        // Folders are dropped, so entries of the same name in different folders become candidates
        // for one asset. Entries of no registered kind are skipped.
        for (const std::string& entry : archive_.Names())
            AddFile(entry, WithoutExtension(entry.substr(entry.rfind('/') + 1)));
    }

    std::optional<std::string> Read(const std::string& file) const override {
        return archive_.Read(file);
    }
    std::string Describe(const std::string& file) const override { return name_ + "/" + file; }

private:
    std::string name_;
    ZipArchive archive_;
};

}  // namespace

AssetBundle::AssetBundle(const fs::path& file)
    : library_(std::make_shared<ArchiveLibrary>(file.filename().string(), file)) {
    SetName(file.stem().string());
}

AssetBundle::AssetBundle(std::string name, std::string bytes)
    : library_(std::make_shared<ArchiveLibrary>(name, std::move(bytes))) {
    SetName(std::move(name));
}

// A load still running shares the library and keeps it alive past this point.
AssetBundle::~AssetBundle() = default;

void AssetBundle::Unload() {
    library_->Close();
}

std::string AssetBundle::Pack(const fs::path& folder) {
    // Sorted by name, so the order in which the system lists the folder doesn't reach the bytes.
    std::map<std::string, std::string> entries;
    std::error_code error;
    for (fs::recursive_directory_iterator file(folder, error), end; !error && file != end;
         file.increment(error))
        if (file->is_regular_file(error))
            entries[file->path().lexically_relative(folder).generic_string()] =
                Files::Read(file->path());
    // An error also ends the loop above, so it has to be told apart from a normal end here.
    if (error)
        throw IoError(fmt::format("{}: {}", folder.string(), error.message()));
    if (entries.empty())
        throw IoError(fmt::format("{}: no files to pack", folder.string()));
    return ZipArchive::Pack(entries);
}

}  // namespace Engine
