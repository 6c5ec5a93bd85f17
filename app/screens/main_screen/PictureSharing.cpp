/*
 * Makes a screenshot or a panorama when sharing is asked for, writes it to the persistent data
 * folder and hands its path to the share activity. A screenshot goes through the capture routine
 * of Sharing, with callbacks that swap the interface for a watermark around the HUD camera. A
 * panorama is drawn into a cube by the main camera, unrolled with a border on both sides, finished
 * with glow, cut to 2 × 1 and encoded, all in one call. Failures come back through
 * onSharingFinished, which leads to an alert one frame later.
 */
#include "app/screens/main_screen/PictureSharing.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

#include "app/core/camera/CameraLens.h"
#include "app/core/camera/CamerasEffectsManager.h"
#include "app/core/camera/Flares.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "app/screens/main_screen/ShareView.h"
#include "engine/core/Log.h"
#include "engine/render/Cubemap.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Painter.h"
#include "engine/render/SeenFrames.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "foundation/screen/SceneObjectExtensions.h"
#include "foundation/texts/StringExtensions.h"
#include "services/engagement/ShareProvider.h"
#include "services/engagement/Sharing.h"
#include "sky/render/surfaces/SpriteSurface.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Engine::Camera;
using Engine::RenderTarget;
using Engine::Shader;
using Engine::Log::Info;
using Interface::ShareProvider;
using Interface::Sharing;
using Interface::SharingMode;
using Interface::SharingResult;

ENGINE_REGISTER(PictureSharing, "Corvane.Kelvara2.PictureSharing")
void PictureSharing::Describe(Engine::ClassBuilder<PictureSharing>&) {}

namespace {

constexpr const char* MainCamera = "CameraManager/Main Camera";
constexpr const char* HudCamera = "CameraManager/HudCamera";
// It draws what all cameras of the sky see, with its glow.
constexpr const char* SkyCamera = "CamerasEffects";
constexpr const char* ScreenParams = "_DeviceScreenParams";

// A panorama is drawn wider than it is, and then cut.
constexpr int HeightByBorder = 8;

// Nothing reads this variable; its initialiser registers the start step by which the main screen's
// node gets this component.
[[maybe_unused]] const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    MainScreenParts::Current().StartSteps[MainScreenParts::Sharing] = [](InterfaceScript& screen) {
        screen.GetNode()->Add<PictureSharing>();
    };
});

std::string Text(const std::string& key) {
    std::string text = Localization::Localize(key, "share");
    StringExtensions::ReplaceAll(text, "%APP_NAME%", Engine::Application::ProductName());
    return text;
}

// The names are fixed, so a new picture takes the place of the last one, and code that writes and
// code that shares meet at the same path.
std::string PathOf(const char* file) {
    return Engine::Application::PersistentDataPath() / file;
}

// Link and tag come through ShareProvider, so InstallHooks has to run before the first share.
void ShareFile(const std::string& message, const std::string& path, const std::string& type) {
    Sharing::Instance().ShareActivity(message, Text("EmailSubject"),
                                      ShareProvider::GetSharingMessageLink(),
                                      ShareProvider::GetSharingMessageTag(), path, type);
}

/// Makes stars and lines look as thick as on the screen, as far as that can still be drawn.
float PixelSize(const Camera& camera, int faceSize) {
    constexpr float ThinnestPoint = 0.75f;  // pixels of the face
    const float tangent = std::tan(camera.FieldOfView() * std::numbers::pi_v<float> / 360);
    return std::max(float(faceSize) * tangent / float(Engine::Screen::Height()),
                    ThinnestPoint / Utils::PixelScale(Utils::BigScale));
}

