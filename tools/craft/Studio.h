#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "engine/math/Quaternion.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Texture2D.h"
#include "engine/text/TextMesh.h"

namespace Corvane::Craft {

/// Takes pictures of finished models, as the program shows them. Needs a running layer.
class Studio {
public:
    /// Sides are twice as large while it draws, for smooth edges.
    Studio(int side, bool isTransparent);

    /// A bundle below content/data/, seen from a direction given as degrees from the front and
    /// upwards. An unknown or broken one gives an empty picture and a line on the error output.
    Engine::Ref<Engine::Texture2D> Take(const std::string& bundle, float aside, float above,
                                        const std::string& caption = "");

private:
    Engine::Ref<Engine::RenderTarget> target_;
    Engine::Ref<Engine::Camera> camera_;
    Engine::Ref<Engine::TextMesh> caption_;
};

}  // namespace Corvane::Craft
