/*
 * Forwards each getter to the function installed for it in one shared object, which is looked up
 * anew at each call.
 */
#include "services/engagement/ShareProvider.h"

#include "engine/runtime/Application.h"

namespace Corvane::Interface {

namespace {

// Calling an unset std::function would throw; here it gives T() instead, an empty vector or an
// empty string.
template <class T>
T Ask(const std::function<T()>& hook) {
    return hook ? hook() : T();
}

}  // namespace

ShareProvider& ShareProvider::Current() {
    return Engine::Application::Shared<ShareProvider>();
}

std::vector<Engine::Camera*> ShareProvider::GetScreenshotCameras() {
    return Ask(Current().GetScreenshotCamerasImpl);
}

std::string ShareProvider::GetSharingMessageLink() {
    return Ask(Current().GetSharingMessageLinkImpl);
}

std::string ShareProvider::GetSharingMessageTag() {
    return Ask(Current().GetSharingMessageTagImpl);
}

std::string ShareProvider::PromoTwitter() {
    return Ask(Current().GetPromoTwitterMessage);
}

std::string ShareProvider::PromoFacebook() {
    return Ask(Current().GetPromoFacebookMessage);
}

}  // namespace Corvane::Interface
