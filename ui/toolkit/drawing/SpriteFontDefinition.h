#pragma once

#include "engine/core/Classes.h"
#include "engine/render/Material.h"
#include "engine/text/Font.h"

namespace Corvane::Interface {

/// A font as texts of the interface use it.
class SpriteFontDefinition : public Engine::DataAsset {
    ENGINE_CLASS(SpriteFontDefinition)

public:
    int fontSize = 16;
    Engine::Ref<Engine::Font> font;
    /// Line height at `fontSize`; 0: the font's own.
    float lineSpacing = 0;

    /// The font's own where none is named. Null without a font.
    Engine::Ref<Engine::Material> material() const;

    bool operator==(const SpriteFontDefinition& other) const;

private:
    Engine::Ref<Engine::Material> material_;
};

}  // namespace Corvane::Interface
