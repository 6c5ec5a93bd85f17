/*
 * Checks that a name is looked up in the cache first and then among the packaged files, and that
 * an unknown name gives an empty result.
 */
#include "resources/net/CachedFile.h"

#include <gtest/gtest.h>

#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "tests/support/TemporaryFolder.h"

using Corvane::Network::CachedFile;

TEST(CachedFile, ComesFromTheCacheOrElseFromThePackage) {
    const TemporaryFolder folder;
    Engine::Application::SetFolders({.content = folder / "content", .cache = folder / "cache"});
    // Packaged copies lie below content/data/Online, while the cache has no such extra folder.
    Utils::WriteAllText(folder / "content/data/Online/Pictures/both", "packaged");
    Utils::WriteAllText(folder / "content/data/Online/Pictures/packaged", "packaged");
    Utils::WriteAllText(folder / "cache/Pictures/both", "newer");

    EXPECT_EQ(CachedFile("Pictures/both"), folder / "cache/Pictures/both");
    EXPECT_EQ(CachedFile("Pictures/packaged"), folder / "content/data/Online/Pictures/packaged");
    EXPECT_EQ(CachedFile("Pictures"), folder / "cache/Pictures") << "a folder";
    EXPECT_EQ(CachedFile("Pictures/neither"), std::nullopt);
    Engine::Application::RunResetActions();
}
