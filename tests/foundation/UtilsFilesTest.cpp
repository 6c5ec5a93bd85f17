/*
 * Exercises the file helpers on real files in a temporary folder: moving, reading, writing,
 * copying, listing, and the path and size formatting beside them. The helpers whose names end in
 * Safe report failure through their result, while the plain ones throw. Packaged files are reached
 * by path, by file address or inside a zip archive, and have to read the same in each way.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "tests/support/TemporaryFolder.h"

namespace fs = std::filesystem;

TEST(UtilsFiles, MoveReplacesAndNeverLosesTheOldFile) {
    const TemporaryFolder folder;
    const std::string source = folder / "source";
    // The folder "deep" doesn't exist yet; the move has to create it.
    const std::string target = folder / "deep/target";
    Utils::WriteAllText(source, "new");
    EXPECT_TRUE(Utils::MoveFileSafe(source, target));
    EXPECT_EQ(Utils::ReadAllTextSafe(target), "new");
    EXPECT_FALSE(Utils::IsFileExists(source));

    EXPECT_FALSE(Utils::MoveFileSafe(source, target)) << "nothing to move";
    EXPECT_EQ(Utils::ReadAllTextSafe(target), "new");

    fs::create_directories(folder / "occupied/inner");
    // A failed move leaves the source where it was, which the next line reads back.
    EXPECT_FALSE(Utils::MoveFileSafe(target, folder / "occupied")) << "a folder in the way";
    EXPECT_EQ(Utils::ReadAllTextSafe(target), "new");
}

TEST(UtilsFiles, MoveReachesOtherFileSystems) {
    const TemporaryFolder folder;
    // /dev/shm is kept in memory on Linux and is normally another file system than the temporary
    // folder, where a plain rename fails and the content must be copied. The process id keeps
    // parallel runs apart.
    const std::string memory = "/dev/shm/kelvara2-move-test-" + std::to_string(getpid());
    Utils::WriteAllText(memory, "old");
    Utils::WriteAllText(folder / "source", "new");
    EXPECT_TRUE(Utils::MoveFileSafe(folder / "source", memory));
    EXPECT_EQ(Utils::ReadAllTextSafe(memory), "new");
    EXPECT_FALSE(Utils::IsFileExists(folder / "source"));
    // No helper file of that name may stay beside the target.
    EXPECT_FALSE(fs::exists(memory + ".new"));
    // This file lies outside the temporary folder, which therefore doesn't remove it.
    fs::remove(memory);
}

TEST(UtilsFiles, SafeOperationsNeverThrow) {
    const TemporaryFolder folder;
    // An empty path, a folder, and two paths that treat a file or device as a folder: none can be
    // read or written as a file.
    for (const std::string path : {"", folder.Path().c_str(), "/proc/version/x", "/dev/full/x"}) {
        EXPECT_FALSE(Utils::ReadAllTextSafe(path)) << path;
        EXPECT_FALSE(Utils::ReadAllBytesSafe(path)) << path;
        EXPECT_FALSE(Utils::WriteAllTextSafe(path, "text")) << path;
        EXPECT_FALSE(Utils::LoadTextFromStreamingAssets(path)) << path;
        EXPECT_FALSE(Utils::IsFileExists(path)) << path;
    }
    // Deleting succeeds if no file is there afterwards, so a missing file and a folder both give
    // true, and the folder stays.
    EXPECT_TRUE(Utils::DeleteFileSafe(folder / "none"));
    EXPECT_TRUE(Utils::DeleteFileSafe(folder.Path()));
    EXPECT_TRUE(fs::exists(folder.Path())) << "a folder is no file";
    EXPECT_THROW(Utils::ReadAllText(folder / "none"), Engine::IoError);
}

TEST(UtilsFiles, ReadsPackagedFilesByPathAndByAddress) {
    const TemporaryFolder folder;
    const std::string file = folder / "a b.txt";
    // The first three bytes are the UTF-8 byte order mark. Reading as text drops it, reading as
    // binary keeps it: 3 + 4 = 7 bytes.
    Utils::WriteAllBytes(file, "\xEF\xBB\xBFtext");
    EXPECT_EQ(Utils::LoadTextFromStreamingAssets(file), "text");
    EXPECT_EQ(Utils::LoadTextFromStreamingAssets(Utils::AddFileScheme(file)), "text");
    // The blank in the name is left unescaped here, and the address has to work all the same.
    EXPECT_EQ(Utils::LoadBinaryFromStreamingAssets("file://" + file)->size(), 7u);
    EXPECT_FALSE(Utils::LoadTextFromStreamingAssets("file://" + file + "x"));
    EXPECT_FALSE(Utils::LoadTextFromStreamingAssets("unknown://x"));

    Utils::CopyFileFromStreamingAssets(file, folder / "copy");
    EXPECT_EQ(Utils::ReadAllText(folder / "copy"), "text");
    // A copy that fails must leave the earlier copy as it was.
    EXPECT_THROW(Utils::CopyFileFromStreamingAssets(folder / "none", folder / "copy"),
                 Engine::ArgumentError);
    EXPECT_EQ(Utils::ReadAllText(folder / "copy"), "text");
    Utils::WriteAllBytes(file, "\x80 5");
    // The byte 0x80 is the euro sign in windows-1252, but no valid UTF-8 by itself.
    EXPECT_EQ(Utils::ReadAllText(file, "windows-1252"), "€ 5");
    EXPECT_EQ(Utils::ReadAllTextSafe(file, "no such encoding"), std::nullopt);

    int asked = 0;
    const auto count = [&] { ++asked; };
    // With a callback the answer has three values: an address gives nullopt, neither yes nor no.
    // The callback runs for the empty path and for neither of the other two.
    EXPECT_EQ(Utils::IsFileExists("file://" + file, count), std::nullopt);
    EXPECT_EQ(Utils::IsFileExists(file, count), true);
    EXPECT_EQ(asked, 0);
    EXPECT_EQ(Utils::IsFileExists("", count), false);
    EXPECT_EQ(asked, 1);
}

TEST(UtilsFiles, LooksIntoArchives) {
    const TemporaryFolder folder;
    const std::string archive = folder / "base.zip";
    Utils::WriteAllBytes(archive, Engine::ZipArchive::Pack({{"assets/a.txt", "inside"}}));
    // The part before "!/" is the archive, the part after it the entry. Both ways to write the
    // file address must work.
    for (const std::string& prefix : {"jar:file:" + archive, "jar:file://" + archive}) {
        EXPECT_TRUE(Utils::IsFileExists(prefix + "!/assets/a.txt")) << prefix;
        EXPECT_EQ(Utils::LoadTextFromStreamingAssets(prefix + "!/assets/a.txt"), "inside");
        EXPECT_FALSE(Utils::IsFileExists(prefix + "!/assets/b.txt")) << prefix;
        EXPECT_FALSE(Utils::LoadTextFromStreamingAssets(prefix + "!/assets/b.txt")) << prefix;
    }
    EXPECT_FALSE(Utils::IsFileExists("jar:file:/none.zip!/a"));
    // An archive without an entry isn't a file to be found, though the zip itself exists.
    EXPECT_FALSE(Utils::IsFileExists("jar:file:" + archive));
}

TEST(UtilsFiles, TakesPathsApart) {
    // The new extension may come with or without its dot. Just the last one is replaced, a dot in
    // a folder's name doesn't count, and an empty extension leaves the path alone.
    const std::array<const char*, 3> extensions[] = {{"a/b.png", "jpg", "a/b.jpg"},
                                                     {"a.b/c", ".txt", "a.b/c.txt"},
                                                     {"a/b.png", "", "a/b.png"},
                                                     {"a/b.tar.gz", "x", "a/b.tar.x"},
                                                     {"", "x", ""},
                                                     {"a/b.", "x", "a/b.x"}};
    for (const auto& [path, extension, expected] : extensions)
        EXPECT_EQ(Utils::ChangeExtension(path, extension), expected) << path;

    // Each step drops what follows the last slash, so "a/b/" loses just its slash. Counts of zero
    // or less change nothing; going up beyond the root or the first folder gives an empty text.
    const std::tuple<const char*, int, const char*> parents[] = {
        {"/a/b/c", 2, "/a"}, {"/a/b/c", 0, "/a/b/c"}, {"/a/b/c", -1, "/a/b/c"}, {"/a", 1, "/"},
        {"/a", 2, ""},       {"a/b", 1, "a"},         {"a/b", 9, ""},           {"a/b/", 1, "a/b"}};
    for (const auto& [path, count, expected] : parents)
        EXPECT_EQ(Utils::GetParentDirectory(path, count), expected) << path << " " << count;
}

TEST(UtilsFiles, ListsAndCopiesTrees) {
    const TemporaryFolder folder;
    const std::string tree = folder / "tree";
    // Each file holds its own name, which shows later where a copy came from.
    for (const char* name : {"b.txt", "a.txt", "[x].txt", "a.json", "z/1.txt", "c/d/2.txt"})
        Utils::WriteAllText(tree + "/" + name, name);
    // The link leads back to the tree; a listing that followed it would go round and repeat files.
    fs::create_directory_symlink(tree, tree + "/loop");

    const auto names = [&](const std::string& pattern) {
        std::string text;
        for (const std::string& file : Utils::GetAllFiles(tree, pattern))
            text += file.substr(tree.size() + 1) + " ";
        return text;
    };
    // The order is by bytes, so "[" comes before the small letters.
    EXPECT_EQ(names("*.txt"), "[x].txt a.txt b.txt c/d/2.txt z/1.txt ");
    // A question mark stands for exactly one character: "json" fits four, "txt" doesn't.
    EXPECT_EQ(names("a.????"), "a.json ");
    // Brackets are plain characters here, not a set; as a set this would look for names that begin
    // with x.
    EXPECT_EQ(names("[x]*"), "[x].txt ");
    EXPECT_THROW(Utils::GetAllFiles(tree + "/none"), Engine::IoError);

    // Removes the link and not the tree it points to.
    fs::remove(tree + "/loop");
    Utils::WriteAllText(folder / "copy/a.txt", "old");
    // Without subfolders the files at the top are copied and overwrite what is there.
    Utils::DirectoryCopy(tree, folder / "copy", false);
    EXPECT_EQ(Utils::ReadAllText(folder / "copy/a.txt"), "a.txt");
    EXPECT_FALSE(fs::exists(folder / "copy/z"));
    Utils::DirectoryCopy(tree, folder / "copy", true);
    EXPECT_EQ(Utils::ReadAllText(folder / "copy/c/d/2.txt"), "c/d/2.txt");
}

TEST(UtilsFiles, WritesSizesForPeople) {
    // Fixes the decimal point, which other cultures write as a comma.
    Engine::Culture::SetCurrent(Engine::Culture::Invariant());
    // The next unit starts above 1024, not at it: 1024 stays in bytes, while 1025 / 1024 is shown
    // as 1.0 kb. Negative sizes count as zero, and tb is the last unit, so 2^60 / 2^40 gives
    // 1048576.
    const std::pair<int64_t, const char*> cases[] = {
        {0, "0.0 b"},
        {-5, "0.0 b"},
        {1024, "1024.0 b"},
        {1025, "1.0 kb"},
        {1536, "1.5 kb"},
        {1 << 20, "1024.0 kb"},
        {(1 << 20) + 1024, "1.0 mb"},
        {int64_t{1} << 50, "1024.0 tb"},
        {int64_t{1} << 60, "1048576.0 tb"},
    };
    for (const auto& [size, expected] : cases)
        EXPECT_EQ(Utils::GetSizeString(size), expected) << size;
    Engine::Application::RunResetActions();
}
