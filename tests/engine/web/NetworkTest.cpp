#include "engine/web/Network.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/runtime/Runtime.h"

using namespace Engine;

TEST(Network, PingHearsOnlyFromMachinesThatAreThere) {
    Runtime runtime;
    Ping here("127.0.0.1"), nonsense("no address");
    for (int i = 0; i < 200 && !here.IsDone(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(here.IsDone());
    EXPECT_FALSE(nonsense.IsDone());
}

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
