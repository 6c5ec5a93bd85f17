#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector2.h"
#include "engine/render/Material.h"
#include "engine/render/Texture2D.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphAtlas.h"

namespace Engine {

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };

/// Where a glyph lies in the glyph texture and beside the cursor in front of its character.
struct Glyph {
    /// Pixels from the cursor position that a TextLayout gives: the top of the line, so with y
    /// upwards `MaxY` is normally negative.
    int MinX = 0;
    int MaxX = 0;
    int MinY = 0;
    int MaxY = 0;
    float Advance = 0;
    /// Texture coordinates. Use all four: nothing promises that the glyph stands upright.
    Vector2 TopLeft, BottomLeft, TopRight, BottomRight;
};

/// A chain of font files for each style, written in a .font.json:
///
///     { "normal": [ { "file": "NotoSans-Regular.ttf", "package": "fonts-noto-core" }, … ],
///       "bold": […], "italic": […], "boldItalic": […] }
///
/// Files are looked for by name in content/resources/Fonts and in the system's font folders. Each
/// character takes the first face that has it. A style without files, or without the character,
/// slants or thickens the normal ones. "family" picks one face of a collection; "{region}" in it
/// becomes JP, KR, SC or TC, after the device's language.
///
/// Sizes are whole pixels an em. Main thread.
class Font : public Asset {
public:
    /// One face that serves a style.
    struct Face {
        std::shared_ptr<const FontFace> file;
        FakeStyle fake;
    };

    /// Files that are missing give an error line each; the rest of the chain serves.
    Font(std::string name, const Json& description);

    /// Of the first face alone, so that lines don't jump when a foreign name appears. Whole pixels;
    /// 0 when no font file was found.
    float LineHeight(int size) const;
    /// From the top of a line to its baseline, in whole pixels.
    float Baseline(int size) const;

    /// The face that draws a character, which may be several code points. None without any file.
    const Face* FaceFor(std::u32string_view character, FontStyle style) const;

    /// Puts the glyphs of a text into the glyph texture.
    void RequestCharacters(std::string_view text, int size, FontStyle style = FontStyle::Normal);
    /// None when no face has the character.
    std::optional<Glyph> GetGlyph(char32_t character, int size,
                                  FontStyle style = FontStyle::Normal);

    /// What the glyphs are drawn from. It stays the same object, whatever is put into it.
    Ref<Texture2D> GlyphTexture();
    /// Shader "Engine/Text" with the glyph texture.
    Ref<Material> DefaultMaterial();
    /// Brings all glyph textures up to date. Cameras call it before they draw.
    static void SendGlyphs();
    /// Changes with each `TextureRebuilt`.
    int TextureVersion() const { return textureVersion_; }

    /// A glyph of one of the faces, put into the glyph texture when it isn't there. `MinY` and
    /// `MaxY` count from the baseline.
    Glyph Draw(const Face& face, uint32_t glyph, int size);

    static float AdvanceOf(const Face& face, uint32_t glyph, int size);

    /// Raised with the font when its glyph texture was made anew: all texture corners given out
    /// before are void.
    static Event<Font*>& TextureRebuilt();

private:
    using Chain = std::vector<Face>;
    struct GlyphKey {
        const FontFace* file;
        uint32_t glyph;
        int size;
        bool slanted;
        bool thickened;
        auto operator<=>(const GlyphKey&) const = default;
    };

    Chain OpenChain(const Json& description, const char* style) const;
    GlyphAtlas::Place PlaceInAtlas(const GlyphPicture& picture);
    void Enlarge();
    void SendOwnGlyphs();

    std::array<Chain, 4> chains_;  // By FontStyle.
    GlyphAtlas atlas_;
    Ref<Texture2D> texture_;
    Ref<Material> material_;
    bool hasNewGlyphs_ = true;  // Since the texture was last brought up to date.
    int textureVersion_ = 0;
    std::map<GlyphKey, Glyph> glyphs_;
};

}  // namespace Engine
