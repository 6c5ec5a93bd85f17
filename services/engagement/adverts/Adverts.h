#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/culture/DateTime.h"

namespace Corvane::Service::AdCore {

/// A button of an advert.
struct AdAction {
    std::string Id, Title;
    std::string TargetURL;  // may be empty
};

/// What the maker says about own programs, as the server sent it.
struct BaseAd {
    virtual ~BaseAd() = default;

    std::string Id, CampaignId, AdId;
    std::vector<AdAction> Actions;
    Engine::DateTime ExpiresAt;

    bool IsExpired() const;
    /// For the log.
    virtual std::string ToString() const;
};

struct TextAd : BaseAd {
    std::string Title, Text;
    std::string ToString() const override;
};

struct ImageAd : BaseAd {
    std::string ImageURL;
    std::string ToString() const override;
};

struct VideoAd : BaseAd {
    std::string VideoURL;
    std::string ToString() const override;
};

/// A place of the program where an advert may appear, such as "search".
struct AdUnit {
    std::string Id;
    std::shared_ptr<const BaseAd> Ad;  // null: none for now
};

using AdUnits = std::map<std::string, AdUnit>;

}  // namespace Corvane::Service::AdCore
