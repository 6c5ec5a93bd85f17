/*
 * Holds the six faces as one cube texture on the card. Prepare reserves the storage, TakeFace
 * copies a drawn picture into level 0 of a face, and FacesChanged then derives the smaller levels
 * from it. After the last face one call of that is enough, as it covers all six.
 */
#include "engine/render/Cubemap.h"

#include <algorithm>
#include <bit>

#include "engine/render/CardState.h"

namespace Engine {

Cubemap::Cubemap(int size, TextureFormat format, bool mips)
    : Texture(std::max(1, size), std::max(1, size)), format_(format), mips_(mips) {
    SetWrap(WrapMode::Clamp);
}

int Cubemap::LastLevel() const {
    // For a width of 256, bit_width gives 9, so the levels run from 0 to 8, the last being one
    // pixel wide.
    return mips_ ? std::bit_width(static_cast<unsigned>(Width())) - 1 : 0;
}

RenderFormat Cubemap::TargetFormat() const {
    const auto& info = InfoOf(format_);
    const bool wide = info.type == GL_HALF_FLOAT || info.type == GL_FLOAT;
    return wide ? RenderFormat::ARGBHalf : RenderFormat::Default;
}

void Cubemap::TakeFace(int face, RenderTarget& picture) {
    const uint32_t name = NativeHandle();
    if (!name)
        return;
    uint32_t framebuffer;
    glCreateFramebuffers(1, &framebuffer);
    const CardFramebuffer target(framebuffer);
    glNamedFramebufferTextureLayer(framebuffer, GL_COLOR_ATTACHMENT0, name, 0, face);
    // Faces lie in memory from the top row down.
    glBlitNamedFramebuffer(picture.Framebuffer(nullptr), framebuffer, 0, 0, Width(), Height(), 0,
                           Height(), Width(), 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Cubemap::FacesChanged() {
    if (const uint32_t name = mips_ ? NativeHandle() : 0)
        glGenerateTextureMipmap(name);
}

void Cubemap::Prepare(CardTexture& texture) {
    if (texture)
        return;
    uint32_t name;
    glCreateTextures(GL_TEXTURE_CUBE_MAP, 1, &name);
    texture = CardTexture(name);
    // Not every driver draws into formats without alpha.
    const bool wide = TargetFormat() == RenderFormat::ARGBHalf;
    // This storage can't grow later, so all levels are reserved at once.
    glTextureStorage2D(name, LastLevel() + 1, wide ? GL_RGBA16F : GL_RGBA8, Width(), Height());
    SampleAnew();
}

}  // namespace Engine
