/*
 * Reads what the card can do once, when the context is there, and keeps it for Facts. ReadFacts
 * also copies part of it to the device profile. The counters of FrameWork are handed out by
 * reference, so callers add to them and reset them directly.
 */
#include "engine/render/Graphics.h"

#include <epoxy/gl.h>

#include "engine/render/CardState.h"
#include "engine/runtime/DeviceProfile.h"

namespace Engine::Graphics {

namespace {

Card card;
Work work;

std::string Text(GLenum name) {
    const auto* text = reinterpret_cast<const char*>(glGetString(name));
    // glGetString gives null on failure, from which no string may be made.
    return text ? text : "";
}

GLint Number(GLenum name) {
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

bool DrawsOnProcessor(const std::string& name) {
    // Mesa's software renderers, which put these names first.
    return name.starts_with("llvmpipe") || name.starts_with("softpipe");
}

// Makers have extensions of their own for it; the others share the system's memory.
int MemoryInMegabytes() {
    constexpr GLenum DedicatedKilobytes = 0x9047;
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info"))
        return Number(DedicatedKilobytes) / 1024;
    return DeviceProfile::Current().systemMemory / 2;
}

}  // namespace

bool HasContext() {
    return CardState::Current() != nullptr;
}

void ReadFacts() {
    card = {};
    card.name = Text(GL_RENDERER);
    card.vendor = Text(GL_VENDOR);
    card.version = Text(GL_VERSION);
    card.memory = MemoryInMegabytes();
    card.maxTextureSize = Number(GL_MAX_TEXTURE_SIZE);
    // Needs the name read above, and decides below whether maxAnisotropy stays at 1.
    card.isProcessor = DrawsOnProcessor(card.name);
    // There a slanted map would cost four times as much as all the rest of a globe.
    if (!card.isProcessor && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic"))
        glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY, &card.maxAnisotropy);
    card.compressedTextures = epoxy_has_gl_extension("GL_EXT_texture_compression_s3tc");

    DeviceProfile& device = DeviceProfile::Current();
    device.graphicsMemory = card.memory;
    device.graphicsApi = "OpenGL " + card.version;
    device.shaderLevel = 45;
    device.computeShaders = true;
}

const Card& Facts() {
    static const Card none;
    // The card's facts remain stored after its context has ended, so the defaults are returned
    // instead.
    return HasContext() ? card : none;
}

Work& FrameWork() {
    return work;
}

}  // namespace Engine::Graphics
