/*
 * Tests a float that the engine's frames move, with a setter for its values and a callback for its
 * end. The runtime is set to frames of 0.25, so a change over 0.5 is half done after one Step. The
 * fixture collects the values and writes a letter for a completion, telling arrival from being
 * overtaken. ExpectValues clears the list, so a call covers what came since the last one.
 */
#include "foundation/motion/EngineAnimatedEntity.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

using namespace Corvane;

namespace {

Engine::Options QuarterSecondFrames() {
    Engine::Options options;
    options.frameTime = 0.25;
    return options;
}

struct EngineAnimatedFloatTest : testing::Test {
    // Declared before owner, so the engine is set up when the node is created.
    Engine::Runtime runtime{QuarterSecondFrames()};
    Engine::Component* owner = Engine::Node::Create("Owner")->Add<Engine::Component>();
    std::vector<float> values;
    std::string ends;  // one letter for each completion

    EngineAnimatedFloat Make(float initial) {
        return {initial, [this](float value) { values.push_back(value); }, owner};
    }
    auto Write(char arrived, char overtaken) {
        return [this, arrived, overtaken](bool done) { ends += done ? arrived : overtaken; };
    }
    void ExpectValues(const std::vector<float>& expected) {
        // ASSERT leaves the function on a wrong count, before the loop could read past the shorter
        // list.
        ASSERT_EQ(values.size(), expected.size());
        for (size_t i = 0; i < values.size(); ++i)
            EXPECT_NEAR(values[i], expected[i], 1e-6f) << i;
        values.clear();
    }
};

}  // namespace

TEST_F(EngineAnimatedFloatTest, GivesItsFirstValueInTheCallAndItsLastTwice) {
    EngineAnimatedFloat value = Make(0);
    ExpectValues({0});
    value.ChangeValue(1, 0.5f, Write('a', 'x'));
    ExpectValues({0});
    runtime.Step();
    ExpectValues({0.5f});
    runtime.Step();
    ExpectValues({1});
    // The value has arrived, but the completion takes one more step and the 1 is handed over again
    // with it.
    EXPECT_EQ(ends, "");
    runtime.Step();
    ExpectValues({1});
    EXPECT_EQ(ends, "a");
    runtime.Step();
    ExpectValues({});
}

TEST_F(EngineAnimatedFloatTest, IsOvertakenByANewerChange) {
    EngineAnimatedFloat value = Make(0);
    value.ChangeValue(1, 0.5f, Write('x', 'a'));
    runtime.Step();
    value.ChangeValue(0, 0.5f, Write('x', 'b'));
    // The first 0 comes from Make. Both changes hand over their start value inside the call: 0 for
    // the first, and 0.5, where the second takes over.
    ExpectValues({0, 0, 0.5f, 0.5f});
    EXPECT_EQ(value.Target, 0);
    runtime.Step();
    EXPECT_EQ(ends, "a");
    ExpectValues({0.25f});
    value.SetValue(7);
    ExpectValues({7});
    // SetValue overtakes the running change too, whose callback has been told so by the end of
    // this step.
    runtime.Step();
    EXPECT_EQ(ends, "ab");
    EXPECT_EQ(value.Value(), 7);
    ExpectValues({});
}

TEST_F(EngineAnimatedFloatTest, TakesValuesOnAnInactiveNode) {
    owner->GetNode()->SetActive(false);
    EngineAnimatedFloat value = Make(0.25f);
    // No step is taken here: with a duration of 0 both the value and the completion come inside
    // the call.
    value.ChangeValue(3, 0, Write('a', 'x'));
    EXPECT_EQ(value.Value(), 3);
    EXPECT_EQ(ends, "a");
}

TEST_F(EngineAnimatedFloatTest, EndsSilentlyWithItsOwner) {
    {
        // The block destroys the value while its change is still running. Both letters are x, so a
        // completion of either kind would show.
        EngineAnimatedFloat value = Make(0);
        value.ChangeValue(1, 1, Write('x', 'x'));
    }
    values.clear();
    runtime.Step();
    ExpectValues({});
    EXPECT_EQ(ends, "");
    EXPECT_THROW(EngineAnimatedFloat(0, nullptr, nullptr), Engine::ArgumentNullError);
}
