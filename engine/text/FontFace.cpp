/*
 * Reads one face of a font file through two libraries: HarfBuzz for characters, measures and
 * shaping, FreeType for pictures. Both work on the same bytes, which the object holds as long as
 * it lives. Measures are kept in ems, so one object serves all sizes. The FreeType face is opened
 * by the first `Draw`, so a face that only measures does without it.
 */
#include "engine/text/FontFace.h"

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/core/Errors.h"

namespace Engine {

namespace {

/// Stays to the end of the process: faces may outlive every other static object.
FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made))
            throw IoError("FreeType can't be started");
        return made;
    }();
    return library;
}

std::string FamilyOf(hb_blob_t* bytes, unsigned index) {
    hb_face_t* face = hb_face_create(bytes, index);
    // Holds 127 bytes and the closing zero; a longer name is cut and won't match in `FindFamily`.
    char name[128];
    unsigned size = sizeof name;
    hb_ot_name_get_utf8(face, HB_OT_NAME_ID_FONT_FAMILY, hb_language_from_string("en", -1), &size,
                        name);
    hb_face_destroy(face);
    return std::string(name, size);
}

unsigned FindFamily(hb_blob_t* bytes, const std::string& family) {
    if (family.empty())
        return 0;
    const unsigned count = hb_face_count(bytes);
    for (unsigned i = 0; i < count; ++i) {
        if (FamilyOf(bytes, i) == family)
            return i;
    }
    throw IoError("no face \"" + family + "\"");
}

}  // namespace

FontFace::FontFace(const std::filesystem::path& file, const std::string& family) : file_(file) {
    bytes_ = hb_blob_create_from_file_or_fail(file.c_str());
    try {
        if (!bytes_ || hb_face_count(bytes_) == 0)
            throw IoError("no font file");
        index_ = FindFamily(bytes_, family);
    } catch (const IoError& error) {
        // No destructor runs when a constructor throws, so the bytes are released here. HarfBuzz
        // accepts null.
        hb_blob_destroy(bytes_);
        throw IoError(file.string() + ": " + error.what());
    }
    face_ = hb_face_create(bytes_, index_);
    shaper_ = hb_font_create(face_);
    const unsigned units = hb_face_get_upem(face_);
    unitsPerEm_ = static_cast<float>(units);
    // With this scale HarfBuzz answers in font units: 600 at 1000 units an em is an advance of
    // 0.6.
    hb_font_set_scale(shaper_, static_cast<int>(units), static_cast<int>(units));

    hb_font_extents_t extents{};
    hb_font_get_h_extents(shaper_, &extents);
    ascent_ = static_cast<float>(extents.ascender) / unitsPerEm_;
    // HarfBuzz gives the descender as negative below the baseline: -200 of 1000 units becomes 0.2.
    descent_ = static_cast<float>(-extents.descender) / unitsPerEm_;
}

FontFace::~FontFace() {
    // FreeType reads the bytes in place without a copy, so its face must go before the blob.
    if (painter_)
        FT_Done_Face(painter_);
    hb_font_destroy(shaper_);
    hb_face_destroy(face_);
    hb_blob_destroy(bytes_);
}

uint32_t FontFace::GlyphOf(char32_t character) const {
    hb_codepoint_t glyph = 0;
    hb_font_get_nominal_glyph(shaper_, character, &glyph);
    return glyph;
}

float FontFace::Advance(uint32_t glyph) const {
    return static_cast<float>(hb_font_get_glyph_h_advance(shaper_, glyph)) / unitsPerEm_;
}

FT_Face FontFace::Painter() const {
    if (!painter_) {
        unsigned length = 0;
        const char* data = hb_blob_get_data(bytes_, &length);
        if (FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(data), length, index_,
                               &painter_))
            throw IoError(file_.string() + ": damaged font");
    }
    return painter_;
}

GlyphPicture FontFace::Draw(uint32_t glyph, int size, FakeStyle fake) const {
    const FT_Face face = Painter();
    // The size and the glyph slot belong to the one shared painter. So each call sets the size
    // anew and copies the picture out before the next glyph overwrites it.
    FT_Set_Pixel_Sizes(face, 0, size);
    // Light hinting moves points up and down only, so the advances stay as they are.
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT))
        return {};
    const FT_GlyphSlot slot = face->glyph;
    if (slot->format == FT_GLYPH_FORMAT_OUTLINE) {
        // Outlines count in 64ths of a pixel: size 48 gives 128, which is 2 pixels. This and the
        // slant must come before rendering, which turns the outline into pixels.
        if (fake.thickened)
            FT_Outline_Embolden(&slot->outline,
                                std::lround(64 * FakeStyle::Thickness * static_cast<float>(size)));
        if (fake.slanted) {
            // Moves each point right by about 0.21 of its height; the baseline stays where it is.
            constexpr FT_Matrix Slant = {0x10000, 0x3600, 0, 0x10000};  // 12 degrees
            FT_Outline_Transform(&slot->outline, &Slant);
        }
    }
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL))
        return {};

    const FT_Bitmap& bitmap = slot->bitmap;
    GlyphPicture picture{static_cast<int>(bitmap.width),
                         static_cast<int>(bitmap.rows),
                         slot->bitmap_left,
                         slot->bitmap_top,
                         {}};
    picture.coverage.resize(static_cast<size_t>(picture.width) * picture.height);
    // Row by row, because a bitmap row may be longer in memory than it is wide.
    for (int y = 0; y < picture.height; ++y)
        std::copy_n(bitmap.buffer + static_cast<ptrdiff_t>(y) * bitmap.pitch, picture.width,
                    picture.coverage.data() + static_cast<ptrdiff_t>(y) * picture.width);
    return picture;
}

}  // namespace Engine
