#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Engine {
class Camera;
}

namespace Corvane::Interface {

/// What belongs to shared pictures and texts. The main screen installs the functions when it
/// starts, the end of a run empties them. Main thread.
struct ShareProvider {
    std::function<std::vector<Engine::Camera*>()> GetScreenshotCamerasImpl;
    std::function<std::string()> GetSharingMessageLinkImpl;
    std::function<std::string()> GetSharingMessageTagImpl;
    std::function<std::string()> GetPromoTwitterMessage;
    std::function<std::string()> GetPromoFacebookMessage;

    static ShareProvider& Current();

    // Empty where nothing is installed.

    /// Those that draw a screenshot, in their order.
    static std::vector<Engine::Camera*> GetScreenshotCameras();
    static std::string GetSharingMessageLink();
    static std::string GetSharingMessageTag();
    static std::string PromoTwitter();
    static std::string PromoFacebook();
};

}  // namespace Corvane::Interface
