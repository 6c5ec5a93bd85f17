/*
 * Keeps a texture's levels in memory and sends them to the card in two steps. Writing methods
 * change the pixels and mark the level as written; Apply turns those marks into waiting uploads.
 * Prepare, reached through NativeHandle, makes the storage when needed and has Send pass the
 * waiting rows on. A draw sends all that waits, while SendPart stops at a budget of bytes and
 * continues from each level's nextRow the next time. The pixels stay in memory, so the texture can
 * be filled again after its context has ended.
 */
#include "engine/render/Texture2D.h"

#include <fmt/format.h>

#include <bit>
#include <cstring>
#include <limits>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/render/ActiveTarget.h"
#include "engine/render/CardState.h"
#include "engine/render/Graphics.h"
#include "engine/render/ImageCodec.h"
#include "engine/render/Mipmaps.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/TextureUploads.h"

namespace Engine {

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mips, bool /*linear*/)
    : Texture(0, 0), mips_(mips) {
    Reset(std::clamp(width, 1, ImageCodec::LargestSide),
          std::clamp(height, 1, ImageCodec::LargestSide), format);
}

Texture2D::~Texture2D() = default;

void Texture2D::Reset(int width, int height, TextureFormat format) {
    SetSize(width, height);
    format_ = format;
    info_ = &InfoOf(format);
    levels_.clear();
    // The longer side decides: 300x20 has 9 levels, from 300 pixels down to 1. Clearing first
    // keeps pixels of the old size from surviving.
    levels_.resize(mips_ ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1);
    lastLevel_ = 0;
    anythingWaiting_ = false;
    // Storage on the card can't change its size or format, so the next upload makes a new texture.
    newStorage_ = true;
}

bool Texture2D::Supports(TextureFormat format) {
    const bool s3tc = format == TextureFormat::DXT1 || format == TextureFormat::DXT3 ||
                      format == TextureFormat::DXT5;
    // Whether the card takes the DXT formats is known only with a context; without one the answer
    // is yes.
    return InfoOf(format).Usable() &&
           (!s3tc || !Graphics::HasContext() || Graphics::Facts().compressedTextures);
}

// Gives the memory of a level to write into and marks the level for the next Apply. A level
// without pixels starts as zeros, others keep what they have. Null, after an error line, for a bad
// level or a compressed format. The pointer holds until the level's pixels are replaced.
std::byte* Texture2D::Write(int level, const char* operation) {
    if (level < 0 || level >= LevelCount() || !info_->Usable() || info_->Compressed()) {
        Log::Error(
            fmt::format("Texture {}: {} needs a plain format and one of {} levels, got {} {}",
                        Name(), operation, LevelCount(), info_->name, level));
        return nullptr;
    }
    Level& target = levels_[level];
    target.pixels.resize(info_->LevelBytes(LevelWidth(level), LevelHeight(level)));
    target.written = true;
    return target.pixels.data();
}

// Callers check before Write, so a wrong count leaves the level untouched and unmarked.
bool Texture2D::CheckCount(size_t count, int level, const char* operation) const {
    if (level < 0 || level >= LevelCount())
        return true;  // Write says what is wrong.
    const size_t expected = static_cast<size_t>(LevelWidth(level)) * LevelHeight(level);
    if (count == expected)
        return true;
    Log::Error(fmt::format("Texture {}: {} of level {} expected {} pixels, got {}", Name(),
                           operation, level, expected, count));
    return false;
}

void Texture2D::SetPixel(int x, int y, const Color& color) {
    // Pixels outside are ignored without a message, and before Write can mark the level.
    if (x < 0 || y < 0 || x >= Width() || y >= Height())
        return;
    if (std::byte* pixels = Write(0, "SetPixel"))
        WritePixel(*info_, pixels + y * info_->RowBytes(Width()) + x * info_->blockBytes, color);
}

// Reads the copy in memory, not the card. Outside the picture, without pixels or in a compressed
// format it gives a default Color.
Color Texture2D::GetPixel(int x, int y) const {
    const auto& pixels = levels_[0].pixels;
    if (x < 0 || y < 0 || x >= Width() || y >= Height() || pixels.empty() || info_->Compressed())
        return {};
    return ReadPixel(*info_, pixels.data() + y * info_->RowBytes(Width()) + x * info_->blockBytes);
}

