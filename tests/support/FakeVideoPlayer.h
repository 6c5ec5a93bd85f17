#pragma once

#include "engine/video/VideoPlayer.h"

/// Shows four coloured quarters instead of a film: blue lower left, white upper left, green lower
/// right, red upper right.
///
///     VideoPlayer::SetMaker([](Node& node) { return node.Add<FakeVideoPlayer>(); });
class FakeVideoPlayer : public Engine::VideoPlayer {
public:
    void Prepare() override;
    void Play() override;
    Engine::Ref<Engine::RenderTarget> Texture() override { return picture_; }

private:
    Engine::Routine Answer();

    Engine::Ref<Engine::RenderTarget> picture_;
};
