#include "tests/app/screens/main_screen/FakePanels.h"

#include <fmt/format.h>

namespace Fake {

ENGINE_REGISTER(Fake::SearchView, "Fake.SearchView")
void SearchView::Describe(Engine::ClassBuilder<SearchView>&) {}

ENGINE_REGISTER(Fake::NewMenuView, "Fake.NewMenuView")
void NewMenuView::Describe(Engine::ClassBuilder<NewMenuView>&) {}

ENGINE_REGISTER(Fake::InfoView, "Fake.InfoView")
void InfoView::Describe(Engine::ClassBuilder<InfoView>&) {}

ENGINE_REGISTER(Fake::CalendarView, "Fake.CalendarView")
void CalendarView::Describe(Engine::ClassBuilder<CalendarView>&) {}

ENGINE_REGISTER(Fake::ShareView, "Fake.ShareView")
void ShareView::Describe(Engine::ClassBuilder<ShareView>&) {}

void WriteTemplates(const ContentFolder& content) {
    for (const std::string path : {"Search/SearchView", "Menu/MenuView", "Info/InfoView",
                                   "Calendar/CalendarView", "ShareView"}) {
        // The menu's file and class have different names. For the others the last part of the path
        // serves for both; "ShareView" has no slash, so rfind gives npos, and npos + 1 wraps to 0,
        // which keeps the whole name.
        const std::string name =
            path == "Menu/MenuView" ? "NewMenuView" : path.substr(path.rfind('/') + 1);
        // Doubled braces are fmt's way to write a single one.
        content.Write("resources/Templates/Interface/" + path + ".template.json",
                      fmt::format(R"({{ "name": "{0}", "layer": "Interface", "components": [
                          {{ "class": "Fake.{0}", "Anchor": ["BOTH_SIDE", "MIN_SIDE"],
                             "DesignSize": [0, 80] }} ] }})",
                                  name));
    }
}

}  // namespace Fake
