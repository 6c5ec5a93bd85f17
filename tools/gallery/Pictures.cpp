/*
 * Takes the pictures of the gallery by running other programs, and lays them out on sheets for the
 * eye. Take lets Command choose the program, waits for its large picture in a temporary folder and
 * saves it scaled to each of `Sizes`. FileOf alone decides the names, and IsTaken looks for those
 * same files, which is how the sheets know what they can load. MakePlaceholders stands apart and
 * needs no rows.
 */
#include "tools/gallery/Pictures.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/runtime/Files.h"
#include "tools/maps/Command.h"
#include "tools/maps/Picture.h"

namespace Corvane::GalleryTool {

namespace fs = std::filesystem;
using Maps::Picture;
using MathLib::Vector2I;

namespace {

/// Taken twice as large: thin masts and stars get smooth edges.
constexpr const char* TakenSize = "2560x1440";
// For the gallery's own files; sheets and placeholders are saved without it.
constexpr int Quality = 85;

// Finds a program beside the running one, whatever the working folder or PATH. The link in /proc
// exists on Linux only.
fs::path Program(const char* name) {
    return fs::read_symlink("/proc/self/exe").parent_path() / name;
}

/// Shows an event of the calendar as people see it who press "view", without the interface.
std::vector<std::string> EventCommand(const std::string& event, const fs::path& folder) {
    // The shot must be called picture.png, the name that Take loads. Without "quit" at the end the
    // program would go on and Take would wait for it.
    const std::string script = fmt::format(
        "until log \"arrived: Sun base\" timeout 1500\n"
        "interface off\n"
        "event \"{}\"\n"
        "until log \"FadeInFinished: True\"\n"
        "wait 1s\n"
        "shot picture.png\n"
        "quit\n",
        event);
    Engine::Files::WriteAtomically(folder / "event.script", script);
    // `env` sets the variables for the child alone, so threads that take pictures at the same time
    // don't change each other's environment. Data and settings lie in `folder`, which belongs to
    // one picture.
    return {"env",
            "KELVARA2_DATA=" + folder.string(),
            "KELVARA2_CONFIG=" + (folder / "config").string(),
            Program("kelvara2"),
            "--display",
            "offscreen",
            "--size",
            TakenSize,
            "--dpi",
            "192",
            "--seed",
            "1",
            "--now",
            "2026-03-01T12:00:00Z",
            "--frame-time",
            "0.02",
            "--offline",
            "--audio",
            "silent",
            "--script",
            folder / "event.script"};
}

std::vector<std::string> Command(const PictureRow& picture, const fs::path& folder) {
    if (picture.take[0] == "event")
        return EventCommand(picture.take[1], folder);
    std::vector<std::string> command{Program("skypicture"), "--size", TakenSize, "--out",
                                     folder / "picture.png"};
    // The first word only chose the program and is left out; the rest are its arguments as the
    // table has them.
    command.insert(command.end(), picture.take.begin() + 1, picture.take.end());
    return command;
}

/// Puts a picture into another one, `x` and `y` from the upper left.
void Paste(const Picture& small, Picture& sheet, int x, int y) {
    // Nothing is clipped: the small picture must fit into the sheet at this place.
    for (int row = 0; row < small.Height(); ++row)
        for (int column = 0; column < small.Width(); ++column)
            sheet.At(x + column, y + row) = small.At(column, row);
}

/// The middle of a small picture, as the information panel shows it.
Picture Square(const Picture& small) {
    // The picture must be at least as wide as it is high. From 320x180 the left edge is (320 -
    // 180) / 2 = 70, so columns 70 to 249 remain.
    Picture square(small.Height(), small.Height());
    const int left = (small.Width() - small.Height()) / 2;
    for (int y = 0; y < square.Height(); ++y)
        for (int x = 0; x < square.Width(); ++x)
            square.At(x, y) = small.At(left + x, y);
    return square;
}

/// A row for each object that has several pictures: do they differ?
void MakeTiles(const fs::path& gallery, const std::vector<PictureRow>& pictures,
               const fs::path& file) {
    constexpr int Side = 98, Gap = 6;
    auto objects = PicturesByObject(pictures);
    std::erase_if(objects, [](const auto& object) { return object.second.size() < 2; });
    size_t columns = 1;
    for (const auto& [tag, shown] : objects)
        columns = std::max(columns, shown.size());
    // `columns` begins at 1 and the rows are at least 1, so the sheet has a size even when no
    // object has several pictures. Seven columns are 7 * (98 + 6) = 728 wide.
    Picture sheet(int(columns) * (Side + Gap), std::max(1, int(objects.size())) * (Side + Gap));
    int row = 0;
    for (const auto& [tag, shown] : objects) {
        // A picture that isn't taken leaves its place empty; the others keep their columns.
        for (size_t i = 0; i < shown.size(); ++i)
            if (IsTaken(gallery, *shown[i]))
                Paste(
                    Square(Picture::Load(FileOf(gallery, *shown[i], Sizes[1]))).Scaled(Side, Side),
                    sheet, int(i) * (Side + Gap), row * (Side + Gap));
        ++row;
    }
    sheet.Save(file);
    fmt::print("{}\n", file.string());
}

}  // namespace

fs::path FileOf(const fs::path& gallery, const PictureRow& picture, const Vector2I& size) {
    return gallery / fmt::format("{}_{}x{}.webp", picture.id, size.x, size.y);
}

// One size alone isn't enough: a picture whose writing stopped between two sizes counts as not
// taken.
bool IsTaken(const fs::path& gallery, const PictureRow& picture) {
    return std::ranges::all_of(
        Sizes, [&](const Vector2I& size) { return fs::exists(FileOf(gallery, picture, size)); });
}

void Take(const fs::path& gallery, const PictureRow& picture) {
    // The id in the name keeps different pictures apart, so they can be taken at once. The same
    // picture must not be taken by two threads, as the first one to finish removes the folder.
    const fs::path folder = fs::temp_directory_path() / ("gallery-" + picture.id);
    fs::create_directories(folder);
    Maps::OutputOf(Command(picture, folder));
    const Picture taken = Picture::Load(folder / "picture.png");
    fs::create_directories(gallery);
    // Each size is scaled from the large picture, by a half and by an eighth, and not from the
    // size before it.
    for (const Vector2I& size : Sizes)
        taken.Scaled(size.x, size.y).Save(FileOf(gallery, picture, size), Quality);
    fs::remove_all(folder);
}

void MakePlaceholders(const fs::path& content) {
    // A picture of something would be taken for the one that was asked for. As wide as that one:
    // nothing jumps when it comes.
    const Engine::Vector3 colour = Engine::Vector3(22, 32, 52) / 255;
    // The file name holds only the width, so no two sizes may share one.
    const Vector2I sizes[] = {{142, 80}, {210, 118}, {480, 270}, {568, 320}, {1024, 576}};
    for (const Vector2I& size : sizes) {
        Picture tile(size.x, size.y);
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x)
                tile.At(x, y) = colour;
        tile.Save(content / fmt::format("resources/Textures/Gallery/dummy_{}.jpg", size.x));
    }
}

