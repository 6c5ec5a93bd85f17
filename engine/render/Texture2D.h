#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Color32.h"
#include "engine/math/Rect.h"
#include "engine/render/Texture.h"
#include "engine/render/TextureFormat.h"
#include "engine/runtime/AsyncOperation.h"

namespace Engine {

namespace ImageCodec {
struct Image;
}

/// A picture whose pixels the program can read and write. `Apply` sends what was written to the
/// card; until then the card shows what it had. Level 0 is the full size, each next one half of it.
class Texture2D : public Texture {
public:
    /// `linear` is kept for callers: colours are never converted here.
    Texture2D(int width, int height, TextureFormat format, bool mips, bool linear = false);
    ~Texture2D() override;

    TextureFormat Format() const { return format_; }
    /// Whether a texture of this format can be filled and drawn here.
    static bool Supports(TextureFormat format);

    /// Full size, or 1 when it has no smaller levels.
    int LevelCount() const { return static_cast<int>(levels_.size()); }

    void SetPixel(int x, int y, const Color& color);
    /// Black outside the picture and for compressed formats, as for a level that nobody filled.
    Color GetPixel(int x, int y) const;
    /// A whole level, rows from the bottom. Another number of pixels than the level has gives an
    /// error line, and nothing changes.
    void SetPixels(std::span<const Color32> pixels, int level = 0);
    void SetPixels(std::span<const Color> pixels, int level = 0);
    std::vector<Color32> GetPixels(int level = 0) const;
    /// A whole level as it lies in memory; rows as they come, so files for it begin with the bottom
    /// row.
    void LoadRaw(std::string_view bytes, int level = 0);

    /// Sends what was written to the card. Without new levels, the smallest one that was written is
    /// the last that is used.
    void Apply(bool recomputeLevels = true);

    /// JPEG, PNG or WebP; the texture takes the picture's size and format. A broken picture gives
    /// an error line and false, and nothing changes.
    bool LoadImage(std::string_view file);
    /// The same, decoded on another thread.
    AsyncOperation<bool> LoadImageAsync(std::string file);
    /// Takes over a picture that was decoded elsewhere.
    void TakeImage(ImageCodec::Image image);

    /// Brings what was applied to the card, at most so many bytes, which it takes off the number.
    /// True once all is there.
    bool SendPart(int64_t& bytes);

    /// When all of it has come to the card, a part in each frame.
    void WhenReady(std::function<void()> action) override;

    /// Copies an area of the active render target to (x, y), rows from the bottom. Does nothing
    /// without a context.
    void ReadPixels(const Rect& area, int x, int y);

    /// Files with the top row first. Empty for compressed formats.
    std::string EncodePng() const;
    std::string EncodeJpg(int quality = 75) const;

protected:
    void Prepare(CardTexture& texture) override;
    int LastLevel() const override { return lastLevel_; }

private:
    struct Level {
        std::vector<std::byte> pixels;  // Empty until something is written
        bool written = false;           // Since the last Apply
        int nextRow = NothingWaits;     // The first one (of blocks) that the card lacks
        static constexpr int NothingWaits = -1;
    };

    void Reset(int width, int height, TextureFormat format);
    int LevelWidth(int level) const { return std::max(1, Width() >> level); }
    int LevelHeight(int level) const { return std::max(1, Height() >> level); }
    /// The level's pixels, made when they are missing. Null with an error line when the level
    /// doesn't exist or the format has no single pixels.
    std::byte* Write(int level, const char* operation);
    bool CheckCount(size_t count, int level, const char* operation) const;
    void ComputeLevels();
    void MakeStorage(CardTexture& texture);
    void Send(uint32_t name, int level, int64_t& bytes);
    ImageCodec::Image ToImage() const;

    TextureFormat format_;
    const TextureFormatInfo* info_;
    bool mips_;
    std::vector<Level> levels_;
    int lastLevel_ = 0;
    bool anythingWaiting_ = false;
    int64_t* sendable_ = nullptr;  // Bytes that may be sent now; null: all
    bool newStorage_ = true;  // The card's texture has another size or format, or there is none.
};

}  // namespace Engine
