#pragma once

#include <functional>
#include <string>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"
#include "engine/render/RenderTarget.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Plays films into a texture. This build has no decoder, and `Prepare` says so; a player that can
/// do more derives from this class and is put in its place with `SetMaker`.
class VideoPlayer : public Component {
    ENGINE_CLASS(VideoPlayer)

public:
    /// Adds the player of this build to the node.
    static VideoPlayer* AddTo(Node& node);
    /// Holds until the layer ends.
    static void SetMaker(std::function<VideoPlayer*(Node&)> maker);

    std::string Url;

    /// Ends in one of the two events, in a later frame.
    virtual void Prepare();
    virtual void Play() {}
    /// The present picture; null until there is one.
    virtual Ref<RenderTarget> Texture() { return nullptr; }

    Event<> Prepared;
    Event<std::string> ErrorReceived;

private:
    Routine Refuse();
};

}  // namespace Engine