int MakeSheets(const fs::path& gallery, const std::vector<PictureRow>& pictures,
               const fs::path& folder) {
    constexpr int Columns = 5, Rows = 6, Gap = 4;
    // 320x180 and the gap make cells of 324x184, and five by six of them a sheet of 1620x1104.
    const Vector2I cell = Sizes[1] + Vector2I(Gap, Gap);
    std::vector<const PictureRow*> taken;
    for (const PictureRow& picture : pictures)
        if (IsTaken(gallery, picture))
            taken.push_back(&picture);
    fs::create_directories(folder);
    MakeTiles(gallery, pictures, folder / "tiles.jpg");
    int sheets = 0;
    // Thirty pictures a sheet. The last one keeps the full size, however few it holds.
    for (size_t first = 0; first < taken.size(); first += Columns * Rows) {
        Picture sheet(Columns * cell.x, Rows * cell.y);
        const fs::path file = folder / fmt::format("sheet-{}.jpg", ++sheets);
        fmt::print("{}\n", file.string());
        for (size_t i = first; i < std::min(taken.size(), first + Columns * Rows); ++i) {
            const int place = static_cast<int>(i - first);
            // Place 7 is column 7 % 5 = 2 and row 7 / 5 = 1, so it starts at 648, 184. The printed
            // line counts from 1: "row 2, 3".
            Paste(Picture::Load(FileOf(gallery, *taken[i], Sizes[1])), sheet,
                  place % Columns * cell.x, place / Columns * cell.y);
            fmt::print("  row {}, {}: {}\n", place / Columns + 1, place % Columns + 1,
                       taken[i]->id);
        }
        sheet.Save(file);
    }
    // The sheet of tiles isn't counted; it is written even when nothing is taken.
    return sheets;
}

}  // namespace Corvane::GalleryTool