void Texture2D::SetPixels(std::span<const Color32> colors, int level) {
    if (!CheckCount(colors.size(), level, "SetPixels"))
        return;
    std::byte* pixel = Write(level, "SetPixels");
    if (!pixel)
        return;
    // Color32 already has the layout of this format, so the whole level is copied at once.
    if (format_ == TextureFormat::RGBA32) {
        std::memcpy(pixel, colors.data(), colors.size_bytes());
        return;
    }
    for (const Color32& color : colors) {
        WritePixel(*info_, pixel, color.ToColor());
        pixel += info_->blockBytes;
    }
}

void Texture2D::SetPixels(std::span<const Color> colors, int level) {
    if (!CheckCount(colors.size(), level, "SetPixels"))
        return;
    std::byte* pixel = Write(level, "SetPixels");
    if (!pixel)
        return;
    for (const Color& color : colors) {
        WritePixel(*info_, pixel, color);
        pixel += info_->blockBytes;
    }
}

std::vector<Color32> Texture2D::GetPixels(int level) const {
    if (level < 0 || level >= LevelCount())
        return {};
    std::vector<Color32> colors(static_cast<size_t>(LevelWidth(level)) * LevelHeight(level));
    // A level that exists but can't be read still gives the full number of default colours; only a
    // level that doesn't exist gives an empty list.
    const auto& pixels = levels_[level].pixels;
    if (pixels.empty() || info_->Compressed())
        return colors;
    const std::byte* pixel = pixels.data();
    for (Color32& color : colors) {
        color = Color32::FromColor(ReadPixel(*info_, pixel));
        pixel += info_->blockBytes;
    }
    return colors;
}

void Texture2D::LoadRaw(std::string_view bytes, int level) {
    if (!Supports(format_)) {
        Log::Error(
            fmt::format("Texture {}: the format {} can't be used here", Name(), info_->name));
        return;
    }
    // A level that doesn't exist expects 0 bytes, which the next check refuses, so both mistakes
    // share one message. Unlike Write, this takes compressed formats.
    const size_t expected = level >= 0 && level < LevelCount()
                                ? info_->LevelBytes(LevelWidth(level), LevelHeight(level))
                                : 0;
    if (!expected || bytes.size() != expected) {
        Log::Error(fmt::format("Texture {}: level {} of {}x{} {} expected {} bytes, got {}", Name(),
                               level, Width(), Height(), info_->name, expected, bytes.size()));
        return;
    }
    Level& target = levels_[level];
    const auto* data = reinterpret_cast<const std::byte*>(bytes.data());
    target.pixels.assign(data, data + bytes.size());
    target.written = true;
}

void Texture2D::Apply(bool recomputeLevels) {
    if (recomputeLevels)
        ComputeLevels();
    for (int i = 0; i < LevelCount(); ++i) {
        Level& level = levels_[i];
        if (!level.written)
            continue;
        level.written = false;
        // Starts from the top of the memory again, even if part of the older content was already
        // sent.
        level.nextRow = 0;
        anythingWaiting_ = true;
        // Sampling is limited to the last level with content, so a higher one needs the settings
        // applied anew. The limit falls back to 0 only in Reset.
        if (i > lastLevel_) {
            lastLevel_ = i;
            SampleAnew();
        }
    }
}

void Texture2D::ComputeLevels() {
    if (info_->Compressed() || levels_[0].pixels.empty())
        return;
    // Each level is made from the one before, so the order matters. Levels written by hand are
    // replaced.
    for (int i = 1; i < LevelCount(); ++i) {
        levels_[i].pixels =
            HalfSize(*info_, levels_[i - 1].pixels, LevelWidth(i - 1), LevelHeight(i - 1));
        levels_[i].written = true;
    }
}

bool Texture2D::LoadImage(std::string_view file) {
    try {
        // Decoding throws before TakeImage begins, so a bad file leaves the old picture in place.
        TakeImage(ImageCodec::Decode(file));
        return true;
    } catch (const FormatError& error) {
        Log::Error(fmt::format("Texture {}: {}", Name(), error.what()));
        return false;
    }
}

