#pragma once

#include <string>
#include <vector>

#include "engine/assets/Template.h"
#include "engine/core/Classes.h"

namespace Corvane::Initializer {

/// What a step of the start-up creates: classes by their full names, then copies of templates.
class InitializerGroup : public Engine::DataAsset {
    ENGINE_CLASS(InitializerGroup)
public:
    std::vector<std::string> classes;
    std::vector<Engine::Ref<Engine::Template>> templates;
};

}  // namespace Corvane::Initializer
