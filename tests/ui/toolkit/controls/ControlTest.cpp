/*
 * Checks how a control turns anchors, borders and design sizes into pixels, how opacity and
 * visibility affect the layout, and how children are found by name. Most tests build a tree with
 * AddControl, call Layout on its root with no parent and read the results from the controls. Each
 * test needs its own runtime before it makes a node, because the screen given to that runtime sets
 * the scale from points to pixels.
 */
#include "ui/toolkit/controls/Control.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {
namespace {

using Engine::Node;
using Engine::Vector2;
using enum anchor;

struct ScreenOf {
    int width;
    int height;
    float dpi;
    float scale;  // Pixels a point
};

// The scales are expectations, which the anchor test compares with Utils::PixelScale() before it
// relies on them. The 1.5 matters most, since it puts whole points between pixels.
constexpr ScreenOf Screens[] = {{1280, 720, 96, 1}, {1920, 1080, 96, 1.5f}, {3840, 2160, 163, 3}};

Engine::Options OptionsFor(const ScreenOf& screen) {
    return FixedTime(screen.width, screen.height, screen.dpi);
}

Control* AddControl(const std::string& name, Control* parent) {
    return Node::Create(name, parent ? parent->GetNode() : nullptr)->Add<Control>();
}

// Allows for the float error that scaling brings; the text says which case failed.
void ExpectNear(Vector2 a, Vector2 b, const std::string& where) {
    EXPECT_NEAR(a.x, b.x, 1e-3) << where;
    EXPECT_NEAR(a.y, b.y, 1e-3) << where;
}

TEST(Control, StandsWhereItsAnchorsSay) {
    // In a parent of 400 × 200 points whose initial size was half of that. Borders (10, 20).
    struct Case {
        anchor kind;
        Vector2 size;   // Points
        Vector2 place;  // From the parent's centre
    };
    // Along x, MIN_SIDE starts at the parent's left edge, -200, and adds the border 10 and half
    // the width 50: -140. BOTH_SIDE keeps 400 - 10 - 20 = 370, and its unequal borders shift the
    // centre by (10 - 20) / 2 = -5, as they do for CENTER. RATIO doubles sizes and borders,
    // because the parent is twice its initial size.
    const Case cases[] = {
        {MIN_SIDE, {100, 50}, {50 - 200 + 10, 25 - 100 + 10}},
        {MAX_SIDE, {100, 50}, {200 - 50 - 20, 100 - 25 - 20}},
        {BOTH_SIDE, {370, 170}, {-5, -5}},
        {CENTER, {100, 50}, {-5, -5}},
        {RATIO, {200, 100}, {(50 + 10) * 2 - 200, (25 + 10) * 2 - 100}},
    };
    for (const ScreenOf& screen : Screens) {
        Engine::Runtime runtime(OptionsFor(screen));
        ASSERT_EQ(Utils::PixelScale(), screen.scale);
        Control* root = AddControl("Root", nullptr);
        root->Anchor = {BOTH_SIDE, BOTH_SIDE};
        Control* parent = AddControl("Parent", root);
        parent->DesignSize = {400, 200};
        parent->InitialSize = {200, 100};
        // Moves the centred parent right by half of this, 15 points. The expected places below add
        // it, since a control's position counts from the middle of the screen and not from its
        // parent.
        parent->BorderMin = {30, 0};
        for (const Case& c : cases) {
            Control* control = AddControl("Control", parent);
            control->Anchor = {c.kind, c.kind};
            control->DesignSize = {100, 50};
            control->BorderMin = {10, 10};
            control->BorderMax = {20, 20};
            root->Layout(nullptr);
            const std::string where =
                std::string(Engine::EnumName(c.kind)) + " at scale " + std::to_string(screen.scale);
            ExpectNear(root->size, {float(screen.width), float(screen.height)}, where);
            ExpectNear(control->size, c.size * screen.scale, where);
            ExpectNear(control->position, (c.place + Vector2{15, 0}) * screen.scale, where);
            // The root is centred on the origin, so the node's world position has to agree with
            // the control's own.
            const Engine::Vector3 world = control->GetNode()->Position();
            ExpectNear({world.x, world.y}, control->position, where);
            Engine::DestroyNow(control->GetNode());
        }
    }
}

TEST(Control, KeepsItsShapeAndWholePixels) {
    Engine::Runtime runtime(OptionsFor(Screens[1]));  // 1.5
    Control* root = AddControl("Root", nullptr);
    root->Anchor = {BOTH_SIDE, BOTH_SIDE};
    Control* picture = AddControl("Picture", root);
    picture->InitialSize = {100, 50};
    picture->DesignSize = {400, 100};
    picture->keepProportions = true;
    // The design size asks for 4 times the width but 2 times the height. The smaller factor wins,
    // so 100 × 50 becomes 200 × 100 and fits into both.
    EXPECT_EQ(picture->expected_size(*root, true), (Vector2{200, 100}));

    picture->keepProportions = false;
    picture->DesignSize = {3, 3};
    // A border on one side moves a centred control by half of it: 0.5 points × 1.5 = 0.75 pixels,
    // which rounds to 1.
    picture->BorderMin = {1, 1};
    picture->roundPixel = true;
    root->Layout(nullptr);
    EXPECT_EQ(picture->position, (Vector2{1, 1}));  // 0.75

    // 2 points are 3 pixels, already whole. 1.5 points are 2.25 pixels, which become 2, and 2 /
    // 1.5 is 4 / 3.
    EXPECT_FLOAT_EQ(picture->WholePixel(2), 2);
    EXPECT_FLOAT_EQ(picture->WholePixel(1.5), 4 / 3.0f);
    picture->forcedScale = 1;
    // Gives the next even number of pixels above the size, even if that is even already: 10
    // becomes 12 and 9 becomes 10. At a scale of 2, 10 points are 20 pixels, so 22 pixels or 11
    // points come out.
    EXPECT_EQ(picture->EvenSize(10), 12);
    EXPECT_EQ(picture->EvenSize(9), 10);
    picture->forcedScale = 2;
    EXPECT_EQ(picture->EvenSize(10), 11);
}

TEST(Control, OpacityMultipliesAndWhatIsInvisibleIsLeftAlone) {
    Engine::Runtime runtime(OptionsFor(Screens[0]));
    Control* root = AddControl("Root", nullptr);
    Control* panel = AddControl("Panel", root);
    Control* text = AddControl("Text", panel);
    panel->alpha = text->alpha = 0.5f;
    root->Layout(nullptr);
    EXPECT_EQ(text->finalAlpha, 0.25f);

    panel->alpha = 0;
    root->Layout(nullptr);  // Once more, so that it is drawn away
    EXPECT_EQ(text->finalAlpha, 0);
    // The layout before this one passed the 0 down. From now on the children are skipped, so the
    // new size has to wait until the panel can be seen again.
    text->DesignSize = {10, 10};
    root->Layout(nullptr);
    EXPECT_EQ(text->size, Vector2{});
    panel->alpha = 1;
    root->Layout(nullptr);
    EXPECT_EQ(text->size, (Vector2{10, 10}));
}

TEST(Control, FindsControlsThatCameLater) {
    Engine::Runtime runtime(OptionsFor(Screens[0]));
    Control* root = AddControl("Root", nullptr);
    Node* child = Node::Create("Child", root->GetNode());
    // This layout meets a child without a control. It must not remember that, or the one added
    // below would be missed.
    root->Layout(nullptr);
    EXPECT_EQ(Control::GetComponent(child), nullptr);
    auto* control = child->Add<Control>();
    control->DesignSize = {10, 10};
    root->Layout(nullptr);
    EXPECT_EQ(control->size, (Vector2{10, 10}));
    // Destroys the control but not its node, so the next one on the same node must be found in its
    // place.
    Engine::DestroyNow(control);
    control = child->Add<Control>();
    control->DesignSize = {20, 20};
    root->Layout(nullptr);
    EXPECT_EQ(control->size, (Vector2{20, 20}));
}

TEST(Control, IsPlacedInTheCallThatShowsIt) {
    Engine::Runtime runtime(OptionsFor(Screens[0]));
    Control* root = AddControl("Root", nullptr);
    root->Anchor = {BOTH_SIDE, BOTH_SIDE};
    root->Layout(nullptr);
    Control* panel = AddControl("Panel", root);
    // Switched off through the node, so that the control's own SetActive(true) is what shows it.
    // That call places it without a Layout, at the lower left corner of 1280 × 720 around the
    // centre.
    panel->GetNode()->SetActive(false);
    panel->Anchor = {MIN_SIDE, MIN_SIDE};
    panel->SetActive(true);
    EXPECT_EQ(panel->position, (Vector2{-640, -360}));
    // Would move the panel to (-635, -355) if the next call laid it out.
    panel->BorderMin = {5, 5};
    panel->SetActive(true);  // It was: nothing happens.
    EXPECT_EQ(panel->position, (Vector2{-640, -360}));
}

TEST(Control, NeedsRoomForItsActiveChildren) {
    Engine::Runtime runtime(OptionsFor(Screens[1]));
    Control* bar = AddControl("Bar", nullptr);
    bar->DesignSize = {10, 40};
    Control* wide = AddControl("Wide", bar);
    wide->DesignSize = {30, 10};
    wide->BorderMin = {4, 0};
    wide->BorderMax = {6, 0};
    Control* hidden = AddControl("Hidden", bar);
    hidden->DesignSize = {300, 300};
    hidden->SetActive(false);
    // In points and with the bar's own size counted: the width is 30 + 4 + 6 = 40, more than its
    // own 10, and the height is its own 40.
    EXPECT_EQ(bar->sufficient_size(true, true), (Vector2{40, 40}));
    // In pixels and for the children alone: 40 × 1.5 = 60 and 10 × 1.5 = 15. The hidden child's
    // 300 counts in neither call.
    EXPECT_EQ(bar->sufficient_size(false, false), (Vector2{60, 15}));
}

TEST(ControlExtensions, SearchLevelByLevel) {
    Engine::Runtime runtime(OptionsFor(Screens[0]));
    Control* root = AddControl("Root", nullptr);
    // Comes first in the tree but one level deeper than the other icon, so a search that went down
    // branch by branch would find this one. GetChild takes a path instead and doesn't search below
    // it.
    Control* deep = AddControl("Icon", AddControl("B", AddControl("A", root)));
    Control* near = AddControl("Icon", AddControl("C", root));
    EXPECT_EQ(ControlExtensions::GetChildRecursively<Control>(*root, "Icon"), near);
    EXPECT_EQ(ControlExtensions::GetChild<Control>(*root, "A/B/Icon"), deep);
    EXPECT_EQ(ControlExtensions::GetChild<Control>(*root, "Icon"), nullptr);
}

TEST(ControlExtensions, SayWhatATemplateLacks) {
    Engine::Runtime runtime(OptionsFor(Screens[0]));
    Control* root = AddControl("Root", nullptr);
    AddControl("Icon", root);
    // Returns the error's text, or an empty one if nothing was thrown, which then fails the
    // comparison.
    const auto messageOf = [](const auto& action) -> std::string {
        try {
            action();
        } catch (const Engine::ArgumentError& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(&ControlExtensions::NeedChild<Control>(*root, "Icon"),
              ControlExtensions::GetChild<Control>(*root, "Icon"));
    EXPECT_EQ(messageOf([&] { ControlExtensions::NeedChild<Panel>(*root, "Icon"); }),
              "/Root: expected a child \"Icon\" with a Corvane.Interface.Panel");
    EXPECT_EQ(messageOf([] { UIUtils::MakeStyled<Panel>("Templates/Interface/Bubble"); }),
              "Templates/Interface/Bubble has no Corvane.Interface.Panel");
}

}  // namespace
}  // namespace Corvane::Interface
