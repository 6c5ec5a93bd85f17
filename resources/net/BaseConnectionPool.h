#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/runtime/Routine.h"

namespace Corvane {

/// Sends a text or bytes to a server and hands the answer to a parser. Base of loaders that talk to
/// one server. The routines are run by the caller, mostly with `Dispatcher::Add`.
class BaseConnectionPool {
public:
    enum class RequestStatus {
        Sended = 0,  // about to go out
        Failed = 1,  // with the detail "error"
        Received = 2,
        Parsed = 3  // reported by the parser
    };
    using Headers = std::map<std::string, std::string>;
    using Details = std::map<std::string, std::string>;
    using CompleteDelegate = std::function<void(RequestStatus status, const Details& details)>;
    /// Reports `Parsed` or a failure itself.
    using ParseDelegate =
        std::function<void(const std::string& message, const CompleteDelegate& complete)>;

    static Engine::Routine SendRequest(std::string serverURL, std::string message,
                                       CompleteDelegate complete, ParseDelegate parse);
    /// A POST; without a message a GET.
    static Engine::Routine SendRequest(std::string serverURL, Headers headers, std::string message,
                                       CompleteDelegate complete, ParseDelegate parse);
};

}  // namespace Corvane
