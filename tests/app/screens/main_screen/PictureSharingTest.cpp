/*
 * Runs the main screen off screen at 640 by 360, makes pictures of it and reads them back from a
 * temporary data folder. The tests compare the saved pixels with a capture of the screen or with
 * coloured bodies placed in known directions, and then look whether cameras, shader values and the
 * interface are as they were before. The others drive the share sheet by taps, with PATH pointing
 * to a place where programs are absent or harmless. Pictures are written while frames run, so a
 * test starts the work, steps the scene and reads the file after that.
 */
#include "app/screens/main_screen/PictureSharing.h"

#include <gmock/gmock.h>

#include "app/core/camera/Flares.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/LockObjectManager.h"
#include "engine/bridge/Bridge.h"
#include "engine/input/Clipboard.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "services/engagement/ShareSheet.h"
#include "services/engagement/Sharing.h"
#include "sky/render/surfaces/SpriteSurface.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "tests/support/Environment.h"
#include "tests/support/PictureTest.h"
#include "tests/support/TemporaryFolder.h"

using namespace Engine;
using Corvane::Interface::Sharing;
using Corvane::Interface::SharingMode;
namespace fs = std::filesystem;

namespace Corvane::Kelvara2 {
namespace {

/// The program off screen, with a data folder of its own.
class PictureSharingTest : public testing::Test {
protected:
    // The scene is built here and not in the initializer list, since Options() needs folder_ and
    // must set the data folder before the program starts.
    PictureSharingTest() { scene_.emplace(Options()); }

    Engine::Options Options() const {
        Application::SetFolders({.data = folder_ / "data"});
        Engine::Options options = SceneInTest::Options();
        options.display = DisplayMode::Offscreen;
        options.size = {640, 360};
        options.quality = 5;
        return options;
    }
    PictureSharing& Pictures() const { return *scene_->screen->GetNode()->Get<PictureSharing>(); }
    // The texture starts as 1 by 1 and takes its real size from the file. A file that can't be
    // decoded fails the test, but the texture is still returned.
    static Ref<Texture2D> Read(const fs::path& file) {
        const auto picture = Make<Texture2D>(1, 1, TextureFormat::RGB24, false);
        EXPECT_TRUE(picture->LoadImage(Files::Read(file))) << file;
        return picture;
    }
    fs::path Data(const std::string& name) const { return folder_ / ("data/" + name); }

