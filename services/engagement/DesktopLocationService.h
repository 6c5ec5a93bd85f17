#pragma once

#include <memory>
#include <vector>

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
    bool isAllowed_ = true;
    bool isSearching_ = false;
    const std::shared_ptr<bool> alive_ = std::make_shared<bool>();  // ends with this object
    std::vector<Engine::Subscription> answers_;
};

}  // namespace Corvane::LocationService
