#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"
#include "ui/toolkit/alerts/AlertServices.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Kelvara2 {

class InterfaceScript;

/// Makes pictures of what people see, and panoramas of the whole sky around them, and hands both to
/// the share panel. It stands on the main screen's node.
class PictureSharing : public Engine::Component {
    ENGINE_CLASS(PictureSharing)

public:
    /// The screen without its buttons and panels, with our mark.
    void ShareScreenshot(Interface::SharingMode type);
    /// All of it happens inside the call.
    void Share360();
    /// Writes a JPEG that viewers turn into a sphere. False, with a log line, when there is none.
    bool MakeScreenshot360(const std::string& path);
    bool post360();
    static std::string FormatSharingMessage();

    void OnCreate() override;

private:
    void InstallHooks();
    void HandleOnSharingFinished(Interface::SharingMode mode, Interface::SharingResult result);
    Engine::Routine Share360AtEndOfFrame();
    Engine::Routine ShowErrorInNextFrame();
    void HideInterface(const Engine::Camera& camera);
    void ShowInterface(const Engine::Camera& camera);

    Engine::Ref<InterfaceScript> screen_;
    Engine::Ref<Interface::Sprite> watermarkSprite_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
