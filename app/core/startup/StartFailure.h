#pragma once

#include <string>

namespace Engine {
class Scene;
}

namespace Corvane::Kelvara2::LoadingScreen {

/// For what can't start: from the next frame on there is nothing in the window but a sentence that
/// helps people, and the reason in small letters. The first one stays.
void ShowStartFailure(const std::string& reason);
/// The same for a scene that lacks a part: everything else in it counts on that, and is switched
/// off.
void GiveUp(Engine::Scene& scene, const std::string& reason);

}  // namespace Corvane::Kelvara2::LoadingScreen
