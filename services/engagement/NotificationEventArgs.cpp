#include "services/engagement/NotificationEventArgs.h"

#include <stdexcept>

namespace Corvane {

NotificationEventArgs NotificationEventArgs::FromText(std::string json) {
    NotificationEventArgs args{nullptr, std::move(json)};
    try {
        args.dict = Engine::ParseJson(args.Json);
    } catch (const std::exception&) {
        return args;  // Whoever reads it says what is missing.
    }
    if (!args.dict.is_object())
        args.dict = nullptr;
    return args;
}

NotificationEventArgs NotificationEventArgs::FromValues(::Json values) {
    std::string text = values.dump(-1, ' ', false, ::Json::error_handler_t::replace);
    return {std::move(values), std::move(text)};
}

}  // namespace Corvane