/// While it lives, the camera and all that follows the screen are set for pictures of a cube.
class PanoramaView {
public:
    // The initialisers read the old state before the body changes any of it, and the destructor
    // relies on that. The camera is held by reference and must outlive this object.
    PanoramaView(Camera& camera, int faceSize)
        : camera_(camera),
          name_(camera.GetNode()->Name()),
          rotation_(camera.GetNode()->Rotation()),
          projection_(camera.ProjectionMatrix()),
          near_(camera.Near()),
          far_(camera.Far()),
          screen_(Shader::GetGlobalVector(ScreenParams)) {
        camera.GetNode()->SetName("360");
        SetImmediate(true);
        camera.GetNode()->SetRotation(Engine::Quaternion::Identity);
        // A window 2 × near wide and high at the distance near opens 45 degrees to each side,
        // which is the 90 degrees that one face needs.
        CameraLens::UpdateCameraView(camera,
                                     CameraLens::GetInfiniteMatrix(2 * near_, 2 * near_, near_),
                                     near_, near_ <= 0.01f ? 1e10f : 1e14f);
        Shader::SetGlobalVector(ScreenParams, {float(faceSize), float(faceSize), 1, 1});
        Engine::Painter::Current().pixelSize = PixelSize(camera, faceSize);
    }
    // Puts back what the constructor saved. The pixel size and the immediate flags aren't saved:
    // they return to fixed values, 1 and off, so two of these objects must not be nested.
    ~PanoramaView() {
        Engine::Painter::Current().pixelSize = 1;
        CameraLens::UpdateCameraView(camera_, projection_, near_, far_);
        camera_.GetNode()->SetRotation(rotation_);
        Shader::SetGlobalVector(ScreenParams, screen_);
        SetImmediate(false);
        camera_.GetNode()->SetName(name_);
    }
    // A copy would restore the camera a second time, perhaps after others have moved it.
    PanoramaView(const PanoramaView&) = delete;
    PanoramaView& operator=(const PanoramaView&) = delete;

    const Engine::Quaternion& Rotation() const { return rotation_; }

private:
    static void SetImmediate(bool on) {
        for (Flares* flares : Engine::Node::FindAll<Flares>())
            flares->immediateFlares = on;
        Sky::SpriteSurface::noPixelScale() = on;
    }

    Camera& camera_;
    std::string name_;
    Engine::Quaternion rotation_;
    Engine::Matrix4x4 projection_;
    float near_, far_;
    Engine::Vector4 screen_;
};

/// Of a side of the cube, by what the device is good for.
int FaceSize() {
    const int quality = Device::Quality();
    const int wanted = quality > 6 ? 2048 : quality > 5 ? 1024 : 512;
    int size = wanted;
    // The unrolled picture is two faces wide plus a border of an eighth of a face at both ends,
    // and that whole width must fit into a texture. With a limit of 4096, a face of 2048 needs
    // 4096 + 512 = 4608 and is halved; 1024 needs 2304 and stays.
    while (2 * size + 2 * size / HeightByBorder > Engine::Graphics::Facts().maxTextureSize)
        size /= 2;
    if (size < wanted)
        Engine::Log::Warning(fmt::format("This card's panoramas have {} pixels only", 2 * size));
    Info(fmt::format("Cubemap size: {}, quality = {}", size, quality));
    return size;
}

/// All directions as one picture of 2 × 1, with the glow that the screen has.
Engine::Ref<RenderTarget> Unroll(const Engine::Ref<Engine::Cubemap>& cube,
                                 const Engine::Quaternion& rotation, Shader& shader, int border) {
    const int width = 2 * cube->Height();
    const auto material = Engine::Make<Engine::Material>(&shader);
    material->SetMatrix(
        "_Rotation", Engine::Matrix4x4::TRS(Engine::Vector3::Zero, rotation, Engine::Vector3::One));
    // Tells the shader how much more than one full turn the picture covers. For a cube of 1024 the
    // width is 2048 and the border 128, so it is 2304 / 2048 = 1.125 turns.
    material->SetFloat("_Turns", float(width + 2 * border) / float(width));
    // Keeps the format of the cube, so that the brightness of an HDR sky reaches the glow uncut.
    // It is released here, while the finished target passes to the caller, who must release it.
    const auto bright =
        RenderTarget::Temporary(width + 2 * border, cube->Height(), 0, cube->TargetFormat());
    const auto finished = RenderTarget::Temporary(bright->Width(), bright->Height());
    RenderTarget::Blit(cube.Get(), bright.Get(), *material);
    CamerasEffectsManager::Instance()->Finish(*bright, *finished);
    RenderTarget::Release(bright);
    Info("Cubemap converted");
    return finished;
}

