/*
 * Holds a texture's size and sampling settings and brings them to the card on demand. The setters
 * only note the change, so they work without a context. NativeHandle does the rest: the derived
 * class prepares the content, then the settings are applied if the name isn't the one that last
 * got them.
 */
#include "engine/render/Texture.h"

#include "engine/render/CardState.h"
#include "engine/render/Graphics.h"

namespace Engine {

Vector4 Texture::TexelSize() const {
    return {1.0f / width_, 1.0f / height_, static_cast<float>(width_), static_cast<float>(height_)};
}

void Texture::SetWrap(WrapMode wrap) {
    wrap_ = wrap;
    SampleAnew();
}

void Texture::SetFilter(FilterMode filter) {
    filter_ = filter;
    SampleAnew();
}

void Texture::SetAnisotropy(int samples) {
    anisotropy_ = samples;
    SampleAnew();
}

uint32_t Texture::NativeHandle() {
    if (!CardState::Current())
        return 0;
    // Comes before the comparison, since it may put a new name into card_ or ask for new sampling.
    Prepare(card_);
    const uint32_t name = card_.Get();
    if (name && name != sampled_) {
        ApplySampling(name);
        sampled_ = name;
    }
    return name;
}

void Texture::ApplySampling(uint32_t name) {
    const GLint wrap = wrap_ == WrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const bool smooth = filter_ != FilterMode::Point;
    // On the processor mixing two levels takes twice as long, and hardly anybody sees it.
    const bool mixLevels = filter_ == FilterMode::Trilinear && !Graphics::Facts().isProcessor;
    // Without smaller levels a filter that picks among them has no use, so Trilinear then ends as
    // GL_LINEAR.
    const GLint smaller = LastLevel() == 0               ? (smooth ? GL_LINEAR : GL_NEAREST)
                          : filter_ == FilterMode::Point ? GL_NEAREST_MIPMAP_NEAREST
                          : mixLevels                    ? GL_LINEAR_MIPMAP_LINEAR
                                                         : GL_LINEAR_MIPMAP_NEAREST;
    glTextureParameteri(name, GL_TEXTURE_WRAP_S, wrap);
    glTextureParameteri(name, GL_TEXTURE_WRAP_T, wrap);
    glTextureParameteri(name, GL_TEXTURE_MIN_FILTER, smaller);
    glTextureParameteri(name, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    // Keeps the card from reading levels that have storage but no content yet.
    glTextureParameteri(name, GL_TEXTURE_MAX_LEVEL, LastLevel());
    if (Graphics::Facts().maxAnisotropy > 1)
        glTextureParameterf(
            name, GL_TEXTURE_MAX_ANISOTROPY,
            Math::Clamp(static_cast<float>(anisotropy_), 1.0f, Graphics::Facts().maxAnisotropy));
}

}  // namespace Engine
