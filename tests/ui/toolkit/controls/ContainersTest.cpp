/*
 * Builds small trees of container controls on a simulated phone, lays them out from the root and
 * compares the resulting borders, sizes and positions. The fixture keeps the runtime and a root
 * that fills the screen, and the tests hang their controls below that root. Sizes and borders are
 * set in points but come out of the layout in pixels, 3 to a point on this phone, which is where
 * the factors of 3 come from.
 */
#include <gtest/gtest.h>

#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/SafeZones.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/controls/PortionsControl.h"
#include "ui/toolkit/controls/SafeZoneControl.h"
#include "ui/toolkit/controls/ScalingPanel.h"

namespace Corvane::Interface {
namespace {

using Engine::Node;
using Engine::Vector2;
using enum anchor;

class ContainersTest : public testing::Test {
protected:
    // The runtime has to exist before the first node, so the root is made in the body, after the
    // initializer list.
    explicit ContainersTest(const std::string& profile = "phone") : runtime_(FixedTime(profile)) {
        root_ = Add<Control>(nullptr);
        root_->Anchor = {BOTH_SIDE, BOTH_SIDE};
    }

    // A null parent makes a node without a parent, as the fixture does for its root.
    template <class T>
    static T* Add(Control* parent) {
        return Node::Create("Node", parent ? parent->GetNode() : nullptr)->Add<T>();
    }

