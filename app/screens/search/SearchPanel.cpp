// Joins the search panel with the sky and the main screen.

#include "app/screens/main_screen/InterfaceScript.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "app/screens/search/KelvaraSearchProvider.h"
#include "engine/runtime/Runtime.h"
#include "ui/search/SearchView.h"

namespace Corvane::Kelvara2 {

namespace {

// Leaves a panel of another class untouched. The handler is set before the provider is moved into
// the view. It holds the screen by reference, so the screen must outlive the provider.
void FillSearch(InterfaceScript& screen, Interface::Panel& panel) {
    auto* view = dynamic_cast<Interface::SearchView*>(&panel);
    if (!view)
        return;
    auto provider = std::make_unique<KelvaraSearchProvider>();
    provider->ItemSelected.Set([&screen](KelvaraSearchItem& item) {
        screen.HandleItemSelected(item.SkyObject(), item.SelectTime, item.IsEnabledInOrrery());
    });
    view->SetSearchProvider(std::move(provider));
}

// Exists for its initializer, which registers the start callback during static initialization; the
// value itself is not read here.
const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    MainScreenParts::Current().PanelLoaded["SearchView"] = FillSearch;
});

}  // namespace

}  // namespace Corvane::Kelvara2
