#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/assets/Template.h"

namespace Corvane::Sky {

/// Knows the template of each layer and which layers belong to a surface mode.
class SurfaceLoader {
public:
    static SurfaceLoader& Instance();

    SurfaceLoader();

    /// Null, with a log line, when there is none. Asked for once, a template stays loaded.
    Engine::Ref<Engine::Template> GetSurfaceTemplate(const std::string& name);

    /// Layers by mode; "Main" stands for all main surfaces of a body.
    std::map<std::string, std::vector<std::string>> surfaceModes;

private:
    std::map<std::string, std::string> resourcePaths;
    std::map<std::string, Engine::Ref<Engine::Template>> templates;
};

}  // namespace Corvane::Sky
