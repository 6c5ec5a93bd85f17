// Makes the models of spacecraft and small bodies: see README.md.

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <functional>
#include <map>
#include <numeric>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "tools/craft/Atlas.h"
#include "tools/craft/Bundles.h"
#include "tools/craft/Lands.h"
#include "tools/craft/Loose.h"
#include "tools/craft/ModelFile.h"
#include "tools/craft/Rocks.h"
#include "tools/craft/Shadow.h"
#include "tools/craft/Studio.h"

using namespace Corvane::Craft;
namespace fs = std::filesystem;

namespace {

constexpr const char* Usage =
    "craft build [NAME…]          models, and their common map when no name is given\n"
    "craft check [NAME…]          parts that touch nothing of the rest\n"
    "craft sheet FILE.png [NAME…] what they look like; some are shown from four sides\n"
    "craft icons                  pictures of all spacecraft and small bodies for the search\n";
// Paths are relative, so the program has to be started in the folder that holds `content`.
constexpr const char* Models = "content/models";
constexpr const char* Rocks = "content/models/rocks";
constexpr const char* Material = "Materials/Sky/Craft";
constexpr const char* Shadows = "content/resources/Textures/Sky/Shadows";
constexpr float PictureSize = 0.3f;  // Of a paint or foil on a craft of radius 1

using Names = std::vector<std::string>;

/// Models that were named on the command line: all when there are no names.
class Choice {
public:
    explicit Choice(const Names& names)
        : isAll_(names.empty()), names_(names), unknown_(names.begin(), names.end()) {}

