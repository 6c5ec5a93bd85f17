#pragma once

/// Distances from the sides of the screen or of a control.
struct Insets {
    float left = 0;
    float right = 0;
    float top = 0;
    float bottom = 0;

    bool operator==(const Insets&) const = default;
};
