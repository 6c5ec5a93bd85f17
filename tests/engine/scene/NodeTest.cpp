/*
 * Checks how nodes are found by path and how local and world transforms depend on each other. The
 * path test opens two scenes with repeated names and compares full paths, so that it shows which
 * of several candidates wins. The transform tests build small chains of parents and compare
 * positions worked out by hand. The last one puts nodes at distances where floats are too coarse,
 * and reads their offset from a camera.
 */
#include "engine/scene/Node.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Scene.h"

using namespace Engine;

namespace {

// The node stays detached, so whole trees can be built before a scene takes them over.
Node* Make(const char* name, Node* parent) {
    Node* node = Node::CreateDetached(name);
    if (parent)
        node->SetParent(parent, false);
    return node;
}

std::string PathOf(const Node* node) {
    return node ? node->Path() : "none";
}

void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-5f) {
    EXPECT_LT((a - b).Length(), tolerance)
        << a.x << " " << a.y << " " << a.z << " and " << b.x << " " << b.y << " " << b.z;
}

}  // namespace

TEST(Node, IsFoundByPath) {
    Runtime runtime;
    Node* first = Make("First", nullptr);
    Node* panel = Make("Panel", first);
    Make("Title", Make("Bar", panel));
    Node* hidden = Make("Hidden", panel);
    Make("Inside", hidden);
    hidden->SetActive(false);
    Node* second = Make("Second", nullptr);
    Make("Close", Make("Panel", second));
    Make("Title", second);
    Scene::Open("One", {first});
    Scene::Open("Two", {second});
    Node::Create("Kept")->KeepAcrossLoads();

    // Without a leading slash a path may begin at any depth, and with one it begins at a root. The
    // search goes on when a first match leads nowhere: "Panel/Close" fails below First and
    // succeeds below Second. "Title" gives the deep one in the first scene, not the shallower one
    // in the second. Inactive nodes and what lies below them are not found.
    const std::pair<const char*, const char*> global[] = {
        {"Panel", "/First/Panel"},
        {"Title", "/First/Panel/Bar/Title"},
        {"/First", "/First"},
        {"/Second/Panel/Close", "/Second/Panel/Close"},
        {"/Panel", "none"},
        {"Panel/Close", "/Second/Panel/Close"},  // The first Panel has none.
        {"Panel/Bar/Title", "/First/Panel/Bar/Title"},
        {"Hidden", "none"},
        {"Panel/Hidden", "none"},
        {"Inside", "none"},
        {"Kept", "/Kept"},
        {"", "none"},
        {"/", "none"},
        {"First/", "/First"},
    };
    for (const auto& [path, expected] : global)
        EXPECT_EQ(PathOf(Node::FindGlobal(path)), expected) << path;

    // Find begins at the direct children, so "Bar" alone is not found, but it does pass through
    // inactive nodes.
    const std::pair<const char*, const char*> below[] = {
        {"Panel", "/First/Panel"},
        {"Panel/Hidden/Inside", "/First/Panel/Hidden/Inside"},
        {"Bar", "none"},
        {"", "none"},
    };
    for (const auto& [path, expected] : below)
        EXPECT_EQ(PathOf(first->Find(path)), expected) << path;
    // Searches at any depth, inactive nodes included, but leaves out the node itself.
    EXPECT_EQ(PathOf(first->FindDescendant("Inside")), "/First/Panel/Hidden/Inside");
    EXPECT_EQ(PathOf(first->FindDescendant("First")), "none");
}