std::string ToJpeg(const Engine::Ref<Engine::Cubemap>& cube, const Engine::Quaternion& rotation,
                   Shader& shader) {
    // The glow of what lies behind the person reaches over the edge on both sides.
    const int height = cube->Height(), border = height / HeightByBorder;
    // ReadPixels takes its pixels from the active target, so ours is made active for the reading,
    // and the earlier one is put back before ours is released.
    const Engine::Ref<RenderTarget> active = RenderTarget::Active();
    const auto all = Unroll(cube, rotation, shader, border);
    Engine::Texture2D picture(2 * height, height, Engine::TextureFormat::RGB24, false);
    RenderTarget::SetActive(all.Get());
    // Skips the left border and stops before the right one: at a height of 1024 it reads 2048
    // columns from column 128 on.
    picture.ReadPixels({float(border), 0, float(2 * height), float(height)}, 0, 0);
    RenderTarget::SetActive(active.Get());
    RenderTarget::Release(all);
    return picture.EncodeJpg(Device::Quality() > 6 ? 100 : 80);
}

/// Puts the segment by which viewers know a panorama in front of the others.
std::string WithPanoramaHead(std::string jpeg) {
    constexpr size_t StartMark = 2;  // bytes
    const auto head = Utils::LoadBinaryFromStreamingAssets(Engine::Application::PackagedDataPath() /
                                                           "360/replace2bytes.data");
    return head ? *head + jpeg.substr(StartMark) : jpeg;
}

}  // namespace

void PictureSharing::OnCreate() {
    screen_ = GetNode()->Get<InterfaceScript>();
    InstallHooks();
    subscriptions_.push_back(Sharing::Instance().onSharingFinished.Add(
        [this](SharingMode mode, SharingResult result) { HandleOnSharingFinished(mode, result); }));
    // Without a share bar below this node, sharing starts only by direct calls. Whether it is a
    // picture or a panorama is asked at the click, so the latest choice counts.
    if (auto* view = GetNode()->GetInChildren<ShareView>(true))
        subscriptions_.push_back(view->OnShareClick.Add([this, view] {
            if (view->Is360On())
                StartRoutine(Share360AtEndOfFrame());
            else
                ShareScreenshot(SharingMode::Activity);
        }));
}

// These functions capture nothing of this component, so they can still be called when it is gone.
// Cameras that aren't found are left out of the list, which may thus be empty.
void PictureSharing::InstallHooks() {
    ShareProvider& hooks = ShareProvider::Current();
    hooks.GetScreenshotCamerasImpl = [] {
        std::vector<Camera*> cameras;
        for (const char* name : {SkyCamera, HudCamera})
            if (auto* camera = Utils::FindComponent<Camera>(name))
                cameras.push_back(camera);
        return cameras;
    };
    hooks.GetSharingMessageLinkImpl = [] { return Engine::Settings::Text("ShareLink"); };
    hooks.GetSharingMessageTagImpl = [] { return "#kelvara2"; };
}

std::string PictureSharing::FormatSharingMessage() {
    return Text("SHARE_MESSAGE_KELVARA2");
}

// --- The screen ---

void PictureSharing::ShareScreenshot(SharingMode type) {
    if (type != SharingMode::Activity)
        return;
    Info("SHARE PICTURE");
    const std::string path = PathOf("screenshot.png");
    Sharing::screenshotCameras() = ShareProvider::GetScreenshotCameras();
    StartRoutine(Sharing::CaptureScreenshot([this](Camera& camera) { HideInterface(camera); },
                                            [this](Camera& camera) { ShowInterface(camera); }, path,
                                            0, 0));
    LaterServices::Current().LogEvent("Share", "Activity", "", false);
    StartRoutine(Sharing::actionWithScreenshot(
        [path] { ShareFile(FormatSharingMessage(), path, "image/png"); }, path));
    Info("Share: Activity");
}

// Acts for the HUD camera alone, and not again while a watermark exists. If the template can't be
// made, the interface is hidden all the same and the picture has no mark.
void PictureSharing::HideInterface(const Camera& camera) {
    if (&camera != Utils::FindComponent<Camera>(HudCamera) || watermarkSprite_)
        return;
    screen_->alpha = 0;
    screen_->Layout(nullptr);
    watermarkSprite_ = Utils::CreateComponent<Interface::Sprite>("Templates/Interface/Watermark");
    if (!watermarkSprite_)
        return;
    Engine::Node* node = watermarkSprite_->GetNode();
    Interface::UIUtils::ApplyStyles(node);
    watermarkSprite_->Layout(nullptr);
    SceneObjectExtensions::SetLayerRecursively(node, Engine::Layers::Number("Watermark"));
}

