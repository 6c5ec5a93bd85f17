/*
 * Places the camera before galaxies, clusters and nebulae, and can gather them all on one sheet.
 * LookAtDeepSky works out the distance from the object's radius and the field of view, so large
 * and small ones take the same share of the picture. MakeDeepSkySheet sets up an engine and one
 * scene, then for each object moves the camera, changes the caption, lets some frames pass and
 * copies the averaged picture into a cell. The objects live in the Objects singleton, which has to
 * be filled before anything is looked up in it.
 */
#include "tools/skypicture/DeepSkyShot.h"

#include <fmt/format.h>

#include <cmath>

#include "app/core/scene/SkyCore.h"
#include "engine/assets/Resources.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "engine/text/TextMesh.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyUtils.h"
#include "ui/texts/Localization.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

// The Julian date of 1 January 2000, 12:00.
constexpr double J2000 = 2451545;
constexpr double FrameTime = 0.1;  // seconds
// Frames between the camera's jump to an object and its picture: 12 * 0.1 = 1.2 seconds of the
// engine's time.
constexpr int FramesToAppear = 12;

constexpr int Columns = 11, Cell = 192;  // pixels
// Per pixel of the sheet and direction, so a view of 576 by 576 is rendered for a cell of 192.
constexpr int Samples = 3;  // In a smaller view they would be half points, half themselves.

/// A line of text near the picture's lower edge.
class Name {
public:
    // The text hangs on the camera's node and so moves along with it. Its place and scale are
    // computed once, from the near distance and field of view of this moment; if either changes
    // later, the line ends up at another height and size.
    explicit Name(Engine::Camera& camera) {
        Engine::Node* node = Engine::Node::Create("Name", camera.GetNode());
        text_ = node->Add<Engine::TextMesh>();
        text_->SetFont(Engine::Resources::Load<Engine::Font>("Fonts/Sans"));
        // Three times the size meant for the sheet, because the averaging shrinks the picture by
        // Samples.
        text_->SetFontSize(12 * Samples);
        text_->SetAnchor(Engine::Alignment::MiddleCenter);
        // Beyond the near plane, so that it isn't clipped.
        const float distance = 2 * camera.Near();
        // Half the height of the view at that distance; -0.92 of it below puts the line just above
        // the lower edge.
        const float half = distance * std::tan(camera.FieldOfView() / 2 * float(MathEx::Deg2Rad));
        node->SetLocalPosition({0, -0.92f * half, distance});
        // Makes one local unit as large as one sample: the view is 2 * half high and has 576 of
        // them.
        node->SetLocalScale(Engine::Vector3::One * (2 * half / (Cell * Samples)));
    }
    void Set(DeepSpaceObject& object) {
        // Where the title is nothing but the tag it is written once, "M31" and not "M31 M31".
        const std::string title = object.Title();
        text_->SetText(title == object.tag() ? title : object.tag() + " " + title);
    }

private:
    Engine::Ref<Engine::TextMesh> text_;
};

/// The mean of each square of samples.
Engine::Color Mean(const std::vector<Engine::Color32>& pixels, int x, int y) {
    Engine::Color sum(0, 0, 0, 1);
    for (int i = 0; i < Samples * Samples; ++i) {
        // The index i runs through a square of 3 by 3: i = 5 is its row 1, column 2.
        const int row = y * Samples + i / Samples, column = x * Samples + i % Samples;
        const Engine::Color32& pixel = pixels[size_t(row) * Cell * Samples + column];
        sum.r += float(pixel.r);
        sum.g += float(pixel.g);
        sum.b += float(pixel.b);
    }
    // Divides by the 9 samples and by 255 in one go, since a Color goes from 0 to 1.
    constexpr float Share = 1.f / (255 * Samples * Samples);
    return {sum.r * Share, sum.g * Share, sum.b * Share, 1};
}

