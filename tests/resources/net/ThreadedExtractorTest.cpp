#include "resources/net/ThreadedExtractor.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <map>

#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "tests/resources/net/NetTest.h"

using namespace Corvane;
using Engine::Files::Read;
using Engine::Files::WriteAtomically;
using Mode = ThreadedExtractor::ExtractMode;
using Result = ThreadedExtractor::ExtractResult;

namespace {

using Extractors = NetTest;

}  // namespace

TEST_F(Extractors, TellDamagedArchivesFromOtherTrouble) {
    const std::string text = "a text that isn't packed";
    zip_t* archive = zip_open((folder_ / "good.zip").c_str(), ZIP_CREATE, nullptr);
    zip_file_add(archive, "a.txt", zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    zip_set_file_compression(archive, 0, ZIP_CM_STORE, 0);
    zip_close(archive);
    std::string damaged = Read(folder_ / "good.zip");
    damaged[damaged.find(text)] ^= 1;
    WriteAtomically(folder_ / "damaged.zip", damaged);
    WriteAtomically(folder_ / "nozip.bin", "nothing");
    WriteAtomically(folder_ / "file", "in the way");

    struct Case {
        const char *source, *target;
        Mode mode;
        Result expected;
    };
    const Case cases[] = {
        {"good.zip", "out", Mode::FolderMode, Result::Extracted},
        {"damaged.zip", "out2", Mode::FolderMode, Result::ErrorBadArchive},
        {"nozip.bin", "out3", Mode::FolderMode, Result::ErrorUndefined},
        {"good.zip", "file/out", Mode::FolderMode, Result::ErrorUndefined},
        {"missing.gz", "out4", Mode::FileMode, Result::ErrorUndefined},
    };
    Engine::Log::Capture capture;
    std::map<const Case*, Result> results;  // All of them at the same time.
    for (const Case& c : cases)
        ThreadedExtractor::Extract(folder_ / c.source, folder_ / c.target, c.mode,
                                   [&results, &c](Result result) {
                                       EXPECT_FALSE(results.contains(&c));
                                       results[&c] = result;
                                   });
    EXPECT_TRUE(results.empty());
    ASSERT_TRUE(StepUntil([&] { return results.size() == std::size(cases); }));
    for (const Case& c : cases)
        EXPECT_EQ(results[&c], c.expected) << c.source << " to " << c.target;
    EXPECT_EQ(Read(folder_ / "out/a.txt"), text);
    EXPECT_TRUE(capture.Has(Engine::LogLevel::Error,
                            "TestArchive " + (folder_ / "damaged.zip").string() + " failed"));
}
