/*
 * Draws characters from chains of font files into one glyph texture. The constructor builds a
 * chain for each style, `FaceFor` picks a face from it, and `Draw` puts the glyph into the atlas
 * once and remembers it in `glyphs_`. New pixels reach the texture only with `SendGlyphs`, or when
 * `GlyphTexture` first makes it. When the atlas is full it is enlarged or emptied. Either way
 * `textureVersion_` goes up, and texture corners handed out before must be fetched again.
 */
#include "engine/text/Font.h"

#include <unicode/uchar.h>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/render/ImageCodec.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/text/CodePoints.h"
#include "engine/text/FontFiles.h"

namespace Engine {

namespace {

const bool registered = Resources::RegisterKind(
    ".font.json",
    [](const AssetFile& file) { return Make<Font>(file.path, Json::parse(file.bytes)); },
    LoadOn::MainThread);

constexpr int AtlasSize = 2048;
constexpr int LargeAtlasSize = 4096;

/// The part of a family's name that says whose shapes of Han characters it has.
std::string Region() {
    // Chinese splits by country, Korean has its own shapes, and every other language gets the
    // Japanese ones.
    const DeviceProfile& device = DeviceProfile::Current();
    if (device.language == "zh")
        return device.country == "TW" || device.country == "HK" || device.country == "MO" ? "TC"
                                                                                          : "SC";
    return device.language == "ko" ? "KR" : "JP";
}

std::string WithRegion(const std::string& family) {
    // Only the first mark is replaced: on a Korean device "Sans {region}" becomes "Sans KR".
    static constexpr std::string_view Mark = "{region}";
    const size_t at = family.find(Mark);
    return at == std::string::npos
               ? family
               : family.substr(0, at) + Region() + family.substr(at + Mark.size());
}

/// Joiners and variation marks: no face needs a glyph for them.
bool IsInvisible(char32_t c) {
    return u_hasBinaryProperty(static_cast<UChar32>(c), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

/// Fonts that have glyphs which their texture doesn't have yet.
std::vector<Ref<Font>>& Unsent() {
    static auto& fonts = Application::PerRun<std::vector<Ref<Font>>>();
    return fonts;
}

// Invisible code points don't count, so a sequence held together by joiners isn't refused for a
// joiner that the face lacks.
bool HasAll(const FontFace& face, std::u32string_view character) {
    return std::all_of(character.begin(), character.end(),
                       [&](char32_t c) { return face.Has(c) || IsInvisible(c); });
}

}  // namespace

Font::Font(std::string name, const Json& description) : atlas_(AtlasSize) {
    // Comes before the chains are opened, since their error lines give the name.
    SetName(std::move(name));
    const Chain normal = OpenChain(description, "normal");
    const Chain bold = OpenChain(description, "bold");
    const auto chainOf = [&](FontStyle style) -> Chain& {
        return chains_[static_cast<size_t>(style)];
    };
    // Own files first, then those of a plainer style that stand in.
    const auto add = [&](FontStyle style, const Chain& files, FakeStyle fake) {
        for (const Face& face : files)
            chainOf(style).push_back({face.file, fake});
    };
    // The order of these calls is the order in which `FaceFor` searches. Bold italic, for example,
    // tries its own files, then slanted bold ones, then normal ones with both changes.
    add(FontStyle::Normal, normal, {});
    add(FontStyle::Bold, bold, {});
    add(FontStyle::Bold, normal, {.thickened = true});
    add(FontStyle::Italic, OpenChain(description, "italic"), {});
    add(FontStyle::Italic, normal, {.slanted = true});
    add(FontStyle::BoldAndItalic, OpenChain(description, "boldItalic"), {});
    add(FontStyle::BoldAndItalic, bold, {.slanted = true});
    add(FontStyle::BoldAndItalic, normal, {.slanted = true, .thickened = true});
}

Font::Chain Font::OpenChain(const Json& description, const char* style) const {
    Chain chain;
    for (const Json& entry : description.value(style, Json::array())) {
        const std::string file = entry.at("file");
        const auto path = FontFiles::Find(file);
        if (!path) {
            Log::Error(fmt::format("Font {}: {} is missing: install the package {}", Name(), file,
                                   entry.value("package", "that holds it")));
            continue;
        }
        // A file that can't be opened, or lacks the family, costs only its own entry.
        try {
            chain.push_back({FontFiles::Open(*path, WithRegion(entry.value("family", ""))), {}});
        } catch (const IoError& error) {
            Log::Error(fmt::format("Font {}: {}", Name(), error.what()));
        }
    }
    return chain;
}

// An ascent of 0.9 and a descent of 0.2 at size 16 make 17.6, so 18 pixels.
float Font::LineHeight(int size) const {
    const Chain& chain = chains_[0];
    if (chain.empty())
        return 0;
    const FontFace& first = *chain.front().file;
    return std::round((first.Ascent() + first.Descent()) * static_cast<float>(size));
}

float Font::Baseline(int size) const {
    const Chain& chain = chains_[0];
    return chain.empty() ? 0 : std::round(chain.front().file->Ascent() * static_cast<float>(size));
}

// Looks for a face with the whole character, then for one with its first code point, and at last
// takes the first face, whose glyph 0 then stands for what is missing. An empty character gets the
// first face, because `HasAll` holds for no code points. The result points into `chains_`.
const Font::Face* Font::FaceFor(std::u32string_view character, FontStyle style) const {
    const Chain& chain = chains_[static_cast<size_t>(style)];
    if (chain.empty())
        return nullptr;
    for (const Face& face : chain) {
        if (HasAll(*face.file, character))
            return &face;
    }
    // Better a letter without its rare accent than neither.
    for (const Face& face : chain) {
        if (face.file->Has(character.front()))
            return &face;
    }
    return &chain.front();
}

float Font::AdvanceOf(const Face& face, uint32_t glyph, int size) {
    const float advance = face.file->Advance(glyph);
    // Glyphs without an advance, such as accents set over a letter, must stay at 0 or they would
    // push the text on. Otherwise half an em at size 24 becomes 12 + 1 = 13 pixels.
    const bool wider = face.fake.thickened && advance > 0;
    return (wider ? advance + FakeStyle::Thickness : advance) * static_cast<float>(size);
}

void Font::RequestCharacters(std::string_view text, int size, FontStyle style) {
    const std::u32string characters = Text::ToCodePoints(text);
    // Making room may have thrown out the first ones; then there is room for all.
    for (int pass = 0; pass < 2; ++pass) {
        // Only a changed version makes a second pass necessary. After an enlargement that pass
        // finds the glyphs in `glyphs_`; after a clearing it draws again those that were thrown
        // out.
        const int version = textureVersion_;
        for (char32_t c : characters)
            GetGlyph(c, size, style);
        if (version == textureVersion_)
            return;
    }
}

std::optional<Glyph> Font::GetGlyph(char32_t character, int size, FontStyle style) {
    const Face* face = FaceFor({&character, 1}, style);
    const uint32_t index = face ? face->file->GlyphOf(character) : 0;
    // `FaceFor` gives a face even when none has the character, so the index decides.
    if (!index)
        return std::nullopt;
    Glyph glyph = Draw(*face, index, size);
    // `Draw` counts from the baseline, this method from the top of the line: with a baseline of
    // 15, a `MaxY` of 12 becomes -3.
    const int baseline = static_cast<int>(Baseline(size));
    glyph.MinY -= baseline;
    glyph.MaxY -= baseline;
    return glyph;
}

Glyph Font::Draw(const Face& face, uint32_t index, int size) {
    // Styles that share a file, size and fake changes share the glyph too.
    const GlyphKey key{face.file.get(), index, size, face.fake.slanted, face.fake.thickened};
    if (const auto known = glyphs_.find(key); known != glyphs_.end())
        return known->second;

    const GlyphPicture picture = face.file->Draw(index, size, face.fake);
    // Taken before `PlaceInAtlas`, which may raise it.
    const int version = textureVersion_;
    const GlyphAtlas::Place place = PlaceInAtlas(picture);
    Glyph glyph;
    glyph.MinX = picture.left;
    glyph.MaxX = picture.left + place.width;
    glyph.MaxY = picture.top;
    glyph.MinY = picture.top - place.height;
    glyph.Advance = AdvanceOf(face, index, size);

    // Read the size only now: `PlaceInAtlas` may just have enlarged the atlas. For the same reason
    // the glyph enters `glyphs_` afterwards, or `Enlarge` would scale its corners a second time.
    const float scale = 1.0f / static_cast<float>(atlas_.Size());
    const float left = static_cast<float>(place.x) * scale;
    const float right = static_cast<float>(place.x + place.width) * scale;
    const float bottom = static_cast<float>(place.y) * scale;
    const float top = static_cast<float>(place.y + place.height) * scale;
    glyph.TopLeft = {left, top};
    glyph.BottomLeft = {left, bottom};
    glyph.TopRight = {right, top};
    glyph.BottomRight = {right, bottom};
    glyphs_.emplace(key, glyph);
    // The flag starts as true, so nothing is queued until `GlyphTexture` has sent everything drawn
    // so far and cleared it. From then on the first new glyph queues the font, once for each
    // sending.
    if (!std::exchange(hasNewGlyphs_, true))
        Unsent().push_back(this);
    // Raised last, so that handlers which ask for this glyph find it stored.
    if (version != textureVersion_)
        TextureRebuilt().Raise(this);
    return glyph;
}

// Pictures without pixels, such as a space, take no room and can't cause a rebuild.
GlyphAtlas::Place Font::PlaceInAtlas(const GlyphPicture& picture) {
    if (picture.coverage.empty())
        return {};
    if (const auto place = atlas_.Add(picture))
        return *place;

    // Enlarging keeps the glyphs but changes their texture coordinates; clearing drops them. Both
    // make old corners void.
    ++textureVersion_;
    if (atlas_.Size() < LargeAtlasSize)
        Enlarge();
    else {
        atlas_.Clear();
        glyphs_.clear();
    }
    // A picture that finds no room even now gets an empty place, and so a glyph without extent.
    return atlas_.Add(picture).value_or(GlyphAtlas::Place{});
}

void Font::Enlarge() {
    // Must come before `Grow` changes the size. From 2048 to 4096 the scale is 0.5: pixels keep
    // their place, so a corner at 0.5 moves to 0.25.
    const float scale = static_cast<float>(atlas_.Size()) / LargeAtlasSize;
    atlas_.Grow(LargeAtlasSize);
    for (auto& [key, glyph] : glyphs_) {
        for (Vector2* corner :
             {&glyph.TopLeft, &glyph.BottomLeft, &glyph.TopRight, &glyph.BottomRight})
            *corner *= scale;
    }
}

Ref<Texture2D> Font::GlyphTexture() {
    if (!texture_) {
        texture_ = Make<Texture2D>(atlas_.Size(), atlas_.Size(), TextureFormat::Alpha8, false);
        texture_->SetName(Name() + " glyphs");
        texture_->SetWrap(WrapMode::Clamp);
        texture_->SetFilter(FilterMode::Bilinear);
        SendOwnGlyphs();
    }
    return texture_;
}

Ref<Material> Font::DefaultMaterial() {
    if (!material_) {
        material_ = Make<Material>(Shader::Find("Engine/Text"));
        material_->SetName(Name());
        material_->SetMainTexture(GlyphTexture());
        material_->SetShared(true);
    }
    return material_;
}

void Font::SendGlyphs() {
    // The list is emptied first, so glyphs drawn later can queue their font again.
    for (const Ref<Font>& font : std::exchange(Unsent(), {})) {
        if (font)
            font->SendOwnGlyphs();
    }
}

void Font::SendOwnGlyphs() {
    hasNewGlyphs_ = false;
    if (!texture_)
        return;
    const std::vector<uint8_t>& pixels = atlas_.Pixels();
    // Only the size is set here, after an enlargement. The whole atlas follows below, however few
    // glyphs are new.
    if (texture_->Width() != atlas_.Size()) {
        ImageCodec::Image larger;
        larger.width = larger.height = atlas_.Size();
        larger.format = TextureFormat::Alpha8;
        texture_->TakeImage(std::move(larger));
    }
    texture_->LoadRaw({reinterpret_cast<const char*>(pixels.data()), pixels.size()});
    texture_->Apply(false);
}

Event<Font*>& Font::TextureRebuilt() {
    static Event<Font*>& rebuilt = *new Event<Font*>;  // Static objects of other files use it.
    return rebuilt;
}

}  // namespace Engine
