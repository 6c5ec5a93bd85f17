#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "ui/toolkit/alerts/AlertManager.h"

namespace Corvane::Service::AdCore {
class AdCoreCenter;
}

/// Shows the maker's own adverts where the alert manager has nobody to ask for a rating. Without a
/// server there are none.
class AdCoreProvider : public Engine::Component {
    ENGINE_CLASS(AdCoreProvider)
public:
    AdCoreProvider();
    ~AdCoreProvider() override;

    void OnCreate() override;
    void OnPause(bool paused) override;

private:
    Engine::Ref<Corvane::Interface::AlertManager> alertManager_;
    std::unique_ptr<Corvane::Service::AdCore::AdCoreCenter> adCoreCenter_;
    Engine::Subscription tryToShow_;
};
