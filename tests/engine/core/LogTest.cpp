#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <fstream>

#include "tests/support/TemporaryFolder.h"

using namespace Engine;

/// Without the times of day.
static std::string Read(const std::filesystem::path& file) {
    std::ifstream stream(file);
    std::string text;
    for (std::string line; std::getline(stream, line);)
        text += (line.starts_with("  ") ? line : line.substr(0, 2) + line.substr(15)) + "\n";
    return text;
}

TEST(Log, AFileHoldsAllOfItsRunAndThePreviousOneIsKept) {
    const TemporaryFolder folder;
    testing::internal::CaptureStderr();
    Log::WriteTo(folder / "before.txt");
    Log::WriteTo({});
    Log::Info("begins before there is a file");
    Log::WriteTo(folder / "log.txt");
    for (int i = 0; i < 3; ++i)
        Log::Warning("the same in every frame");
    Log::Info("ends");
    Log::WriteTo(folder / "log.txt");
    Log::Info("the next run");
    Log::WriteTo({});
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(Read(folder / "log-1.txt"),
              "I begins before there is a file\nW the same in every frame\n  … 2 times more\n"
              "I ends\n");
    EXPECT_EQ(Read(folder / "log.txt"), "I the next run\n");
}
