#include "engine/scene/HitSphere.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"

using namespace Engine;

TEST(HitSphere, NearestOneBeforeTheRay) {
    Runtime runtime;
    const auto add = [](const char* name, const Vector3& position, float scale) {
        Node* node = Node::Create(name);
        node->SetLocalPosition(position);
        node->SetLocalScale({scale, scale, scale});
        HitSphere* sphere = node->Add<HitSphere>();
        sphere->Center = {0, 1, 0};
        sphere->Radius = 1;
        return node;
    };
    // Each ball stands on its node, as high as the node's scale.
    add("far", {0, 0, 20}, 2);
    add("near", {0, 0, 10}, 1);
    add("distant", {1e12f, 0, 0}, 10);
    add("off", {0, 0, 5}, 1)->SetActive(false);
    const double infinite = std::numeric_limits<double>::infinity();
    const double distant = 1e12f;
    struct Case {
        DoubleVector origin, direction;
        double maxDistance;
        const char* hit;
    };
    const Case cases[] = {
        {{0, 1, 0}, {0, 0, 1}, infinite, "near"},
        {{0, 1, 0}, {0, 0, 5}, 9.1, "near"},
        {{0, 1, 0}, {0, 0, 1}, 8.9, ""},
        {{0, 1, 0}, {0, 0, -1}, infinite, ""},
        {{0, 1, 10}, {0, 0, 1}, infinite, "far"},  // begins inside "near"
        {{0, 2.5, 0}, {0, 0, 1}, infinite, "far"},
        {{0, 4.5, 0}, {0, 0, 1}, infinite, ""},
        {{0, 10, 0}, {1, 0, 0}, infinite, "distant"},
        {{0, 21, 0}, {1, 0, 0}, infinite, ""},
        {{0, 0, 0}, {distant, 19, 0}, infinite, "distant"},
        {{0, 0, 0}, {distant, 21, 0}, infinite, ""},
        {{0, 1, 0}, {0, 0, 0}, infinite, ""},
    };
    for (const Case& c : cases) {
        const Node* hit = HitSphere::Cast(c.origin, c.direction, c.maxDistance);
        EXPECT_EQ(hit ? hit->Name() : "", c.hit)
            << "from y " << c.origin.y << ", z " << c.origin.z << " towards " << c.direction.x
            << " " << c.direction.y << " " << c.direction.z;
    }
}
