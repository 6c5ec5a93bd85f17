#pragma once

#include <string>

/// Names under which this build is known to outside services. One that nobody has set reads
/// "default" and its field's name, such as "defaultAnalyticsKey". Main thread.
namespace Corvane {

namespace AppIdentifier {
/// "kelvara2-google"
std::string ApplicationIdentifier();
}  // namespace AppIdentifier

// Keys are settings: "EventAnalyticsKey" and "PushServiceAppId".
namespace EventAnalyticsIdentifier {
std::string AnalyticsKey();
}
namespace PushServiceIdentifier {
std::string AppID();
}

}  // namespace Corvane
