/*
 * Checks which sphere a ray meets first, and how far away it may be. The tests place nodes with
 * spheres, cast rays from tables and compare the node that comes back, where null means a miss.
 * Centre, radius and stretch are given in the node's own space, so its position, rotation and
 * scale take part in the numbers below.
 */
#include "engine/scene/HitSphere.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"

using namespace Engine;

TEST(HitSphere, NearestOneBeforeTheRay) {
    Runtime runtime;
    // With scale s, the ball has the radius s and its centre lies s above the node. "far" thus
    // reaches from y 0 to 4 and from z 18 to 22, and "near" has its front at z 9.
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
    // Taken from the same float as the node's position, because 1e12 itself is not a float: its
    // neighbours there are 65536 apart.
    const double distant = 1e12f;
    struct Case {
        DoubleVector origin, direction;
        double maxDistance;
        const char* hit;
    };
    // A limit of 9.1 reaches the front of "near" at 9, and 8.9 does not; the length of the
    // direction plays no part. A ray at y 2.5 passes over "near", whose top is at 2. "distant"
    // ends at y 20, so aiming at 19 hits and at 21 misses. A direction of zero hits nothing.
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

TEST(HitSphere, LongOnesAreHitAtTheirEnds) {
    Runtime runtime;
    Node* node = Node::Create("rock");
    node->SetLocalPosition({0, 0, 10});
    node->SetLocalScale({2, 2, 2});
    node->SetLocalRotation(
        Quaternion::AngleAxis(90, Vector3::Forward));  // Its x axis stands upright.
    HitSphere* rock = node->Add<HitSphere>();
    rock->Radius = 1;
    // Radius times stretch times scale gives half axes of 6, 2 and 1. After the rotation, 6 points
    // along world y and 2 along world x, so the limits lie between 5.9 and 6.1 and between 1.9 and
    // 2.1.
    rock->Stretch = {3, 1, 0.5f};
    const std::tuple<double, double, bool> cases[] = {
        {0, 5.9, true}, {0, -5.9, true}, {0, 6.1, false}, {1.9, 0, true}, {2.1, 0, false}};
    for (const auto& [x, y, isHit] : cases)
        EXPECT_EQ(HitSphere::Cast(DoubleVector{x, y, 0}, {0, 0, 1}) != nullptr, isHit)
            << x << " " << y;
    // Its front is one unit before its middle.
    EXPECT_TRUE(HitSphere::Cast(DoubleVector{0, 0, 0}, {0, 0, 1}, 9.01));
    EXPECT_FALSE(HitSphere::Cast(DoubleVector{0, 0, 0}, {0, 0, 1}, 8.99));
}
