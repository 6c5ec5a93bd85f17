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

std::function<VideoPlayer*(Node&)> maker;

const bool Registered = [] {
    Application::OnReset([] { maker = nullptr; });
    return true;
}();

}  // namespace

VideoPlayer* VideoPlayer::AddTo(Node& node) {
    return maker ? maker(node) : node.Add<VideoPlayer>();
}

void VideoPlayer::SetMaker(std::function<VideoPlayer*(Node&)> wanted) {
    maker = std::move(wanted);
}

void VideoPlayer::Prepare() {
    StartRoutine(Refuse());
}

Routine VideoPlayer::Refuse() {
    co_await NextFrame();
    ErrorReceived.Raise("this build plays no video");
}

}  // namespace Engine
