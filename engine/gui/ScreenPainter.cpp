/*
 * Draws rectangles, text and pictures as quads in immediate mode. Each call cuts its area or clip
 * to whole pixels of the render target, gives up when nothing is left or the material's pass can't
 * be set, and then opens a pixel space that lasts until the quads are sent. Fills and pictures
 * share one material, whose texture is set only while a picture is drawn, so that a fill finds
 * none there.
 */
#include "engine/gui/ScreenPainter.h"

#include "engine/render/Immediate.h"
#include "engine/render/Material.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "engine/text/GlyphQuads.h"

namespace Engine::ScreenPainter {

namespace {

/// A texture times the colour of each corner; without a texture the colour alone.
Material& PlainMaterial() {
    static auto& material = Application::PerRun<Ref<Material>>();
    if (!material)
        material = Make<Material>(Shader::Find("Engine/Sprite"));
    return *material;
}

/// Makes positions pixels of the screen, of which only those in `part` are drawn.
class PixelSpace {
public:
    // Viewport and projection cover the same rectangle, so a position stays a pixel of the whole
    // target while the rest is cut off. With a part from 100 to 300, x = 150 lands 50 pixels into
    // the viewport, which is pixel 150 again.
    explicit PixelSpace(const Rect& part) {
        Immediate::PushMatrix();
        Immediate::Viewport(part);
        Immediate::LoadPixelMatrix(part.xMin(), part.xMax(), part.yMin(), part.yMax());
    }
    // The viewport goes back to the whole target, whatever it was before.
    ~PixelSpace() {
        Immediate::PopMatrix();
        Immediate::Viewport(WholeScreen());
    }
    PixelSpace(const PixelSpace&) = delete;
    PixelSpace& operator=(const PixelSpace&) = delete;

    /// Or the whole render target.
    static Rect WholeScreen() {
        const RenderTarget* target = RenderTarget::Active();
        return {0, 0, static_cast<float>(target ? target->Width() : Screen::Width()),
                static_cast<float>(target ? target->Height() : Screen::Height())};
    }
};

// Where area and screen don't meet, width or height comes out negative, so callers must check
// before drawing: an area from 900 to 1000 on a screen 800 wide gives 900 to 800.
Rect VisiblePart(const Rect& area) {
    const Rect screen = PixelSpace::WholeScreen();
    return Rect::MinMax(std::round(std::max(area.xMin(), screen.xMin())),
                        std::round(std::max(area.yMin(), screen.yMin())),
                        std::round(std::min(area.xMax(), screen.xMax())),
                        std::round(std::min(area.yMax(), screen.yMax())));
}

/// Draws the texture of the material, whose coordinates 0…1 are those of `area`.
void DrawTextured(Material& material, const Rect& area, const Rect& clip) {
    const Rect part = VisiblePart(clip);
    if (part.width <= 0 || part.height <= 0 || !material.SetPass(0))
        return;
    const PixelSpace space(part);
    Immediate::Begin(Immediate::Quads);
    for (const Vector2 corner : {Vector2{part.xMin(), part.yMin()},
                                 {part.xMin(), part.yMax()},
                                 {part.xMax(), part.yMax()},
                                 {part.xMax(), part.yMin()}}) {
        // Reckoned from `area` and not from the drawn part, so that clipping cuts the texture
        // instead of squeezing it. With an area at 100 that is 50 wide, a corner at 200 gets (200
        // - 100) / 50 = 2, which a repeating texture turns into its third copy.
        Immediate::TexCoord(0, (corner.x - area.x) / area.width, (corner.y - area.y) / area.height);
        Immediate::Vertex(corner.x, corner.y, 0);
    }
    Immediate::End();
}

}  // namespace

void Fill(const Rect& area, const Color& color) {
    const Rect part = VisiblePart(area);
    if (part.width <= 0 || part.height <= 0 || !PlainMaterial().SetPass(0))
        return;
    const PixelSpace space(part);
    Immediate::Begin(Immediate::Quads);
    Immediate::Color(color);
    Immediate::Vertex(part.xMin(), part.yMin(), 0);
    Immediate::Vertex(part.xMin(), part.yMax(), 0);
    Immediate::Vertex(part.xMax(), part.yMax(), 0);
    Immediate::Vertex(part.xMax(), part.yMin(), 0);
    Immediate::End();
}

void DrawText(const TextLayout& layout, const TextStyle& style, Vector2 upperLeft,
              const Color& color, const Rect& clip) {
    const Rect part = VisiblePart(clip);
    if (!style.Font || part.width <= 0 || part.height <= 0)
        return;
    const std::vector<GlyphQuad> quads = MakeGlyphQuads(layout, style, layout.LineHeight());
    Font::SendGlyphs();
    if (!style.Font->DefaultMaterial()->SetPass(0))
        return;
    const PixelSpace space(part);
    // A corner between two pixels would blur the glyphs.
    const Vector2 corner = {std::round(upperLeft.x), std::round(upperLeft.y)};
    Immediate::Begin(Immediate::Quads);
    for (const GlyphQuad& quad : quads) {
        // A glyph with a colour of its own keeps it and takes only the alpha of the call, so that
        // a text fades as a whole.
        Immediate::Color(quad.color ? quad.color->ToColor() * Color{1, 1, 1, color.a} : color);
        const auto vertex = [&](Vector2 uv, float x, float y) {
            Immediate::TexCoord(0, uv.x, uv.y);
            Immediate::Vertex(corner.x + x, corner.y + y, 0);
        };
        vertex(quad.glyph.BottomLeft, quad.area.xMin(), quad.area.yMin());
        vertex(quad.glyph.TopLeft, quad.area.xMin(), quad.area.yMax());
        vertex(quad.glyph.TopRight, quad.area.xMax(), quad.area.yMax());
        vertex(quad.glyph.BottomRight, quad.area.xMax(), quad.area.yMin());
    }
    Immediate::End();
}

void DrawPicture(const Ref<Texture>& picture, const Rect& area, const Rect& clip) {
    // Texture coordinates are divided by these sizes, so an empty area must not get further.
    if (!picture || area.width <= 0 || area.height <= 0)
        return;
    const bool repeats = picture->Wrap() == WrapMode::Repeat;
    // A picture that doesn't repeat must not be drawn beyond its area, where its coordinates would
    // leave 0…1. One that repeats fills the whole clip instead.
    const Rect once =
        Rect::MinMax(std::max(area.xMin(), clip.xMin()), std::max(area.yMin(), clip.yMin()),
                     std::min(area.xMax(), clip.xMax()), std::min(area.yMax(), clip.yMax()));
    // Must be set before the pass is, which happens in DrawTextured, and taken out again
    // afterwards: Fill uses the same material and would multiply its colour by the picture.
    PlainMaterial().SetMainTexture(picture);
    DrawTextured(PlainMaterial(), area, repeats ? clip : once);
    PlainMaterial().SetMainTexture(nullptr);
}

void DrawTarget(const Ref<RenderTarget>& target, Vector2 lowerLeft, float alpha) {
    static auto& material = Application::PerRun<Ref<Material>>();
    if (!material)
        material = Make<Material>(Shader::Find("Engine/Texture"));
    // The area has the target's own size, so with a whole-numbered corner each of its pixels falls
    // on one of the screen. The target must not be null.
    const Rect area = {lowerLeft.x, lowerLeft.y, static_cast<float>(target->Width()),
                       static_cast<float>(target->Height())};
    material->SetMainTexture(target);
    material->SetMainColor({1, 1, 1, alpha});
    DrawTextured(*material, area, area);
    material->SetMainTexture(nullptr);
}

}  // namespace Engine::ScreenPainter