    // Declared before scene_, so the folder outlives the program that writes into it.
    TemporaryFolder folder_;
    std::optional<MainScreenInTest> scene_;
};

// The mean difference of a colour channel, in steps of 0 to 255. At 640 by 360 there are 691200
// channels, so the limit of 0.01 used below allows a sum of less than 6912 steps. Sizes that
// differ fail here, and an empty first picture gives NaN, which fails any "less than".
double Difference(const Texture2D& a, const Texture2D& b) {
    const std::vector<Color32> first = a.GetPixels(), second = b.GetPixels();
    EXPECT_EQ(first.size(), second.size());
    double sum = 0;
    for (size_t i = 0; i < std::min(first.size(), second.size()); ++i)
        sum += std::abs(first[i].r - second[i].r) + std::abs(first[i].g - second[i].g) +
               std::abs(first[i].b - second[i].b);
    return sum / (3.0 * double(first.size()));
}

}  // namespace

TEST_F(PictureSharingTest, AScreenshotIsWhatPeopleSeeWithoutTheInterface) {
    scene_->Select("Jupiter");
    scene_->Arrive();
    scene_->Frames(40);
    std::vector<Camera*> cameras;
    // With these two cameras off, the captured screen shows the sky alone and can be compared with
    // the screenshot as a whole.
    for (const char* name : {"HudCamera", "NavigationCamera"})
        cameras.push_back(Utils::FindComponent<Camera>(name));
    for (Camera* camera : cameras)
        camera->SetEnabled(false);
    Sharing::screenshotCameras() = {Utils::FindComponent<Camera>("CamerasEffects")};
    // Both captures are requested before the scene steps, so that they show the same moment.
    Pictures().StartRoutine(Sharing::CaptureScreenshot({}, {}, Data("sky.png"), 0, 0));
    Application::CaptureScreen("shot.png");
    scene_->Frames(2);
    const auto sky = Read(Data("sky.png"));
    EXPECT_LT(Difference(*sky, *Read(Data("shot.png"))), 0.01);
    // The camera draws to the screen again and no longer into the texture of the screenshot.
    EXPECT_FALSE(Utils::FindComponent<Camera>("CamerasEffects")->Target());

    for (Camera* camera : cameras)
        camera->SetEnabled(true);
    scene_->Frames(2);
    Pictures().ShareScreenshot(SharingMode::Activity);
    Application::CaptureScreen("shot.png");
    scene_->Frames(2);
    const auto shared = Read(Data("screenshot.png"));
    const auto shot = Read(Data("shot.png"));
    // Looks for the largest difference in green and not for the mean, because a few button pixels
    // would vanish in an average. Above 0.2, about 51 of 255 steps, the area counts as changed.
    const auto differs = [&](const Texture2D& a, const Texture2D& b, Rect area) {
        double most = 0;
        for (int y = int(area.yMin()); y < int(area.yMax()); ++y)
            for (int x = int(area.xMin()); x < int(area.xMax()); ++x) {
                const Color first = a.GetPixel(x, y), second = b.GetPixel(x, y);
                most = std::max<double>(most, std::abs(first.g - second.g));
            }
        return most > 0.2;
    };
    // Rows count from below: the bar is the top 40 rows, 320 to 359, and the mark is the lower
    // right corner.
    const Rect bar{0, 320, 640, 40}, mark{520, 0, 120, 40};
    // Shows that the buttons really are on the screen; without this the next check could pass with
    // no interface at all.
    EXPECT_TRUE(differs(*sky, *shot, bar));
    EXPECT_FALSE(differs(*sky, *shared, bar)) << "buttons are in the picture";
    EXPECT_TRUE(differs(*sky, *shared, mark));
    // Sharing hides the interface and adds a watermark for the picture; neither may last longer
    // than that.
    EXPECT_EQ(scene_->screen->alpha, 1);
    EXPECT_EQ(Node::FindGlobal("Watermark"), nullptr);
}

// Each in its own direction, also when the view is turned.
TEST_F(PictureSharingTest, APanoramaShowsAllDirectionsTheRightWayRound) {
    scene_->Select("Saturn");
    scene_->Arrive();
    auto& camera = *Utils::FindComponent<Camera>("CameraManager/Main Camera");
    Node& node = *camera.GetNode();
    // Six colours around the camera: red ahead, green to the right, blue behind, yellow to the
    // left, magenta above and cyan below. Some are tilted, so a picture that is mirrored or upside
    // down puts a wrong colour at the expected place.
    const std::pair<Vector3, Color> bodies[] = {
        {{0, 0, 1}, {1, 0, 0, 1}},  {{1, 0.4f, 0}, {0, 1, 0, 1}}, {{0, 0, -1}, {0, 0, 1, 1}},
        {{-1, 0, 0}, {1, 1, 0, 1}}, {{0, 1, 0.5f}, {1, 0, 1, 1}}, {{0.5f, -1, 0}, {0, 1, 1, 1}}};
    for (const auto& [direction, color] : bodies) {
        // Of this shader, they are seen through whatever stands before them.
        const auto material = Make<Material>(Shader::Find("Engine/Color"));
        material->SetMainColor(color);
        Node& body = *PictureTest::AddMesh("Body", Mesh::Sphere(16), material).GetNode();
        // Distances are multiples of the near plane, which keeps the bodies beyond it whatever its
        // value is.
        body.SetPosition(node.Position() + direction * (100 * camera.Near()));
        body.SetLocalScale(Vector3::One * (15 * camera.Near()));
        body.SetLayer(0);
    }
    const std::string file = Data("panorama.jpg");
    const std::string head =
        Files::Read(Application::PackagedDataPath() / "360/replace2bytes.data");
    // Taken before the first panorama and compared after the last, as making one changes this
    // shared state.
    const Matrix4x4 projection = camera.ProjectionMatrix();
    const Vector4 screen = Shader::GetGlobalVector("_DeviceScreenParams");
    for (const Quaternion& view : {Quaternion::Identity, Quaternion::Euler(20, 70, 0)}) {
        node.SetRotation(view);
        ASSERT_TRUE(Pictures().MakeScreenshot360(file));
        EXPECT_EQ(node.Rotation(), view);
        EXPECT_EQ(node.Name(), "Main Camera");
        const std::string bytes = Files::Read(file);
        // Segments of a JPEG begin with the byte FF. Finding it right behind the inserted head
        // shows that the head replaced whole bytes at a segment's border.
        EXPECT_TRUE(bytes.starts_with(head + "\xFF")) << "the next segment";
        const auto picture = Read(file);
        ASSERT_EQ(picture->Width(), 1024);
        ASSERT_EQ(picture->Height(), 512);
        for (const auto& [direction, color] : bodies) {
            // The middle of the panorama is where the camera looks, so the direction is first
            // turned into the camera's own axes.
            const Vector3 seen = (view.Inverse() * direction).Normalized();
            const float pi = std::numbers::pi_v<float>;
            // Longitude becomes the column and latitude the row. In the unturned view, the red
            // body ahead has both angles 0 and lies at 511, 255; the green one at (1, 0.4, 0) lies
            // at 767, 317. The factors 1023 and 511 keep the extreme angles inside the picture.
            const int x = int((std::atan2(seen.x, seen.z) / (2 * pi) + 0.5f) * 1023);
            const int y = int((std::asin(seen.y) / pi + 0.5f) * 511);
            const Color found = picture->GetPixel(x, y);
            // The sum over three channels leaves room for the losses of JPEG.
            EXPECT_LT(std::abs(found.r - color.r) + std::abs(found.g - color.g) +
                          std::abs(found.b - color.b),
                      0.2f)
                << direction.x << " " << direction.y << " " << direction.z << " at " << x << ", "
                << y;
        }
    }
    EXPECT_EQ(camera.ProjectionMatrix(), projection);
    EXPECT_EQ(Shader::GetGlobalVector("_DeviceScreenParams"), screen);
    EXPECT_FALSE(Sky::SpriteSurface::noPixelScale());
}

TEST_F(PictureSharingTest, AFailureIsToldInTheNextFrame) {
    // A folder with something in it stands where the picture should go, so the file can't be
    // written and the folder can't simply be replaced.
    fs::create_directories(Data("screenshot.png/in the way"));
    fs::create_directories(Data("screenshot360.jpg/in the way"));
    // Gives the title of the open alert, or an empty text if there is none. It closes the alert
    // and lets frames pass, so the second failure can't be mistaken for the first.
    const auto title = [&] {
        Interface::Alert* alert = scene_->screen->alertManager->Ok();
        const std::string text = alert->GetNode()->ActiveInHierarchy() ? alert->Title() : "";
        if (!text.empty())
            alert->CloseImmediately();
        scene_->Frames(20);
        return text;
    };
    Pictures().ShareScreenshot(SharingMode::Activity);
    scene_->Frames(4);
    EXPECT_EQ(title(), "That didn’t work");
    EXPECT_EQ(scene_->screen->alpha, 1);
    Pictures().Share360();
    scene_->Frames(3);
    EXPECT_EQ(title(), "That didn’t work");
}

TEST_F(PictureSharingTest, WithoutAFileManagerPeopleLearnWhereThePictureIs) {
    // No program can be found while this object lives, so the button has to fall back to an alert
    // that names the folder.
    const Environment nowhere("PATH", "/nowhere");
    auto& alerts = *scene_->screen->alertManager;
    ASSERT_TRUE(Interface::ShareSheet::Show(alerts, "", "/pictures/a.png"));
    scene_->Frames(30);
    scene_->Tap("Alerts/ShareSheet/Box/ButtonFolder");
    ASSERT_TRUE(alerts.Ok()->IsOpened());
    EXPECT_EQ(alerts.Ok()->Title(), "That didn’t work");
    EXPECT_EQ(alerts.Ok()->Text(), "Saved in /pictures");
}

TEST_F(PictureSharingTest, VisitorsOfAnExhibitOpenNoOtherProgram) {
    for (const char* name : {"xdg-open", "xdg-email"}) {
        fs::create_directories(folder_ / "bin");
        // /bin/true ends with success and does nothing: opening something works here without
        // starting a real browser or mail program.
        fs::create_symlink("/bin/true", folder_ / "bin" / name);
    }
    const Environment path("PATH", (folder_ / "bin").c_str());
    Bridge& device = Bridge::Current();
    // Stops at the first success. A false result therefore means that the address, the program and
    // the mail were all refused.
    const auto opensAny = [&] {
        return device.Addresses().Open("https://example.org") ||
               device.Addresses().OpenProgram("tessarin2://") ||
               device.Sharing().SendMail("a@example.org", "", "", "");
    };
    EXPECT_TRUE(opensAny());
    LockObjectManager::SetLockOrganization("Brennick");
    LockObjectManager::SetLockObject(SkyCore::selection->SelectedObject());
    EXPECT_FALSE(opensAny());
    ASSERT_TRUE(Interface::ShareSheet::Show(*scene_->screen->alertManager, "", "/pictures/a.png"));
    scene_->Frames(30);
    // The button would start a file manager. The sheet itself still opens and can be closed.
    EXPECT_FALSE(scene_->IsShown("Alerts/ShareSheet/Box/ButtonFolder"));
    scene_->Tap("Alerts/ShareSheet/Box/ButtonOk");
    EXPECT_FALSE(scene_->IsShown("Alerts/ShareSheet"));
}

TEST_F(PictureSharingTest, ATextIsCopiedFromTheSheet) {
    Sharing::Instance().ShareActivity("Have you read this?", "", "https://news.example/1",
                                      "#kelvara2", "", "text/plain");
    scene_->Frames(30);
    EXPECT_FALSE(scene_->IsShown("Alerts/ShareSheet/Box/ButtonFolder"));
    scene_->Tap("Alerts/ShareSheet/Box/ButtonCopy");
    // The parts are joined by single spaces with the address last, though it was passed before the
    // tag; empty parts leave no gap.
    EXPECT_EQ(Clipboard::Get(), "Have you read this? #kelvara2 https://news.example/1");
    scene_->Tap("Alerts/ShareSheet/Box/ButtonOk");
    EXPECT_FALSE(scene_->IsShown("Alerts/ShareSheet"));
    EXPECT_FALSE(fs::exists(Data("Pictures"))) << "a text saves nothing";
}

}  // namespace Corvane::Kelvara2
