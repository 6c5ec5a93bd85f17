#pragma once

#include "sky/demo/BodyPicture.h"

/// Prints how the stars are drawn, and where the brightest of them stand.
void PrintStars(Corvane::Sky::BodyPicture& picture);
