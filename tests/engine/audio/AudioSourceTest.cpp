/*
 * Plays clips of constant level through an AudioSource and measures what the AudioDevice mixed in
 * its last frame. With a constant level the expected loudness can be calculated, whatever position
 * in the clip is heard. The fixture sets up a Runtime with a fixed frame time and one source;
 * sound moves on only as the tests call Step, so durations are counted in frames and not on the
 * clock.
 */
#include "engine/audio/AudioSource.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/LevelSound.h"

using namespace Engine;

namespace {

Ref<AudioClip> Level(double seconds, double level) {
    return Make<AudioClip>("level", LevelSound(seconds, level));
}

class AudioSources : public testing::Test {
protected:
    // The Runtime is started before the body creates the node. The node owns the source, so
    // source_ is a plain pointer.
    AudioSources() : runtime_(FixedTime()) {
        Node* node = Node::Create("source");
        source_ = node->Add<AudioSource>();
    }

    static Options FixedTime() {
        Options options;
        options.frameTime = FrameTime;
        return options;
    }

    /// Frames until the clip has ended.
    int CountFrames(int limit = 100000) {
        // The limit ends the count for a source that never stops: 100000 frames are 2000 seconds
        // of sound.
        int frames = 0;
        while (source_->IsPlaying() && frames < limit) {
            runtime_.Step();
            ++frames;
        }
        return frames;
    }

    /// In the middle of the frame, left and right.
    std::pair<float, float> Hear() {
        // A new loudness is blended in during the next frame.
        for (int i = 0; i < 3; ++i)
            runtime_.Step();
        const auto& frame = AudioDevice::Current().LastFrame();
        // Samples alternate left and right, so the index must be even. Dividing by 4 first ensures
        // that: a size of 1766 gives 441 * 2 = 882, while half of it, 883, would be a right
        // sample.
        const size_t middle = frame.size() / 4 * 2;
        return {frame.at(middle), frame.at(middle + 1)};
    }

    static constexpr double FrameTime = 0.02;
    Runtime runtime_;
    AudioSource* source_;
};

}  // namespace

TEST_F(AudioSources, PlayAsLongAsTheClipLasts) {
    for (const double seconds : {0.1, 3.0, 30.0}) {
        source_->SetClip(Level(seconds, 0.1));
        EXPECT_FALSE(source_->IsPlaying());
        source_->Play();
        // The end is noticed at a frame boundary, so one frame more or less is allowed: 4 to 6
        // frames for 0.1 s. The extra hundredth absorbs rounding.
        EXPECT_NEAR(CountFrames() * FrameTime, seconds, FrameTime * 1.01) << seconds;
    }
}

TEST_F(AudioSources, LoopWithoutAGap) {
    // 0.05 s is two and a half frames, so the clip starts over in the middle of a frame. Running
    // for 2.2 lengths passes the seam at least twice.
    for (const double seconds : {0.05, 21.0}) {
        source_->SetClip(Level(seconds, 0.5));
        source_->SetLoop(true);
        source_->Play();
        runtime_.Step();
        for (double time = 0; time < 2.2 * seconds; time += FrameTime) {
            runtime_.Step();
            const auto& frame = AudioDevice::Current().LastFrame();
            // Looks at the quietest sample of the frame; even one silent sample at the seam would
            // fail.
            ASSERT_GT(*std::min_element(frame.begin(), frame.end()), 0.49f) << time;
        }
        source_->SetLoop(false);
        // The round that is playing may still finish, with 4.5 s of leeway.
        EXPECT_LE(CountFrames() * FrameTime, seconds + 4.5);
    }
}

TEST_F(AudioSources, OneShotsAddUp) {
    const Ref<AudioClip> clip = Level(1, 0.1);
    source_->SetVolume(0.5f);
    source_->PlayOneShot(clip);
    source_->PlayOneShot(clip, 4);
    EXPECT_FALSE(source_->IsPlaying());
    // (0.1 + 4 * 0.1) * 0.5 = 0.25. The source's volume also acts on shots that are already
    // playing, so volume 1 then gives 0.5.
    EXPECT_NEAR(Hear().first, 0.25f, 0.001f);
    source_->SetVolume(1);
    EXPECT_NEAR(Hear().second, 0.5f, 0.001f);
    source_->Stop();
    EXPECT_EQ(Hear().first, 0);
}

