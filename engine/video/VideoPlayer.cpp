/*
 * Stands in where no decoder exists: `AddTo` lets a maker, if one is set, create the component,
 * and the base `Prepare` only reports an error.
 */
#include "engine/video/VideoPlayer.h"

#include <utility>

#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(VideoPlayer, "VideoPlayer")
void VideoPlayer::Describe(ClassBuilder<VideoPlayer>& c) {
    c.Field("url", &VideoPlayer::Url);
}

namespace {

std::function<VideoPlayer*(Node&)>& Maker() {
    static auto& maker = Application::PerRun<std::function<VideoPlayer*(Node&)>>();
    return maker;
}

}  // namespace

VideoPlayer* VideoPlayer::AddTo(Node& node) {
    return Maker() ? Maker()(node) : node.Add<VideoPlayer>();
}

void VideoPlayer::SetMaker(std::function<VideoPlayer*(Node&)> wanted) {
    Maker() = std::move(wanted);
}

void VideoPlayer::Prepare() {
    StartRoutine(Refuse());
}

Routine VideoPlayer::Refuse() {
    // A listener added just after `Prepare` returns still hears the error, as it comes a frame
    // later.
    co_await NextFrame();
    ErrorReceived.Raise("this build plays no video");
}

}  // namespace Engine
