#pragma once

#include <optional>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/math/Vector2.h"
#include "engine/render/Texture.h"

namespace Engine {

class Material;

/// How a render target keeps its picture. The capital letters of a name are its channels.
enum class RenderFormat {
    Default,
    ARGB32,
    ARGBHalf,
    ARGBFloat,
    RGB565,
    RHalf,
    RFloat,
    R8,
    RG16,
};

inline std::string_view FormatName(RenderFormat format) {
    return EnumName(format);
}
inline std::optional<RenderFormat> FindRenderFormat(std::string_view name) {
    return EnumValue<RenderFormat>(name);
}
/// False without a context.
bool SupportsRenderFormat(RenderFormat format);

/// A picture that can be drawn into and read as a texture. What it holds at first is undefined.
///
/// One target is active: that is where drawing, clearing and reading back take place. Null stands
/// for the screen.
class RenderTarget : public Texture {
public:
    /// A side below 1 counts as 1. Any depth bits above 0 give 32-bit depth with a stencil.
    RenderTarget(int width, int height, int depthBits, RenderFormat format = RenderFormat::Default);
    ~RenderTarget() override;

    RenderFormat Format() const { return format_; }
    bool HasDepth() const { return depth_; }
    /// Says that the content isn't needed any more, which spares the card its keeping.
    void Discard(bool colour, bool depth);

    /// One out of a pool, which takes it back with `Release` and gives it out again. Filter and
    /// wrap mode are those of a new one.
    static Ref<RenderTarget> Temporary(int width, int height, int depthBits = 0,
                                       RenderFormat format = RenderFormat::Default);
    /// Nothing happens for none, one that was released already, or one of another origin.
    static void Release(const Ref<RenderTarget>& target);

    /// Targets that exist now, those in the pool too.
    static int AliveCount() { return alive_; }

    static RenderTarget* Active();
    static void SetActive(RenderTarget* target);
    /// Draws into the colours of one with the depth of another of the same size.
    static void SetActive(RenderTarget* colourOf, RenderTarget* depthOf);

    // Each draws `source` over the whole of `target`; null is the screen. Inside `OnRenderImage`
    // the camera's destination counts as its pixel rectangle. What was active stays so. Source and
    // target must differ; the source may be a cube map.

    static void Blit(Texture* source, RenderTarget* target);
    /// With `source` as "_MainTex" and the states of the material's pass.
    static void Blit(Texture* source, RenderTarget* target, Material& material, int pass = 0);
    /// The pass gets the four offsets, which are given in pixels of the source, in texture
    /// coordinates as _Taps01 and _Taps23.
    static void BlitTaps(Texture* source, RenderTarget* target, Material& material, Vector2 tap0,
                         Vector2 tap1, Vector2 tap2, Vector2 tap3);

    /// The framebuffer that draws into this target's colours. With a context only.
    uint32_t Framebuffer(RenderTarget* depthOf);

protected:
    void Prepare(CardTexture& texture) override;

private:
    friend class RenderTargetPool;

    /// Pixel by pixel, which is faster than drawing. False when they differ in size or kind.
    static bool CopyWhole(Texture* source, RenderTarget* target);

    static inline int alive_ = 0;

    RenderFormat format_;
    bool depth_;
    CardName<CardKind::Renderbuffer> depthBuffer_;
    CardFramebuffer framebuffer_;
    uint32_t attachedDepth_ = 0;
    enum class Pool { Foreign, InUse, Free };
    Pool pool_ = Pool::Foreign;
    int freeSince_ = 0;  // Frame number
};

}  // namespace Engine
