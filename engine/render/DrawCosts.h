#pragma once

#include <string>

#include "engine/render/Material.h"

/// What draws cost all cores of the processor together: where there is no card, they do the work.
/// The script command "measure FRAMES" prints it, first for whole frames.
namespace Engine::DrawCosts {

/// From now on each draw waits for the one before, and is measured.
void Begin();
/// Prints milliseconds of a frame by shader and node or pass, the largest first.
void End();

class Scope {
public:
    /// `what` is drawn with the material.
    Scope(const Material& material, const std::string& what);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

private:
    std::string name_;  // Empty: not measured
    double start_ = 0;
};

}  // namespace Engine::DrawCosts
