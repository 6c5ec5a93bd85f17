#include "foundation/screen/ActiveRenderTexture.h"

#include <vector>

#include "engine/runtime/Application.h"

namespace ActiveRenderTexture {

namespace {

std::vector<Engine::Ref<Engine::RenderTarget>>& OldTargets() {
    static std::vector<Engine::Ref<Engine::RenderTarget>> targets;
    return targets;
}

[[maybe_unused]] const bool cleared = [] {
    Engine::Application::OnReset([] { OldTargets().clear(); });
    return true;
}();

}  // namespace

void Set(Engine::RenderTarget* newTexture) {
    OldTargets().push_back(Engine::RenderTarget::Active());
    Engine::RenderTarget::SetActive(newTexture);
}

void Reset() {
    if (OldTargets().empty())
        return;
    Engine::RenderTarget::SetActive(OldTargets().back().Get());
    OldTargets().pop_back();
}

}  // namespace ActiveRenderTexture
