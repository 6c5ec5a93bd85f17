/*
 * Looks up surface templates by short name in content written for the test, then reads the
 * captured log to see that a miss is reported on each request.
 */
#include "sky/render/bodies/SurfaceLoader.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/TemporaryContent.h"

namespace Corvane::Sky {

TEST(SurfaceLoader, FindsTemplatesByNameAndSaysEachTimeWhatIsMissing) {
    const TemporaryContent content{
        {"resources/Templates/Solar/Surface/HaloSurface.template.json", R"({"name": "Halo"})"},
        {"resources/Templates/Solar/Surface/SunSurface2.template.json", R"({"name": "Sun2"})"},
        {"resources/Templates/Solar/Surface/BumpCloudsSurface.template.json",
         R"({"name": "BumpCloud"})"}};
    const Engine::Runtime runtime;
    SurfaceLoader& loader = SurfaceLoader::Instance();
    // The file name is not simply the name plus a suffix: Sun2 is found in SunSurface2 and
    // BumpCloud in BumpCloudsSurface.
    for (const char* name : {"Halo", "Sun2", "BumpCloud"}) {
        const auto found = loader.GetSurfaceTemplate(name);
        ASSERT_TRUE(found) << name;
        EXPECT_EQ(found->Root().Name(), name);
        EXPECT_EQ(loader.GetSurfaceTemplate(name), found);
    }
    const Engine::Log::Capture log;
    // The name halo differs from an existing one only in case and must still miss.
    for (const char* name : {"Corona", "halo", "Corona"})
        EXPECT_FALSE(loader.GetSurfaceTemplate(name));
    EXPECT_EQ(log.Texts(Engine::LogLevel::Info),
              (std::vector<std::string>{"NULL is Corona", "NULL is halo", "NULL is Corona"}));
}

}  // namespace Corvane::Sky
