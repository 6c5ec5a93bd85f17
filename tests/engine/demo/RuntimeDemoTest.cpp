/*
 * Runs one scene three times in this process, captures what it prints, and expects the same lines
 * and the same number of living objects after each repeat.
 */
#include <gtest/gtest.h>

#include "engine/core/Object.h"
#include "engine/runtime/Runtime.h"

using namespace Engine;

namespace {

struct Outcome {
    int exitCode;
    std::vector<std::string> lines;
};

Outcome RunDemo(const std::string& script) {
    Options options;
    options.scene = "RuntimeDemo";
    options.frameTime = 0.02;
    options.script = script;
    testing::internal::CaptureStdout();
    Outcome outcome;
    {
        // The inner block destroys the runtime before the captured text is fetched, so lines
        // printed during shutdown are part of the outcome.
        Runtime runtime(options);
        outcome.exitCode = runtime.Run();
    }
    std::istringstream text(testing::internal::GetCapturedStdout());
    for (std::string line; std::getline(text, line);) {
        // The one line that is meant to differ.
        if (line.find("Preference") == std::string::npos)
            outcome.lines.push_back(line);
    }
    return outcome;
}

}  // namespace

TEST(RuntimeDemo, TellsTheSameEachTimeWithAndWithoutItsScript) {
    const char* script = "tests/scripts/runtime-demo.script";
    const Outcome first = RunDemo(script);
    // Counted after the first run, so objects which that run leaves behind belong to the baseline
    // and later runs may not add to them.
    const int alive = Object::AliveCount();
    EXPECT_EQ(first.exitCode, 0);
    EXPECT_EQ(first.lines.size(), 68u);
    for (const char* way : {script, ""}) {
        const Outcome next = RunDemo(way);
        EXPECT_EQ(next.exitCode, 0);
        EXPECT_EQ(next.lines, first.lines);
        EXPECT_EQ(Object::AliveCount(), alive);
    }
}
