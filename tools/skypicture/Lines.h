#pragma once

#include "sky/studio/BodyPicture.h"

/// Lets time run around several bodies and prints how far their lines are off, in pixels. Answers
/// the program's exit code: 1 when somebody could see it.
int MeasureLines();

/// One row for each line of a picture.
void PrintLines(Corvane::Sky::BodyPicture& picture);
