// Galaxies against published figures.

#include <cmath>

#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/render/stars/DeepSpaceSceneObject.h"
#include "tests/support/PictureTest.h"
#include "tests/support/StepUntil.h"
#include "tools/skypicture/DeepSkyShot.h"

namespace Corvane::Sky {

class DeepSkyTest : public PictureTest {
public:
    DeepSkyTest() : PictureTest(400, 400) { Objects::Instance().FillSolarObjects(); }

    void Show(const std::string& name) {
        scene_.emplace(*Objects::earth(), 2451545);
        scene_->Viewer().fieldOfView = 30;
        DeepSpaceObject* object = FindDeepSky(name);
        LookAtDeepSky(*scene_, *object, {}, 0.8);
        scene_->AddGalaxyCamera();
        scene_->ShowTemplate("Templates/Sky/FarSky");
        ASSERT_TRUE(StepUntil([&] {
            for (const auto* node : Engine::Node::FindAll<DeepSpaceSceneObject>())
                if (node->dso == object)
                    return node->bodyOpacity == 1;
            return false;
        })) << name;
        picture_ = scene_->Take();
    }

    /// Degrees from north to east in which the picture's light is spread out most.
    double LongAxis() const {
        double xx = 0, xy = 0, yy = 0;
        for (int y = 0; y < picture_->Height(); ++y)
            for (int x = 0; x < picture_->Width(); ++x) {
                const double west = x - 199.5, north = y - 199.5;
                const double light = picture_->GetPixel(x, y).g;
                xx += light * west * west;
                xy += light * west * north;
                yy += light * north * north;
            }
        const double angle = std::atan2(-2 * xy, yy - xx) / 2 / MathLib::MathEx::Deg2Rad;
        return angle < 0 ? angle + 180 : angle;
    }

private:
    std::optional<BodyPicture> scene_;
    Engine::Ref<Engine::Texture2D> picture_;
};

TEST_F(DeepSkyTest, GalaxiesLieAsPublished) {
    const std::pair<const char*, double> cases[] = {{"M31", 35}, {"M104", 90}};
    for (const auto& [name, positionAngle] : cases) {
        Show(name);
        EXPECT_NEAR(LongAxis(), positionAngle, 4) << name;
    }
}

}  // namespace Corvane::Sky