    // Whole parts of the path have to agree: "Lands/Moon" is chosen by "Lands/Moon", "Moon" or
    // "Lands", but not by "oon". Each name that fits is also struck off the unknown ones, so this
    // must be called for a model even if the answer seems clear.
    bool Has(const std::string& model) {
        bool has = isAll_;
        for (const std::string& name : names_)
            if (model == name || model.ends_with("/" + name) || model.starts_with(name + "/")) {
                has = true;
                unknown_.erase(name);
            }
        return has;
    }
    /// After all models were asked for.
    void ExpectNoUnknown() const {
        // Names only the first one, in alphabetical order.
        if (!unknown_.empty())
            throw Engine::ArgumentError("no model has the name " + *unknown_.begin());
    }

private:
    bool isAll_;
    Names names_;
    std::set<std::string> unknown_;
};

/// Models with moving parts: a folder with a template, what it refers to, and a description for
/// each mesh in its final size.
size_t BuildAssembly(const std::string& name, ModelFiles& files) {
    // The descriptions' solids are used as they are, without Finished(), and "Part.txt" becomes
    // the entry "Part.mesh". Every other file goes in byte by byte under its own name.
    std::vector<Entry> entries;
    for (const auto& file : fs::directory_iterator(fs::path(Models) / name)) {
        const std::string stem = file.path().stem();
        if (file.path().extension() == ".txt")
            entries.push_back(
                {stem + ".mesh",
                 Engine::MeshFile::Write(*files.Get(name + "/" + stem).solid.ToMesh(PictureSize))});
        else
            entries.push_back({file.path().filename(), Engine::Files::Read(file)});
    }
    return WriteBundle(name + "/Template/" + name, entries);
}

size_t BuildCraft(const Source& source, ModelFiles& files) {
    const Model& model = files.Get(source.name);
    const Solid finished = model.Finished();
    const auto mesh = finished.ToMesh(PictureSize);
    // All bundles of a source get the same mesh. The shadow isn't counted in the size.
    size_t size = 0;
    for (const std::string& bundle : source.bundles)
        size += WriteModel(bundle, *mesh, Material);
    // Only models with a ground cast a shadow. It is made from the finished solid, whose size and
    // turn it has to match.
    if (model.ground)
        ShadowOf(finished).Save(fs::path(Shadows) /
                                (fs::path(source.name).filename().string() + ".png"));
    return size;
}

void Build(const Names& names) {
    Choice choice(names);
    size_t all = 0;
    // Runs `make` only for chosen models, and adds up what they wrote.
    const auto build = [&](const std::string& name, const std::function<size_t()>& make) {
        if (!choice.Has(name))
            return;
        const size_t size = make();
        all += size;
        fmt::print("{:40} {:5} kB\n", name, size / 1024);
    };
    if (names.empty())
        DrawAtlas("content/resources/Textures/Sky/Craft.png",
                  "content/resources/Textures/Sky/CraftRelief.png");
    // Shared by all models of this run.
    ModelFiles files(Models);
    for (const Source& source : FindSources(Models))
        build(source.name, [&] { return BuildCraft(source, files); });
    build("Santa", [&] { return BuildAssembly("Santa", files); });
    for (const auto& file : fs::directory_iterator(Rocks))
        build(file.path().stem(), [&] { return BuildRock(file); });
    for (const std::string& name : LandNames())
        build("Lands/" + name, [&] { return BuildLand(name); });
    // Only now has every model been asked for. A misspelt name is therefore reported after the
    // others have been built.
    choice.ExpectNoUnknown();
    fmt::print("{:40} {:5} kB\n", "together", all / 1024);
}

/// Names what floats, in the units of its description; false: there is something.
bool Check(const Names& names) {
    constexpr float Gap = 0.004f;  // Of a craft of radius 1: less isn't seen
    Choice choice(names);
    ModelFiles files(Models);
    bool isWhole = true;
    for (const Source& source : FindSources(Models)) {
        if (!choice.Has(source.name))
            continue;
        const Model& model = files.Get(source.name);
        // Measured before the ground is added, which would make the craft seem larger. The gap
        // grows with it: a craft of radius 5 in its description may have gaps of 0.02.
        const float radius = model.solid.Surrounding().radius, wide = 4 * radius;
        // A copy, as the ground must not end up in the model. The ground is a box without height,
        // twice the radius wide to each side; what stands on it counts as joined to the craft.
        Solid solid = model.solid;
        if (model.ground)  // Flags and rovers stand beside their craft.
            solid.Add(Box({wide, 0, wide}, {wide, wide}, {}),
                      {{1, 1, 1}, {}, Vector3::Up * *model.ground});
        for (const auto& [triangles, centre] : FindLoosePieces(solid, Gap * radius)) {
            fmt::print("{}: {} triangles around {:.2f},{:.2f},{:.2f} touch nothing of the rest\n",
                       source.name, triangles, centre.x, centre.y, centre.z);
            isWhole = false;
        }
    }
    choice.ExpectNoUnknown();
    return isWhole;
}

/// Degrees from +z to where a finished model looks: landed ones are turned.
float FrontOf(const std::string& bundle) {
    // Reads all sources at the first call and keeps the angles for the rest of the run. Bundles
    // that no source names, such as those of rocks and lands, look to +z.
    static const std::map<std::string, float> fronts = [] {
        ModelFiles files(Models);
        std::map<std::string, float> angles;
        for (const Source& source : FindSources(Models))
            for (const std::string& name : source.bundles)
                angles[name] = files.Get(source.name).turn.EulerAngles().y;
        return angles;
    }();
    const auto found = fronts.find(bundle);
    return found == fronts.end() ? 0 : found->second;
}

struct Shot {
    std::string bundle, caption;
    float aside, above;  // degrees from the front and upwards
};

/// One of each model, in its finest version.
std::vector<Shot> FindShots(const Names& names) {
    Choice choice(names);
    std::vector<Shot> shots;
    const auto add = [&](const std::string& bundle, const std::string& caption) {
        // A little from the side and from above, counted from the model's own front.
        shots.push_back({bundle, caption, FrontOf(bundle) + 35, 25});
    };
    for (const Source& source : FindSources(Models))
        if (choice.Has(source.name))
            add(source.bundles.front(), fs::path(source.name).filename());
    if (choice.Has("Santa"))
        add("Santa/Template/Santa", "Santa");
    // These are found by their finished bundles, not by their descriptions, so the folders must
    // exist: directory_iterator throws if one is missing.
    for (const char* group : {"Asteroids", "Comets", "Dwarfs", "Lands"}) {
        // A set, because directory_iterator promises no order and the sheet should stay the same.
        std::set<std::string> files;
        for (const auto& file :
             fs::directory_iterator(fs::path("content/data") / group / "Template"))
            files.insert(file.path().stem());
        for (const std::string& file : files) {
            const bool isLand = group == std::string("Lands");
            // Small bodies end in a number, as in "Name_02", of which only "_02" is shown and the
            // caption drops the ending. Lands have one bundle each and keep their whole name.
            const std::string name = isLand ? file : file.substr(0, file.rfind('_'));
            if ((isLand || file.ends_with("_02")) && choice.Has((isLand ? "Lands/" : "") + name))
                add(group + ("/Template/" + file), name);
        }
    }
    choice.ExpectNoUnknown();
    return shots;
}

/// The same models from four sides.
std::vector<Shot> FromAllSides(const std::vector<Shot>& shots) {
    std::vector<Shot> all;
    for (const Shot& shot : shots) {
        // `aside` counts from +z, so a landed model's own turn has to be added to each view.
        const float front = FrontOf(shot.bundle);
        all.push_back(shot);
        all.push_back({shot.bundle, "front", front, 0});
        all.push_back({shot.bundle, "side", front + 90, 0});
        all.push_back({shot.bundle, "above", front, 89});
    }
    return all;
}

void MakeSheet(const fs::path& out, const Names& names) {
    constexpr size_t MostInDetail = 8;
    std::vector<Shot> shots = FindShots(names);
    // Up to eight models get four views each, and with four columns every model fills one row.
    // More than eight get one smaller picture each.
    const bool isDetailed = shots.size() <= MostInDetail;
    if (isDetailed)
        shots = FromAllSides(shots);
    const int columns = isDetailed ? 4 : 8, side = isDetailed ? 320 : 240;
    // Rounded up: 9 pictures in 8 columns need 2 rows.
    const int rows = (int(shots.size()) + columns - 1) / columns;
    Studio studio(side, false);
    const auto sheet = Engine::Make<Engine::Texture2D>(columns * side, rows * side,
                                                       Engine::TextureFormat::RGB24, false);
    for (size_t i = 0; i < shots.size(); ++i) {
        const auto& [bundle, caption, aside, above] = shots[i];
        const auto picture = studio.Take(bundle, aside, above, caption);
        // Rows of a texture count from below, so the first picture goes to the highest row.
        const int left = int(i) % columns * side, bottom = (rows - 1 - int(i) / columns) * side;
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                sheet->SetPixel(left + x, bottom + y, picture->GetPixel(x, y));
    }
    Engine::Files::WriteAtomically(fs::absolute(out), sheet->EncodePng());
    fmt::print("written: {}\n", out.string());
}

struct Span {
    double middle, length;
};

/// Where all but a few hundredths of the weights lie.
Span MostOf(const std::vector<double>& weights) {
    constexpr double Outside = 0.025;  // on each side
    // What may be cut off at each end. For a hundred weights of 1 it is 2.5: the third weight
    // would exceed that, so two go on each side and 96 remain around a middle of 50.
    const double most = std::accumulate(weights.begin(), weights.end(), 0.0) * Outside;
    size_t from = 0, to = weights.size();
    // Stops before the end, since the sum passes a fortieth of the whole long before. If all
    // weights are 0 nothing is cut, and the span is the full width.
    for (double cut = weights[from]; cut < most; cut += weights[from])
        ++from;
    for (double cut = weights[to - 1]; cut < most; cut += weights[to - 1])
        --to;
    return {double(from + to) / 2, double(to - from)};
}

/// A small picture of the part that matters: masts and wings may reach far out, and would leave
/// little to see of the craft itself.
Engine::Ref<Engine::Texture2D> CutOut(const Engine::Texture2D& large, int side) {
    // The picture has to be square: its width serves as its height, too.
    const int from = large.Width();
    const std::vector<Engine::Color32> pixels = large.GetPixels();
    std::vector<double> columns(from), rows(from);
    // Alpha alone decides what matters, so a dark craft weighs as much as a bright one. The
    // picture needs a transparent background for this.
    for (int i = 0; i < from * from; ++i) {
        columns[i % from] += pixels[i].a;
        rows[i / from] += pixels[i].a;
    }
    const Span x = MostOf(columns), y = MostOf(rows);
    constexpr double Margin = 1.15, Nearest = 0.4;
    // One length for both directions keeps the proportions. From 512 pixels, a craft 100 long
    // would give 115 and is widened to 0.4 * 512 = 205, so tiny ones aren't blown up; one 480 long
    // would give 552 and stops at 512.
    const double seen =
        std::clamp(std::max(x.length, y.length) * Margin, Nearest * from, 1.0 * from);
    constexpr int Samples = 4;
    std::vector<Engine::Color32> small;
    for (int i = 0; i < side * side; ++i) {
        double sums[4] = {};  // red, green, blue, alpha
        for (int s = 0; s < Samples * Samples; ++s) {
            // Maps a sample to a pixel of the large picture. It needs floor: a cast would turn
            // -0.3 into 0 and so repeat the border instead of leaving the picture.
            const auto place = [&](int pixel, int sample, double middle) {
                const double share = (pixel + (sample + 0.5) / Samples) / side;
                return int(std::floor(middle + (share - 0.5) * seen));
            };
            const int px = place(i % side, s % Samples, x.middle);
            const int py = place(i / side, s / Samples, y.middle);
            // The cut may hang over the border if the craft lies off the middle. Such samples add
            // nothing but still count in the division by 16, and so act as clear ones.
            if (px < 0 || py < 0 || px >= from || py >= from)
                continue;
            const Engine::Color32& pixel = pixels[size_t(py) * from + px];
            for (const auto& [sum, value] :
                 {std::pair(&sums[0], pixel.r), {&sums[1], pixel.g}, {&sums[2], pixel.b}})
                *sum += value * pixel.a;
            sums[3] += pixel.a;
        }
        // Lit as in space, dark wings would be lost on a dark row.
        const auto lit = [&](double sum) {
            // An exponent below 1 lifts dark tones most: a mean of 64 becomes 96, while 0 and 255
            // stay. The sum is divided by alpha first, so soft edges don't turn dark.
            constexpr double Gamma = 0.7;
            return uint8_t(255 * std::pow(sum / std::max(sums[3], 1.0) / 255, Gamma));
        };
        small.push_back(
            {lit(sums[0]), lit(sums[1]), lit(sums[2]), uint8_t(sums[3] / (Samples * Samples))});
    }
    auto picture =
        Engine::Make<Engine::Texture2D>(side, side, Engine::TextureFormat::RGBA32, false);
    picture->SetPixels(small);
    return picture;
}

/// Few colours make small files.
void WriteIcon(Engine::Texture2D& picture, const std::string& name) {
    // Changes the picture that was passed in, too.
    std::vector<Engine::Color32> pixels = picture.GetPixels();
    for (Engine::Color32& pixel : pixels) {
        // To the nearest multiple of 8, with 255 in place of 256: 250 becomes 248, and 252 becomes
        // 255. Full alpha thus stays full.
        const auto rounded = [](int value) { return uint8_t(std::min(255, (value + 4) / 8 * 8)); };
        // Almost clear pixels all become the same clear black, so no stray colours remain in them.
        pixel = pixel.a < 12 ? Engine::Color32{0, 0, 0, 0}
                             : Engine::Color32{rounded(pixel.r), rounded(pixel.g), rounded(pixel.b),
                                               rounded(pixel.a)};
    }
    picture.SetPixels(pixels);
    const fs::path folder = fs::absolute("content/resources/Textures/Interface/Search");
    Engine::Files::WriteAtomically(folder / (name + ".png"), picture.EncodePng());
}

/// Icons by the bundle that they show. Spacecraft are looked up by name and by model.
std::multimap<std::string, std::string> FindIcons() {
    // Missions may share a model, and with it an icon; the set keeps each pair once.
    std::set<std::pair<std::string, std::string>> icons;
    const auto add = [&](const std::string& bundle, const std::string& icon) {
        // A model without a finished bundle gets no icon, without any message.
        if (fs::exists("content/data/" + bundle + ".bundle"))
            icons.emplace(bundle, icon);
    };
    std::ifstream stream("content/data/MissionData.json");
    const Json catalogue = Json::parse(stream);
    for (const Json& mission : catalogue.at("missions")) {
        // Satellites are known by their number alone, and their bundles carry the ending "_00".
        if (mission.at("Type") == "Satellite") {
            const std::string number = std::to_string(mission.at("NORAD ID").get<int>());
            add("Satellites/Template/" + number + "_00", "Satellites/" + number);
            continue;
        }
        const std::string model = mission.at("ModelTag"), name = mission.at("Name");
        const std::string group = model == "Santa" ? "Santa" : "Missions";
        // Two icons from one bundle, one under the model's name and one under the mission's. The
        // group sets the bundle's folder; the mission's icon goes to "Missions" in either case.
        add(group + "/Template/" + model, group + "/" + model);
        add(group + "/Template/" + model, "Missions/" + name);
    }
    for (const auto& file : fs::directory_iterator(Rocks)) {
        const std::string name = file.path().stem();
        add("Asteroids/Template/" + name + "_02", "Asteroids/" + name);
    }
    return {icons.begin(), icons.end()};
}

void MakeIcons() {
    const auto icons = FindIcons();
    Studio studio(512, true);
    // The map is sorted by bundle, so all icons of one bundle follow each other. Each bundle is
    // rendered once, and the inner loop moves on to the next.
    for (auto icon = icons.begin(); icon != icons.end();) {
        const std::string& bundle = icon->first;
        const auto large = studio.Take(bundle, FrontOf(bundle) + 35, 25);
        // Both sizes are cut from the same large picture, so they show the same part. "@2x" marks
        // the one with twice the side.
        const auto small = CutOut(*large, 64), sharp = CutOut(*large, 128);
        for (const auto last = icons.upper_bound(bundle); icon != last; ++icon) {
            WriteIcon(*small, icon->second);
            WriteIcon(*sharp, icon->second + "@2x");
        }
    }
    fmt::print("{} icons\n", icons.size());
}

int Run(const Names& words) {
    const std::string command = words.empty() ? "" : words[0];
    // Comes first, so that --help works with any command or none, and in any folder.
    if (std::ranges::count(words, "--help")) {
        std::fputs(Usage, stdout);
        return 0;
    }
    // `sheet` needs a file to write to; without one it ends with the usage and 2, like an unknown
    // command.
    const bool draws = (command == "sheet" && words.size() > 1) || command == "icons";
    if (!draws && command != "build" && command != "check") {
        std::fputs(Usage, stderr);
        return 2;
    }
    if (!fs::exists(Models))
        throw Engine::ArgumentError(fmt::format("there is no folder {} here", Models));
    if (command == "build") {
        Build({words.begin() + 1, words.end()});
        return 0;
    }
    // Loose parts give 1, as an error does, so a script can rely on 0 for a craft that holds
    // together.
    if (command == "check")
        return Check({words.begin() + 1, words.end()}) ? 0 : 1;
    // Only drawing needs the engine; `build` and `check` have returned before it starts. It has to
    // run before a Studio is made and until the last picture is taken, so it lives to the end of
    // this function.
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    options.size = {64, 64};
    options.offline = options.silent = true;
    options.frameTime = 0.02;
    Engine::Runtime runtime(options);
    runtime.Step();
    if (command == "icons")
        MakeIcons();
    else
        MakeSheet(words[1], {words.begin() + 2, words.end()});
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        // The first argument is the program's own name.
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        // Every error that reaches this place ends in one line and the code 1.
        std::fprintf(stderr, "craft: %s\n", error.what());
        return 1;
    }
}
