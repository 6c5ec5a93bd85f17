/*
 * Hands texts, files and screenshots to the device's mail, share and gallery functions and reports
 * how it went through onSharingFinished. Instance() creates the one object of a run on first use
 * and passes its results on to AlertServices. Share panels give their result within the call,
 * while accepted mails and gallery images are answered later through the dispatcher. Attachments
 * of ShareActivity() and gallery images first pass WithStorage(), which may wait for a permission.
 * For screenshots, CaptureScreenshot() draws and starts the write, and actionWithScreenshot()
 * waits for that write before it runs its action.
 */
#include "services/engagement/Sharing.h"

#include <filesystem>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/SeenFrames.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"

namespace Corvane::Interface {

using Engine::Camera;
using Engine::RenderTarget;

namespace {

using PermissionResult = AndroidPermissions::Result;

// The static reference binds once to a slot that PerRun keeps; the pointer in it is empty until
// Instance() fills it.
std::unique_ptr<Sharing>& Current() {
    static auto& sharing = Engine::Application::PerRun<std::unique_ptr<Sharing>>();
    return sharing;
}

Engine::Android::Sharing& Device() {
    return Engine::Bridge::Current().Sharing();
}

SharingResult ToResult(bool accepted) {
    return accepted ? SharingResult::Success : SharingResult::Error;
}

/// "…, " tag and address behind it, as far as there are any
std::string Compose(std::string message, const std::string& tag, const std::string& url) {
    for (const std::string& part : {tag, url})
        if (!part.empty())
            message += " " + part;
    return message;
}

// Capture and later use both resolve the name here, so an empty filename means the same file in
// the temporary cache for both.
std::string ScreenshotPath(const std::string& filename) {
    return filename.empty() ? Engine::Application::TemporaryCachePath() / "screenshot.png"
                            : std::filesystem::path(filename);
}

/// Gives the cameras a target, and their own one back.
class BorrowedCameras {
public:
    // The previously active target is noted in the initializer, before the body activates the new
    // one.
    BorrowedCameras(std::vector<Camera*> cameras, const Engine::Ref<RenderTarget>& target)
        : active_(RenderTarget::Active()) {
        for (Camera* camera : cameras) {
            targets_.emplace_back(camera, camera->Target());
            camera->SetTarget(target);
        }
        RenderTarget::SetActive(target.Get());
    }
    // Cameras are held by Ref and checked, because one may have gone while it was borrowed. The
    // active target is put back last, after the cameras have changed theirs.
    ~BorrowedCameras() {
        for (const auto& [camera, target] : targets_)
            if (camera)
                camera->SetTarget(target);
        RenderTarget::SetActive(active_.Get());
    }
    // A copy would put the old targets back a second time, possibly after others have been set.
    BorrowedCameras(const BorrowedCameras&) = delete;
    BorrowedCameras& operator=(const BorrowedCameras&) = delete;

private:
    std::vector<std::pair<Engine::Ref<Camera>, Engine::Ref<RenderTarget>>> targets_;
    Engine::Ref<RenderTarget> active_;
};

Engine::Ref<Engine::Texture2D> DrawScreenshot(const std::vector<Camera*>& cameras,
                                              const Sharing::CameraAction& before,
                                              const Sharing::CameraAction& after, int width,
                                              int height) {
    const auto target = RenderTarget::Temporary(width, height, 24);
    const auto image =
        Engine::Make<Engine::Texture2D>(width, height, Engine::TextureFormat::RGB24, false);
    {
        const BorrowedCameras borrowed(cameras, target);
        for (Camera* camera : cameras) {
            if (before)
                before(*camera);
            camera->Render();
            if (after)
                after(*camera);
        }
        // Rendering or the callbacks may have activated another target, and ReadPixels is given
        // none by argument, so it is chosen again right before reading.
        RenderTarget::SetActive(target.Get());
        image->ReadPixels({0, 0, float(width), float(height)}, 0, 0);
    }
    RenderTarget::Release(target);
    return image;
}

/// A large picture takes a second: it doesn't hold up the frames.
Engine::AsyncOperation<bool> WritePng(const Engine::Ref<Engine::Texture2D>& image,
                                      const std::string& path) {
    const Engine::AsyncSource<bool> written;
    // The task copies the image reference, the path and the source, so all three last until the
    // file is written, even when the caller has finished. An empty encoding counts as a failure
    // and writes nothing.
    Engine::ThreadPool::Run([=] {
        const std::string png = image->EncodePng();
        written.Finish(!png.empty() && Utils::WriteAllBytesSafe(path, png));
    });
    return written.Operation();
}

/// The last screenshot on its way to its file.
Engine::AsyncOperation<bool>& ScreenshotWritten() {
    // Kept outside the capture routine so that actionWithScreenshot() can await the same write.
    static auto& written = Engine::Application::PerRun<Engine::AsyncOperation<bool>>();
    return written;
}

}  // namespace

// The object is stored first and then equipped: a node that outlives scene changes carries the
// dispatcher, which points back to the object. The forwarding subscription is what lets a listener
// such as ShareSheet hear results without knowing this class.
Sharing& Sharing::Instance() {
    std::unique_ptr<Sharing>& sharing = Current();
    if (!sharing) {
        sharing = std::make_unique<Sharing>();
        sharing->go = Engine::Node::Create("SharingSceneObject");
        sharing->go->KeepAcrossLoads();
        sharing->dispatcher = sharing->go->Add<SharingDispatcher>();
        sharing->dispatcher->sharing = sharing.get();
        sharing->toAlerts_ = sharing->onSharingFinished.Add([](SharingMode mode, SharingResult r) {
            AlertServices::Current().SharingFinished.Raise(mode, r);
        });
    }
    return *sharing;
}

// Looks without creating, unlike Instance().
bool Sharing::HasInstance() {
    return Current() != nullptr;
}

// --- Ways ---

void Sharing::ShareEmail(const std::string& message, const std::string& attachmentPath,
                         const std::string& subject, const std::string& addressee) {
    std::string attachment = attachmentPath;
    // A missing file doesn't stop the mail; it goes out without an attachment.
    if (!attachment.empty() && !Utils::IsFileExists(attachment)) {
        Engine::Log::Warning("Sharing: there is no file " + attachment);
        attachment.clear();
    }
    // How it went comes through the dispatcher.
    if (!Device().SendMail(addressee, subject, message, attachment))
        onSharingFinished.Raise(SharingMode::Email, SharingResult::Error);
}

void Sharing::ShareActivity(const std::string& message, const std::string&, const std::string& url,
                            const std::string& tag, const std::string& attachmentPath,
                            const std::string& contentType) {
    OnSharingActivityStarted.Raise();
    const std::string text = Compose(message, tag, url);
    // Both lambdas may run long after this call, when the permission is answered, so `open` holds
    // copies of the texts and not references to the arguments.
    const auto report = [this](SharingResult result) {
        onSharingFinished.Raise(SharingMode::Activity, result);
    };
    const auto open = [=] {
        // Success means that the device accepted the request for the panel, not that somebody has
        // sent something.
        report(ToResult(Device().OpenSharePanel(text, attachmentPath, contentType)));
    };
    // Without a file no storage permission is needed, and the result is raised before this method
    // returns.
    if (attachmentPath.empty())
        open();
    else
        WithStorage(open, report);
}

// Goes straight to the panel: it asks for no permission and raises no event.
void Sharing::ShowShareOtherDialog(const std::string& message, const std::string& imagePath,
                                   const std::string& type) {
    Device().OpenSharePanel(message, imagePath, type);
}

// Common path of the named targets. The event is raised before the call returns, so listeners have
// to be subscribed beforehand.
void Sharing::ShareTo(SharingMode mode, const std::string& target, const std::string& text,
                      const std::string& path, const std::string& contentType) {
    onSharingFinished.Raise(
        mode, ToResult(Device().OpenSpecificSharePanel(target, text, path, contentType)));
}

void Sharing::ShareTwitter(const std::string& message, const std::string& attachmentPath,
                           const std::string& contentType) {
    ShareTo(SharingMode::Twitter, "twitter", message, attachmentPath, contentType);
}

void Sharing::ShareFacebook(const std::string& message, const std::string& attachmentPath,
                            const std::string& contentType) {
    ShareTo(SharingMode::Facebook, "facebook", message, attachmentPath, contentType);
}

// The text isn't passed on: the target gets the picture alone, always declared as PNG.
void Sharing::ShareInstagram(const std::string&, const std::string& attachmentPath) {
    ShareTo(SharingMode::Instagram, "instagram", "", attachmentPath, "image/png");
}

void Sharing::SaveImageToGallery(const std::string& title, const std::string& description,
                                 const std::string& albumName, const std::string& imagePath) {
    const auto report = [this](SharingResult result) {
        onSharingFinished.Raise(SharingMode::Gallery, result);
    };
    // Refused before any permission is asked, so an empty path can't bring up a request for
    // nothing.
    if (imagePath.empty())
        return report(SharingResult::Error);
    // How it went comes through the dispatcher.
    WithStorage([=] { Device().SaveToGallery(title, description, albumName, imagePath); }, report);
}

void Sharing::SaveVideoToGallery(const std::string&, const std::string&, const std::string&,
                                 const std::string&) {
    Engine::Log::Error("SaveVideoToGallery: not implemented");
}

void Sharing::OpenRateApp(const std::string& appID) {
    Device().OpenRate(appID);
}

// Static, so that it can be called without an object; Instance() makes one if needed. Listeners
// for the activity's type hear it before those of the general event.
void Sharing::OnSharingActivityCallback(SharingResult result, const std::string& activityType) {
    Sharing& sharing = Instance();
    sharing.OnSharingActivityFinished.Raise(result, activityType);
    sharing.onSharingFinished.Raise(SharingMode::Activity, result);
}

// Runs `action` at once when the permission is there, otherwise after it is granted. `refused`
// gets Denied for a denial and UserCancelled for any other answer but Granted.
void Sharing::WithStorage(std::function<void()> action,
                          std::function<void(SharingResult)> refused) {
    if (AndroidPermissions::HasPermissions(AndroidPermissions::STORAGE))
        return action();
    // Listening starts before the request, so that a quick answer isn't missed.
    onPermissionResultDelegate_ = AndroidPermissions::OnPermissionResult().Add(
        [this, action = std::move(action), refused = std::move(refused)](
            AndroidPermissions::RequestCode code, PermissionResult result) {
            // Answers to other requests arrive by the same event and leave the subscription in
            // place.
            if (code != AndroidPermissions::RequestCode::STORAGE)
                return;
            // They end with the subscription.
            const auto run = action;
            const auto report = refused;
            onPermissionResultDelegate_.Reset();
            if (result == PermissionResult::Granted)
                run();
            else
                report(result == PermissionResult::Denied ? SharingResult::Denied
                                                          : SharingResult::UserCancelled);
        });
    AndroidPermissions::RequestPermissions(AndroidPermissions::STORAGE,
                                           AndroidPermissions::RequestCode::STORAGE);
}

// --- Pictures of the screen ---

std::vector<Camera*>& Sharing::screenshotCameras() {
    static auto& cameras = Engine::Application::PerRun<std::vector<Camera*>>();
    return cameras;
}

bool& Sharing::screenshotReady() {
    static auto& ready = Engine::Application::PerRun<bool>(false);
    return ready;
}

// The parameters are values because the routine goes on after its caller's temporaries are gone.
Engine::Routine Sharing::CaptureScreenshot(CameraAction beforeCameraRendering,
                                           CameraAction afterCameraRendering, std::string filename,
                                           int screenshotWidth, int screenshotHeight) {
    // Cleared before the first wait, so that no one takes the previous picture for the new one.
    screenshotReady() = false;
    const std::string path = ScreenshotPath(filename);
    Utils::DeleteFileSafe(path);  // Nobody shall get that of last time.
    Engine::SeenFrames::Show();
    co_await Engine::EndOfFrame();
    Engine::Log::Info("CaptureScreenshot: " + path);
    if (screenshotCameras().empty()) {
        Engine::Application::CaptureScreen(path);
    } else {
        // Zero stands for the screen's own measure, for each side separately: 0 and 720 on a
        // 1920x1080 screen give 1920x720.
        const int width = screenshotWidth ? screenshotWidth : Engine::Screen::Width();
        const int height = screenshotHeight ? screenshotHeight : Engine::Screen::Height();
        ScreenshotWritten() = WritePng(DrawScreenshot(screenshotCameras(), beforeCameraRendering,
                                                      afterCameraRendering, width, height),
                                       path);
        // Only this routine waits here; frames go on while the pool encodes. The flag below is set
        // after a failed write too, so it tells that the attempt is over, and users still have to
        // check the file.
        if (!co_await ScreenshotWritten())
            Engine::Log::Warning("CaptureScreenshot: can't write " + path);
        screenshotReady() = true;
    }
    Device().UpdateThumbnail(path);
}

Engine::Routine Sharing::actionWithScreenshot(std::function<void()> action,
                                              std::string screenshotPath) {
    // A capture begun in this frame stores its write only at the frame's end. One frame of
    // patience keeps the await below from picking up the operation of an earlier picture.
    if (!screenshotReady())
        co_await Engine::NextFrame();
    co_await ScreenshotWritten();
    const std::string path = ScreenshotPath(screenshotPath);
    // Existence is tested when the lambda runs, which may be after a permission dialog, and not
    // when it is made. A missing file ends in an Activity error in place of the action.
    const auto run = [action, path] {
        if (Utils::IsFileExists(path))
            return action();
        Engine::Log::Warning("FAIL!");
        Instance().onSharingFinished.Raise(SharingMode::Activity, SharingResult::Error);
    };
    // Denied still leads to `run`, where the file check decides; the action needs no more than a
    // file that exists.
    Instance().WithStorage(run, [run](SharingResult result) {
        if (result == SharingResult::Denied)
            run();
    });
}

}  // namespace Corvane::Interface
