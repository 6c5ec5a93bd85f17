/*
 * Packs an object's two pictures as WebP into bundles of the same name, its light below DSO/Main/
 * and what it hides below DSO/Alpha/, and adds up their sizes.
 */
#include "tools/deepsky/Pictures.h"

#include "tools/craft/Bundles.h"

namespace Corvane::DeepSky {

namespace {

constexpr int Quality = 86;

}  // namespace

size_t WritePicture(const std::string& name, const Maps::Picture& light,
                    const Maps::Picture& hiding) {
    const std::string file = name + ".webp";
    return Craft::WriteBundle("DSO/Main/" + name,
                              {{file, Craft::PictureFile(light, ".webp", Quality)}}) +
           Craft::WriteBundle("DSO/Alpha/" + name,
                              {{file, Craft::PictureFile(hiding, ".webp", Quality)}});
}

}  // namespace Corvane::DeepSky
