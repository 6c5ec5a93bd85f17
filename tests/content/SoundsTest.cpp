/*
 * Decodes the sound files named in the catalogue and measures their samples: each clip must be
 * audible but quiet, and music must run from its end into its start without a click. Catalogue
 * gives the names by category, which is also the folder, and Read turns a file into interleaved
 * samples.
 */
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <set>

#include "engine/core/Json.h"

namespace {

namespace fs = std::filesystem;

const fs::path Folder = "content/resources/Sounds";

struct Recording {
    int Channels = 0;
    std::vector<float> Samples;
};

// A file that can't be opened gives no channels and no samples. Its peak is then 0, so the lower
// bound on loudness also catches absent files.
Recording Read(const fs::path& path) {
    SF_INFO info{};
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
    if (!file)
        return {};
    Recording recording{info.channels, std::vector<float>(info.frames * info.channels)};
    // The decoder may deliver fewer samples than the header promises; the rest is cut off.
    recording.Samples.resize(
        sf_read_float(file, recording.Samples.data(), recording.Samples.size()));
    sf_close(file);
    return recording;
}

float Peak(const Recording& recording) {
    float peak = 0;
    for (const float sample : recording.Samples)
        peak = std::max(peak, std::abs(sample));
    return peak;
}

Json Catalogue() {
    return Json::parse(std::ifstream(Folder / "sounds.json"));
}

}  // namespace

TEST(Sounds, EveryClipOfTheCatalogueIsThereAndQuiet) {
    const Json catalogue = Catalogue();
    std::set<std::string> categories;
    for (const auto& [category, names] : catalogue.items()) {
        categories.insert(category);
        EXPECT_FALSE(names.empty()) << category;
        for (const std::string name : names) {
            const Recording recording = Read(Folder / category / (name + ".ogg"));
            const float peak = Peak(recording);
            EXPECT_GT(peak, 0.05f) << name;
            EXPECT_LT(peak, 0.25f) << name;
        }
    }
    const std::set<std::string> expected{"Background", "Buttons", "Constellations",
                                         "DSO",        "ISS",     "Planets",
                                         "Satellites", "Stars",   "Tiangong"};
    EXPECT_EQ(categories, expected);
}

TEST(Sounds, MusicLoopsWithoutASeam) {
    const Json catalogue = Catalogue();
    for (const std::string name : catalogue["Background"]) {
        const Recording music = Read(Folder / "Background" / (name + ".ogg"));
        // The steps of two below rely on stereo. An unreadable file has 0 channels and stops here,
        // before the size less 2 could wrap around.
        ASSERT_EQ(music.Channels, 2) << name;
        const auto& samples = music.Samples;
        for (size_t side = 0; side < 2; ++side) {
            float largest = 0;
            for (size_t n = side + 2; n < samples.size(); n += 2)
                largest = std::max(largest, std::abs(samples[n] - samples[n - 2]));
            // The jump from the last frame to the first, in each channel, may be no larger than
            // the largest step between neighbours within the piece.
            EXPECT_LE(std::abs(samples[side] - samples[samples.size() - 2 + side]), largest)
                << name;
        }
    }
}
