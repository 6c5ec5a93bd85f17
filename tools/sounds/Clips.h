#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/sounds/Sound.h"

namespace Sounds {

/// A sound file: CATEGORY/NAME.ogg.
struct Clip {
    std::string category;
    std::string name;
    double quality;  // of the Vorbis encoder, 0 to 1
    std::function<Sound()> make;
    bool inCatalogue = true;  // the player chooses among the clips of a category
};

/// Every clip of the program, in the order of the catalogue.
std::vector<Clip> AllClips();

}  // namespace Sounds
