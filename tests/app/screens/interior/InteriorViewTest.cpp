/*
 * Checks the view into a planet's interior: the outline of a layer, the names beside the layers
 * and the ways into and out of this mode. The outline is computed without a scene. The other tests
 * open a body in the main screen by tapping as a person would, run frames until things have
 * settled, and then read layers, slider and panels from the running scene.
 */
#include "app/screens/interior/InteriorView.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "app/screens/info/InfoView.h"
#include "engine/core/EnumNames.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/surfaces/InteriorSurface.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

using Engine::Vector2;
using Engine::Vector3;

namespace Corvane::Kelvara2 {
namespace {

constexpr const char* Panel = "Panels/InfoView";

struct OpenedPlanet : MainScreenInTest {
    // Goes the whole way to the interior: the body is selected and reached first, then the info
    // panel is opened, whose menu holds the interior's entry. The frames at the end let the
    // opening finish before a test reads anything.
    explicit OpenedPlanet(const char* object) {
        Select(object);
        Arrive();
        Tap("TopBar/Row/InfoButton");
        Tap(std::string(Panel) + "/Menu/Rows/MenuInterior");
        Frames(200);
    }
    InteriorView& View() {
        // A cast to a reference throws if something else lies at this path, so a wrong path can't
        // go on as null.
        return dynamic_cast<InteriorView&>(At(std::string(Panel) + "/InteriorView"));
    }
    std::string Slider() {
        return std::string(Engine::EnumName(dynamic_cast<InfoView&>(At(Panel)).SliderState()));
    }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const InteriorView::Layer& layer : View().layers)
            names.push_back(layer.text->Text());
        return names;
    }
    /// Of all names; -1 when they differ.
    float Visibility() {
        // Needs at least one layer, so it may be asked while the interior is open but not after it
        // has closed.
        const float first = View().layers.front().text->alpha;
        for (const InteriorView::Layer& layer : View().layers)
            if (layer.text->alpha != first)
                return -1;
        return first;
    }
};

}  // namespace

TEST(InteriorView, OutlinesLayersAlongBothCutFaces) {
    // Radius 2, faces 50° to either side, 20 steps for each half circle: 2 * 20 + 1 = 41 points,
    // from the top down one face and up the other.
    const std::vector<Vector3> points = InteriorView::GeneratePoints(2, 50, 20);
    ASSERT_EQ(points.size(), 41u);
    constexpr float Sine = 0.766044f, Cosine = 0.642788f;  // of 50°
    // Index 10 is halfway down the first face, at (-1.53, 0, -1.29), which is again 2 away from
    // the centre.
    const std::pair<int, Vector3> cases[] = {{0, {0, 2, 0}},
                                             {10, {-2 * Sine, 0, -2 * Cosine}},
                                             {20, {0, -2, 0}},
                                             {30, {2 * Sine, 0, -2 * Cosine}},
                                             {40, {0, 2, 0}}};
    for (const auto& [index, expected] : cases)
        EXPECT_LT((points[index] - expected).Length(), 1e-5f) << index;
}

TEST(InteriorView, NamesTheLayersFromInsideOut) {
    OpenedPlanet scene("Mars");
    EXPECT_EQ(scene.Names(), (std::vector<std::string>{"Core", "Mantle", "Crust"}));
    EXPECT_EQ(scene.Visibility(), 1);
    const std::vector<InteriorView::Layer>& layers = scene.View().layers;
    // The centre of the planet on the screen. Each layer's point must lie further from it than the
    // one before, while the texts keep steps of 20.
    const Vector2 middle = scene.View().interiorSurface->LocalPointToScreenCentered({});
    for (size_t i = 1; i < layers.size(); ++i) {
        EXPECT_GT((layers[i].point - middle).Length(), (layers[i - 1].point - middle).Length());
        EXPECT_FLOAT_EQ(layers[i].text->BorderMin.y - layers[i - 1].text->BorderMin.y, 20);
    }
    // The planet spins, its opening stays.
    const Vector2 before = layers[0].point;
    scene.Frames(200);
    EXPECT_LT((layers[0].point - before).Length(), 3);
}

TEST(InteriorView, NamesACoreThatIsSmallerThanTheNamesAreApart) {
    EXPECT_EQ(OpenedPlanet("Moon").Visibility(), 1);
}

TEST(InteriorView, NoSatelliteSeemsToFlyInsideTheEarth) {
    OpenedPlanet scene("Earth");
    const auto visible = [] {
        return std::ranges::count_if(SkyCore::solar->MissionsForEarth(), [](auto* satellite) {
            return SkyCore::skyViewer->IsVisible(*satellite);
        });
    };
    EXPECT_EQ(visible(), 0);
    scene.screen->panelManager->OnBackButtonPressed();
    scene.Frames(60);
    // Shows that the zero above came from the open interior and not from a lack of satellites.
    EXPECT_GT(visible(), 0);
}

TEST(InteriorView, HidesNamesWhenTheOpeningLooksAway) {
    OpenedPlanet scene("Mars");
    scene.Drag({500, 300}, {400, 0}, 10);
    scene.Frames(60);
    EXPECT_EQ(scene.Visibility(), 0);
    // A hidden name must not catch taps either.
    EXPECT_FALSE(scene.View().layers[0].button->MouseControl());
}

TEST(InteriorView, ANameLeadsToTheTextAndTheEndOfTheModeClosesThePlanet) {
    OpenedPlanet scene("Mars");
    EXPECT_EQ(scene.Slider(), "CLOSED");
    const Interface::Control& name = *scene.View().layers[1].button;
    const Vector2 screen(float(Engine::Screen::Width()), float(Engine::Screen::Height()));
    // Positions count from the middle of the screen, Drag from its corner: on 1000 x 800, (100,
    // 50) becomes (600, 450). A drag without a distance is a tap.
    scene.Drag(name.position + screen / 2, {}, 1);
    scene.Frames(60);
    EXPECT_EQ(scene.Slider(), "OPENED");
    EXPECT_TRUE(scene.IsShown(std::string(Panel) + "/PanelSlider/Content/MainView/InteriorList"));
    EXPECT_EQ(scene.Visibility(), 0) << "names would lie over the text";

    scene.screen->panelManager->OnBackButtonPressed();
    scene.Frames(60);
    // One step back ends the mode and closes the panel with it; the reference to the button above
    // must not be used from here on.
    EXPECT_TRUE(scene.View().layers.empty());
    EXPECT_TRUE(scene.OpenPanels().empty());
}

}  // namespace Corvane::Kelvara2
