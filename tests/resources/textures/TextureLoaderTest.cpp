#include "resources/textures/TextureLoader.h"

#include <gtest/gtest.h>

#include <optional>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane;
using Engine::Ref;
using Engine::Texture2D;

TEST(TextureLoader, LoadsPicturesAndSaysNoneForWhatIsNone) {
    const TemporaryFolder folder;
    Engine::Runtime runtime;
    Dispatcher::Instance()->Ensure();
    const Engine::Log::Capture log;
    Engine::Files::WriteAtomically(
        folder / "a+b.png", Texture2D(8, 2, Engine::TextureFormat::RGB24, false).EncodePng());
    Engine::Files::WriteAtomically(folder / "broken.png", "no picture");
    const std::pair<const char*, int> widths[] = {
        {"a+b.png", 8}, {"broken.png", 0}, {"missing.png", 0}};
    for (const auto& [name, width] : widths)
        for (const bool direct : {false, true}) {
            std::optional<int> result;
            const auto take = [&](const Ref<Texture2D>& texture) {
                EXPECT_FALSE(result) << "called twice";
                result = texture ? texture->Width() : 0;
            };
            const std::string path = folder / name;
            if (direct)
                TextureLoader::LoadTextureDirect("file://" + path, take);
            else
                TextureLoader::LoadTexture(path, take);
            ASSERT_TRUE(StepUntil([&] { return result.has_value(); }));
            EXPECT_EQ(result, width) << name;
        }
}

TEST(TextureLoader, PutsPicturesOfAllSizesIntoOneTexture) {
    const TemporaryFolder folder;
    Engine::Application::SetFolders({.content = folder / "content"});
    Engine::Runtime runtime;
    const Engine::Log::Capture log;
    const Engine::Color32 colours[] = {
        {255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}};  // 2, 4, 8 pixels a side
    for (int i = 0; i < 3; ++i) {
        Texture2D picture(2 << i, 2 << i, Engine::TextureFormat::RGBA32, false);
        picture.SetPixels(std::vector<Engine::Color32>(size_t{4} << 2 * i, colours[i]));
        Engine::Files::WriteAtomically(
            folder / ("content/resources/Dot" + std::to_string(i) + ".png"), picture.EncodePng());
    }
    const auto texture = TextureLoader::LoadMipMapedTexture("Dot");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Width(), 8);
    for (int level = 0; level < 3; ++level)
        EXPECT_EQ(texture->GetPixels(level)[0], colours[2 - level]) << "level: " << level;
    EXPECT_FALSE(TextureLoader::LoadMipMapedTexture("None"));
}