    Engine::Runtime runtime_;
    Control* root_;
};

TEST_F(ContainersTest, SafeZoneProtectsTheSidesThatReachTheScreensEdge) {
    const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
    // With an inset of 0 the checks below could not tell a protected side from an unprotected one.
    ASSERT_GT(insets.top, 0);
    // Insets are in pixels and borders in points, hence the division by 3.
    const float top = insets.top / 3;
    auto* zone = Add<SafeZoneControl>(root_);
    zone->Anchor = {BOTH_SIDE, BOTH_SIDE};
    root_->Layout(nullptr);
    EXPECT_EQ(zone->BorderMax.y, 0);
    // Takes effect at once: the border is checked without another Layout.
    zone->SetAutomatic(true);
    EXPECT_EQ(zone->BorderMax.y, top);
    EXPECT_EQ(zone->BorderMin.y, insets.bottom / 3);
    EXPECT_EQ(zone->BorderMin.x, 0);
    // The forced state wins over the automatic one, again without a Layout.
    zone->SetForcedTopSafeZone(SafeZoneControl::ForcedState::ForcedDisabled);
    EXPECT_EQ(zone->BorderMax.y, 0);

    // Attached to the bottom only, and then in a parent that ends below the top.
    auto* bar = Add<SafeZoneControl>(root_);
    bar->SetAutomatic(true);
    bar->Anchor = {BOTH_SIDE, MIN_SIDE};
    auto* half = Add<Control>(root_);
    half->Anchor = {BOTH_SIDE, MIN_SIDE};
    half->DesignSize = {0, 300};
    auto* inHalf = Add<SafeZoneControl>(half);
    inHalf->SetAutomatic(true);
    inHalf->Anchor = {BOTH_SIDE, BOTH_SIDE};
    root_->Layout(nullptr);
    for (const SafeZoneControl* control : {bar, inHalf}) {
        EXPECT_EQ(control->BorderMax.y, 0);
        EXPECT_EQ(control->BorderMin.y, insets.bottom / 3);
    }
}

TEST_F(ContainersTest, SafeZoneStaysInABarAtTheBottomHoweverItsEdgeIsRounded) {
    auto* panel = Add<SafeZoneControl>(root_);
    panel->SetAutomatic(true);
    // The panel leaves the bottom inset alone, so the bar reaches the screen's edge and the zone
    // inside it has to add the border itself.
    panel->SetForcedBottomSafeZone(SafeZoneControl::ForcedState::ForcedDisabled);
    panel->Anchor = {BOTH_SIDE, BOTH_SIDE};
    auto* bar = Add<Control>(panel);
    bar->Anchor = {BOTH_SIDE, MIN_SIDE};
    auto* zone = Add<SafeZoneControl>(bar);
    zone->SetAutomatic(true);
    zone->Anchor = {BOTH_SIDE, MIN_SIDE};
    // Quarter points end between pixels: 40.25 points are 120.75 pixels. The zone must still count
    // as touching the edge, whichever way that is rounded. A step of 0.25 is exact in a float, so
    // the heights don't drift.
    for (float height = 40; height < 80; height += 0.25f) {
        bar->DesignSize.y = height;
        root_->Layout(nullptr);
        EXPECT_EQ(zone->BorderMin.y, SafeZones::GetInterfaceSafeZoneInsets().bottom / 3) << height;
    }
}

// The design size over the initial one gives the scale, 200 / 100 = 2. The panel and its child are
// laid out at the initial 100 × 50 points, 300 × 150 pixels, and the node's scale does the
// stretching. Size(true) includes that scale and gives 200 × 100 points.
TEST_F(ContainersTest, ScalingPanelStretchesWhatWasLaidOutInItsInitialSize) {
    auto* panel = Add<ScalingPanel>(root_);
    panel->InitialSize = {100, 50};
    panel->DesignSize = {200, 100};
    auto* child = Add<Control>(panel);
    child->Anchor = {BOTH_SIDE, BOTH_SIDE};
    root_->Layout(nullptr);
    EXPECT_EQ(panel->GetNode()->LocalScale(), (Engine::Vector3{2, 2, 1}));
    EXPECT_EQ(panel->size, (Vector2{300, 150}));
    EXPECT_EQ(panel->Size(true), (Vector2{200, 100}));
    EXPECT_EQ(child->size, (Vector2{300, 150}));
}

TEST_F(ContainersTest, TitleStaysInTheMiddleBetweenUnequalSides) {
    auto* bar = Utils::CreateComponent<NavigationBar>("Templates/Interface/TitleBar");
    bar->GetNode()->SetParent(root_->GetNode(), false);
    // The left side takes 40 + 8 = 48 points. The title keeps that much free on both sides, plus
    // its own 8, so that it stays at 0 instead of moving right.
    bar->LeftControl->DesignSize.x = 40;
    bar->LeftControl->BorderMin.x = 8;
    root_->Layout(nullptr);
    const float own = 8;  // The title's, in its template
    EXPECT_EQ(bar->CenterControl->BorderMin.x, 48 + own);
    EXPECT_EQ(bar->CenterControl->BorderMax.x, 48 + own);
    EXPECT_EQ(bar->CenterControl->position.x, 0);
    EXPECT_EQ(bar->CenterControl->GetNode()->Name(), "Title");
}

TEST_F(ContainersTest, PortionsShareTheWidth) {
    struct Case {
        float width;
        std::vector<float> portions;
        std::vector<float> widths;
    };
    // Without portions the children share evenly in whole points and the last takes the rest: 100,
    // 100, 101. In the second case 0.25 is a share of 400 and 120 a width in points; the last
    // child gets what remains, 400 - 100 - 120 = 180, and not the 200 its 0.5 would give.
    const Case cases[] = {
        {301, {}, {100, 100, 101}}, {400, {0.25f, 120, 0.5f}, {100, 120, 180}}, {90, {}, {90}}};
    for (const Case& c : cases) {
        auto* control = Add<PortionsControl>(root_);
        control->DesignSize = {c.width, 20};
        control->SetPortions(c.portions);
        std::vector<Control*> children;
        for (size_t i = 0; i < c.widths.size(); ++i)
            children.push_back(Add<Control>(control));
        root_->Layout(nullptr);
        // Positions are those of centres, so the left edge lies half the width away: 400 points
        // are 1200 pixels, and the edge is 600 to the left.
        float left = control->position.x - c.width * 3 / 2;
        for (size_t i = 0; i < children.size(); ++i) {
            EXPECT_NEAR(children[i]->size.x, c.widths[i] * 3, 1e-3) << c.width << " " << i;
            EXPECT_NEAR(children[i]->position.x - children[i]->size.x / 2, left, 1e-2);
            left += children[i]->size.x;
        }
    }
    // Another child: the rest makes room in the same call.
    auto* control = Add<PortionsControl>(root_);
    control->DesignSize = {100, 20};
    auto* first = Add<Control>(control);
    root_->Layout(nullptr);
    EXPECT_EQ(first->size.x, 300);
    auto* second = Add<Control>(control);
    root_->Layout(nullptr);
    EXPECT_EQ(first->size.x, 150);
    // No Layout follows: the first child gets the whole width back as soon as the second is
    // destroyed.
    Engine::DestroyNow(second->GetNode());
    EXPECT_EQ(first->size.x, 300);
}

}  // namespace
}  // namespace Corvane::Interface
