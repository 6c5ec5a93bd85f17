/*
 * Writes small nebula descriptions to a temporary file, reads them back as nebulae and checks two
 * things: the message that a wrong description gives, and the light in a painted picture. Each
 * reading goes through the fixture's one file, so a later description replaces the earlier one.
 * The shading test lights a nebula before it paints it and then compares two pixels.
 */
#include "tools/deepsky/Nebula.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "tests/support/TemporaryFolder.h"

namespace Corvane::DeepSky {

namespace {

class NebulaTest : public testing::Test {
protected:
    Nebula Read(const std::string& description) {
        Engine::Files::WriteAtomically(file_, description);
        return Nebula(file_);
    }

    TemporaryFolder folder_;
    // Made from folder_, which must therefore stand before it.
    std::filesystem::path file_ = folder_.Path() / "M0.json";
};

}  // namespace

TEST_F(NebulaTest, TellsWhereADescriptionIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"{\n \"gas\": [\n  {\"size\": [1, 1]}\n ]\n}",
         "M0.json:3: \"size\": expected 3 numbers, got"},
        {"{\"gas\": [{}, {}],\n \"stars\": [\n  {\"light\": \"much\"}]}",
         "M0.json:3: \"light\": expected a number, got \"much\""},
        {"{\n \"dust\": 7}", "M0.json:2: \"dust\": expected a list of objects, got 7"},
        {"{\n \"gas\": [\n", "M0.json: "}};
    // The last case breaks off in the middle of a list, so only the file's name is asked for, not
    // a line.
    for (const auto& [description, message] : cases) {
        try {
            Read(description);
            ADD_FAILURE() << description;
        } catch (const Engine::FormatError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(message));
        }
    }
}

// West is at the right, north above: a star in the west lights the western half of a ball. A wall
// before it leaves the east dark.
TEST_F(NebulaTest, DustShadesWhatLiesBehindIt) {
    const std::string gas =
        R"({"gas": [{"size": [0.6, 0.6, 0.6], "lit": 1, "colour": [1, 1, 1], "contrast": 0}],
            "stars": [{"at": [0.6, 0, 0], "light": 20}])";
    // The text in gas lacks its closing brace, so that a wall of dust can be added before it.
    // Columns 10 and 22 lie six pixels to either side of the middle of 32.
    const auto brightness = [&](const std::string& rest) {
        Nebula nebula = Read(gas + rest + "}");
        nebula.Light(32);
        const Maps::Picture picture = nebula.Paint(32).light;
        return std::pair(picture.At(10, 16).x, picture.At(22, 16).x);
    };
    const auto [east, west] = brightness("");
    EXPECT_GT(west, 2 * east);
    EXPECT_GT(east, 0);
    const auto [shaded, lit] = brightness(
        R"(, "dust": [{"size": [0.1, 0.7, 0.7], "soft": 0.1, "strength": 100, "contrast": 0}])");
    EXPECT_LT(shaded, 0.2f * east);
    EXPECT_NEAR(lit, west, 0.1f * west);
}

}  // namespace Corvane::DeepSky
