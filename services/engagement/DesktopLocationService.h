#pragma once

#include <functional>
#include <memory>

#include "services/engagement/LocationService.h"

namespace Corvane::LocationService {

/// Asks the desktop for the place, once for each request.
class DesktopLocationService : public BaseLocationService {
public:
    DesktopLocationService();

    /// Until the desktop says that the person doesn't want it.
    bool IsLocationServiceAllowed() const override { return isAllowed_; }
    bool IsLocationServiceEnabledByUser() const override { return isAllowed_; }

    void Start() override;
    void Stop() override;
    /// People who ask may have allowed it meanwhile.
    bool RequestLocation(bool userRequest) override;
    bool Update() override { return false; }

private:
    /// Runs it in the next frame, if this object is still there and still asks. Any thread.
    static void Post(std::weak_ptr<DesktopLocationService*> self,
                     std::function<void(DesktopLocationService&)> action);

    bool isAllowed_ = true;
    bool isSearching_ = false;
    std::shared_ptr<DesktopLocationService*> self_;  // ends with this object
    std::vector<Engine::Subscription> answers_;
};

}  // namespace Corvane::LocationService
