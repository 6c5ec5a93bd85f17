#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

using namespace Engine;

namespace {

std::string trace;

struct Tracer : Component {
    void OnCreate() override { trace += "create "; }
    void OnEnable() override { trace += "enable "; }
    void OnStart() override { trace += "start "; }
    void OnFrame() override { trace += "frame "; }
    void OnDisable() override { trace += "disable "; }
    void OnDestroy() override { trace += "destroy "; }
};

}  // namespace

TEST(Life, RunsFromCreationToTheEndOfTheProgram) {
    trace.clear();
    {
        Runtime runtime;
        Node::Create("Node")->Add<Tracer>();
        runtime.Step();
    }
    EXPECT_EQ(trace, "create enable start frame disable destroy ");
}
