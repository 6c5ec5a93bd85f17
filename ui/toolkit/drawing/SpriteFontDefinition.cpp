/*
 * Describes a font with size, line spacing and an optional material, for which the font's default
 * stands in.
 */
#include "ui/toolkit/drawing/SpriteFontDefinition.h"

namespace Corvane::Interface {

ENGINE_REGISTER(SpriteFontDefinition, "Corvane.Interface.SpriteFontDefinition")

void SpriteFontDefinition::Describe(Engine::ClassBuilder<SpriteFontDefinition>& c) {
    c.Field("fontSize", &SpriteFontDefinition::fontSize)
        .Field("font", &SpriteFontDefinition::font)
        .Field("lineSpacing", &SpriteFontDefinition::lineSpacing)
        .Field("_material", &SpriteFontDefinition::material_);
}

Engine::Ref<Engine::Material> SpriteFontDefinition::material() const {
    if (material_ || !font)
        return material_;
    return font->DefaultMaterial();
}

// The material does not take part: definitions that differ in nothing else count as equal.
bool SpriteFontDefinition::operator==(const SpriteFontDefinition& other) const {
    return font == other.font && lineSpacing == other.lineSpacing && fontSize == other.fontSize;
}

}  // namespace Corvane::Interface
