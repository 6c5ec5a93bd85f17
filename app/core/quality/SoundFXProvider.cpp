#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Has its place in scenes, but nothing to do.
class SoundFXProvider : public Engine::Component {
    ENGINE_CLASS(SoundFXProvider)
};

ENGINE_REGISTER(Corvane::Kelvara2::SoundFXProvider, "SoundFXProvider")

void SoundFXProvider::Describe(Engine::ClassBuilder<SoundFXProvider>&) {}

}  // namespace Corvane::Kelvara2
