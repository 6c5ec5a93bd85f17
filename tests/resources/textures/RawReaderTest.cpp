#include "resources/textures/RawReader.h"

#include <gtest/gtest.h>

#include <cstring>
#include <map>
#include <sstream>

#include "engine/core/Errors.h"

using namespace EngineRawLoader;
using Engine::TextureFormat;

namespace {

std::string Words(size_t count, const std::map<size_t, uint32_t>& values) {
    std::string text(count * 4, '\0');
    for (const auto& [place, value] : values)
        std::memcpy(text.data() + place * 4, &value, 4);
    return text;
}

std::string Dds(uint32_t edge, const char* code, size_t dataBytes) {
    uint32_t fourCC;
    std::memcpy(&fourCC, code, 4);
    return Words(32, {{0, 0x20534444}, {1, 124}, {3, edge}, {4, edge}, {20, 4}, {21, fourCC}}) +
           std::string(dataBytes, 'x');
}

std::string Pvr(uint32_t edge, uint32_t type, uint32_t alphaMask, size_t dataBytes) {
    return Words(13, {{1, edge}, {2, edge}, {4, type}, {10, alphaMask}}) +
           std::string(dataBytes, 'x');
}

}  // namespace

TEST(RawReader, ReadsTheLevelThatFits) {
    struct Case {
        std::string file;
        int wanted, edge;
        size_t bytes;
        TextureFormat format;
    };
    const Case cases[] = {
        // 1024 and 512 are skipped.
        {Dds(1024, "DXT1", 524288 + 131072 + 32768), 256, 256, 32768, TextureFormat::DXT1},
        {Dds(1024, "DXT1", 524288 + 131072), 600, 512, 131072, TextureFormat::DXT1},
        {Dds(8, "DXT3", 64), 8, 8, 64, TextureFormat::DXT3},
        {Dds(4, "DXT5", 16), 4096, 4, 16, TextureFormat::DXT5},
        {Pvr(512, 54, 0, 131072), 512, 512, 131072, TextureFormat::ETC_RGB4},
        {Pvr(8, 25, 1, 32), 8, 8, 32, TextureFormat::PVRTC_RGBA4},
        {Pvr(8, 25, 0, 32), 8, 8, 32, TextureFormat::PVRTC_RGB4},
        {Pvr(8, 36, 0, 64), 8, 8, 64, TextureFormat::DXT5},
        {Pvr(2, 32, 0, 8), 128, 2, 8, TextureFormat::DXT1},  // a whole block all the same
        {Pvr(8, 18, 0, 256 + 64), 4, 4, 64, TextureFormat::RGBA32},
    };
    for (const Case& c : cases) {
        const bool isDds = c.file.starts_with("DDS");
        const std::unique_ptr<RawReader> reader =
            isDds ? std::unique_ptr<RawReader>(new DDSImage) : std::make_unique<PVRImage>();
        std::istringstream file(c.file);
        reader->Parse(file);
        reader->ReadDataLevel(file, c.wanted);
        EXPECT_EQ(reader->LevelWidth(), c.edge);
        EXPECT_EQ(reader->ImageData(), std::string(c.bytes, 'x'));
        EXPECT_EQ(reader->TexFormat(), c.format);
    }
}

TEST(RawReader, RefusesBrokenFiles) {
    const std::string files[] = {"",
                                 "DDS ",
                                 Dds(1024, "DXT1", 1000),
                                 Dds(0, "DXT1", 16),
                                 Dds(0xffffffff, "DXT5", 16),
                                 Dds(4, "ABCD", 16),
                                 Pvr(8, 99, 0, 512),
                                 Pvr(8, 18, 0, 255)};
    for (const std::string& text : files) {
        std::istringstream file(text);
        const std::unique_ptr<RawReader> reader = text.size() > 100 && text.starts_with("DDS")
                                                      ? std::unique_ptr<RawReader>(new DDSImage)
                                                      : std::make_unique<PVRImage>();
        EXPECT_THROW((reader->Parse(file), reader->ReadDataLevel(file, 1024)), Engine::FormatError)
            << text.size();
    }
}
