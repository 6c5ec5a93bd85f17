#pragma once

#include <functional>
#include <memory>

#include "services/engagement/adverts/Adverts.h"

namespace Corvane::Service::AdCore {

/// The action that somebody chose; null: they left with the back key.
using AdActionCompletionHandler = std::function<void(const AdAction* action)>;

/// Shows adverts. True: it is on the screen now, and `completion` will hear how it ends.
class IInterfaceProvider {
public:
    virtual ~IInterfaceProvider() = default;
    virtual bool ShowTextAd(std::shared_ptr<const TextAd> ad,
                            AdActionCompletionHandler completion) = 0;
    virtual bool ShowImageAd(std::shared_ptr<const ImageAd> ad,
                             AdActionCompletionHandler completion) = 0;
    virtual bool ShowVideoAd(std::shared_ptr<const VideoAd> ad,
                             AdActionCompletionHandler completion) = 0;
};

}  // namespace Corvane::Service::AdCore
