/*
 * Checks helpers that find nodes by name, build their paths and apply a change to a whole tree,
 * and two error paths: a tag coloured twice and a template that does not exist. Each test makes
 * its own Runtime before it touches nodes or the log.
 */
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "foundation/Utils.h"
#include "foundation/device/NativeLog.h"
#include "foundation/screen/SceneObjectExtensions.h"

using Engine::Node;

TEST(Utils, WalksTreesOfNodes) {
    Engine::Runtime runtime;
    Node* root = Node::Create("A");
    Node* first = Node::Create("B", root);
    Node* second = Node::Create("C", root);
    Node* grandchild = Node::Create("C", first);
    grandchild->SetActive(false);

    // Two nodes are called C. The search goes depth first, so the one under B wins over the root's
    // direct child, although it is inactive. The root itself is no candidate, hence nullptr for
    // "A".
    EXPECT_EQ(Utils::FindChildRecursively(root, "C"), grandchild);
    EXPECT_EQ(Utils::FindChildRecursively(root, "A"), nullptr);
    EXPECT_EQ(Utils::GetSceneObjectPath(*grandchild), "/A/B/C");
    EXPECT_EQ(SceneObjectExtensions::FullName(*grandchild), "A/B/C");

    SceneObjectExtensions::SetLayerRecursively(first, 7);
    Utils::SetLayerRecursively(nullptr, 7);
    EXPECT_EQ(grandchild->Layer(), 7);
    EXPECT_EQ(second->Layer(), 0);

    std::string order;
    Utils::UpdateTransformRecursively(root, [&](Node& node) { order += node.Name(); });
    EXPECT_EQ(order, "ABCC");
}

TEST(NativeLog, RefusesASecondColourForATag) {
    Engine::Runtime runtime;
    Corvane::NativeLog::RegisterTagColor("Ads", Engine::Color::White);
    EXPECT_THROW(Corvane::NativeLog::RegisterTagColor("Ads", Engine::Color::White),
                 Engine::ArgumentError);
}

TEST(Utils, TellsOfAMissingTemplate) {
    Engine::Runtime runtime;
    const Engine::Log::Capture log;
    EXPECT_EQ(Utils::CreateComponent<Engine::Component>("No/Such"), nullptr);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "No/Such"));
}