// Shows the interface again even if no watermark was made. The reference must become null here, or
// the next HideInterface would take the mark as present and leave the interface in the picture.
void PictureSharing::ShowInterface(const Camera& camera) {
    if (&camera != Utils::FindComponent<Camera>(HudCamera))
        return;
    if (watermarkSprite_)
        Engine::DestroyNow(watermarkSprite_->GetNode());
    watermarkSprite_ = nullptr;
    screen_->alpha = 1;
    screen_->Layout(nullptr);
}

// --- The whole sky ---

/// When all bodies stand where this frame shows them.
Engine::Routine PictureSharing::Share360AtEndOfFrame() {
    Engine::SeenFrames::Show();
    co_await Engine::EndOfFrame();
    Share360();
}

void PictureSharing::Share360() {
    const std::string path = PathOf("screenshot360.jpg");
    Utils::DeleteFileSafe(path);  // Nobody shall get that of last time.
    // On success the outcome is left to the share activity. A failed picture never gets that far,
    // so its error is raised here, and our own handler then tells people.
    if (MakeScreenshot360(path))
        post360();
    else
        Sharing::Instance().onSharingFinished.Raise(SharingMode::Activity, SharingResult::Error);
}

bool PictureSharing::MakeScreenshot360(const std::string& path) {
    auto* camera = Utils::FindComponent<Camera>(MainCamera);
    Shader* shader = Shader::Find("Custom/cubemapToEquirectangular");
    // Checked before the camera is touched or a file written, so there is nothing to undo.
    if (!camera || !shader || !Engine::Graphics::HasContext()) {
        Engine::Log::Warning("There is nothing to draw a panorama with");
        return false;
    }
    const int size = FaceSize();
    const bool isHDR = CamerasEffectsManager::Instance()->IsVisualEffectsActiveHDR();
    const auto cube = Engine::Make<Engine::Cubemap>(
        size, isHDR ? Engine::TextureFormat::RGBAHalf : Engine::TextureFormat::RGB24, false);
    cube->SetName("CubeMap");
    Engine::Quaternion rotation;
    {
        // The block ends the view, and so restores the camera, before the slow unrolling and
        // encoding. The rotation is copied out first: the cube is drawn unrotated, and Unroll
        // applies the rotation afterwards.
        const PanoramaView view(*camera, size);
        rotation = view.Rotation();
        std::vector<Camera*> before;
        if (auto* milkyWay = Utils::FindComponent<Camera>("CameraManager/GalaCamera"))
            before.push_back(milkyWay);
        camera->RenderToCubemap(*cube, before);
        Info(fmt::format("Cubemap created: {}", size));
    }
    const std::string jpeg = ToJpeg(cube, rotation, *shader);
    if (jpeg.empty() || !Utils::WriteAllBytesSafe(path, WithPanoramaHead(jpeg))) {
        Engine::Log::Warning("The panorama can't be written to " + path);
        return false;
    }
    Info("Cubemap saved to file");
    return true;
}

// The file must already be there: Share360 calls this only after MakeScreenshot360 has returned
// true.
bool PictureSharing::post360() {
    ShareFile("#Kelvara360", PathOf("screenshot360.jpg"), "image/jpeg");
    return true;
}

// --- Results ---

void PictureSharing::HandleOnSharingFinished(SharingMode mode, SharingResult result) {
    const bool isTold = mode == SharingMode::Twitter || mode == SharingMode::Facebook ||
                        mode == SharingMode::Activity;
    if (result == SharingResult::Error && isTold)
        StartRoutine(ShowErrorInNextFrame());
}

Engine::Routine PictureSharing::ShowErrorInNextFrame() {
    co_await Engine::NextFrame();
    screen_->alertManager->ShowAlertOk("ShareError", Text("MessageErrorTitle"),
                                       Text("MessageErrorText"), nullptr);
}

}  // namespace Corvane::Kelvara2
