#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Routine.h"
#include "foundation/device/AndroidPermissions.h"
#include "services/engagement/SharingDispatcher.h"
#include "ui/toolkit/alerts/AlertServices.h"

namespace Corvane::Interface {

/// Hands pictures, texts and links to other programs and people, through the device's own ways. It
/// also makes pictures of the screen. An empty path means no attachment. Main thread.
class Sharing {
public:
    /// Made at the first question, for the whole run.
    static Sharing& Instance();
    static bool HasInstance();

    /// How each of the operations below ended.
    Engine::Event<SharingMode, SharingResult> onSharingFinished;
    Engine::Event<SharingResult, const std::string&> OnSharingActivityFinished;
    Engine::Event<> OnSharingActivityStarted;

    Engine::Ref<Engine::Node> go;  // "SharingSceneObject"
    Engine::Ref<SharingDispatcher> dispatcher;

    void ShareEmail(const std::string& message, const std::string& attachmentPath,
                    const std::string& subject, const std::string& addressee);
    /// Lets the person choose the way.
    void ShareActivity(const std::string& message, const std::string& subject,
                       const std::string& url, const std::string& tag,
                       const std::string& attachmentPath, const std::string& contentType);
    static void ShowShareOtherDialog(const std::string& message, const std::string& imagePath,
                                     const std::string& type);
    void ShareTwitter(const std::string& message, const std::string& attachmentPath,
                      const std::string& contentType);
    void ShareFacebook(const std::string& message, const std::string& attachmentPath,
                       const std::string& contentType);
    void ShareInstagram(const std::string& message, const std::string& attachmentPath);
    void SaveImageToGallery(const std::string& title, const std::string& description,
                            const std::string& albumName, const std::string& imagePath);
    void SaveVideoToGallery(const std::string& title, const std::string& description,
                            const std::string& albumName, const std::string& videoPath);

    void OpenRateApp(const std::string& appID);
    // Without effect on this platform.
    void OpenGiftApp(const std::string& /*appID*/) {}
    void OpenStore(const std::string& /*identifier*/, const std::string& /*source*/ = "",
                   const std::string& /*campaign*/ = "") {}
    static void OnSharingActivityCallback(SharingResult result, const std::string& activityType);

    // --- Pictures of the screen ---

    using CameraAction = std::function<void(Engine::Camera&)>;

    /// Those of the next screenshot; without any the whole screen is taken.
    static std::vector<Engine::Camera*>& screenshotCameras();
    /// False while one is being made.
    static bool& screenshotReady();

    /// Draws the present frame once more and writes it as a PNG. The actions run around each
    /// camera. No name: "screenshot.png" in the cache folder. 0: the screen's size.
    static Engine::Routine CaptureScreenshot(CameraAction beforeCameraRendering,
                                             CameraAction afterCameraRendering,
                                             std::string filename, int screenshotWidth,
                                             int screenshotHeight);
    /// Runs the action once the picture is there. Without one it doesn't, and sharing has failed.
    static Engine::Routine actionWithScreenshot(std::function<void()> action,
                                                std::string screenshotPath);

private:
    void ShareTo(SharingMode mode, const std::string& target, const std::string& text,
                 const std::string& path, const std::string& contentType);
    /// With the permission for files; what became of it when it isn't granted.
    void WithStorage(std::function<void()> action, std::function<void(SharingResult)> refused);

    Engine::Subscription onPermissionResultDelegate_;
    Engine::Subscription toAlerts_;
};

}  // namespace Corvane::Interface
