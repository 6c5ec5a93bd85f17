/*
 * Runs a scripted scene offscreen twice, each time in new folders and with text from a local HTTP
 * server. The pictures written by the first run are compared with the references of the same
 * names, and the second run must then produce the same bytes.
 */
#include <gtest/gtest.h>

#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/PictureTest.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine {
namespace {

constexpr const char* Pictures[] = {"engine-demo-typed", "engine-demo-globe", "engine-demo-list",
                                    "engine-demo-phone"};

/// Runs the scripted demonstration; the bytes of its pictures.
std::vector<std::string> RunDemo(const std::string& address) {
    // Both runs have to start from the same state, so nothing the first one stored may reach the
    // second. The folder must also live until the pictures have been read.
    const TemporaryFolder folder;  // It counts its starts.
    Application::SetFolders({.data = folder / "data", .config = folder / "config"});
    const int exitCode = Runtime(Options::Parse({"--scene", "EngineDemo", "--display", "offscreen",
                                                 "--size", "640x480", "--frame-time", "0.02",
                                                 "--script", "tests/scripts/engine-demo.script",
                                                 "--set", "DemoAddress=" + address}))
                             .Run();
    EXPECT_EQ(exitCode, 0);
    std::vector<std::string> pictures;
    for (const std::string name : Pictures)
        pictures.push_back(Files::Read(folder / "data" / (name + ".png")));
    return pictures;
}

TEST(EngineDemo, RunsItsScriptTheSameEachTime) {
    HttpTestServer server;
    server.Serve("/demo.txt", "This text came over HTTP.");
    const std::vector<std::string> pictures = RunDemo(server.Url("/demo.txt"));
    for (size_t i = 0; i < pictures.size(); ++i) {
        // A picture that can't be decoded ends the test here, before the comparison.
        const auto picture = Make<Texture2D>(1, 1, TextureFormat::RGB24, false);
        ASSERT_TRUE(picture->LoadImage(pictures[i]));
        ExpectSamePicture(*picture, Pictures[i]);
    }
    // This compares the encoded files, not pixels, so the PNG encoding has to be repeatable too.
    EXPECT_TRUE(RunDemo(server.Url("/demo.txt")) == pictures);
}

}  // namespace
}  // namespace Engine
