/*
 * Runs the loader in a fresh runtime and sums up what it kept, whether it finished completely and
 * how much it complained. The first test reads the packaged list; the second puts broken lists in
 * its place and expects the loader to go on with what is usable.
 */
#include "app/core/content/ResourceCacheLoader.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/TemporaryContent.h"

using Corvane::Kelvara2::ResourceCacheLoader;

namespace {

struct Outcome {
    size_t items;
    bool isComplete;
    size_t lines;  // warnings and errors
};

Outcome Load() {
    Engine::Options options;
    options.frameTime = 0.02;
    Engine::Runtime runtime(options);
    Corvane::Dispatcher::Instance()->Ensure();
    // Capturing starts before the loader exists, so that messages from its creation count too.
    const Engine::Log::Capture log;
    const auto* loader = Engine::Node::Create("Loader")->Add<ResourceCacheLoader>();
    // 200 frames of 0.02 seconds give the loader four seconds of engine time.
    for (int i = 0; i < 200; ++i)
        runtime.Step();
    return {
        loader->Items().size(), loader->IsComplete(),
        log.Texts(Engine::LogLevel::Warning).size() + log.Texts(Engine::LogLevel::Error).size()};
}

}  // namespace

TEST(ResourceCacheLoader, KeepsAllThatThePackagedFileLists) {
    const Outcome outcome = Load();
    // Only a lower bound, so that the packaged list can grow without a change here.
    EXPECT_GT(outcome.items, 0u);
    EXPECT_TRUE(outcome.isComplete);
    EXPECT_EQ(outcome.lines, 0u);
}

TEST(ResourceCacheLoader, TakesWhatItCanOfABadFile) {
    // A readable list with nothing in it is quiet but not complete. In the third case one item
    // survives beside an entry without its fields and a number where a list belongs, at the cost
    // of a single message.
    const std::pair<const char*, Outcome> cases[] = {
        {R"({"meshes": []})", {0, false, 0}},
        {R"([1, 2])", {0, false, 0}},
        {R"({"meshes": [{"path": "A", "lod": 1, "type": 2}, {"path": "B"}], "textures": 3})",
         {1, false, 1}},
        {R"({"meshes": [)", {0, false, 1}},
    };
    for (const auto& [text, expected] : cases) {
        // Must live while Load runs, and is replaced on the next turn.
        const TemporaryContent content{{"data/CachedObjects.json", text}};
        const Outcome outcome = Load();
        EXPECT_EQ(outcome.items, expected.items) << text;
        EXPECT_EQ(outcome.isComplete, expected.isComplete) << text;
        EXPECT_EQ(outcome.lines, expected.lines) << text;
    }
}
