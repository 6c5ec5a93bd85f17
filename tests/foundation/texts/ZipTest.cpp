/*
 * Checks unpacking of zip and gzip files in temporary folders. The archives are built with libzip
 * and zlib directly, then extracted, and the files on disk are compared with what should be there.
 * The common thread is that a failed extraction throws an IoError and leaves the target as it was,
 * with no partial or temporary files.
 */
#include "foundation/texts/Zip.h"

#include <gtest/gtest.h>
#include <zip.h>
#include <zlib.h>

#include <set>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane;
using Engine::Files::Read;

namespace {

namespace fs = std::filesystem;

/// An archive with entries that hold their own names, not packed.
void WriteArchive(const fs::path& path, const std::vector<std::string>& names) {
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const std::string& name : names) {
        // A name that ends in a slash becomes a folder entry. Names must not be empty, since
        // back() needs a character.
        if (name.back() == '/') {
            zip_dir_add(archive, name.c_str(), 0);
            continue;
        }
        // The last argument 0 of zip_source_buffer leaves the memory with the caller. libzip reads
        // it only in zip_close, so the names must live and stay unchanged until then.
        const auto index = zip_file_add(archive, name.c_str(),
                                        zip_source_buffer(archive, name.data(), name.size(), 0), 0);
        // Stored entries appear byte for byte in the archive, which lets DamagedArchives find and
        // alter their content.
        zip_set_file_compression(archive, index, ZIP_CM_STORE, 0);
    }
    zip_close(archive);
}

std::set<std::string> FilesIn(const fs::path& folder) {
    std::set<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file())
            files.insert(entry.path().lexically_relative(folder));
    }
    return files;
}

}  // namespace

TEST(Zip, ExtractsWhatBelongsIntoTheFolder) {
    const TemporaryFolder folder;
    // Entries that would land outside the target are left out without an error, and so are
    // desktop.ini and c.ini.bak. "a/../d.txt" climbs only within the target, so it arrives as
    // d.txt.
    WriteArchive(folder / "a.zip",
                 {"a/", "a/b.txt", "desktop.ini", "c.ini.bak", "../out.txt", "/absolute.txt",
                  "a/../../out.txt", "a/../d.txt", "Überblick/火星.txt"});
    for (const char* name : {"out", "again/"}) {
        Zip::ExtractFiles(folder / "a.zip", folder / name);
        EXPECT_EQ(FilesIn(folder / name),
                  (std::set<std::string>{"a/b.txt", "d.txt", "Überblick/火星.txt"}));
    }
    EXPECT_EQ(Read(folder / "out/a/b.txt"), "a/b.txt");
    // "../out.txt" seen from the folder "out" would have landed here.
    EXPECT_FALSE(fs::exists(folder / "out.txt"));
    EXPECT_TRUE(Zip::TestArchive(folder / "a.zip"));
}

TEST(Zip, DamagedArchives) {
    const TemporaryFolder folder;
    WriteArchive(folder / "a.zip", {"first.txt", "second.txt"});
    std::string bytes = Read(folder / "a.zip");
    // The first hit is the name in the entry's header, the second its content. Flipping the lowest
    // bit turns "s" into "r", so the archive's structure stays valid and only the checksum fails.
    bytes[bytes.find("second.txt", bytes.find("second.txt") + 1)] ^= 1;  // in the content
    Engine::Files::WriteAtomically(folder / "damaged.zip", bytes);
    EXPECT_FALSE(Zip::TestArchive(folder / "damaged.zip"));
    EXPECT_THROW(Zip::ExtractFiles(folder / "damaged.zip", folder / "out"), Engine::IoError);
    // first.txt is intact and comes before the damaged entry, yet it must not appear either.
    EXPECT_FALSE(fs::exists(folder / "out")) << "half of it";
    Engine::Files::WriteAtomically(folder / "out/first.txt", "old");
    Engine::Files::WriteAtomically(folder / "out/other.txt", "old");
    EXPECT_THROW(Zip::ExtractFiles(folder / "damaged.zip", folder / "out"), Engine::IoError);
    EXPECT_EQ(Read(folder / "out/first.txt"), "old");
    Zip::ExtractFiles(folder / "a.zip", folder / "out");
    EXPECT_EQ(Read(folder / "out/first.txt"), "first.txt");
    // Files of the same name are replaced and the rest is kept: first.txt, second.txt and
    // other.txt.
    EXPECT_EQ(FilesIn(folder / "out").size(), 3u) << "others stay";

    Engine::Files::WriteAtomically(folder / "none.zip", "no archive");
    // TestArchive returns false for damaged content, but throws when there is no archive to test.
    for (const char* name : {"none.zip", "missing.zip"}) {
        EXPECT_THROW(Zip::TestArchive(folder / name), Engine::IoError) << name;
        EXPECT_THROW(Zip::ExtractFiles(folder / name, folder / "out"), Engine::IoError) << name;
    }
}

