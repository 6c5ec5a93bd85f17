/*
 * Compares lists with stored pictures, to see how their rows are cut off at the edges or fade out
 * there. Planets supplies eight named rows under one header. The fixture sets up a flat camera and
 * a root control, and places controls by their distance from the upper left corner. Layout has to
 * run after a scroll and before the picture is taken, as it runs the frames and lays out the tree.
 */
#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/scene/Layers.h"
#include "tests/support/PictureTest.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/FadeClippingPanel.h"
#include "ui/toolkit/widgets/ListControl.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

/// Rows with a word in white, on a blue ground every other one; the header is red.
class Planets : public ListControl {
public:
    int ItemCount(int) override { return 8; }
    float GetHeaderSpace(int) override { return 28; }
    float GetItemSpace(int, int) override { return 40; }
    // Less depth is nearer to the camera, so at -2 the header covers the rows that slide beneath
    // it at 0.
    Control* CreateHeader(int) override { return MakeRow("Planets", {0.5f, 0.1f, 0.1f}, -2); }
    Control* CreateItem(int, int index) override {
        static constexpr const char* Names[] = {"Mercury", "Venus",  "Earth",  "Mars",
                                                "Jupiter", "Saturn", "Uranus", "Neptune"};
        // Even rows have an alpha of 0 and let the ground behind the list show through.
        return MakeRow(Names[index], {0.1f, 0.3f, 0.7f, index % 2 ? 1.0f : 0.0f}, 0);
    }

private:
    // The coloured sprite is itself the row that the list places. The word is a child that fills
    // it, less 16 points on the left, and so follows each move.
    static Control* MakeRow(const char* name, const Color& color, float depth) {
        Node* node = Node::Create(name);
        node->SetLocalPosition({0, 0, depth});
        auto* ground = node->Add<Sprite>();
        ground->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
        ground->color = color;
        ground->uv_size = {1, 1};
        ground->uv_width = ground->uv_height = 1;
        ground->SetMaterial(Resources::Load<Material>("Materials/Interface/Plain"));
        auto* text = Node::Create("Text", node)->Add<SpriteText>();
        text->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        text->BorderMin.x = 16;
        text->SetFont(Resources::Load<SpriteFontDefinition>("Fonts/Regular"));
        text->SetBaseCharacterSize(17);
        text->SetText(name);
        return ground;
    }
};

/// An interface of 320 × 180 pixels over a ground that is half dark and half bright.
class ListPicturesTest : public PictureTest {
protected:
    ListPicturesTest() {
        Camera& camera = AddCamera({0.06f, 0.09f, 0.16f});
        camera.SetOrthographic(true);
        // Half the height of the picture: 90 up and 90 down make 180, so one unit of the scene is
        // one pixel.
        camera.SetOrthographicSize(90);
        camera.SetNear(-1000);
        camera.SetCullingMask(Layers::Mask("World") | Layers::Mask("Interface"));
        root = Node::Create("Interface")->Add<Control>();
        root->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    }

    // Fixed to the left and upper edges, so place.x counts from the left and place.y downwards
    // from the top.
    template <class T>
    T& Add(const char* name, Vector2 place, Vector2 size) {
        Node* node = Node::Create(name, root->GetNode());
        T& control = *node->Add<T>();
        control.Anchor = {anchor::MIN_SIDE, anchor::MAX_SIDE};
        control.BorderMin.x = place.x;
        control.BorderMax.y = place.y;
        control.DesignSize = size;
        return control;
    }

    void Layout(int count = 3) {
        for (int i = 0; i < count; ++i) {
            RunFrames();
            root->Layout(nullptr);
        }
    }

    Ref<Control> root;
};

TEST_F(ListPicturesTest, ListsEndAtTheirEdgesOrFade) {
    const Ref<Material> bright = Solid({0.95f, 0.8f, 0.4f});
    auto& ground = AddMesh("Ground", Resources::Load<Mesh>("Meshes/Quad"), bright);
    // 160 wide around x = 80, it reaches from the middle of the picture to its right edge. The
    // plain list (10 to 150) thus lies on the dark half and the fading one (170 to 310) on the
    // bright half. At depth 500 the ground is behind both.
    ground.GetNode()->SetLocalPosition({80, 0, 500});
    ground.GetNode()->SetLocalScale({160, 180, 1});

    auto& plain = Add<Planets>("Plain", {10, 20}, {140, 140});
    auto& fading = Add<Planets>("Fading", {170, 20}, {140, 140});
    // The panel is a child of the list, filling it, and is also handed over as its clippingPanel.
    auto* panel = Node::Create("Panel", fading.GetNode())->Add<FadeClippingPanel>();
    panel->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    panel->fadeShader = Shader::Find("Interface/Fade");
    panel->topFade = panel->bottomFade = 40;
    fading.clippingPanel = panel;
    Layout();
    // At 35 both ends cut through rows: row 0 (28 to 68) is partly beneath the header, and of row
    // 3, which starts at 148, the view up to 175 shows 27 of 40 points.
    plain.ScrollToPos(35, false, false);
    fading.ScrollToPos(35, false, false);
    Layout();
    ExpectPicture("toolkit-lists");
}

TEST_F(ListPicturesTest, WithoutAFadeTheGroundStaysToo) {
    AddMesh("Ground", Resources::Load<Mesh>("Meshes/Quad"), Solid({0.95f, 0.8f, 0.4f}))
        .GetNode()
        ->SetLocalScale({320, 180, 1});
    // No fade shader is set here, unlike in the test above.
    Add<FadeClippingPanel>("Panel", {10, 20}, {140, 140});
    Layout();
    // This is the middle of the panel, 70 from its left and upper edges, and also half the height
    // of the picture, so it is the same pixel whether rows count from the top or the bottom.
    EXPECT_TRUE(IsColor(Draw()->GetPixel(80, 90), {0.95f, 0.8f, 0.4f}));
}

}  // namespace
}  // namespace Corvane::Interface
