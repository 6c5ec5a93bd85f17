// Makes the opened planets below content/data/Interiors out of content/catalog/interiors.tsv.

#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <filesystem>

#include "engine/assets/AssetBundle.h"
#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"
#include "tools/interiors/Halves.h"

namespace fs = std::filesystem;
using namespace Corvane;

namespace {

constexpr const char* Usage =
    "interiors build [BODY …]     models and pictures of all bodies, or of these\n"
    "interiors paint BODY FILE    only the picture, to look at\n";

constexpr int Quality = 82;

/// A bundle with one file, which has the bundle's name.
template <class Write>
size_t WriteBundle(const fs::path& bundle, const char* ending, const Write& write) {
    const fs::path folder = fs::temp_directory_path() / "interiors";
    fs::remove_all(folder);
    fs::create_directories(folder);
    write(folder / (bundle.stem().string() + ending));
    const std::string bytes = Engine::AssetBundle::Pack(folder);
    fs::remove_all(folder);
    Engine::Files::WriteAtomically(fs::absolute(bundle), bytes);
    return bytes.size();
}

size_t WriteMesh(const fs::path& bundle, const Engine::Mesh& mesh) {
    return WriteBundle(bundle, ".mesh", [&](const fs::path& file) {
        Engine::Files::WriteAtomically(file, Engine::MeshFile::Write(mesh));
    });
}

size_t Make(const Catalog::Interior& interior) {
    const fs::path out = "content/data/Interiors";
    const size_t meshes =
        WriteMesh(out / "Mesh" / (interior.tag + "0.bundle"), *Interiors::FixedHalf(interior)) +
        WriteMesh(out / "Mesh" / (interior.tag + "1.bundle"), *Interiors::TurningHalf(interior));
    const size_t picture =
        WriteBundle(out / "Textures" / (interior.tag + ".bundle"), ".webp",
                    [&](const fs::path& file) { Interiors::Paint(interior).Save(file, Quality); });
    fmt::print("{:10} {:4} kB of meshes, {:4} kB of picture\n", interior.tag, meshes / 1000,
               picture / 1000);
    return meshes + picture;
}

int Run(const std::vector<std::string>& words) {
    const std::string command = words.empty() ? "" : words[0];
    const bool paints = command == "paint" && words.size() == 3;
    if (command != "build" && !paints) {
        std::fputs(Usage, stderr);
        return 2;
    }
    size_t sum = 0;
    int found = 0;
    for (const Catalog::Interior& interior : Catalog::ReadInteriors("content/catalog")) {
        if (words.size() > 1 && std::ranges::find(words, interior.tag) == words.end())
            continue;
        ++found;
        if (paints)
            Interiors::Paint(interior).Save(words[2]);
        else
            sum += Make(interior);
    }
    if (!found)
        throw std::runtime_error("interiors.tsv has no such body");
    if (!paints)
        fmt::print("{} bodies, {} kB\n", found, sum / 1000);
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        fmt::print(stderr, "interiors: {}\n", error.what());
        return 1;
    }
}