TEST(Zip, RefusesSmallArchivesThatFillTheDisk) {
    const TemporaryFolder folder;
    // 20 MiB of zeros, which deflate shrinks to some thousandths. Both archives get them twice, so
    // each small file stands for 40 MiB.
    const std::string zeros(20 << 20, '\0');
    gzFile file = gzopen((folder / "a.gz").c_str(), "wb");
    zip_t* archive = zip_open((folder / "a.zip").c_str(), ZIP_CREATE, nullptr);
    for (const char* name : {"1", "2"}) {
        gzwrite(file, zeros.data(), static_cast<unsigned>(zeros.size()));
        zip_file_add(archive, name, zip_source_buffer(archive, zeros.data(), zeros.size(), 0), 0);
    }
    gzclose(file);
    zip_close(archive);
    EXPECT_THROW(Zip::UnzipFile(folder / "a.gz", folder / "out"), Engine::IoError);
    EXPECT_THROW(Zip::ExtractFiles(folder / "a.zip", folder / "out"), Engine::IoError);
    EXPECT_THROW(Zip::TestArchive(folder / "a.zip"), Engine::IoError);
    // 10,000 folders
    std::vector<std::string> names;
    // Each name is a digit followed by 1000 times "/a". The last "a" is the file, so the digit and
    // 999 others make 1000 folders for each of ten names.
    for (int i = 0; i < 10; ++i) {
        names.push_back(std::to_string(i));
        for (int depth = 0; depth < 1000; ++depth)
            names.back() += "/a";
    }
    WriteArchive(folder / "folders.zip", names);
    EXPECT_THROW(Zip::ExtractFiles(folder / "folders.zip", folder / "out"), Engine::IoError);
    // Not one unpacked or temporary file is left beside the archives.
    EXPECT_EQ(FilesIn(folder.Path()), (std::set<std::string>{"a.gz", "a.zip", "folders.zip"}));
}

TEST(Zip, UnpacksGzipFiles) {
    const TemporaryFolder folder;
    const std::string text(300000, 'x');
    gzFile file = gzopen((folder / "a.gz").c_str(), "wb");
    gzwrite(file, text.data(), static_cast<unsigned>(text.size()));
    gzclose(file);
    const fs::path target = folder / "new/a.txt";
    // A missing source is no error here, unlike in ExtractFiles; the target is simply not made.
    Zip::UnzipFile(folder / "missing.gz", target);
    EXPECT_FALSE(fs::exists(target));
    Zip::UnzipFile(folder / "a.gz", target);
    EXPECT_EQ(Read(target), text);

    Engine::Files::WriteAtomically(folder / "plain.gz", "plain text");
    // zlib's gzread hands on a file without a gzip header unchanged, but here plain text has to be
    // refused.
    EXPECT_THROW(Zip::UnzipFile(folder / "plain.gz", target), Engine::IoError);
    const std::string packed = Read(folder / "a.gz");
    // Half of the file lacks the end of the stream, with its checksum and length.
    Engine::Files::WriteAtomically(folder / "cut.gz", packed.substr(0, packed.size() / 2));
    EXPECT_THROW(Zip::UnzipFile(folder / "cut.gz", target), Engine::IoError);
    // Both failures must leave the earlier result in place and no temporary file beside it.
    EXPECT_EQ(Read(target), text);
    EXPECT_EQ(FilesIn(folder / "new"), std::set<std::string>{"a.txt"});
}
