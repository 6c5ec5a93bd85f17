#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane {

/// Keys 1 to 8 play a sound of each category, M switches the music, and every tap clicks.
class DemoSoundKeys : public Engine::Component {
    ENGINE_CLASS(DemoSoundKeys)

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    bool musicIsOn_ = true;
};

}  // namespace Corvane
