/*
 * Runs the list of named places on the Moon inside a main screen, from its sections and its search
 * to the choice of a row. AtlasScreen builds the view from its template, hangs it among the panels
 * and records the names of chosen places. Typing and tapping go through the real controls, and
 * frames must pass before the list shows their effect.
 */
#include "app/screens/info/AtlasView.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sky/render/atlas/AtlasProvider.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {
namespace {

using testing::ElementsAre;

constexpr const char* Rows = "Panels/AtlasView/CommonList";

struct AtlasScreen : MainScreenInTest {
    AtlasScreen() {
        view =
            Interface::UIUtils::MakeStyled<AtlasView>("Templates/Interface/Info/Atlas/AtlasView");
        view->GetNode()->SetParent(At("Panels").GetNode(), false);
        view->GetNode()->SetName("AtlasView");
        view->SetAtlasProvider(&Sky::AtlasProvider::Instance());
        // The handler writes into this object through its address, so an AtlasScreen must not be
        // moved or copied while the view can still raise the event.
        selected = view->OnAtlasItemSelected.Add(
            [this](const Sky::FeatureData& place) { chosen.push_back(place.name); });
        // The view needs its provider before this call, which names the body whose places are
        // listed.
        view->Prepare("Moon", 0.2727f);
        view->SetActive(true);
        Frames(5);
    }
    AtlasList& List() { return dynamic_cast<AtlasList&>(At(Rows)); }
    // Replaces the whole text at once, then gives the list 5 frames to filter and rebuild its
    // rows.
    void Type(const char* text) {
        dynamic_cast<Interface::EditText&>(At("Panels/AtlasView/EditBar/SearchBar/EditField"))
            .SetText(text);
        Frames(5);
    }
    /// The rows in view, from above.
    std::vector<std::string> Shown() {
        std::vector<std::string> names;
        for (const auto& [place, row] : List().VisibleItems())
            names.push_back(dynamic_cast<Interface::ListItem&>(*row).Text());
        return names;
    }

    AtlasView* view;
    Engine::Subscription selected;
    std::vector<std::string> chosen;
};

TEST(AtlasView, ListsPlacesByKindAndFindsThem) {
    AtlasScreen scene;
    const int kinds = scene.List().SectionCount();
    EXPECT_GT(kinds, 10);
    EXPECT_EQ(scene.Shown().front(), "Reiner Gamma") << "the only bright spot with a name";

    scene.Type("coper");
    EXPECT_THAT(scene.Shown(), ElementsAre("Copernicus"));
    // A search result has no header above it, so its section takes no room for one.
    EXPECT_EQ(scene.List().GetHeaderSpace(0), 0);
    scene.Tap(std::string(Rows) + "/Copernicus");
    EXPECT_THAT(scene.chosen, ElementsAre("Copernicus"));

    // An empty search must bring back all sections, not keep the last result.
    scene.Type("");
    EXPECT_EQ(scene.List().SectionCount(), kinds);
    EXPECT_EQ(scene.Shown().front(), "Reiner Gamma");
}

TEST(AtlasView, TellsInEachLanguageWhatAKindIs) {
    AtlasScreen scene;
    for (const char* language : {"ru", "zh_TW", "en"}) {
        Localization::SetActiveLanguage(language);
        for (int i = 0; i < scene.List().SectionCount(); ++i) {
            // Headers are made directly, as many of them would be out of view. A text that still
            // contains Atlas_ is a key without a translation.
            const auto& header = dynamic_cast<Interface::ListItem&>(*scene.List().CreateHeader(i));
            EXPECT_THAT(header.Text(), testing::Not(testing::HasSubstr("Atlas_")));
            EXPECT_THAT(header.Comment(), testing::Not(testing::HasSubstr("Atlas_")));
            // The header was made for this check alone, so it is destroyed here, after its texts
            // have been read.
            Engine::DestroyNow(header.GetNode());
        }
    }
}

}  // namespace
}  // namespace Corvane::Kelvara2
