#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Engine {

/// The ears of spatial sounds. One of them is heard; one on a camera's node wins over others.
class AudioListener : public Component {
    ENGINE_CLASS(AudioListener)

public:
    /// The one that hears; null when there is none.
    static AudioListener* Current();

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Engine
