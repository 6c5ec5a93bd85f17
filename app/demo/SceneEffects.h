#pragma once

#include <initializer_list>

namespace Engine {
class Camera;
}

namespace Corvane::Kelvara2 {

class CamerasEffectsManager;

/// The node "CamerasEffects" of the scene "Main", for tools and tests that put a scene together by
/// themselves. The given cameras draw through it; null ones are passed over.
CamerasEffectsManager& AddSceneEffects(std::initializer_list<Engine::Camera*> cameras);

}  // namespace Corvane::Kelvara2
