/*
 * Draws text widgets with real fonts and compares whole pictures, since fading, shrinking and
 * mixed scripts are hard to check as values. The fixture sets up a camera and a root control on
 * which one unit, one point and one pixel are the same. Each test adds texts below that root, lays
 * them out and ends with ExpectPicture.
 */
#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/runtime/Time.h"
#include "tests/support/PictureTest.h"
#include "ui/toolkit/drawing/ScrollingText.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

/// An interface of 320 × 180 pixels, one of which is a point.
class TextPicturesTest : public PictureTest {
protected:
    TextPicturesTest() {
        Camera& camera = AddCamera({0.06f, 0.09f, 0.16f});
        camera.SetOrthographic(true);
        // Half of the 180 pixels in height, so that one unit covers one pixel.
        camera.SetOrthographicSize(90);
        // A near plane behind the camera keeps flat nodes that lie level with it in view.
        camera.SetNear(-10);
        root_ = Node::Create("Interface")->Add<Control>();
        root_->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        root_->forcedScale = 1;
    }

    // Puts a text at a distance of place.x from the MIN side and place.y from the MAX side of the
    // root, so room can change without moving that corner.
    template <class T = SpriteText>
    T& AddText(const char* font, float size, Vector2 place, Vector2 room) {
        Node* node = Node::Create("Text", root_->GetNode());
        auto& text = *node->Add<T>();
        text.forcedScale = 1;
        text.Anchor = {anchor::MIN_SIDE, anchor::MAX_SIDE};
        text.BorderMin.x = place.x;
        text.BorderMax.y = place.y;
        text.DesignSize = room;
        text.SetFont(Resources::Load<SpriteFontDefinition>(font));
        text.SetBaseCharacterSize(size);
        return text;
    }

    void Layout() {
        root_->Layout(nullptr);
        root_->Layout(nullptr);
    }

    Ref<Control> root_;
};

TEST_F(TextPicturesTest, TextsFitTheirRoom) {
    AddText("Fonts/Bold", 17, {10, 8}, {300, 24}).SetText("Saturn");
    SpriteText& cut = AddText("Fonts/Regular", 14, {10, 34}, {120, 20});
    cut.SetText("A ringed planet of gas");
    cut.SetColor({0.62f, 0.67f, 0.75f});
    // This room is as wide as the one to its left, but here the characters may shrink from 14 to 9
    // before anything has to be cut.
    SpriteText& right = AddText("Fonts/Regular", 14, {190, 34}, {120, 20});
    right.SetHorizontalAlignment(HorizontalAlignment::Right);
    right.SetMinCharacterSize(9);
    right.SetText("1 433 530 000 km away");
    SpriteText& paragraph = AddText("Fonts/Regular", 13, {10, 62}, {300, 110});
    paragraph.multiline = true;
    paragraph.SetRichText(true);
    paragraph.SetHorizontalAlignment(HorizontalAlignment::Center);
    paragraph.SetText(
        "The <b>rings</b> are <color=#6ebeff>ice</color>, from dust to houses. "
        "<size=18>土星</size> "
        "turns once in <i>10.7 hours</i>.\n\nČeský Übergröße Ελλάδα Жук");
    Layout();
    ExpectPicture("toolkit-texts");
}

TEST_F(TextPicturesTest, RunningTextsFadeAtBothEnds) {
    // The places work out as 30, 60 and 95, so the texts, each 30 high, do not overlap.
    for (const float shift : {0.0f, 60.0f, 130.0f}) {
        auto& text = AddText<ScrollingText>("Fonts/Regular", 16, {60, 30 + shift / 2}, {200, 30});
        text.leftFadeBorder = text.rightFadeBorder = 24;
        text.spaces = 6;
        Layout();
        text.SetText("Comet Churyumov–Gerasimenko");
        RunFrames();
        // Speed times frame time gives the way per frame, so one frame moves the text by shift
        // points, whatever the frame time is.
        text.scrollSpeed = shift / Time::Delta();
        RunFrames();
        // Stops this text where it is, as the frames run for the next ones would move it on.
        text.scrollSpeed = 0;
    }
    ExpectPicture("toolkit-running-texts");
}

}  // namespace
}  // namespace Corvane::Interface
