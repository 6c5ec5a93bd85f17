/*
 * Decides whether an advert is out of date, and writes adverts as text, each kind adding its lines
 * to those of the base.
 */
#include "services/engagement/adverts/Adverts.h"

#include <fmt/format.h>

#include "engine/runtime/Clock.h"

namespace Corvane::Service::AdCore {

// At exactly ExpiresAt the advert is still valid; both times are compared in UTC.
bool BaseAd::IsExpired() const {
    return Engine::Clock::UtcNow() > ExpiresAt.ToUtc();
}

std::string BaseAd::ToString() const {
    std::string text = fmt::format("Id: {}\nExpiresAt: {}", Id, ExpiresAt.Iso8601());
    for (const AdAction& action : Actions)
        text += fmt::format("\nAction: {} \"{}\" {}", action.Id, action.Title, action.TargetURL);
    return text;
}

std::string TextAd::ToString() const {
    // The base is named outright, since a plain virtual call would come back here endlessly.
    return fmt::format("{}\nType: Text\nTitle: {}\nText: {}", BaseAd::ToString(), Title, Text);
}

std::string ImageAd::ToString() const {
    return fmt::format("{}\nType: Image\nImageURL: {}", BaseAd::ToString(), ImageURL);
}

std::string VideoAd::ToString() const {
    return fmt::format("{}\nType: Video\nVideoURL: {}", BaseAd::ToString(), VideoURL);
}

}  // namespace Corvane::Service::AdCore
