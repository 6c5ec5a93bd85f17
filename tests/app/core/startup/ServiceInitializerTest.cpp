/*
 * Checks how a list of class names turns into services below one node, and how they are found
 * again by type. Small classes registered under "Test." names play the cases: a plain object, a
 * derived one, a component, a singleton and three that can't be made. Plain's constructor and
 * Part's OnCreate write into a shared list, so its entries show what was made, how often and in
 * which order. Failures are read from the captured log instead.
 */
#include "app/core/startup/ServiceInitializer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "foundation/threads/Singleton.h"

using Corvane::Initializer::ServiceInitializer;
using testing::ElementsAre;

namespace {

// Outlives the single test, so the fixture's constructor has to empty it.
std::vector<std::string> made;

}  // namespace

namespace StartupTest {

class Plain : public Engine::Object {
    ENGINE_CLASS(Plain)
public:
    Plain() { made.push_back("plain"); }
};

// Adds nothing of its own: making one runs Plain's constructor, so it shows up as "plain".
class Special : public Plain {
    ENGINE_CLASS(Special)
};

class Part : public Engine::Component {
    ENGINE_CLASS(Part)
public:
    // The path tells two things at once: under which parent the node hangs and that it bears the
    // class's registered name.
    void OnCreate() override { made.push_back(GetNode()->Path()); }
};

class Service : public Singleton<Service> {
    ENGINE_CLASS(Service)
};

class Failing : public Engine::Object {
    ENGINE_CLASS(Failing)
public:
    Failing() { throw Engine::ArgumentError("no luck"); }
};

class FailingPart : public Engine::Component {
    ENGINE_CLASS(FailingPart)
public:
    // Fails later than Failing does: the component already exists when OnCreate throws.
    void OnCreate() override { throw Engine::ArgumentError("no place"); }
};

class NeedsMore : public Engine::Object {
    ENGINE_CLASS(NeedsMore)
public:
    // With this constructor declared, C++ supplies no default one, so the class is found by name
    // and still can't be made.
    explicit NeedsMore(int) {}
};

ENGINE_REGISTER(StartupTest::Plain, "Test.Plain")
ENGINE_REGISTER(StartupTest::Special, "Test.Special")
ENGINE_REGISTER(StartupTest::Part, "Test.Part")
ENGINE_REGISTER(StartupTest::Service, "Test.Service")
ENGINE_REGISTER(StartupTest::Failing, "Test.Failing")
ENGINE_REGISTER(StartupTest::FailingPart, "Test.FailingPart")
ENGINE_REGISTER(StartupTest::NeedsMore, "Test.NeedsMore")

void Plain::Describe(Engine::ClassBuilder<Plain>&) {}
void Special::Describe(Engine::ClassBuilder<Special>&) {}
void Part::Describe(Engine::ClassBuilder<Part>&) {}
void Service::Describe(Engine::ClassBuilder<Service>& c) {
    // Service leaves no mark in the list; the test compares the object found by type with this
    // one.
    c.Instance(&Service::Instance);
}
void Failing::Describe(Engine::ClassBuilder<Failing>&) {}
void FailingPart::Describe(Engine::ClassBuilder<FailingPart>&) {}
void NeedsMore::Describe(Engine::ClassBuilder<NeedsMore>&) {}

}  // namespace StartupTest

using namespace StartupTest;

struct ServiceInitializerTest : testing::Test {
    ServiceInitializerTest() { made.clear(); }
    void Make(const std::vector<std::string>& classes) {
        ServiceInitializer::Initialize(classes, parent);
    }
    // Stands before the parent because members are built in this order and the node is created
    // with a runtime in place.
    Engine::Runtime runtime;
    Engine::Node* parent = Engine::Node::Create("Services");
};

TEST_F(ServiceInitializerTest, MakesEachKindOfClassOnceAndInOrder) {
    // The empty name leaves no trace, and of the last entry just the part before the comma names
    // the class.
    Make({"Test.Part", "", "Test.Service", "Test.Special, SomeLibrary"});
    // Names made before are passed over, whatever their order: the list keeps its two entries.
    Make({"Test.Special", "Test.Part"});
    EXPECT_THAT(made, ElementsAre("/Services/Test.Part", "plain"));
    EXPECT_EQ(ServiceInitializer::Instance<Service>(), Service::Instance());
    // A service is found under its base class, too.
    EXPECT_NE(ServiceInitializer::Instance<Plain>(), nullptr);
    EXPECT_EQ(ServiceInitializer::Instance<Plain>(), ServiceInitializer::Instance<Special>());
}

TEST_F(ServiceInitializerTest, LogsWhatFailsAndGoesOn) {
    const Engine::Log::Capture log;
    // The four that fail come first, so "plain" in the list proves that the loop went on after
    // them.
    ServiceInitializer::Initialize(
        {"Test.Nobody", "Test.Failing", "Test.NeedsMore", "Test.FailingPart", "Test.Plain"},
        parent);
    EXPECT_THAT(log.Texts(Engine::LogLevel::Error),
                ElementsAre("Class Test.Nobody not found",
                            "Class Test.Failing can't be initialized: no luck",
                            "Class Test.NeedsMore has no default constructor",
                            "Class Test.FailingPart can't be initialized: no place"));
    EXPECT_THAT(made, ElementsAre("plain"));
    // A component whose OnCreate threw isn't handed out afterwards.
    EXPECT_EQ(ServiceInitializer::Instance<FailingPart>(), nullptr);
    EXPECT_FALSE(ServiceInitializer::IsClassValid("Test.NeedsMore"));
    EXPECT_TRUE(ServiceInitializer::IsClassValid("Test.Service"));
}
