/*
 * Manages pictures that the card can draw into, and copies textures into them. A target starts as
 * a size and a format; its texture, depth buffer and framebuffer are made when first needed and
 * then kept. Temporary and Release pass targets through a pool, which drops those left unused for
 * some frames. Blits copy straight from target to target where nothing has to be changed, and
 * otherwise draw a quad through Painter with the active target swapped for that time.
 */
#include "engine/render/RenderTarget.h"

#include <algorithm>
#include <vector>

#include "engine/core/Log.h"
#include "engine/render/ActiveTarget.h"
#include "engine/render/CardState.h"
#include "engine/render/Material.h"
#include "engine/render/Painter.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"

namespace Engine {

namespace {

struct FormatInfo {
    GLenum internal;
    int channels;
};

// In the order of RenderFormat
constexpr FormatInfo Formats[] = {
    {GL_RGBA8, 4},    // Default
    {GL_RGBA8, 4},    // ARGB32
    {GL_RGBA16F, 4},  // ARGBHalf
    {GL_RGBA32F, 4},  // ARGBFloat
    {GL_RGB565, 3},   // RGB565
    {GL_R16F, 1},     // RHalf
    {GL_R32F, 1},     // RFloat
    {GL_R8, 1},       // R8
    {GL_RG8, 2},      // RG16
};

// The format's number is the index, so a new RenderFormat needs its row at the same place in the
// table.
const FormatInfo& InfoOf(RenderFormat format) {
    return Formats[static_cast<int>(format)];
}

}  // namespace

bool SupportsRenderFormat(RenderFormat format) {
    // Without a current card state there is no card to ask, and the answer is no.
    if (!CardState::Current())
        return false;
    GLint answer = GL_NONE;
    glGetInternalformativ(GL_TEXTURE_2D, InfoOf(format).internal, GL_FRAMEBUFFER_RENDERABLE, 1,
                          &answer);
    // Support with a caveat counts too: the format works, though perhaps slowly.
    return answer == GL_FULL_SUPPORT || answer == GL_CAVEAT_SUPPORT;
}

/// Released targets, for whoever asks next for one of the same kind.
class RenderTargetPool {
public:
    // Only an exact match in size, depth and format is reused. Its pixels are still those of its
    // last user, so whoever takes it must clear it or draw over all of it.
    static Ref<RenderTarget> Take(int width, int height, bool depth, RenderFormat format) {
        auto& free = Free();
        const auto found = std::ranges::find_if(free, [&](const Ref<RenderTarget>& target) {
            return target && target->Width() == width && target->Height() == height &&
                   target->HasDepth() == depth && target->Format() == format;
        });
        Ref<RenderTarget> target;
        if (found == free.end()) {
            // The flag goes in as the number of depth bits: true becomes 1, and anything above 0
            // means depth.
            target = Make<RenderTarget>(width, height, depth, format);
        } else {
            // The reference is copied before the entry is erased, or the target could die with it.
            // Wrap and filter are set back because the last user may have changed them.
            target = *found;
            free.erase(found);
            target->SetWrap(WrapMode::Clamp);
            target->SetFilter(FilterMode::Bilinear);
        }
        target->pool_ = RenderTarget::Pool::InUse;
        return target;
    }

    static void GiveBack(const Ref<RenderTarget>& target) {
        // Does nothing for null, for targets that didn't come from Take and for a second release.
        // So a target can't be in the list twice and reach two users.
        if (!target || target->pool_ != RenderTarget::Pool::InUse)
            return;
        target->pool_ = RenderTarget::Pool::Free;
        target->freeSince_ = Time::FrameCount();
        Free().push_back(target);
    }

    /// Each frame: a panorama leaves some that nobody asks for again.
    static void DropOld() {
        std::erase_if(Free(), [](const Ref<RenderTarget>& target) {
            // A target released in frame 100 stays through frame 110 and goes in frame 111, as 11
            // is more than 10.
            return !target || Time::FrameCount() - target->freeSince_ > FramesToKeep;
        });
    }

private:
    static constexpr int FramesToKeep = 10;

