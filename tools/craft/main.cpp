// Makes the models of spacecraft and small bodies: see README.md.

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "tools/craft/Atlas.h"
#include "tools/craft/Bundles.h"
#include "tools/craft/Lands.h"
#include "tools/craft/ModelFile.h"
#include "tools/craft/Rocks.h"
#include "tools/craft/Studio.h"

using namespace Corvane::Craft;
namespace fs = std::filesystem;

namespace {

constexpr const char* Usage =
    "craft build [NAME…]          models, and their common map when no name is given\n"
    "craft sheet FILE.png [NAME…] what they look like; some are shown from four sides\n";
constexpr const char* Models = "content/models";
constexpr const char* Rocks = "content/models/rocks";
constexpr const char* Material = "Materials/Sky/Craft";
constexpr float PictureSize = 0.3f;  // Of a paint or foil on a craft of radius 1

using Names = std::vector<std::string>;

bool IsWanted(const std::string& name, const Names& wanted) {
    return wanted.empty() || std::any_of(wanted.begin(), wanted.end(), [&](const auto& word) {
               return name == word || name.ends_with("/" + word) || name.starts_with(word + "/");
           });
}

void Build(const Names& names) {
    if (names.empty())
        DrawAtlas("content/resources/Textures/Sky/Craft.png",
                  "content/resources/Textures/Sky/CraftRelief.png");
    ModelFiles files(Models);
    size_t all = 0;
    for (const Source& source : FindSources(Models)) {
        if (!IsWanted(source.name, names))
            continue;
        const auto mesh = files.Get(source.name).Finished().ToMesh(PictureSize);
        size_t size = 0;
        for (const std::string& bundle : source.bundles)
            size = WriteModel(bundle, *mesh, Material);
        all += size * source.bundles.size();
        fmt::print("{:40} {:6} triangles {:5} kB\n", source.name, mesh->Triangles().size() / 3,
                   size / 1024);
    }
    for (const auto& file : fs::directory_iterator(Rocks)) {
        const std::string name = file.path().stem();
        if (!IsWanted(name, names))
            continue;
        const size_t size = BuildRock(file);
        all += size;
        fmt::print("{:40} {:22} kB\n", name, size / 1024);
    }
    for (const std::string& name : LandNames()) {
        if (!IsWanted("Lands/" + name, names))
            continue;
        const size_t size = BuildLand(name);
        all += size;
        fmt::print("{:40} {:22} kB\n", "Lands/" + name, size / 1024);
    }
    fmt::print("{} kB\n", all / 1024);
}

void MakeSheet(const fs::path& out, const Names& names) {
    struct Shot {
        std::string bundle, caption;
        float aside, above;
    };
    std::vector<std::string> bundles;
    for (const Source& source : FindSources(Models))
        if (IsWanted(source.name, names))
            bundles.push_back(source.bundles.front());
    for (const char* group : {"Asteroids", "Comets", "Dwarfs", "Lands"})
        for (const auto& file : fs::directory_iterator(fs::path("content/data") / group / "Template")) {
            const std::string name = file.path().stem();
            const bool isFinest = name.ends_with("_04") || group == std::string("Lands");
            if (isFinest && IsWanted(name.substr(0, name.find("_0")), names))
                bundles.push_back(group + ("/Template/" + name));
        }
    const bool isDetailed = bundles.size() < 9;
    std::vector<Shot> shots;
    for (const std::string& bundle : bundles) {
        const std::string name = fs::path(bundle).filename();
        shots.push_back({bundle, name, 35, 25});
        if (isDetailed) {
            shots.push_back({bundle, name + ": front", 0, 0});
            shots.push_back({bundle, "side", 90, 0});
            shots.push_back({bundle, "above", 0, 89});
        }
    }
    const int columns = isDetailed ? 4 : 8, side = isDetailed ? 320 : 240;
    const int rows = (int(shots.size()) + columns - 1) / columns;
    Studio studio(side, false);
    const auto sheet = Engine::Make<Engine::Texture2D>(columns * side, std::max(1, rows) * side,
                                                       Engine::TextureFormat::RGB24, false);
    for (size_t i = 0; i < shots.size(); ++i) {
        const auto picture =
            studio.Take(shots[i].bundle, shots[i].aside, shots[i].above, shots[i].caption);
        const int left = int(i) % columns * side, bottom = (rows - 1 - int(i) / columns) * side;
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                sheet->SetPixel(left + x, bottom + y, picture->GetPixel(x, y));
    }
    Engine::Files::WriteAtomically(fs::absolute(out), sheet->EncodePng());
    fmt::print("written: {}\n", out.string());
}

void Run(const Names& words) {
    const std::string command = words.empty() ? "" : words[0];
    if (command == "build") {
        Build({words.begin() + 1, words.end()});
    } else if (command == "sheet" && words.size() > 1) {
        Engine::Options options;
        options.display = Engine::DisplayMode::Offscreen;
        options.size = {64, 64};
        options.offline = options.silent = true;
        options.frameTime = 0.02;
        Engine::Runtime runtime(options);
        runtime.Step();
        MakeSheet(words[1], {words.begin() + 2, words.end()});
    } else {
        throw Engine::ArgumentError(Usage);
    }
}

}  // namespace

int main(int count, char** arguments) {
    try {
        Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "craft: %s\n", error.what());
        return 1;
    }
}
