#pragma once

#include <optional>

#include "engine/runtime/Application.h"

namespace Corvane::Astronomy {

/// One set of models for all, made at the first use and dropped when the layer ends.
template <class Models, Models (*Make)()>
const Models& SharedModels() {
    static auto& models = Engine::Application::PerRun<std::optional<Models>>();
    if (!models)
        models = Make();
    return *models;
}

}  // namespace Corvane::Astronomy
