#pragma once

#include <memory>
#include <string>

#include "sky/model/Star.h"
#include "sky/studio/BodyPicture.h"

/// By tag ("hr165474") or name; null when no star is called so.
std::unique_ptr<Corvane::Sky::Star> FindStar(const std::string& name);

/// Shows the star as a sun in place of the scene's body, `distance` of its radii away. False when
/// it isn't ready after so many frames.
bool LookAtStar(Corvane::Sky::BodyPicture& scene, Corvane::Sky::Star& star,
                const Corvane::MathLib::Vector3D& direction, double distance, int mostFrames);
