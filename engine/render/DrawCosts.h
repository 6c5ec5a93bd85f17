#pragma once

#include "engine/render/Material.h"
#include "engine/scene/Node.h"

/// What draws cost all cores of the processor together: where there is no card, they do the work.
/// The script command "measure FRAMES" prints it, first for whole frames.
namespace Engine::DrawCosts {

/// From now on each draw waits for the one before, and is measured.
void Begin();
/// Prints milliseconds of a frame by shader and node, the largest first.
void End();

class Scope {
public:
    Scope(const Node& node, const Material& material);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

private:
    std::string name_;  // Empty: not measured
    double start_ = 0;
};

}  // namespace Engine::DrawCosts
