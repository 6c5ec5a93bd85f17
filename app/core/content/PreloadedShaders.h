#pragma once

#include <string>
#include <vector>

#include "engine/core/Classes.h"

namespace Corvane::Kelvara2 {

/// Shaders that are compiled while the scene starts, so that no flight stumbles over them later.
class PreloadedShaders : public Engine::DataAsset {
    ENGINE_CLASS(PreloadedShaders)
public:
    void WhenReady(std::function<void()> action) override;

private:
    std::vector<std::string> shaders_;
};

}  // namespace Corvane::Kelvara2
