#pragma once

#include <string>

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// Gives the gallery pictures below its node a source that answers late.
class DemoPictures : public Engine::Component {
    ENGINE_CLASS(DemoPictures)

public:
    void OnCreate() override;

private:
    // Paths of textures
    std::string picture_;
    std::string smallPicture_;  // For those that show it at its own size
};

}  // namespace Corvane::Interface
