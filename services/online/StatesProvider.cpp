#include "services/online/StatesProvider.h"

#include <algorithm>
#include <set>

#include "engine/culture/TimeZone.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/Settings.h"
#include "foundation/device/Paths.h"
#include "services/engagement/Identifiers.h"
#include "services/online/AppIds.h"
#include "services/online/ViewerState.h"
#include "ui/texts/Localization.h"

namespace Corvane::Service {

namespace {

int DeviceOffset() {
    const auto offset = Engine::TimeZone::Device().OffsetAt(Engine::Clock::UtcNow());
    return int(std::chrono::duration_cast<std::chrono::minutes>(offset).count());
}

std::vector<std::string> AppsOnDevice() {
    std::vector<std::string> names;
    for (const Apps::AppInfo& app : Apps::AppIds::InstalledApps())
        names.push_back(app.AdCoreIdentifier);
    return names;
}

bool AreSameSet(const std::vector<std::string>& a, const std::vector<std::string>& b) {
    return std::set(a.begin(), a.end()) == std::set(b.begin(), b.end());
}

}  // namespace

template <class Interface>
std::string ServiceStates<Interface>::ServerUrl() const {
    constexpr const char* Setting = "GraphQLURL";
    const std::string address = Paths::ServiceURL(Setting);
    const bool hasOwn = !Engine::Settings::Text(Setting).empty();
    return address.empty() || hasOwn ? address : address + "/graphql";
}

template <class Interface>
std::string ServiceStates<Interface>::ViewerId() const {
    return ViewerState::Id();
}

template <class Interface>
std::string ServiceStates<Interface>::ChannelId() const {
    return AppIdentifier::ApplicationIdentifier();
}

template class ServiceStates<IBaseServiceStates>;
template class ServiceStates<IStatesProvider>;

std::string StatesProvider::Language() const {
    return Localization::FormatLanguage(Localization::activeLanguage());
}

int StatesProvider::TimeZoneOffset() const {
    if (!timeZoneOffset_)
        timeZoneOffset_ = DeviceOffset();
    return *timeZoneOffset_;
}

std::vector<std::string> StatesProvider::InstalledApps() const {
    if (!installedApps_)
        installedApps_ = AppsOnDevice();
    return *installedApps_;
}

std::vector<std::string> StatesProvider::AdUnitIds() const {
    return GetAdUnitIds ? GetAdUnitIds() : std::vector<std::string>();
}

Engine::Subscription StatesProvider::StatesUpdated(std::function<void()> handler) {
    return statesUpdated_.Add(std::move(handler));
}

void StatesProvider::Update() {
    bool changed = false;
    if (timeZoneOffset_ && *timeZoneOffset_ != DeviceOffset()) {
        timeZoneOffset_ = DeviceOffset();
        changed = true;
    }
    if (installedApps_ && !AreSameSet(*installedApps_, AppsOnDevice())) {
        installedApps_ = AppsOnDevice();
        changed = true;
    }
    if (changed)
        statesUpdated_.Raise();
}

}  // namespace Corvane::Service
