#pragma once

#include "engine/core/Ref.h"
#include "services/engagement/adverts/IInterfaceProvider.h"

namespace Corvane::Interface {
class AlertManager;
}

namespace Corvane::Service::AdCore {

/// Shows adverts as ordinary alerts with one or two buttons. Pictures and films it can't show.
class CorvaneInterfaceProvider : public IInterfaceProvider {
public:
    explicit CorvaneInterfaceProvider(Interface::AlertManager& alerts);

    bool ShowTextAd(std::shared_ptr<const TextAd> ad,
                    AdActionCompletionHandler completion) override;
    bool ShowImageAd(std::shared_ptr<const ImageAd>, AdActionCompletionHandler) override {
        return false;
    }
    bool ShowVideoAd(std::shared_ptr<const VideoAd>, AdActionCompletionHandler) override {
        return false;
    }

private:
    Engine::Ref<Interface::AlertManager> alerts_;
};

}  // namespace Corvane::Service::AdCore