AsyncOperation<bool> Texture2D::LoadImageAsync(std::string file) {
    const AsyncSource<bool> source;
    // Decoding and the smaller levels are done on a thread of the pool; the texture itself changes
    // only in the part for the main thread. The Ref is tested there again, and an empty one ends
    // the operation with false.
    ThreadPool::Run([source, file = std::move(file), mips = mips_, texture = Ref<Texture2D>(this)] {
        try {
            auto image = std::make_shared<ImageCodec::Image>(ImageCodec::Decode(file));
            if (mips)
                AddLevels(*image);
            source.OnMainThread([source, image, texture] {
                if (!texture)
                    return source.Finish(false);
                texture->TakeImage(std::move(*image));
                // Success is reported through the upload queue, not right after the picture is
                // taken.
                texture->WhenReady([source] { source.Finish(true); });
            });
        } catch (const FormatError& error) {
            Log::Error(fmt::format("Texture {}: {}", texture ? texture->Name() : "", error.what()));
            source.Finish(false);
        }
    });
    return source.Operation();
}

void Texture2D::WhenReady(std::function<void()> action) {
    TextureUploads::Add(this, std::move(action));
}

void Texture2D::TakeImage(ImageCodec::Image image) {
    Reset(image.width, image.height, image.format);
    // LoadImageAsync has made the smaller levels already; LoadImage leaves them to this line.
    if (image.smaller.empty() && mips_)
        AddLevels(image);
    levels_[0].pixels = std::move(image.pixels);
    levels_[0].written = true;
    // Level 1 is smaller[0]. With mips, the image must therefore bring one picture less than there
    // are levels.
    for (int i = 1; i < LevelCount(); ++i) {
        levels_[i].pixels = std::move(image.smaller[i - 1]);
        levels_[i].written = true;
    }
    Apply(false);
}

// Copies from the active target into level 0 in memory; Apply is needed before the card shows it.
void Texture2D::ReadPixels(const Rect& area, int x, int y) {
    if (!Graphics::HasContext())
        return;
    const CardState::Area source = ActiveTarget::WholeOf(RenderTarget::Active());
    const int fromX = Math::RoundToInt(area.x), fromY = Math::RoundToInt(area.y);
    // The width is cut to what both sides have: 200 pixels from x = 700 of a target 800 wide give
    // 100. Negative starts aren't cut but end the call below.
    const int width = std::min({Math::RoundToInt(area.width), source.width - fromX, Width() - x});
    const int height =
        std::min({Math::RoundToInt(area.height), source.height - fromY, Height() - y});
    if (width < 1 || height < 1 || fromX < 0 || fromY < 0 || x < 0 || y < 0)
        return;
    std::byte* pixels = Write(0, "ReadPixels");
    if (!pixels)
        return;
    ActiveTarget::Bind();
    // Rows are laid out at the full width of the texture, so a narrower area lands in the right
    // columns. The setting belongs to the context and is put back for later reads.
    glPixelStorei(GL_PACK_ROW_LENGTH, Width());
    glReadPixels(fromX, fromY, width, height, info_->layout, info_->type,
                 pixels + y * info_->RowBytes(Width()) + x * info_->blockBytes);
    glPixelStorei(GL_PACK_ROW_LENGTH, 0);
}

ImageCodec::Image Texture2D::ToImage() const {
    ImageCodec::Image image{Width(), Height(), format_, levels_[0].pixels, {}};
    // Encoders get one of these two formats; anything else is converted to RGBA32 through
    // GetPixels. Resizing fills a level that has no pixels with zeros.
    if (format_ == TextureFormat::RGB24 || format_ == TextureFormat::RGBA32) {
        image.pixels.resize(info_->LevelBytes(Width(), Height()));
        return image;
    }
    image.format = TextureFormat::RGBA32;
    const std::vector<Color32> colors = GetPixels();
    image.pixels.resize(colors.size() * sizeof(Color32));
    std::memcpy(image.pixels.data(), colors.data(), image.pixels.size());
    return image;
}

std::string Texture2D::EncodePng() const {
    // Compressed pixels aren't unpacked, so such a texture gives an empty string.
    return info_->Compressed() ? std::string() : ImageCodec::EncodePng(ToImage());
}