    static std::vector<Ref<RenderTarget>>& Free() {
        // Made at the first call, together with the reset handler that empties it, and never
        // deleted, so no target is destroyed through it at program end.
        static std::vector<Ref<RenderTarget>>& free = []() -> auto& {
            auto& list = *new std::vector<Ref<RenderTarget>>;
            Application::OnReset([&list] { list.clear(); });
            return list;
        }
        ();
        return free;
    }
};

namespace {

[[maybe_unused]] const bool Joined = Runtime::AtStep(FrameStep::Cameras, RenderTargetPool::DropOld);

}  // namespace

// Makes nothing on the card yet. Sizes below 1 become 1, since the card refuses storage without
// pixels, and depthBits only says whether there is depth at all.
RenderTarget::RenderTarget(int width, int height, int depthBits, RenderFormat format)
    : Texture(std::max(1, width), std::max(1, height)), format_(format), depth_(depthBits > 0) {
    SetWrap(WrapMode::Clamp);
    ++alive_;
}

RenderTarget::~RenderTarget() {
    --alive_;
}

Ref<RenderTarget> RenderTarget::Temporary(int width, int height, int depthBits,
                                          RenderFormat format) {
    // Raised to 1 as in the constructor; otherwise a request for width 0 would never match the
    // pooled target, whose width is 1.
    return RenderTargetPool::Take(std::max(1, width), std::max(1, height), depthBits > 0, format);
}

void RenderTarget::Release(const Ref<RenderTarget>& target) {
    RenderTargetPool::GiveBack(target);
}

RenderTarget* RenderTarget::Active() {
    return ActiveTarget::Get().colour.Get();
}

void RenderTarget::SetActive(RenderTarget* target) {
    ActiveTarget::Set({target, nullptr, ActiveTarget::WholeOf(target)});
}

void RenderTarget::SetActive(RenderTarget* colourOf, RenderTarget* depthOf) {
    const auto area = ActiveTarget::WholeOf(colourOf);
    // One framebuffer needs both parts to cover the same area. If they differ, the error is logged
    // and the target's own depth is used.
    if (depthOf && ActiveTarget::WholeOf(depthOf) != area) {
        Log::Error("Render targets: colours and depth need the same size");
        depthOf = nullptr;
    }
    ActiveTarget::Set({colourOf, depthOf, area});
}

// Runs its course only once, because this kind of storage can't change its size or format
// afterwards.
void RenderTarget::Prepare(CardTexture& texture) {
    if (texture)
        return;
    uint32_t name;
    glCreateTextures(GL_TEXTURE_2D, 1, &name);
    texture = CardTexture(name);
    glTextureStorage2D(name, 1, InfoOf(format_).internal, Width(), Height());
    // A single channel is read as all four: a stored 0.3 gives 0.3 in red, green, blue and alpha,
    // not just red.
    if (InfoOf(format_).channels == 1) {
        const GLint value[] = {GL_RED, GL_RED, GL_RED, GL_RED};
        glTextureParameteriv(name, GL_TEXTURE_SWIZZLE_RGBA, value);
    }
    SampleAnew();
}

uint32_t RenderTarget::Framebuffer(RenderTarget* depthOf) {
    if (!depthOf)
        depthOf = this;
    const uint32_t texture = NativeHandle();
    // The depth buffer belongs to the target that lends it, so several targets can draw against
    // the same depth. It comes with a stencil in any case.
    if (depthOf->depth_ && !depthOf->depthBuffer_) {
        uint32_t name;
        glCreateRenderbuffers(1, &name);
        depthOf->depthBuffer_ = CardName<CardKind::Renderbuffer>(name);
        glNamedRenderbufferStorage(name, GL_DEPTH32F_STENCIL8, depthOf->Width(), depthOf->Height());
    }
    if (!framebuffer_) {
        uint32_t name;
        glCreateFramebuffers(1, &name);
        framebuffer_ = CardFramebuffer(name);
        glNamedFramebufferTexture(name, GL_COLOR_ATTACHMENT0, texture, 0);
        // A new framebuffer has no depth attached, and 0 records that for the comparison below.
        attachedDepth_ = 0;
    }
    const uint32_t depth = depthOf->depthBuffer_.Get();
    // Attaches only on a change, as when a borrowed depth gives way to the own one. The name 0,
    // from a target without depth, detaches what was there.
    if (depth != attachedDepth_) {
        glNamedFramebufferRenderbuffer(framebuffer_.Get(), GL_DEPTH_STENCIL_ATTACHMENT,
                                       GL_RENDERBUFFER, depth);
        attachedDepth_ = depth;
    }
    return framebuffer_.Get();
}

void RenderTarget::Discard(bool colour, bool depth) {
    if (!framebuffer_)
        return;
    const GLenum parts[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    // The sum is the number of parts. With both it is 2, from the start of the list; with depth
    // alone it is 1, starting one entry further on, past the colour.
    if (colour || (depth && attachedDepth_))
        glInvalidateNamedFramebufferData(framebuffer_.Get(), colour + (depth && attachedDepth_),
                                         colour ? parts : parts + 1);
}

namespace {

void DrawOver(Texture* source, RenderTarget* target, Material& material, int pass) {
    if (!SeenFrames::Drawing())
        return;
    if (source && source == target) {
        Log::Error("Blit: source and target must differ");
        return;
    }
    // A material may be used for several pictures in one frame: it gets its own texture back.
    const Ref<Texture> before = material.MainTexture();
    material.SetMainTexture(source);
    // The caller's active target is put back after the draw, so a blit in the middle of other
    // drawing doesn't redirect what follows.
    const ActiveTarget::State active = ActiveTarget::Get();
    ActiveTarget::Set({target, nullptr, ActiveTarget::ImageArea::For(target)});
    Painter::DrawOverTarget(material, pass);
    ActiveTarget::Set(active);
    material.SetMainTexture(before);
}

}  // namespace

// A plain copy on the card, possible only between two different render targets with the same
// internal format and size. Default and ARGB32 match, for example, as both are GL_RGBA8. False
// means that nothing was copied and the caller has to draw.
bool RenderTarget::CopyWhole(Texture* source, RenderTarget* target) {
    auto* from = dynamic_cast<RenderTarget*>(source);
    // A null target means the screen, which may have no render target of its own; then the copy
    // isn't possible.
    RenderTarget* to = target ? target : ActiveTarget::Screen();
    if (!from || !to || from == to ||
        InfoOf(from->format_).internal != InfoOf(to->format_).internal)
        return false;
    const CardState::Area whole = ActiveTarget::WholeOf(from);
    // If the picture belongs in only a part of the target, it has to be drawn there.
    if (ActiveTarget::WholeOf(to) != whole || ActiveTarget::ImageArea::For(target) != whole)
        return false;
    glBlitNamedFramebuffer(from->Framebuffer(nullptr), to->Framebuffer(nullptr), 0, 0, whole.width,
                           whole.height, 0, 0, whole.width, whole.height, GL_COLOR_BUFFER_BIT,
                           GL_NEAREST);
    return true;
}

void RenderTarget::Blit(Texture* source, RenderTarget* target) {
    // Drawing is checked first because CopyWhole doesn't look at it. A source that equals its
    // target fails the copy and ends in DrawOver, which logs the error.
    if (SeenFrames::Drawing() && !CopyWhole(source, target))
        DrawOver(source, target, Painter::CopyMaterial(), 0);
}

void RenderTarget::Blit(Texture* source, RenderTarget* target, Material& material, int pass) {
    DrawOver(source, target, material, pass);
}

void RenderTarget::BlitTaps(Texture* source, RenderTarget* target, Material& material, Vector2 tap0,
                            Vector2 tap1, Vector2 tap2, Vector2 tap3) {
    if (!source)
        return;
    // Offsets come in texels and the shader gets texture coordinates: with a TexelSize.x of 1/256,
    // an offset of 2 becomes about 0.0078. They stay in the surroundings until the next call
    // replaces them.
    const Vector4 size = source->TexelSize();
    Painter::Surroundings& surroundings = Painter::Current();
    surroundings.taps01 = {tap0.x * size.x, tap0.y * size.y, tap1.x * size.x, tap1.y * size.y};
    surroundings.taps23 = {tap2.x * size.x, tap2.y * size.y, tap3.x * size.x, tap3.y * size.y};
    DrawOver(source, target, material, 0);
}

}  // namespace Engine
