// The sleigh, as a spacecraft and as the object that flies round the observer.

#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/Santa.h"
#include "sky/render/surfaces/SantaSceneObject.h"
#include "sky/render/surfaces/SantaSurface.h"
#include "sky/studio/SkyStandIn.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;

namespace {

class SantaTest : public testing::Test {
protected:
    SantaTest() {
        Corvane::Dispatcher::Instance();
        Audio::IsMusicOn = [] { return false; };
        viewer_.Show(2461395);
        Objects::Instance().santa = &santa_;
        Engine::Node* node =
            Engine::Instantiate(Engine::Resources::Load<Engine::Template>("Templates/Solar/Santa"));
        sleigh_ = node->Get<SantaSceneObject>();
        // The sleigh's model arrives during later steps. If it has not come within 100, the
        // pointer stays null, so a test should check it before use.
        for (int i = 0; i < 100 && !sleigh_->santaModelSceneObject; ++i)
            sky_.runtime.Step();
    }
    // Objects holds a plain pointer to a member of this fixture, which must not stay there after
    // the test.
    ~SantaTest() override { Objects::Instance().santa = nullptr; }

    // One step stands for 0.05 s, the number given to sky_, so the two change together.
    // RunSeconds(0.1f) makes two steps.
    void RunSeconds(float seconds) {
        for (float t = 0; t < seconds; t += 0.05f)
            sky_.runtime.Step();
    }

    SkyInTest sky_{0.05};
    SkyStandIn viewer_;
    Santa santa_;
    SantaSceneObject* sleigh_;
};

}  // namespace

TEST_F(SantaTest, BellsTakeThePlaceOfTheMusicWhileItIsSelected) {
    ASSERT_TRUE(sleigh_->santaModelSceneObject);
    Audio::Launch();
    Audio::SetVolume(0.6f);
    viewer_.selected = &santa_;
    // Bells and spurt must be there within two steps, while the volume gets another second to go
    // down to 0.
    RunSeconds(0.1f);
    EXPECT_TRUE(sleigh_->audioSource->IsPlaying());
    EXPECT_GT(santa_.boostTime, 0);
    RunSeconds(1);
    EXPECT_EQ(Audio::Volume(), 0);

    viewer_.selected = nullptr;
    RunSeconds(0.1f);
    EXPECT_FALSE(sleigh_->audioSource->IsPlaying());
    EXPECT_NEAR(Audio::Volume(), 0.6f, 1e-4f);
    // From now on others may change the music.
    Audio::SetVolume(0.3f);
    // If the old volume were still being restored, these steps would bring back 0.6.
    RunSeconds(0.5f);
    EXPECT_NEAR(Audio::Volume(), 0.3f, 1e-4f);

    // The music comes back, too, when the bells have ended before.
    viewer_.selected = &santa_;
    RunSeconds(1);
    EXPECT_EQ(Audio::Volume(), 0);
    // Stopped by hand while still selected. The volume to return to is now 0.3, the one in force
    // at this selection, not the 0.6 of the first.
    sleigh_->audioSource->Stop();
    RunSeconds(0.1f);
    viewer_.selected = nullptr;
    RunSeconds(0.1f);
    EXPECT_NEAR(Audio::Volume(), 0.3f, 1e-4f);
}

TEST_F(SantaTest, SelectingItAgainDoesNotRestartItsSpurt) {
    viewer_.selected = &santa_;
    RunSeconds(0.1f);
    // A marker: a new spurt would overwrite the 2.
    santa_.boostTime = 2;
    viewer_.selected = nullptr;
    RunSeconds(0.1f);
    viewer_.selected = &santa_;
    RunSeconds(0.1f);
    EXPECT_EQ(santa_.boostTime, 2);
}

TEST_F(SantaTest, WithoutSoundsTheMusicStays) {
    Audio::IsSoundsOn = [] { return false; };
    Audio::Launch();
    Audio::SetVolume(0.6f);
    // With sounds off, the selection still starts the spurt, but the volume has to stay.
    viewer_.selected = &santa_;
    RunSeconds(1);
    EXPECT_GT(santa_.boostTime, 0);
    EXPECT_NEAR(Audio::Volume(), 0.6f, 1e-4f);
}

TEST_F(SantaTest, TrailsBelongToTheSleighOnly) {
    // The surface goes on the node above the sleigh's model. The one on Voyager below has no
    // sleigh, and its Init must fail.
    Engine::Node* model = sleigh_->santaModelSceneObject->Parent();
    auto* trails = model->Add<SantaSurface>();
    RunSeconds(0.1f);
    ASSERT_TRUE(trails->Init());
    EXPECT_TRUE(trails->leftParticleSystem->GetNode()->ActiveSelf());
    // The particle size follows the model's world scale: a tenth of its x.
    EXPECT_NEAR(trails->leftParticleSystem->StartSize,
                0.1f * sleigh_->santaModelSceneObject->LossyScale().x, 1e-6f);
    trails->particlesEnabled = false;  // As views of the interface want it
    RunSeconds(0.1f);
    EXPECT_FALSE(trails->leftParticleSystem->GetNode()->ActiveSelf());
    EXPECT_FALSE(trails->rightParticleSystem->GetNode()->ActiveSelf());

    auto* idle = Engine::Node::Create("Voyager")->Add<SantaSurface>();
    RunSeconds(0.1f);
    EXPECT_FALSE(idle->Init());
}