// The picture has to be Cell * Samples wide and high, because Mean computes its offsets with that
// width.
void CopyTo(Engine::Texture2D& sheet, const Engine::Texture2D& picture, int index) {
    const int left = index % Columns * Cell, top = index / Columns * Cell;
    const std::vector<Engine::Color32> pixels = picture.GetPixels();
    // Pixel rows count upwards, cells downwards. On a sheet of 3 rows, 576 pixels high, the first
    // cell begins at row 576 - 0 - 192 = 384.
    for (int y = 0; y < Cell; ++y)
        for (int x = 0; x < Cell; ++x)
            sheet.SetPixel(left + x, sheet.Height() - top - Cell + y, Mean(pixels, x, y));
}

}  // namespace

DeepSpaceObject* FindDeepSky(const std::string& name) {
    Objects& objects = Objects::Instance();
    // Fills the list on the first search only. The comparison below is exact, upper and lower case
    // included.
    if (objects.deepSpaceObjects.empty())
        objects.FillDeepSpaceObjects();
    const auto found = std::ranges::find(objects.deepSpaceObjects, name, &DeepSpaceObject::name);
    return found == objects.deepSpaceObjects.end() ? nullptr : *found;
}

void LookAtDeepSky(BodyPicture& scene, DeepSpaceObject& object,
                   const std::optional<Standpoint::LonLat>& over, double share) {
    BodyViewer& viewer = scene.Viewer();
    // Without a place of its own the camera looks along this direction, and so stands on the near
    // side.
    Vector3D forward = object.direction;
    if (over) {
        const Vector3D axis(object.axisX, object.axisY, object.axisZ);
        const QuaternionD turn = QuaternionD::AngleAxis(object.angle * MathEx::Deg2Rad, axis);
        // The conjugate undoes the object's turn and so brings the place from its own axes into
        // the scene's. The minus makes the camera look from there back to the centre.
        forward = -(QuaternionD::Conjugate(turn) *
                    MathEx::LonLatDegToDecart(over->longitude, over->latitude));
    }
    // Makes radius / distance equal to share * Tan(), so twice the share means half the distance.
    // The share must be above 0.
    const double distance = object.RadiusInScene() / (share * viewer.Tan());
    // Scene positions are relative to the viewer's zero point. This is set before StandAt, whose
    // place is reckoned from it.
    object.position = object.realPosition - viewer.ZeroPoint();
    viewer.selected = &object;
    // Declination 90 is the celestial north pole; as the up direction it puts north at the top.
    scene.StandAt(object.position - forward * distance,
                  QuaternionD::LookRotation(forward, SkyUtils::RaDecToWorld(0, 90)));
}

int MakeDeepSkySheet(const std::filesystem::path& file) {
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    options.size = {Cell * Samples, Cell * Samples};
    options.frameTime = FrameTime;
    options.offline = options.silent = true;
    // Declared before the scene, the caption and the sheet, and therefore destroyed after them.
    Engine::Runtime runtime(options);
    Localization::Install();
    Objects::Instance().FillSolarObjects();
    Objects::Instance().FillDeepSpaceObjects();

    BodyPicture scene(*Objects::earth(), J2000);
    scene.Viewer().fieldOfView = 30;
    scene.ShowStars();
    scene.ShowMilkyWay(Kelvara2::SkyCore::GalaRotation());
    scene.ShowTemplate("Templates/Sky/FarSky");
    const auto& objects = Objects::Instance().deepSpaceObjects;
    // The list mustn't be empty here. The camera stands before an object by the time Name measures
    // it.
    LookAtDeepSky(scene, *objects.front(), {}, 0.7);
    Name name(scene.Camera());

    const int rows = (int(objects.size()) + Columns - 1) / Columns;
    Engine::Texture2D sheet(Columns * Cell, rows * Cell, Engine::TextureFormat::RGB24, false);
    int index = 0;
    for (DeepSpaceObject* object : objects) {
        LookAtDeepSky(scene, *object, {}, 0.7);
        name.Set(*object);
        scene.LetTimeRun(0, FramesToAppear);
        CopyTo(sheet, *scene.Take(), index++);
    }
    // Exactly ".png" in lower case gives a PNG, any other ending a JPEG.
    const bool isPng = file.extension() == ".png";
    Engine::Files::WriteAtomically(std::filesystem::absolute(file),
                                   isPng ? sheet.EncodePng() : sheet.EncodeJpg(88));
    fmt::print("{} objects: {}\n", index, file.string());
    return 0;
}
