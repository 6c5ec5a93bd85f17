/*
 * Builds textures out of numbered pictures, one for each mip level, and checks that a set which
 * can't be used still yields a white texture and an error in the log.
 */
#include "sky/render/bodies/TextureProvider.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/TemporaryContent.h"

namespace Corvane::Sky {

// One grey per picture is enough to tell from a single pixel which picture filled a level, as PNG
// keeps the values exactly.
std::string Picture(int size, uint8_t grey) {
    Engine::Texture2D picture(size, size, Engine::TextureFormat::RGB24, false);
    picture.SetPixels(std::vector<Engine::Color32>(size * size, {grey, grey, grey, 255}));
    return picture.EncodePng();
}

TEST(TextureProvider, EachPictureFillsItsOwnLevel) {
    const TemporaryContent content{{"resources/A0.png", Picture(8, 10)},
                                   {"resources/A1.png", Picture(16, 20)},
                                   {"resources/A2.png", Picture(32, 30)},
                                   {"resources/B0.png", Picture(8, 10)},
                                   {"resources/B1.png", Picture(32, 30)}};
    const Engine::Runtime runtime;
    TextureProvider& provider = *TextureProvider::Instance();
    const auto texture = provider.GetMipMapedTexture("A");
    EXPECT_EQ(texture->Width(), 32);
    // The highest number is the largest picture and fills level 0: A2 gives 30, A1 gives 20 and A0
    // gives 10.
    for (int level = 0; level < 3; ++level)
        EXPECT_EQ(texture->GetPixels(level)[0].r, 30 - 10 * level);

    // Without a picture, or with sizes that don't fit, something can still be drawn.
    const Engine::Log::Capture log;
    // B jumps from 8 to 32 pixels, and C has no pictures.
    for (const char* broken : {"B", "C"}) {
        EXPECT_EQ(provider.GetMipMapedTexture(broken)->GetPixel(0, 0), Engine::Color::White);
        EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, std::string(broken) + ": expected"));
    }
}

}  // namespace Corvane::Sky