TEST(Node, KeepsItsPlaceInTheWorldWhenItMovesInTheTree) {
    Runtime runtime;
    Node* parent = Node::Create("Parent");
    parent->SetLocalPosition({1, 2, 3});
    parent->SetLocalRotation(Quaternion::AngleAxis(90, Vector3::Up));
    parent->SetLocalScale({2, 2, 2});
    Node* child = Node::Create("Child");
    child->SetLocalPosition({5, 0, 0});
    child->SetLocalScale({1, 4, 1});

    // With true, the world transform stays and the local one is worked out anew. The offset (4,
    // -2, -3) from the parent, turned back by 90 degrees, is (3, -2, 4), and halved by the scale
    // it is (1.5, -1, 2).
    child->SetParent(parent, true);
    ExpectNear(child->Position(), {5, 0, 0});
    ExpectNear(child->LossyScale(), {1, 4, 1});
    EXPECT_LT(Quaternion::Angle(child->Rotation(), Quaternion::Identity), 0.1f);
    // Seen from the parent, which looks along world x.
    ExpectNear(child->LocalPosition(), {1.5f, -1, 2});

    // With false, the local numbers stay, so the same (1.5, -1, 2) now counts from the world's
    // origin.
    child->SetParent(nullptr, false);
    ExpectNear(child->Position(), {1.5f, -1, 2});
    // The first move is allowed, as the child is a root by now. The second would close a circle
    // and has to be refused.
    EXPECT_THROW(
        {
            parent->SetParent(child, true);
            child->SetParent(parent, true);
        },
        ArgumentError);
}

TEST(Node, TransformsPointsWithScaleAndDirectionsWithout) {
    Runtime runtime;
    Node* parent = Node::Create("Parent");
    parent->SetLocalPosition({10, 0, 0});
    parent->SetLocalScale({2, 2, 2});
    Node* node = Node::Create("Node", parent);
    node->SetLocalRotation(Quaternion::AngleAxis(90, Vector3::Up));
    node->SetLocalPosition({0, 1, 0});

    // The quarter turn makes (3, 0, 0) of the point, the node's own position adds (0, 1, 0), the
    // parent's scale doubles this to (6, 2, 0), and its position adds 10 to x. A direction takes
    // part in the turn alone and keeps its length of 3.
    ExpectNear(node->TransformPoint({0, 0, 3}), {16, 2, 0});
    ExpectNear(node->InverseTransformPoint({16, 2, 0}), {0, 0, 3});
    ExpectNear(node->TransformDirection({0, 0, 3}), {3, 0, 0});
    ExpectNear(node->InverseTransformDirection({3, 0, 0}), {0, 0, 3});
    ExpectNear(node->LocalToWorld().TransformPoint({0, 0, 3}), {16, 2, 0});
    ExpectNear(node->WorldToLocal().TransformPoint({16, 2, 0}), {0, 0, 3});

    // What is above it has moved.
    parent->SetLocalPosition({0, 0, 0});
    // Nothing was called on the node itself, so its world position has to follow the parent's
    // change: (0, 1, 0) doubled.
    ExpectNear(node->Position(), {0, 2, 0});
    node->SetPosition({4, 4, 4});
    ExpectNear(node->LocalPosition(), {2, 2, 2});
    node->LookAt({4, 4, 0});
    ExpectNear(node->TransformDirection({0, 0, 1}), {0, 0, -1});

    // A flat node has no way back from the world.
    node->SetLocalScale({1, 1, 0});
    EXPECT_EQ(node->WorldToLocal(), Matrix4x4());
}

TEST(Node, StaysExactNearACameraThatIsFarAway) {
    Runtime runtime;
    Node* far = Node::Create("Far");
    far->SetLocalPosition({1e9f, 0, 0});
    Node* body = Node::Create("Body", far);
    // Floats near 1e9 are 64 apart, so this sum is exact, but adding the part's 0.25 to it
    // directly would lose the 0.25. Far and Body have to cancel out to 64 first.
    body->SetLocalPosition({-1e9f + 64, 0, 0});
    Node* part = Node::Create("Part", body);
    part->SetLocalPosition({0.25f, 0, 0});
    ExpectNear(part->Position(), {64.25f, 0, 0});
    Node* camera = Node::Create("Camera", far);
    camera->SetLocalPosition({0.125f, 0, 0});
    Node* near = Node::Create("Near", far);
    near->SetLocalPosition({0.375f, 0, 0});
    // Both x values would round to the same float in world space. Relative to the camera's precise
    // position, 0.375 - 0.125 leaves exactly 0.25.
    EXPECT_EQ(near->LocalToWorld(camera->PrecisePosition()).m03, 0.25f);
}
