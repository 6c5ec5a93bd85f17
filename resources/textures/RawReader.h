#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <string>

#include "engine/render/TextureFormat.h"

/// Reads one level out of a raw texture file. Levels follow one another from the full size down;
/// those that are larger than wanted are skipped by seeking.
namespace EngineRawLoader {

class RawReader {
public:
    virtual ~RawReader() = default;

    /// Reads the header. It and `ReadDataLevel` throw a FormatError that names the fault.
    virtual void Parse(std::istream& file) = 0;
    /// Reads the largest level that isn't wider than `size`, or the full one.
    void ReadDataLevel(std::istream& file, int size);

    Engine::TextureFormat TexFormat() const { return format_; }
    const std::string& ImageData() const { return imageData_; }
    /// Of the level that was read.
    int LevelWidth() const { return levelWidth_; }
    int LevelHeight() const { return levelHeight_; }
    /// Of the whole picture.
    int Width() const { return width_; }

protected:
    void SetPicture(Engine::TextureFormat format, uint32_t width, uint32_t height);

private:
    Engine::TextureFormat format_ = Engine::TextureFormat::None;
    int width_ = 0;
    int height_ = 0;
    int levelWidth_ = 0;
    int levelHeight_ = 0;
    std::string imageData_;
};

/// ".dds" with DXT1, DXT3 or DXT5.
class DDSImage : public RawReader {
public:
    void Parse(std::istream& file) override;
};

/// ".pvr" with a header of version 2.
class PVRImage : public RawReader {
public:
    void Parse(std::istream& file) override;
};

}  // namespace EngineRawLoader
