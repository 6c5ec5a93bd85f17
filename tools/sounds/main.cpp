/*
 * Renders clips as OGG files below a folder and writes sounds.json there, which maps each category
 * to the names of its clips. The catalogue comes first and is made from the whole list, so a run
 * for a few names leaves it complete. An exception ends the run with 1, while wrong usage or an
 * unknown name gives 2.
 */
#include <fmt/format.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>

#include "engine/core/Json.h"
#include "tools/sounds/Clips.h"
#include "tools/sounds/OggFile.h"

// sounds FOLDER [NAME…]: makes every sound of the program, or those of the given names, and the
// catalogue from which the player chooses.

namespace {

using namespace Sounds;
namespace fs = std::filesystem;

void WriteCatalogue(const fs::path& folder, const std::vector<Clip>& clips) {
    Json catalogue = Json::object();
    for (const Clip& clip : clips) {
        if (clip.inCatalogue)
            catalogue[clip.category].push_back(clip.name);
    }
    fs::create_directories(folder);
    std::ofstream file(folder / "sounds.json");
    file << catalogue.dump(4) << "\n";
    // Flushing brings buffered write errors to light here. A file that couldn't be opened ends
    // here too, because its stream has already failed.
    if (!file.flush())
        throw std::runtime_error(
            fmt::format("{}: can't be written", (folder / "sounds.json").string()));
}

void Write(const fs::path& folder, const Clip& clip) {
    const fs::path path = folder / clip.category / (clip.name + ".ogg");
    const Sound sound = clip.make();
    WriteOgg(path, sound, clip.quality);
    fmt::print("{:<32} {:7.2f} s {:7.1f} dB {:7.1f} dB {:8} bytes\n",
               clip.category + "/" + clip.name, static_cast<double>(sound.Length()) / SampleRate,
               PeakDecibels(sound), MeanDecibels(sound), fs::file_size(path));
    std::fflush(stdout);
}

}  // namespace

int main(int argc, char** argv) {
    if (argc < 2 || argv[1][0] == '-') {
        fmt::print(stderr, "usage: sounds FOLDER [NAME…]   (as in: \"Click 1\")\n");
        return 2;
    }
    const fs::path folder = argv[1];
    std::set<std::string> wanted(argv + 2, argv + argc);
    const bool all = wanted.empty();
    try {
        const std::vector<Clip> clips = AllClips();
        WriteCatalogue(folder, clips);
        // The widths match the rows of Write with their units: 7 digits and " s" make 9, 7 and "
        // dB" make 10, 8 and " bytes" make 14.
        fmt::print("{:<32} {:>9} {:>10} {:>10} {:>14}\n", "name", "length", "peak", "mean", "size");
        for (const Clip& clip : clips) {
            // erase answers 1 for a wanted name and takes it off the set, so what remains after
            // the loop are the names without a clip.
            if (all || wanted.erase(clip.name))
                Write(folder, clip);
        }
    } catch (const std::exception& error) {
        fmt::print(stderr, "sounds: {}\n", error.what());
        return 1;
    }
    for (const std::string& name : wanted)
        fmt::print(stderr, "sounds: no clip is called \"{}\"\n", name);
    return wanted.empty() ? 0 : 2;
}
