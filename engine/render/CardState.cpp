/*
 * Keeps a copy of the OpenGL settings and calls the context when a wanted value differs from that
 * copy. The constructor brings a fresh context to the state that the members' default values
 * describe, so both agree from the start. DeleteOnCard sends a name through Forget first, which
 * takes it out of the copy. CardContext gives CardName the number by which it tells names of the
 * running context from void ones.
 */
#include "engine/render/CardState.h"

namespace Engine {

namespace {

// True means that OpenGL has to be told. The copy is already written by then, so a setter that
// gets true must make the call, or the two drift apart.
template <class T>
bool Change(T& kept, const T& value) {
    if (kept == value)
        return false;
    kept = value;
    return true;
}

void Switch(GLenum feature, bool on) {
    if (on)
        glEnable(feature);
    else
        glDisable(feature);
}

}  // namespace

CardState::CardState() {
    static uint64_t contexts = 0;
    // Counting starts at 1 because 0 stands for no context. The count outlives the object: a name
    // made in context 1 reads as 0 in context 2.
    number_ = ++contexts;
    current_ = this;

    // Depth runs from 1 near the camera to 0 far away: floats are densest where depth is thinnest.
    glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
    glClearDepth(0);
    // The test stays on, since OpenGL writes no depth while it is off. GL_ALWAYS stands for "no
    // test" instead.
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_ALWAYS);
    glDepthMask(GL_FALSE);
    glFrontFace(GL_CW);
    glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    // Rows follow each other without gaps: five pixels of three bytes take 15 bytes, where the
    // default alignment of 4 would expect 16.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);

    // What meshes without these streams have: normal, tangent, colour.
    glVertexAttrib4f(1, 0, 0, 1, 1);
    glVertexAttrib4f(2, 1, 0, 0, 1);
    glVertexAttrib4f(3, 1, 1, 1, 1);
}

CardState::~CardState() {
    current_ = nullptr;
}

void CardState::SetFramebuffer(uint32_t name) {
    if (Change(framebuffer_, name))
        glBindFramebuffer(GL_FRAMEBUFFER, name);
}

void CardState::SetViewport(const Area& area) {
    if (Change(viewport_, area))
        glViewport(area.x, area.y, area.width, area.height);
}

void CardState::SetProgram(uint32_t name) {
    if (Change(program_, name))
        glUseProgram(name);
}

void CardState::SetVertices(uint32_t name) {
    if (Change(vertices_, name))
        glBindVertexArray(name);
}

void CardState::SetTexture(int unit, uint32_t name) {
    // at() throws for a unit outside 0 to 31, before OpenGL is called.
    if (Change(textures_.at(unit), name))
        glBindTextureUnit(unit, name);
}

void CardState::SetBlend(const Blend& blend) {
    if (Change(blending_, blend.on))
        Switch(GL_BLEND, blend.on);
    // blend_ starts with on = false, so the first blend switched on differs from it and is sent,
    // even with default factors.
    if (blend.on && Change(blend_, blend))
        glBlendFuncSeparate(blend.colorSource, blend.colorTarget, blend.alphaSource,
                            blend.alphaTarget);
}

void CardState::SetDepth(const Depth& depth) {
    if (Change(depth_.compare, depth.compare))
        glDepthFunc(depth.compare);
    if (Change(depth_.write, depth.write))
        glDepthMask(depth.write);
}

void CardState::SetStencil(const Stencil& stencil) {
    if (Change(stencilTest_, stencil.on))
        Switch(GL_STENCIL_TEST, stencil.on);
    // While the test is off its settings stay as they were; switching it on again with the same
    // ones sends just the enable.
    if (!stencil.on || !Change(stencil_, stencil))
        return;
    glStencilFunc(stencil.compare, stencil.reference, stencil.readMask);
    glStencilMask(stencil.writeMask);
    glStencilOp(stencil.fail, stencil.depthFail, stencil.pass);
}

void CardState::SetCull(GLenum faces) {
    if (!Change(cull_, faces))
        return;
    Switch(GL_CULL_FACE, faces != 0);
    if (faces)
        glCullFace(faces);
}

void CardState::SetMirrored(bool mirrored) {
    if (Change(mirrored_, mirrored))
        glFrontFace(mirrored ? GL_CCW : GL_CW);
}

void CardState::Clear(const Area& area, const Color* color, bool depthAndStencil) {
    GLbitfield buffers = 0;
    if (color) {
        glClearColor(color->r, color->g, color->b, color->a);
        buffers |= GL_COLOR_BUFFER_BIT;
    }
    if (depthAndStencil) {
        // Masks hold for clearing too.
        SetDepth({depth_.compare, true});
        // The copy must follow: a later SetStencil with mask 15 then finds a difference and sends
        // its settings again.
        if (stencil_.writeMask != 255) {
            glStencilMask(255);
            stencil_.writeMask = 255;
        }
        buffers |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    }
    // glClear ignores the viewport but heeds the scissor rectangle. The test goes off again
    // afterwards so that draws aren't cut.
    glEnable(GL_SCISSOR_TEST);
    glScissor(area.x, area.y, area.width, area.height);
    glClear(buffers);
    glDisable(GL_SCISSOR_TEST);
}

// With a stale name in the copy, Change would skip binding a new object that was given the same
// number.
void CardState::Forget(CardKind kind, uint32_t name) {
    // Deleting unbinds what is bound, but a program stays until another one is set.
    if (kind == CardKind::Framebuffer && framebuffer_ == name)
        framebuffer_ = 0;
    if (kind == CardKind::VertexArray && vertices_ == name)
        vertices_ = 0;
    if (kind == CardKind::Program && program_ == name)
        SetProgram(0);
    if (kind == CardKind::Texture) {
        // One texture can be bound to several units.
        for (uint32_t& texture : textures_) {
            if (texture == name)
                texture = 0;
        }
    }
}

uint64_t CardContext() {
    return CardState::Current() ? CardState::Current()->Number() : 0;
}

void DeleteOnCard(CardKind kind, uint32_t name) {
    CardState::Current()->Forget(kind, name);
    switch (kind) {
        case CardKind::Texture:
            return glDeleteTextures(1, &name);
        case CardKind::Buffer:
            return glDeleteBuffers(1, &name);
        case CardKind::VertexArray:
            return glDeleteVertexArrays(1, &name);
        case CardKind::Framebuffer:
            return glDeleteFramebuffers(1, &name);
        case CardKind::Renderbuffer:
            return glDeleteRenderbuffers(1, &name);
        case CardKind::Program:
            return glDeleteProgram(name);
        case CardKind::Query:
            return glDeleteQueries(1, &name);
    }
}

}  // namespace Engine