std::string Texture2D::EncodeJpg(int quality) const {
    return info_->Compressed() ? std::string() : ImageCodec::EncodeJpg(ToImage(), quality);
}

// Lends the budget to Prepare for the length of one NativeHandle call and lowers it by what was
// sent. True means that nothing waits, or that there is no context to send to.
bool Texture2D::SendPart(int64_t& bytes) {
    sendable_ = &bytes;
    NativeHandle();
    sendable_ = nullptr;
    return !anythingWaiting_ || !Graphics::HasContext();
}

void Texture2D::MakeStorage(CardTexture& texture) {
    uint32_t name;
    glCreateTextures(GL_TEXTURE_2D, 1, &name);
    texture = CardTexture(name);
    glTextureStorage2D(name, LevelCount(), info_->internal, Width(), Height());
    if (info_->channels == 1) {
        // Shaders read a single channel as grey with equal alpha: 0.5 gives 0.5 four times instead
        // of 0.5, 0, 0, 1.
        const GLint value[] = {GL_RED, GL_RED, GL_RED, GL_RED};
        glTextureParameteriv(name, GL_TEXTURE_SWIZZLE_RGBA, value);
    }
    // A new context may hand out the same number again, which would otherwise look as if it
    // already had the settings.
    SampleAnew();
}

void Texture2D::Prepare(CardTexture& texture) {
    const bool sentBefore = !newStorage_;
    if (sentBefore && !texture) {  // To a context that has ended
        newStorage_ = anythingWaiting_ = true;
        // Everything up to the last used level is sent again from memory. Levels without pixels
        // have nothing to send.
        for (int i = 0; i <= lastLevel_; ++i)
            levels_[i].nextRow = levels_[i].pixels.empty() ? Level::NothingWaits : 0;
    }
    if (!anythingWaiting_)
        return;
    if (newStorage_)
        MakeStorage(texture);
    newStorage_ = false;
    int64_t all = std::numeric_limits<int64_t>::max();
    // Without a budget from SendPart, as in a draw, all rows go at once.
    int64_t& bytes = sendable_ ? *sendable_ : all;
    for (int i = 0; i < LevelCount(); ++i)
        Send(texture.Get(), i, bytes);
    // A budget may run out between levels or within one, so the rest stays waiting for the next
    // call.
    anythingWaiting_ = std::ranges::any_of(
        levels_, [](const Level& level) { return level.nextRow != Level::NothingWaits; });
}

void Texture2D::Send(uint32_t name, int i, int64_t& bytes) {
    Level& level = levels_[i];
    if (level.nextRow == Level::NothingWaits || bytes <= 0)
        return;
    const int width = LevelWidth(i), height = LevelHeight(i);
    const int block = info_->blockSize;
    const auto rowBytes = static_cast<int64_t>(info_->RowBytes(width));
    // Counts rows of blocks, rounded up: a height of 10 with blocks of 4 makes 3.
    const int allRows = (height + block - 1) / block;
    // At least one row goes, so a small budget still makes progress and may end below zero. With
    // rows of 1024 bytes and 10000 left, 9 rows go and 784 bytes remain for the next level.
    const int rows =
        static_cast<int>(std::clamp<int64_t>(bytes / rowBytes, 1, allRows - level.nextRow));
    const std::byte* data = level.pixels.data() + level.nextRow * rowBytes;
    const int y = level.nextRow * block;
    // The last row of blocks may reach past the picture: at height 10 it starts at 8 and covers 2
    // pixels, which OpenGL accepts at the edge.
    const int sentHeight = std::min(rows * block, height - y);
    if (info_->Compressed())
        glCompressedTextureSubImage2D(name, i, 0, y, width, sentHeight, info_->internal,
                                      static_cast<GLsizei>(rows * rowBytes), data);
    else
        glTextureSubImage2D(name, i, 0, y, width, sentHeight, info_->layout, info_->type, data);
    bytes -= rows * rowBytes;
    Graphics::FrameWork().uploaded += rows * rowBytes;
    level.nextRow = level.nextRow + rows == allRows ? Level::NothingWaits : level.nextRow + rows;
}

}  // namespace Engine
