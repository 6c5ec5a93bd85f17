/*
 * Checks how a resource name, a level and a kind become bundle paths and server addresses, and
 * which levels a lookup goes through. CombineNameWithLOD puts the level's digits on first; the
 * path builders then insert the kind's folder before the last part of that name. The lookup order
 * is what lets a loader fall back to a lower level.
 */
#include "resources/loader/LodResourceLoaderHelper.h"

#include <gtest/gtest.h>

#include "engine/runtime/Application.h"

using namespace Corvane;
using Helper = LodResourceLoaderHelper;

TEST(LodResourceLoaderHelper, NamesFilesByLevelAndKind) {
    const std::string packaged = Engine::Application::PackagedDataPath();
    const std::string name = Helper::CombineNameWithLOD("Planets/Earth", 2);
    // Levels get at least two digits, so 2 gives "02", 12 stays "12" and -1 gives "-01", while an
    // empty level adds nothing. A texture's kind inserts no folder, and the server address has no
    // ".bundle" ending.
    const std::pair<std::string, std::string> cases[] = {
        {name, "Planets/Earth02"},
        {Helper::CombineNameWithLOD("Earth", 12), "Earth12"},
        {Helper::CombineNameWithLOD("Earth", -1), "Earth-01"},
        {Helper::CombineNameWithLOD("Earth", {}), "Earth"},
        {Helper::InsertItemBeforeLast("a/b/c.x", "Mesh"), "a/b/Mesh/c"},
        {Helper::InsertItemBeforeLast("c", "Mesh"), "Mesh/c"},
        {Helper::InsertResourceTypeBeforeLastIfNeeded("a/b.png", ResourceKind::Texture), "a/b.png"},
        {Helper::CombineMaterialTextureName("a/Earth", "Night"), "a/Night/Earth"},
        {Helper::GetAssetBundleStreamingAssetsPath(name, ResourceKind::Mesh),
         packaged + "/Planets/Mesh/Earth02.bundle"},
        {Helper::GetAssetBundleStreamingAssetsPath(name, ResourceKind::SceneObject),
         packaged + "/Planets/Template/Earth02.bundle"},
        {Helper::GetAssetBundleStreamingAssetsPath(name, ResourceKind::Texture),
         packaged + "/Planets/Earth02.bundle"},
        {Helper().GetAssetBundleServerUri(name, "https://example.org", ResourceKind::Mesh),
         "https://example.org/AssetBundles/Planets/Mesh/Earth02"},
    };
    for (const auto& [result, expected] : cases)
        EXPECT_EQ(result, expected);
    EXPECT_EQ(Helper::LODToDesiredSize(5), 4096);
}

TEST(LodResourceLoaderHelper, TriesLowerLevelsAndThenNone) {
    using Lods = std::vector<std::optional<int>>;
    Helper helper;
    EXPECT_EQ(helper.EnumerateLodsToLookup(3), (Lods{3, 2, 1, 0, std::nullopt}));
    // Counting down from 20 without a limit would give 21 levels and the empty one, 22 entries.
    // The 18 expected here show that the start is capped.
    EXPECT_EQ(helper.EnumerateLodsToLookup(20).size(), 18u);
    EXPECT_EQ(helper.EnumerateLodsToLookup(-1), Lods{std::nullopt});
    helper.ResourceLODLookupEnabled = false;
    EXPECT_EQ(helper.EnumerateLodsToLookup(3), Lods());
}
