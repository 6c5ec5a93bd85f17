#pragma once

#include <epoxy/gl.h>

#include <array>
#include <cstdint>

#include "engine/math/Color.h"
#include "engine/render/CardName.h"

namespace Engine {

/// What the OpenGL context was last told. All drawing code sets it through here, so that settings
/// which already hold cost nothing. Main thread, only while there is a context.
class CardState {
public:
    struct Blend {
        bool on = false;
        GLenum colorSource = GL_ONE;
        GLenum colorTarget = GL_ZERO;
        GLenum alphaSource = GL_ONE;
        GLenum alphaTarget = GL_ZERO;
        bool operator==(const Blend&) const = default;
    };
    struct Depth {
        GLenum compare = GL_ALWAYS;
        bool write = false;
        bool operator==(const Depth&) const = default;
    };
    struct Stencil {
        bool on = false;
        GLenum compare = GL_ALWAYS;
        int reference = 0;
        uint32_t readMask = 255;
        uint32_t writeMask = 255;
        GLenum fail = GL_KEEP;
        GLenum depthFail = GL_KEEP;
        GLenum pass = GL_KEEP;
        bool operator==(const Stencil&) const = default;
    };
    struct Area {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
        bool operator==(const Area&) const = default;
    };

    /// Null without a context.
    static CardState* Current() { return current_; }
    uint64_t Number() const { return number_; }

    CardState();  // The context that is current now
    ~CardState();
    CardState(const CardState&) = delete;
    CardState& operator=(const CardState&) = delete;

    void SetFramebuffer(uint32_t name);
    void SetViewport(const Area& area);
    void SetProgram(uint32_t name);
    void SetVertices(uint32_t name);
    void SetTexture(int unit, uint32_t name);
    void SetBlend(const Blend& blend);
    void SetDepth(const Depth& depth);
    void SetStencil(const Stencil& stencil);
    /// GL_FRONT, GL_BACK or 0 for none.
    void SetCull(GLenum faces);
    /// Front faces run clockwise on the screen, unless what is drawn is mirrored.
    void SetMirrored(bool mirrored);

    /// A part of the bound framebuffer; null leaves the colour as it is.
    void Clear(const Area& area, const Color* color, bool depthAndStencil);

    /// The name is about to be deleted: OpenGL may give it out again.
    void Forget(CardKind kind, uint32_t name);

private:
    static inline CardState* current_ = nullptr;
    uint64_t number_;
    uint32_t framebuffer_ = 0;
    uint32_t program_ = 0;
    uint32_t vertices_ = 0;
    std::array<uint32_t, 32> textures_{};
    Area viewport_{-1, -1, -1, -1};
    bool blending_ = false;
    Blend blend_;  // As last switched on
    Depth depth_;
    bool stencilTest_ = false;
    Stencil stencil_;  // As last switched on
    GLenum cull_ = 0;
    bool mirrored_ = false;
};

}  // namespace Engine
