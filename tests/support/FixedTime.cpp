/*
 * Builds run options with a fixed step: 50 frames make one second, however long they really take.
 */
#include "tests/support/FixedTime.h"

Engine::Options FixedTime(const std::string& profile) {
    Engine::Options options;
    options.profile = profile;
    options.frameTime = 0.02;
    return options;
}

Engine::Options FixedTime(int width, int height, std::optional<float> dpi) {
    Engine::Options options = FixedTime("");
    options.size = {width, height};
    options.dpi = dpi;
    return options;
}
