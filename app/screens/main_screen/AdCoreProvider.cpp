/*
 * Creates the advert centre when the scene starts, then hands it the alert manager's requests and
 * the application's pauses. Without shared states there is no centre, and both are ignored.
 */
#include "app/screens/main_screen/AdCoreProvider.h"

#include "app/core/state/States.h"
#include "services/engagement/adverts/AdCoreCenter.h"
#include "services/engagement/adverts/CorvaneInterfaceProvider.h"
#include "services/online/StatesProvider.h"

ENGINE_REGISTER(AdCoreProvider, "AdCoreProvider")

void AdCoreProvider::Describe(Engine::ClassBuilder<AdCoreProvider>& c) {
    c.Field("_alertManager", &AdCoreProvider::alertManager_);
}

// Constructor and destructor are defined here because the unique_ptr needs the complete
// AdCoreCenter to delete it, and the header only declares that class.
AdCoreProvider::AdCoreProvider() = default;
AdCoreProvider::~AdCoreProvider() = default;

void AdCoreProvider::OnCreate() {
    using namespace Corvane::Service::AdCore;
    const auto& states = Corvane::Kelvara2::States::StatesProvider;
    // A scene that begins without the start-up steps has none.
    if (!states)
        return;
    adCoreCenter_ = std::make_unique<AdCoreCenter>(
        states, std::make_unique<CorvaneInterfaceProvider>(*alertManager_));
    tryToShow_ = alertManager_->TryToShow.Add(
        [this](const std::string& identifier) { adCoreCenter_->TryToShowAd(identifier); });
}

void AdCoreProvider::OnPause(bool paused) {
    if (adCoreCenter_)
        adCoreCenter_->OnApplicationPause(paused);
}
