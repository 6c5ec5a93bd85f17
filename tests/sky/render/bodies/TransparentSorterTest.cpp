/*
 * Checks that a sorter on the camera's node ranks its registered objects by distance, with 0 for
 * the farthest. OnPreCull is called directly, and each object stores the rank it is handed.
 */
#include "sky/render/bodies/TransparentSorter.h"

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

namespace Corvane::Sky {

struct Sorted : TransparentSorter::ISortHelperObject {
    explicit Sorted(float distance) : node(Engine::Node::Create("Sorted")) {
        node->SetPosition({0, 0, distance});
    }
    void OnTransparentSort(const TransparentSorter::TransparentOrderInfo& info) override {
        order = info.order;
    }
    bool isActiveAndEnabled() const override { return true; }
    Engine::Node* transform() const override { return node; }

    Engine::Node* node;
    // Stays at -1 until a rank arrives, which shows that the removed object was passed over.
    int order = -1;
};

TEST(TransparentSorter, RanksTheFarthestFirst) {
    const Engine::Runtime runtime;
    Engine::Node* eye = Engine::Node::Create("Eye");
    auto* camera = eye->Add<Engine::Camera>();
    auto* sorter = eye->Add<TransparentSorter>();
    Sorted near(5), far(-20), middle(10), gone(7);
    for (Sorted* object : {&near, &far, &middle, &gone})
        sorter->AddObject(object, "OnTransparentSorted");
    sorter->RemoveObject(&gone);

    sorter->OnPreCull(*camera);
    // Distance counts, not the side: far lies behind the eye but is 20 away, against 10 and 5.
    EXPECT_EQ(far.order, 0);
    EXPECT_EQ(middle.order, 1);
    EXPECT_EQ(near.order, 2);
    EXPECT_EQ(gone.order, -1);

    // From 9, near is 4 away and middle just 1, so these two change places.
    eye->SetPosition({0, 0, 9});
    sorter->OnPreCull(*camera);
    EXPECT_EQ(near.order, 1);
    EXPECT_EQ(middle.order, 2);
}

}  // namespace Corvane::Sky
