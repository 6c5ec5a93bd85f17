// Galaxies against published figures; nebulae as pictures and as clouds.

#include <cmath>
#include <complex>

#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/InfoState.h"
#include "sky/model/Objects.h"
#include "sky/render/deepsky/TomographySceneObject.h"
#include "sky/render/stars/DeepSpaceModelSceneObject.h"
#include "tests/support/PictureTest.h"
#include "tests/support/StepUntil.h"
#include "tools/skypicture/DeepSkyShot.h"

namespace Corvane::Sky {

// LookAt builds a scene as seen from the Earth, Show also waits for the model and takes
// `picture_`, and LongAxis and Winding measure that picture. They count from 199.5, the middle of
// 400 pixels, so the size in the constructor and their offsets belong together.
class DeepSkyTest : public PictureTest {
public:
    DeepSkyTest() : PictureTest(400, 400) { Objects::Instance().FillSolarObjects(); }

    void LookAt(const std::string& name) {
        // The Julian date of J2000. Each call replaces the scene before it, so nodes have to be
        // looked up again afterwards.
        scene_.emplace(*Objects::earth(), 2451545);
        scene_->Viewer().fieldOfView = 30;
        LookAtDeepSky(*scene_, *FindDeepSky(name), {}, 0.8);
        scene_->AddGalaxyCamera();
        scene_->ShowTemplate("Templates/Sky/FarSky");
    }

    void Show(const std::string& name) {
        LookAt(name);
        // The node may not be there in the first frames, hence the check for null. Waiting for
        // full opacity keeps a half faded model out of the picture.
        ASSERT_TRUE(StepUntil([&] {
            const auto* node = NodeOf(name);
            return node && node->bodyOpacity == 1;
        })) << name;
        picture_ = scene_->Take();
    }

    /// Null while it is out of view.
    static DeepSpaceModelSceneObject* NodeOf(const std::string& name) {
        for (auto* node : Engine::Node::FindAll<DeepSpaceModelSceneObject>())
            if (node->dso->name == name)
                return node;
        return nullptr;
    }

    /// Degrees from north to east in which the picture's light is spread out most.
    double LongAxis() const {
        // Sums of squared distances from the middle, weighted by light: `xx` grows with light to
        // the west and east, `yy` with light to the north and south, and `xy` tells which way it
        // slants.
        double xx = 0, xy = 0, yy = 0;
        for (int y = 0; y < picture_->Height(); ++y)
            for (int x = 0; x < picture_->Width(); ++x) {
                const double west = x - 199.5, north = y - 199.5;
                const double light = picture_->GetPixel(x, y).g;
                xx += light * west * west;
                xy += light * west * north;
                yy += light * north * north;
            }
        // Half the angle of the doubled direction is the long axis. Light from north-east to
        // south-west has a negative `xy` and equal `xx` and `yy`, so atan2 gives 90 degrees and
        // the result is 45. An axis has no front end, so negative angles move up by 180.
        const double angle = std::atan2(-2 * xy, yy - xx) / 2 / MathLib::MathEx::Deg2Rad;
        return angle < 0 ? angle + 180 : angle;
    }

    /// Positive when two arms turn anticlockwise on their way outwards, negative when clockwise.
    double Winding() const {
        constexpr double RingWidth = 10;
        std::vector<std::complex<double>> arms(20);  // by their distance from the middle
        for (int y = 0; y < picture_->Height(); ++y)
            for (int x = 0; x < picture_->Width(); ++x) {
                const std::complex<double> place(x - 199.5, y - 199.5);
                const size_t ring = size_t(std::abs(place) / RingWidth);
                const double light = picture_->GetPixel(x, y).g;
                // Twenty rings of 10 pixels reach 200 pixels outwards, so the corners are left
                // out. Squaring the direction doubles its angle, which lets two opposite arms add
                // up instead of cancelling out. No pixel lies exactly in the middle, so the
                // division never meets zero.
                if (ring < arms.size())
                    arms[ring] += light * place * place / std::norm(place);
            }
        double turn = 0;
        // The imaginary part is positive when a ring's doubled angle is ahead of the one inside
        // it, as with 20 and then 50 degrees. Bright rings weigh more. A real turn of more than 90
        // degrees from one ring to the next would count the wrong way round.
        for (size_t i = 1; i < arms.size(); ++i)
            turn += (std::conj(arms[i - 1]) * arms[i]).imag();
        return turn;
    }

