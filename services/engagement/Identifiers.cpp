#include "services/engagement/Identifiers.h"

#include "engine/runtime/Settings.h"
#include "foundation/device/BuildConstants.h"
#include "foundation/texts/StringExtensions.h"

namespace Corvane {

namespace {

/// A setting of the class's name goes before what the build knows.
std::string Read(const std::string& className, const std::string& field) {
    if (const std::string setting = Engine::Settings::Text(className); !setting.empty())
        return setting;
    const auto* value = BuildConstants::Find(className, field);
    const auto* text = value ? std::get_if<std::string>(value) : nullptr;
    return text && !text->empty() ? *text : "default" + StringExtensions::FirstLetterToUpper(field);
}

}  // namespace

std::string AppIdentifier::ApplicationIdentifier() {
    return Read("CorvaneAppIdentifier", "appID") + "-google";
}

std::string EventAnalyticsIdentifier::AnalyticsKey() {
    return Read("EventAnalyticsKey", "analyticsKey");
}

std::string PushServiceIdentifier::AppID() {
    return Read("PushServiceAppId", "pushServiceAppId");
}

}  // namespace Corvane
