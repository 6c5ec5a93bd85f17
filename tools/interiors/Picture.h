#pragma once

#include "engine/math/Vector2.h"
#include "tools/maps/Picture.h"
#include "tools/tables/InteriorTable.h"

namespace Corvane::Interiors {

// The picture of a body's inside: its upper half shows the cut face, from the north pole at the
// left to the south pole, with the outer border on top. The lower half is the ball in the middle,
// as much of it as the opening shows.

/// Degrees
constexpr float BallBegin = 122, BallWidth = 116;

/// Where the painted part of the cut face begins: a little inside the ball.
float FaceBegin(const Catalog::Interior& interior);

/// Texture coordinates. `along` runs from pole to pole, `across` outwards, both from 0 to 1.
Engine::Vector2 FacePlace(float along, float across);
/// `u` runs over the ball's bearings, `v` from south to north.
Engine::Vector2 BallPlace(float u, float v);

Maps::Picture Paint(const Catalog::Interior& interior);

}  // namespace Corvane::Interiors