    std::optional<BodyPicture> scene_;
    Engine::Ref<Engine::Texture2D> picture_;
};

TEST_F(DeepSkyTest, GalaxiesLieAsPublished) {
    const std::pair<const char*, double> cases[] = {{"M31", 35}, {"M104", 90}};
    for (const auto& [name, positionAngle] : cases) {
        Show(name);
        // A plain difference will do because neither angle is near 0 or 180, where 179 and 1 would
        // be almost the same axis.
        EXPECT_NEAR(LongAxis(), positionAngle, 4) << name;
        if (std::string(name) == "M31")
            ExpectSamePicture(*picture_, "andromeda-galaxy");
    }
}

TEST_F(DeepSkyTest, ArmsWindAsPhotographsShowThem) {
    Show("M51");
    EXPECT_LT(Winding(), 0);
    Show("M74");
    EXPECT_GT(Winding(), 0);
}

TEST_F(DeepSkyTest, ModelsAreLoadedOnlyWhileTheyCanBeSeen) {
    Show("M31");
    // The reference keeps the node readable after it has gone out of view, when NodeOf finds
    // nothing.
    Engine::Ref<DeepSpaceModelSceneObject> node = NodeOf("M31");
    ASSERT_TRUE(node->lodMesh);
    EXPECT_FALSE(NodeOf("M110")->lodMesh) << "It stands there, but is small";

    // From the Earth it is a point again.
    scene_->LookAtSky(0.71, 41.3);
    RunFrames(60);
    EXPECT_TRUE(node->lodMesh) << "Somebody may come back";
    // The same 60 frames now cover a hundred times as much time, enough for the wait before
    // unloading to run out.
    Engine::Time::SetScale(100);
    RunFrames(60);
    EXPECT_FALSE(node->lodMesh);
    Engine::Time::SetScale(1);

    // What is out of view goes at once, unless it is selected.
    Show("M31");
    node = NodeOf("M31");
    scene_->LookAtSky(12.7, -41.3);
    // Selected before the next frame runs, so that the node is never both out of view and
    // unselected until the selection is taken away below.
    scene_->Viewer().selected = node->dso;
    RunFrames(2);
    EXPECT_TRUE(node->lodMesh);
    scene_->Viewer().selected = nullptr;
    RunFrames(2);
    EXPECT_FALSE(node->lodMesh);
}

// One fades into the other while people open the information panel.
TEST_F(DeepSkyTest, CloudsOfNebulaeLookLikeTheirPictures) {
    for (const char* name : {"M1", "M27", "M42", "M57"}) {
        LookAt(name);
        TomographySceneObject* nebula = nullptr;
        // The step also stores the node that it finds, which the rest of the loop uses.
        ASSERT_TRUE(StepUntil([&] {
            for (auto* node : Engine::Node::FindAll<TomographySceneObject>())
                if (node->dso->name == name)
                    nebula = node;
            return nebula && nebula->bodyOpacity == 1;
        })) << name;
        const auto picture = scene_->Take();
        // This state is shared by the whole program. It is switched off again after the second
        // picture, so that the next nebula starts as a picture and not as a cloud.
        InfoState::Current().isInfoMode = true;
        InfoState::Current().skyObject = nebula->dso;
        Engine::Time::SetScale(20);
        ASSERT_TRUE(StepUntil([&] { return nebula->fade == 1; })) << name;
        const auto cloud = scene_->Take();
        if (std::string(name) == "M42")
            ExpectSamePicture(*cloud, "orion-nebula-open");
        InfoState::Current().isInfoMode = false;

        double light = 0, difference = 0;
        for (int y = 0; y < picture->Height(); ++y)
            for (int x = 0; x < picture->Width(); ++x) {
                const Engine::Color a = picture->GetPixel(x, y), b = cloud->GetPixel(x, y);
                light += a.r + a.g + a.b;
                // Differences add up over all pixels and channels and are then divided by the
                // picture's own light, so a dim nebula is judged as strictly as a bright one.
                difference += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
            }
        // A black picture would leave nothing to divide by. With channels up to 1, the 160,000
        // pixels could hold 480,000 at most.
        EXPECT_GT(light, 5000) << name;
        EXPECT_LT(difference / light, 0.25) << name;
    }
}

}  // namespace Corvane::Sky
