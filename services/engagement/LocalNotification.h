#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/core/JsonForward.h"
#include "engine/culture/DateTime.h"

namespace Corvane {

/// A notice that the device shows at a set time.
struct LocalNotification {
    /// Reads one of the file of scheduled notices. Its date may be a Julian one, "jd". Throws when
    /// it has no id, text or date.
    static LocalNotification FromJson(const Json& element,
                                      const std::function<Engine::DateTime(double)>& convertJd);
    Json ToJson() const;
    /// The payload as a JSON object.
    std::string UserInfoJson() const;

    int Id = 0;                 // 0: it gets one when it is scheduled
    Engine::DateTime FireDate;  // UTC
    std::string AlertBody;
    std::string Title;
    /// Comes back when somebody opens it. "sound_name" is the sound that it makes.
    std::map<std::string, std::string> UserInfo;
};

}  // namespace Corvane
