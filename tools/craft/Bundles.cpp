#include "tools/craft/Bundles.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <sstream>

#include "engine/assets/AssetBundle.h"
#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"

namespace Corvane::Craft {

namespace fs = std::filesystem;

namespace {

/// The numbers of a line "for 25867 25989 …".
std::vector<std::string> SatellitesOf(const fs::path& description) {
    std::ifstream stream(description);
    std::vector<std::string> numbers;
    for (std::string line; std::getline(stream, line);) {
        std::istringstream words(line);
        std::string word;
        words >> word;
        if (word == "for")
            while (words >> word)
                numbers.push_back(word);
    }
    return numbers;
}

}  // namespace

std::vector<Source> FindSources(const fs::path& models) {
    std::vector<Source> sources;
    for (const char* folder : {"Missions", "Satellites"}) {
        if (!fs::exists(models / folder))
            continue;
        for (const auto& file : fs::directory_iterator(models / folder)) {
            if (file.path().extension() != ".txt")
                continue;
            const std::string name = file.path().stem();
            Source source{folder + ("/" + name), {}};
            for (const std::string& number : SatellitesOf(file))
                source.bundles.push_back("Satellites/Template/" + number + "_00");
            if (source.bundles.empty())
                source.bundles.push_back(fmt::format("{}/Template/{}", folder, name));
            sources.push_back(std::move(source));
        }
    }
    std::sort(sources.begin(), sources.end(),
              [](const Source& a, const Source& b) { return a.name < b.name; });
    return sources;
}

std::string PictureFile(const Maps::Picture& picture, const char* ending, int quality) {
    const fs::path file = fs::temp_directory_path() / fmt::format("craft-{}{}", getpid(), ending);
    picture.Save(file, quality);
    std::string bytes = Engine::Files::Read(file);
    fs::remove(file);
    return bytes;
}

namespace {

fs::path BundleFile(const std::string& name) {
    return fs::absolute("content/data") / (name + ".bundle");
}

}  // namespace

size_t WriteBundle(const std::string& name, const std::vector<Entry>& entries) {
    const fs::path folder = fs::temp_directory_path() / fmt::format("craft-{}", getpid());
    fs::remove_all(folder);
    for (const Entry& entry : entries)
        Engine::Files::WriteAtomically(folder / entry.name, entry.bytes);
    const std::string bundle = Engine::AssetBundle::Pack(folder);
    fs::remove_all(folder);
    Engine::Files::WriteAtomically(BundleFile(name), bundle);
    return bundle.size();
}

void RemoveBundle(const std::string& name) {
    fs::remove(BundleFile(name));
}

size_t WriteModel(const std::string& name, const Engine::Mesh& mesh, const std::string& material,
                  std::vector<Entry> others) {
    const std::string asset = fs::path(name).filename();
    others.push_back({"Model.mesh", Engine::MeshFile::Write(mesh)});
    others.push_back({asset + ".template.json", fmt::format(R"({{ "name": "{}", "components": [
  {{ "class": "MeshFilter", "mesh": "./Model" }},
  {{ "class": "MeshRenderer", "materials": ["{}"] }} ] }}
)",
                                                            asset, material)});
    return WriteBundle(name, others);
}

}  // namespace Corvane::Craft
