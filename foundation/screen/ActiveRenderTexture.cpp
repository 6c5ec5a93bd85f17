/*
 * Keeps a stack of the render targets that were active before each Set, so that nested pairs
 * unwind in reverse order.
 */
#include "foundation/screen/ActiveRenderTexture.h"

#include <vector>

#include "engine/runtime/Application.h"

namespace ActiveRenderTexture {

namespace {

std::vector<Engine::Ref<Engine::RenderTarget>>& OldTargets() {
    static auto& targets =
        Engine::Application::PerRun<std::vector<Engine::Ref<Engine::RenderTarget>>>();
    return targets;
}

}  // namespace

void Set(Engine::RenderTarget* newTexture) {
    OldTargets().push_back(Engine::RenderTarget::Active());
    Engine::RenderTarget::SetActive(newTexture);
}

void Reset() {
    // A Reset without a matching Set changes nothing.
    if (OldTargets().empty())
        return;
    // Activated before the pop, while the stack's reference still holds the target.
    Engine::RenderTarget::SetActive(OldTargets().back().Get());
    OldTargets().pop_back();
}

}  // namespace ActiveRenderTexture
