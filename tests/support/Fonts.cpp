/*
 * Loads the interface font from a path relative to the working directory; SansFont shares one
 * instance between callers.
 */
#include "tests/support/Fonts.h"
#include "engine/core/Json.h"

#include <fstream>

namespace Engine {

Ref<Font> MakeSansFont() {
    std::ifstream file("content/resources/Fonts/Sans.font.json");
    return Make<Font>("Sans", Json::parse(file));
}

Ref<Font> SansFont() {
    static const Ref<Font> font = MakeSansFont();
    return font;
}

}  // namespace Engine
