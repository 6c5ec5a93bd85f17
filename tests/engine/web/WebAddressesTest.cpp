/*
 * Loads web addresses from a local test server, both blocking and over frames, and expects the
 * same answer from either way.
 */
#include <gtest/gtest.h>

#include "engine/assets/UrlLoad.h"
#include "engine/runtime/Runtime.h"
#include "engine/web/Network.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"

using namespace Engine;

TEST(WebAddresses, LoadInFramesOrAtOnce) {
    Runtime runtime;
    HttpTestServer server;
    server.Serve("/planet", "Mars");
    const std::pair<const char*, const char*> cases[] = {{"/planet", "Mars"}, {"/missing", ""}};
    // A missing page gives an empty text and an error; a found one gives its text and no error.
    for (const auto& [path, text] : cases) {
        const UrlLoad waited = UrlLoad::OpenAndWait(server.Url(path));
        EXPECT_TRUE(waited.IsDone());
        const UrlLoad load = UrlLoad::Open(server.Url(path));
        // Open() returns before the answer is in; stepping frames brings it.
        EXPECT_FALSE(load.IsDone());
        ASSERT_TRUE(StepUntil([&] { return load.IsDone(); }));
        for (const UrlLoad* answer : {&waited, &load}) {
            EXPECT_EQ(answer->Text(), text) << path;
            EXPECT_EQ(answer->Error().empty(), *text != 0) << path;
        }
    }
    Network::SetOffline(true);
    EXPECT_EQ(UrlLoad::OpenAndWait(server.Url("/planet")).Error(), "offline");
}
