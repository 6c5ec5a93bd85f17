#include "engine/runtime/Script.h"

#include <gtest/gtest.h>

#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "tests/support/TemporaryFolder.h"

using namespace Engine;

namespace {

struct Lamp : Component {
    ENGINE_CLASS(Lamp)
    void OnFrame() override {
        brightness += 0.1f;
        if (Time::FrameCount() == 20)
            Log::Info("The lamp is bright");
        if (Time::FrameCount() == 40)
            Log::Error("The lamp has burst");
    }
    float brightness = 0;
    std::string colour = "red";
    std::vector<int> hours{8, 20};
};

ENGINE_REGISTER(Lamp, "Test.Lamp")
void Lamp::Describe(ClassBuilder<Lamp>& c) {
    c.Field("Brightness", &Lamp::brightness).Field("Colour", &Lamp::colour);
    c.Field("Hours", &Lamp::hours);
}

struct Outcome {
    int exitCode;
    std::string message;
    int frames;
    std::string log;
};

Outcome RunScript(const std::string& text) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "a.script", text);
    Options options;
    options.frameTime = 0.1;
    options.script = folder / "a.script";
    options.settings = {{"StartScene", ""}};
    testing::internal::CaptureStderr();
    Outcome outcome;
    {
        Runtime runtime(options);
        Node* room = Node::Create("Room");
        Node::Create("Lamp", room)->Add<Lamp>();
        Node::Create("Chair", room)->SetActive(false);
        outcome.exitCode = runtime.Run();
        outcome.frames = Time::FrameCount();
    }
    Log::TakeUnclaimedErrors();
    outcome.log = testing::internal::GetCapturedStderr();
    // The last line, without the folder.
    const std::size_t file = outcome.log.rfind("a.script");
    outcome.message = file == std::string::npos ? "" : outcome.log.substr(file);
    return outcome;
}

}  // namespace

TEST(Script, EndsWithZeroOrSaysWhereItFailed) {
    const std::tuple<const char*, int, const char*, int> cases[] = {
        {"quit", 0, "", 0},
        {"\xEF\xBB\xBFquit", 0, "", 0},  // Some editors put a mark in front.
        {"# a comment\n\n  wait 3  # three frames\nwait 0.5s\nquit\nwait 100", 0, "", 8},
        {"until log \"bright\"\nexpect no errors\nquit", 0, "", 20},
        {"wait 30\nuntil log bright timeout 1\nquit", 0, "", 30},
        {"wait 4\nexpect field Room/Lamp Test.Lamp Brightness 0.4\n"
         "expect field /Room/Lamp Test.Lamp Colour red\n"
         "expect field Lamp Test.Lamp Hours \"[8, 20]\"\nquit",
         0, "", 4},
        {"expect node Chair inactive\nexpect node \"Room/Lamp\" active\n"
         "expect node Table missing\nquit",
         0, "", 0},
        {"pause\nwait 5\nwait 1s\nresume\nwait 2\nquit", 0, "", 2},
        {"wait 1\nexpect node Chair active", 1,
         "a.script:2: expected node \"Chair\" to be active, it is inactive\n", 1},
        {"until node Chair active timeout 0.5s", 1,
         "a.script:1: node \"Chair\" didn't come within 0.5s\n", 5},
        {"expect field Lamp Test.Lamp Colour blue", 1,
         "a.script:1: expected Colour to be blue, it is \"red\"\n", 0},
        {"expect field Lamp Test.Lamp Weight 1", 1,
         "a.script:1: Test.Lamp has no field \"Weight\"\n", 0},
        {"wait 50\nexpect no errors", 1,
         "a.script:2: expected no errors, got 1: The lamp has burst\n", 50},
        // Found before the first frame.
        {"wait 5\nwait a while", 1, "a.script:2: expected wait TIME\n", 0},
        {"print \"open", 1, "a.script:1: a quotation mark is missing\n", 0},
    };
    for (const auto& [text, exitCode, message, frames] : cases) {
        SCOPED_TRACE(text);
        const Outcome outcome = RunScript(text);
        EXPECT_EQ(outcome.exitCode, exitCode);
        EXPECT_EQ(outcome.message, message);
        EXPECT_EQ(outcome.frames, frames);
    }
    EXPECT_TRUE(
        RunScript("wait 1\njump").message.starts_with("a.script:2: unknown command \"jump\""));
}

TEST(Script, LeavesTheLogOnTheTerminal) {
    EXPECT_NE(RunScript("wait 50\nquit").log.find("The lamp has burst"), std::string::npos);
}
