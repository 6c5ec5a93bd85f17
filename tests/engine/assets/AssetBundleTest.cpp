/*
 * Packs small archives and reads them back, as asset bundles and through addresses. It covers
 * loading at once and over a frame, what remains after unloading, and how damaged or absent data
 * is reported. Asynchronous loads need a Runtime and end in its next Step, so those tests check
 * the state before and after that call.
 */
#include "engine/assets/AssetBundle.h"

#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/assets/TextAsset.h"
#include "engine/assets/UrlLoad.h"
#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/TemporaryFolder.h"

using namespace Engine;

namespace {

/// Asynchronous work of one frame is done before the next.
Options FixedFrames() {
    Options options;
    options.frameTime = 0.02;
    return options;
}

constexpr size_t MoonSize = 100000;

// The text is made of the squares 0, 1, 4, 9, 16 and so on, run together. The last one may pass
// the limit, so the text is cut to its exact size.
std::string PackedTexts() {
    std::string moon;
    for (size_t i = 0; moon.size() < MoonSize; ++i)
        moon += std::to_string(i * i);
    moon.resize(MoonSize);
    return ZipArchive::Pack({{"a/Moon.txt", moon}, {"Empty.txt", ""}});
}

}  // namespace

// The two folders hold the same files, written in opposite order and with one time changed.
// Neither may show in the bytes.
TEST(AssetBundle, TheSameFilesGiveTheSameBytes) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "one/b.txt", "b");
    Files::WriteAtomically(folder / "one/deep/a.txt", "a");
    Files::WriteAtomically(folder / "two/deep/a.txt", "a");
    Files::WriteAtomically(folder / "two/b.txt", "b");
    std::filesystem::last_write_time(
        folder / "two/b.txt", std::filesystem::file_time_type::min() + std::chrono::years(200));
    EXPECT_EQ(AssetBundle::Pack(folder / "one"), AssetBundle::Pack(folder / "two"));
    EXPECT_THROW(AssetBundle::Pack(folder / "missing"), IoError);
}

TEST(AssetBundle, GivesAssetsByNameUntilItIsUnloaded) {
    Runtime runtime(FixedFrames());
    const auto bundle = Make<AssetBundle>("Texts", PackedTexts());
    // Assets go by file name without folder or extension: "a/Moon.txt" is "Moon".
    const auto moon = bundle->LoadAssetAsync<TextAsset>("Moon");
    const auto again = bundle->LoadAssetAsync<Asset>("Moon", 1);
    const auto missing = bundle->LoadAssetAsync<TextAsset>("Mars");
    const auto wrong = bundle->LoadAssetAsync<Template>("Moon");
    EXPECT_FALSE(moon.IsDone());
    runtime.Step();
    const Ref<TextAsset> text = moon.Result();
    ASSERT_TRUE(text);
    EXPECT_EQ(text->Name(), "Moon");
    EXPECT_EQ(text->Bytes().size(), MoonSize);
    // Two requests for a name, even under different types, share one object.
    EXPECT_EQ(again.Result(), text);
    EXPECT_TRUE(missing.IsDone());
    // An unknown name and a wrong type both end with a null result, not an exception.
    EXPECT_FALSE(missing.Result());
    EXPECT_FALSE(wrong.Result());
    EXPECT_EQ(bundle->LoadAsset<TextAsset>("Empty")->Bytes(), "");

    const auto late = bundle->LoadAssetAsync<TextAsset>("Empty");
    // Unloading destroys the assets, so a reference that is still held turns null, and the load
    // that was pending ends with nothing.
    bundle->Unload();
    EXPECT_FALSE(text);
    EXPECT_FALSE(bundle->LoadAsset<TextAsset>("Moon"));
    runtime.Step();
    EXPECT_FALSE(late.Result());
}

TEST(AssetBundle, ADamagedFileGivesAnError) {
    const std::string good = PackedTexts();
    const size_t data = good.find("Moon.txt") + 8;
    // The last entry of the directory, not its start: cutting here removes that entry and the end
    // record but leaves the first entry.
    const size_t directory = good.rfind("PK\x01\x02");
    // In huge, every directory entry gets the size 0x3FFFFF00, 1,073,741,568 bytes. The length 4
    // is passed because the literal starts with a zero byte and would otherwise count as empty.
    std::string flipped = good, huge = good;
    flipped[data + 20] ^= 1;
    // The uncompressed size stands 24 bytes into an entry of the directory.
    for (size_t at = good.find("PK\x01\x02"); at != good.npos; at = good.find("PK\x01\x02", at + 1))
        huge.replace(at + 24, 4, "\x00\xFF\xFF\x3F", 4);
    const std::pair<const char*, std::string> cases[] = {
        {"no archive", "hello"},
        {"empty", ""},
        {"cut", good.substr(0, directory)},
        {"cut in the middle", good.substr(0, good.size() / 2)},
        {"flipped bit", flipped},
        {"impossible size", huge},
    };
    for (const auto& [name, bytes] : cases) {
        Log::Capture capture;
        bool refused = false;
        try {
            // Damage may show as an IoError, from opening or from loading, or as a null asset with
            // exactly one error line. The load stands first because the log can be read only after
            // it.
            refused = !AssetBundle(name, bytes).LoadAsset<TextAsset>("Moon") &&
                      capture.Texts(LogLevel::Error).size() == 1;
        } catch (const IoError&) {
            refused = true;
        }
        EXPECT_TRUE(refused) << name;
    }
}

TEST(UrlLoad, ReadsFilesAndEntriesOfArchives) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "a+b 100%.txt", "plus");
    Files::WriteAtomically(folder / "pack.zip", ZipArchive::Pack({{"in/x.bundle", PackedTexts()}}));
    Files::WriteAtomically(folder / "bad.bundle", "hello");
    const std::string root = folder.Path().string();

    // An escaped plus is decoded, while a bare space and a percent sign without hex digits after
    // it are taken as they are.
    EXPECT_EQ(UrlLoad::OpenAndWait("file://" + root + "/a%2Bb 100%.txt").Text(), "plus");
    const UrlLoad entry = UrlLoad::OpenAndWait("jar:file://" + root + "/pack.zip!/in/x.bundle");
    EXPECT_EQ(entry.Error(), "");
    ASSERT_TRUE(entry.Bundle());
    EXPECT_TRUE(entry.Bundle()->LoadAsset<TextAsset>("Moon"));

    for (const char* address : {"/missing.txt", "/pack.zip!/in/y.bundle"}) {
        const std::string scheme =
            std::string(address).find('!') != std::string::npos ? "jar:file://" : "file://";
        const UrlLoad failed = UrlLoad::OpenAndWait(scheme + root + address);
        EXPECT_NE(failed.Error(), "") << address;
        EXPECT_FALSE(failed.Bundle());
    }
    EXPECT_NE(UrlLoad::OpenAndWait("ftp://x").Error(), "");

    // Created only now: OpenAndWait above works without a Runtime, while Open finishes in a Step.
    Runtime runtime(FixedFrames());
    const UrlLoad bad = UrlLoad::Open("file://" + root + "/bad.bundle");
    EXPECT_FALSE(bad.IsDone());
    runtime.Step();
    EXPECT_EQ(bad.Text(), "hello");
    // Begun after the load, so the one error line shows that the bytes are first read as a bundle
    // when Bundle is called. Until then the load counts as good, and its text can be had.
    Log::Capture capture;
    EXPECT_FALSE(bad.Bundle());
    EXPECT_EQ(capture.Texts(LogLevel::Error).size(), 1u);
}
