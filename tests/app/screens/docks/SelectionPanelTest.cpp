/*
 * Drives the selection panel inside a running main screen and checks the order of its items, the
 * size of its bodies and the way it closes. OpenedSelection opens the panel and lets frames pass
 * until it has settled. The tests then select or close something and advance again, so the number
 * of frames decides which stage of an animation they see.
 */
#include "app/screens/docks/SelectionPanel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/screens/docks/InterfaceSolarSceneObject.h"
#include "sky/model/SolarObject.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

namespace Corvane::Kelvara2 {
namespace {

struct OpenedSelection : MainScreenInTest {
    OpenedSelection() {
        screen->OpenPanel("SelectionPanel");
        Frames(100);
    }
    SelectionPanel& Panel() { return dynamic_cast<SelectionPanel&>(At("Panels/SelectionPanel")); }
    static InterfaceSolarSceneObject& Item(const Dock& dock, int index) {
        return dynamic_cast<InterfaceSolarSceneObject&>(*dock.GetItem(index));
    }
    static std::vector<std::string> Tags(const Dock& dock) {
        std::vector<std::string> tags;
        for (int i = 0; i < dock.itemCount; ++i)
            tags.push_back(Item(dock, i).solarObject->tag());
        return tags;
    }
    // A surface gets ready over several frames. The limit of 1000 ends the loop even if it stays
    // unready, and the 60 frames after it let the size settle.
    void WaitFor(const InterfaceSolarSceneObject& item) {
        for (int i = 0; i < 1000 && !item.surfaceBody->IsReady(); ++i)
            Frames(1);
        Frames(60);
    }
};

}  // namespace

TEST(SelectionPanel, OffersMoonsOutwardsAndThenSpacecraft) {
    OpenedSelection scene;
    const SelectionControl& content = *scene.Panel().content;
    EXPECT_EQ(OpenedSelection::Tags(*content.horizontal).size(), 10u);
    // The first number picks an item of the horizontal dock, the second one of the vertical dock.
    // With -1 as the second, the horizontal item itself is the selected one.
    scene.Panel().content->SetSelection(5, 2);
    scene.Frames(100);
    const std::vector<std::string> tags = OpenedSelection::Tags(*content.vertical);
    const auto place = [&](const char* tag) { return std::ranges::find(tags, tag) - tags.begin(); };
    EXPECT_LT(place("Io"), place("Europa"));
    EXPECT_LT(place("Europa"), place("Ganymede"));
    EXPECT_LT(place("Ganymede"), place("Callisto"));
    EXPECT_LT(place("Callisto"), place("197708401")) << "Voyager 1";
    EXPECT_EQ(scene.Panel().SelectedItem(), content.vertical->GetItem(2));
    scene.Panel().content->SetSelection(5, -1);
    scene.Frames(100);
    EXPECT_EQ(scene.Panel().SelectedItem(), content.horizontal->GetItem(5));
}

TEST(SelectionPanel, ShowsEachBodyAsLargeAsItsPlace) {
    OpenedSelection scene;
    scene.Panel().content->SetSelection(6, -1);
    scene.Frames(100);
    const Dock& sections = *scene.Panel().content->horizontal;
    for (const auto& [index, share] : {std::pair(4, 1.0f), {6, 0.78f}}) {
        const InterfaceSolarSceneObject& item = OpenedSelection::Item(sections, index);
        scene.WaitFor(item);
        const float margin = 5 * item.PixelScale();
        // Half the width less the margin is the room for a body, and share is the part of it that
        // the body fills: all of it for item 4, 0.78 for the selected item 6.
        const float radius = (item.size.x / 2 - margin) * share;
        EXPECT_NEAR(item.surfaceBody->GetNode()->LossyScale().x, radius, 1e-3f) << index;
        EXPECT_LE(item.label->alpha, std::max(item.selected, 0.0f));
    }
    EXPECT_FLOAT_EQ(OpenedSelection::Item(sections, 6).label->alpha, 1);
    // They turn in light from the front, wherever the Sun of the sky is.
    EXPECT_LT(OpenedSelection::Item(sections, 6).bodyProvider->LightDirection().z, -0.99);
}

TEST(SelectionPanel, FoldsItsItemsBeforeItLeaves) {
    OpenedSelection scene;
    SelectionPanel& panel = scene.Panel();
    panel.Close();
    // The vertical dock folds first, while the panel is still opaque. The next 8 frames fade the
    // panel and move its lower border down.
    scene.Frames(8);
    EXPECT_LT(panel.content->vertical->appearance, 1);
    EXPECT_EQ(panel.alpha, 1);
    const float border = panel.content->BorderMin.y;
    scene.Frames(8);
    EXPECT_LT(panel.alpha, 1);
    EXPECT_LT(panel.content->BorderMin.y, border);
    scene.Frames(40);
    EXPECT_TRUE(panel.IsClosed());
    // Once more, and so briefly that the items take all the time.
    panel.Open();
    scene.Frames(2);
    panel.Close();
    scene.Frames(60);
    // With no time left for the panel's own movement, a fraction of that time could become 0 / 0
    // and leave NaN in the border.
    EXPECT_FALSE(std::isnan(panel.content->BorderMin.y));
    EXPECT_TRUE(panel.IsClosed());
}

}  // namespace Corvane::Kelvara2
