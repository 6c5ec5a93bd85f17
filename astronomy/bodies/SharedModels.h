#pragma once

#include <optional>

#include "engine/runtime/Application.h"

namespace Corvane::Astronomy {

/// One set of models for all, made at the first use and dropped when the layer ends.
template <class Models, Models (*Make)()>
const Models& SharedModels() {
    static std::optional<Models> models;
    static const bool registered = [] {
        Engine::Application::OnReset([] { models.reset(); });
        return true;
    }();
    (void)registered;
    if (!models)
        models = Make();
    return *models;
}

}  // namespace Corvane::Astronomy
