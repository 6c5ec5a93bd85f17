/*
 * Checks pings and reachability against the local machine, preset answers and an offline runtime.
 */
#include "engine/web/Network.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "tests/support/StepUntil.h"

using namespace Engine;

TEST(Network, PingHearsOnlyFromMachinesThatAreThere) {
    Runtime runtime;
    Ping here("127.0.0.1"), nonsense("no address");
    EXPECT_TRUE(StepUntil([&] { return here.IsDone(); }));
    // Asked after the other ping is done, so this one had time to answer too.
    EXPECT_FALSE(nonsense.IsDone());
}

// The first Runtime must end before the second starts; its preset answers go with it.
TEST(Network, TestsAnswerUntilTheLayerEnds) {
    {
        Runtime runtime;
        Network::SetAnswers({NetworkReachability::Carrier, true});
        EXPECT_EQ(Network::Reachability(), NetworkReachability::Carrier);
        EXPECT_TRUE(Ping("no address").IsDone());
    }
    Options options;
    options.offline = true;
    Runtime runtime(options);
    EXPECT_EQ(Network::Reachability(), NetworkReachability::None);
    EXPECT_FALSE(Ping("127.0.0.1").IsDone());
}
