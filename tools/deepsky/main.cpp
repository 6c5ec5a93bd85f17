// Makes what stands behind the stars: lines of constellations, galaxies and clusters.

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/assets/AssetBundle.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Runtime.h"
#include "tools/craft/Bundles.h"
#include "tools/deepsky/Clusters.h"
#include "tools/deepsky/Figures.h"
#include "tools/deepsky/Models.h"
#include "tools/deepsky/Nebula.h"
#include "tools/deepsky/Pictures.h"
#include "tools/deepsky/Slices.h"

using namespace Corvane;
namespace fs = std::filesystem;

namespace {

constexpr const char* Usage =
    "deepsky figures    lines of all constellations, out of the catalogue in content/data/\n"
    "deepsky models     galaxies and globular clusters of all kinds that the catalogue has\n"
    "deepsky clusters FOLDER\n"
    "                   open clusters out of their real stars; FOLDER holds the files tyc2.dat.00 "
    "and\n"
    "                   so on of Debian's source package tycho2 (apt-get source --download-only "
    "tycho2)\n"
    "deepsky nebula NAME [FILE]\n"
    "                   picture and slices of a nebula, out of content/catalog/nebulae/; with a "
    "file\n"
    "                   only a small picture, to look at\n"
    "deepsky check      lines that miss their stars, missing files, sizes of all files\n";

constexpr const char* Data = "content/data";
// PrintSizes counts what lies in these folders towards MostBytes.
constexpr const char* Folders[] = {"Constellations", "DSO", "DSOTomography"};
constexpr const char* Nebulae = "content/catalog/nebulae";
constexpr double LargestError = 0.01;  // degrees
constexpr double MostBytes = 9e6;

/// They turn into a cloud while people read about them; the catalogue names the same ones.
bool HasDepth(const std::string& nebula) {
    // MakeNebula writes slices for these and Check asks for them, both by this answer, so the two
    // stay in step.
    return nebula == "M1" || nebula == "M27" || nebula == "M42" || nebula == "M57";
}

int MakeFigures() {
    size_t bytes = 0, lines = 0;
    for (const DeepSky::Figure& figure : DeepSky::ReadFigures()) {
        const std::string mesh = Engine::MeshFile::Write(*DeepSky::MakeMesh(figure));
        // The mesh is named after the constellation's model and not after the file; FaultOf looks
        // it up by that same name.
        bytes += Craft::WriteBundle(figure.File(), {{figure.constellation->model + ".mesh", mesh}});
        lines += figure.lines.size();
    }
    fmt::print("{} lines, {} kB\n", lines, bytes / 1000);
    return 0;
}

int MakeModels() {
    size_t bytes = 0;
    for (const std::string& name : DeepSky::ModelNames()) {
        const DeepSky::CloudModel model = DeepSky::MakeModel(name);
        const size_t size = Craft::WriteBundle(
            "DSO/Mesh/" + name,
            {{name + ".mesh", Engine::MeshFile::Write(*DeepSky::ToMesh(name, model))}});
        fmt::print("{:12} {:5} clouds and stars, {:4} kB\n", name, model.Size(), size / 1000);
        bytes += size;
    }
    fmt::print("{} kB\n", bytes / 1000);
    return 0;
}

// Light has to come before Paint and Slice, because both draw with the volume that it fills.
// Reading and lighting together leave no way to forget it.
DeepSky::Nebula ReadNebula(const std::string& name, int cells) {
    DeepSky::Nebula nebula(fs::path(Nebulae) / (name + ".json"));
    nebula.Light(cells);
    return nebula;
}

// Makes all files of one nebula: the two pictures, and for one with depth also its slices and the
// grids that carry them.
int MakeNebula(const std::string& name) {
    const DeepSky::Nebula nebula = ReadNebula(name, DeepSky::Nebula::Cells);
    const DeepSky::Nebula::View view = nebula.Paint(DeepSky::PictureSide);
    // Only the light has no upper end and must be developed; what the dust hides goes into the
    // file as it is.
    size_t bytes = DeepSky::WritePicture(name, DeepSky::Nebula::Developed(view.light), view.hiding);
    // The grids are the same for all nebulae, so each run for one with depth writes them anew and
    // counts them in the sum.
    if (HasDepth(name))
        bytes += DeepSky::WriteSlices(name, nebula.Slice()) + DeepSky::WriteGrids();
    fmt::print("{:4} {:4} kB\n", name, bytes / 1000);
    return 0;
}

int PaintNebula(const std::string& name, const fs::path& file) {
    constexpr int Width = 384;  // quickly made, to look at
    // Half the cells on each side are an eighth of the volume, 64³ instead of 128³.
    const DeepSky::Nebula nebula = ReadNebula(name, DeepSky::Nebula::Cells / 2);
    DeepSky::Nebula::Developed(nebula.Paint(Width).light).Save(file);
    return 0;
}

/// What is wrong with a constellation's file; empty: nothing.
std::string FaultOf(const DeepSky::Figure& figure) {
    const fs::path file = fs::path(Data) / (figure.File() + ".bundle");
    if (!fs::exists(file))
        return "is missing";
    const auto bundle = Engine::Make<Engine::AssetBundle>(file);
    const auto mesh = bundle->LoadAsset<Engine::Mesh>(figure.constellation->model);
    if (!mesh)
        return "has no mesh";
    // The count is compared first, so that a mesh with lines too few or too many is reported as
    // such and not by a distance.
    const size_t ribbons = DeepSky::CountRibbons(*mesh);
    if (ribbons != figure.lines.size())
        return fmt::format("has {} lines, expected {}", ribbons, figure.lines.size());
    const double error = std::ranges::max(DeepSky::MeasureErrors(figure, *mesh));
    // The limit itself is already a fault: a line must be less than 0.01° off.
    return error < LargestError ? "" : fmt::format("has a line that is {:.3f}° off", error);
}

/// What is wrong with a file that holds one model or picture; empty: nothing.
template <class T>
std::string FaultOf(const std::string& name) {
    const fs::path file = fs::path(Data) / (name + ".bundle");
    if (!fs::exists(file))
        return "is missing";
    const auto bundle = Engine::Make<Engine::AssetBundle>(file);
    // The asset bears the last part of the name: for "DSO/Main/M42" the file is M42.bundle and its
    // stem "M42" is asked for. A bundle whose asset has another name or type gives nothing and is
    // reported.
    return bundle->LoadAsset<T>(file.stem().string()) ? "" : "holds something else";
}

// Prints files and kB, of 1000 bytes, for each folder and for all, and answers the sum in bytes. A
// folder that doesn't exist counts as empty, where the iterator alone would throw.
double PrintSizes() {
    double all = 0;
    for (const char* folder : Folders) {
        double size = 0;
        int files = 0;
        if (fs::exists(fs::path(Data) / folder))
            for (const auto& entry : fs::recursive_directory_iterator(fs::path(Data) / folder))
                if (entry.is_regular_file()) {
                    size += double(entry.file_size());
                    ++files;
                }
        fmt::print("{:16} {:4} files {:6.0f} kB\n", folder, files, size / 1000);
        all += size;
    }
    fmt::print("{:16} {:11} {:6.0f} kB of {:.0f}\n", "all", "", all / 1000, MostBytes / 1000);
    return all;
}

// Compares what the catalogues ask for with what lies in content/data/. A fault is printed and the
// search goes on, so that one run can list many; the answer is the exit code.
int Check() {
    bool isGood = true;
    // An empty fault means that the file is as it should be.
    const auto report = [&](const std::string& file, const std::string& fault) {
        if (fault.empty())
            return;
        fmt::print("{}/{}.bundle {}\n", Data, file, fault);
        isGood = false;
    };
    for (const DeepSky::Figure& figure : DeepSky::ReadFigures())
        report(figure.File(), FaultOf(figure));
    for (const std::string& model : DeepSky::ModelNames())
        report("DSO/Mesh/" + model, FaultOf<Engine::Mesh>("DSO/Mesh/" + model));
    // Clusters come from their list of names, nebulae from the files in the catalogue's folder, so
    // a new nebula is checked as soon as its file is there.
    std::vector<std::string> pictures = DeepSky::ClusterNames();
    for (const auto& nebula : fs::directory_iterator(Nebulae))
        pictures.push_back(nebula.path().stem());
    for (const std::string& name : pictures) {
        std::vector<std::string> parts{"DSO/Main/", "DSO/Alpha/"};
        // Without depth a nebula needs two files, with it three.
        if (HasDepth(name))
            parts.push_back("DSOTomography/Main/");
        for (const std::string& part : parts)
            report(part + name, FaultOf<Engine::Texture2D>(part + name));
    }
    // Shared by all nebulae with depth, so they are looked for once and not for each name.
    for (const char* grid : {"DSOTomography/Mesh/Grid", "DSOTomography/Mesh/GridFull"})
        report(grid, FaultOf<Engine::Mesh>(grid));
    // PrintSizes stands before the && so that it runs, and prints its table, even when a file is
    // at fault. Exactly MostBytes is still allowed.
    return PrintSizes() <= MostBytes && isGood ? 0 : 1;
}

// Answers the exit code: 0 when done, 1 when Check finds fault, 2 for words that fit no command.
// The number of words must match too, so that a forgotten or extra one shows the usage instead of
// being ignored.
int Run(const std::vector<std::string>& words) {
    const std::string command = words.empty() ? "" : words.front();
    if (command == "figures" && words.size() == 1)
        return MakeFigures();
    if (command == "models" && words.size() == 1)
        return MakeModels();
    if (command == "clusters" && words.size() == 2) {
        fmt::print("{} kB\n", DeepSky::DrawClusters(words[1]) / 1000);
        return 0;
    }
    if (command == "nebula" && words.size() == 2)
        return MakeNebula(words[1]);
    // The third word is the picture to write; nothing below content/data/ changes.
    if (command == "nebula" && words.size() == 3)
        return PaintNebula(words[1], words[2]);
    if (command == "check" && words.size() == 1)
        return Check();
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    Engine::Options options;
    options.offline = options.silent = true;
    try {
        // Made before Run and destroyed after it, so it outlives the meshes and bundles used
        // there. Inside the try, an error at its start is reported like one of a command.
        const Engine::Runtime runtime(options);
        // The first argument is the program's own name and is left out.
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "deepsky: %s\n", error.what());
        return 1;
    }
}
