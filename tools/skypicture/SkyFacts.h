#pragma once

#include "sky/studio/BodyPicture.h"

/// Prints how the stars are drawn, and where the brightest of them stand.
void PrintStars(Corvane::Sky::BodyPicture& picture);
