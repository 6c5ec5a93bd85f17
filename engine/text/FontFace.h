#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

struct hb_blob_t;
struct hb_face_t;
struct hb_font_t;
typedef struct FT_FaceRec_* FT_Face;

namespace Engine {

/// How a face stands in for a style that has no file of its own.
struct FakeStyle {
    bool slanted = false;
    bool thickened = false;
    bool operator==(const FakeStyle&) const = default;

    /// How much wider than the face's own a thickened character is, in ems.
    static constexpr float Thickness = 1.0f / 24;
};

/// A glyph as a picture of coverage, rows from the top. `left` and `top` lead from the pen
/// position on the baseline to the upper left corner, in pixels, y upwards.
struct GlyphPicture {
    int width = 0;
    int height = 0;
    int left = 0;
    int top = 0;
    std::vector<uint8_t> coverage;
};

/// One face of a font file: tells which characters it has, shapes texts and draws glyphs.
class FontFace {
public:
    /// `family` picks the face of a collection; empty takes the first. Throws an IoError.
    FontFace(const std::filesystem::path& file, const std::string& family);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    bool Has(char32_t character) const { return GlyphOf(character) != 0; }
    /// 0: the face has none.
    uint32_t GlyphOf(char32_t character) const;

    /// Above and below the baseline, both positive, in ems.
    float Ascent() const { return ascent_; }
    float Descent() const { return descent_; }
    /// In ems.
    float Advance(uint32_t glyph) const;

    /// Measures in font units, `UnitsPerEm` of them an em, so it serves all sizes.
    hb_font_t* Shaper() const { return shaper_; }
    float UnitsPerEm() const { return unitsPerEm_; }

    /// `size`: pixels an em.
    GlyphPicture Draw(uint32_t glyph, int size, FakeStyle fake) const;

private:
    FT_Face Painter() const;

    std::filesystem::path file_;
    hb_blob_t* bytes_ = nullptr;
    hb_face_t* face_ = nullptr;
    hb_font_t* shaper_ = nullptr;
    unsigned index_ = 0;
    float unitsPerEm_ = 1000;
    float ascent_ = 0;
    float descent_ = 0;
    mutable FT_Face painter_ = nullptr;  // Opened when something is drawn first.
};

}  // namespace Engine
