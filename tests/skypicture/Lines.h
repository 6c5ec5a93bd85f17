#pragma once

/// Lets time run around several bodies and prints how far their lines are off, in pixels. Answers
/// the program's exit code: 1 when somebody could see it.
int MeasureLines();
