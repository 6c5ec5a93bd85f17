#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "sky/model/DeepSpaceObject.h"
#include "sky/studio/BodyPicture.h"

/// "M31"; null when no galaxy, cluster or nebula is called so.
Corvane::Sky::DeepSpaceObject* FindDeepSky(const std::string& name);

/// Stands where the object takes this share of the picture's height: on the Earth's side of it, or
/// over a place of its own. A galaxy's disc lies in its equator.
void LookAtDeepSky(Corvane::Sky::BodyPicture& scene, Corvane::Sky::DeepSpaceObject& object,
                   const std::optional<Corvane::Sky::Standpoint::LonLat>& over, double share);

/// All of them on one sheet, with their names. Answers the program's exit code.
int MakeDeepSkySheet(const std::filesystem::path& file);