TEST_F(AudioSources, TheOldestOneShotMakesRoom) {
    source_->SetClip(Level(1, 0.1));
    source_->Play();
    source_->PlayOneShot(Level(1, 0.3));
    const Ref<AudioClip> quiet = Level(1, 0.01);
    for (int i = 0; i < 30; ++i)
        source_->PlayOneShot(quiet);
    // Everything still sounds: 0.1 + 0.3 + 30 * 0.01 = 0.7.
    EXPECT_NEAR(Hear().first, 0.7f, 0.002f);
    source_->PlayOneShot(quiet);
    // The 32nd one-shot pushes out the first, the loud one: 0.1 + 31 * 0.01 = 0.41. The clip
    // started with Play is older but keeps its place.
    EXPECT_NEAR(Hear().first, 0.41f, 0.002f);
}

TEST_F(AudioSources, FadeWithTheDistance) {
    Node* ears = Node::Create("ears");
    ears->Add<AudioListener>();
    source_->SetSpatial(true);
    source_->SetClip(Level(100, 0.5));
    source_->Play();
    struct Case {
        float distance, range;
        float loudness;
    };
    // Loudness is (1 - distance / range) squared: 5 of 10 gives 0.5 * 0.5 = 0.25. Very large and
    // very small ranges must give the same, and a range of 0 is silent without a division by zero.
    // The case at distance 0 has to come first, as the others are divided by its loudness.
    const Case cases[] = {{0, 10, 1},    {5, 10, 0.25f},      {9.9f, 10, 0.0001f},   {10, 10, 0},
                          {1e6f, 10, 0}, {5e5f, 1e6f, 0.25f}, {5e-5f, 1e-4f, 0.25f}, {1, 0, 0}};
    float full = 0;
    for (const Case& c : cases) {
        source_->SetMaxDistance(c.range);
        source_->GetNode()->SetPosition({0, 0, c.distance});
        const float heard = Hear().first;
        if (c.distance == 0)
            full = heard;
        EXPECT_NEAR(heard / full, c.loudness, 0.001f) << c.distance << " of " << c.range;
    }
    // The listener's right is heard on the right, also once it has turned round.
    source_->SetMaxDistance(10);
    source_->GetNode()->SetPosition({1, 0, 0});
    EXPECT_GT(Hear().second, 10 * Hear().first);
    ears->SetRotation(Quaternion::AngleAxis(180, Vector3::Up));
    EXPECT_GT(Hear().first, 10 * Hear().second);
}

TEST_F(AudioSources, AListenerOnACameraWins) {
    const auto listen = [](const char* name) {
        Node* node = Node::Create(name);
        node->Add<AudioListener>();
        return node;
    };
    EXPECT_EQ(AudioListener::Current(), nullptr);
    Node* first = listen("first");
    Node* camera = listen("camera");
    EXPECT_EQ(AudioListener::Current()->GetNode(), first);
    camera->Add<Camera>();
    // The camera's listener wins although it was added later, and only while its node is active.
    EXPECT_EQ(AudioListener::Current()->GetNode(), camera);
    camera->SetActive(false);
    EXPECT_EQ(AudioListener::Current()->GetNode(), first);
}

TEST_F(AudioSources, WhatCantBePlayedIsSilent) {
    source_->Play();
    EXPECT_FALSE(source_->IsPlaying());
    source_->PlayOneShot(nullptr);
    Log::Capture capture;
    const Ref<AudioClip> damaged = Make<AudioClip>("damaged.ogg", "OggS, but not really");
    // The clip is made without an exception and has already failed here, with one error that names
    // it.
    EXPECT_EQ(damaged->State(), AudioClip::LoadState::Failed);
    EXPECT_EQ(capture.Texts(LogLevel::Error).size(), 1);
    EXPECT_TRUE(capture.Contains(LogLevel::Error, "damaged.ogg"));
    source_->SetClip(damaged);
    source_->Play();
    EXPECT_FALSE(source_->IsPlaying());

    source_->SetClip(Level(1, 0.1));
    source_->Play();
    // Switching the node off stops the clip, and Play does nothing on an inactive node.
    source_->GetNode()->SetActive(false);
    EXPECT_FALSE(source_->IsPlaying());
    source_->Play();
    EXPECT_FALSE(source_->IsPlaying());
}
