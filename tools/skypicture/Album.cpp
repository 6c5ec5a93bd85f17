/*
 * Takes two fixed lists of pictures, each described in the words of the command line, and tiles
 * reduced copies into two JPEG sheets. An entry goes through Request::Parse and TakePicture, which
 * is to leave a PNG in the folder; PutOnSheet then reads that file back, crops it and averages it
 * down into one cell. The cells gather in a single pixel buffer owned by MakeSheet, whose rows
 * count from the bottom. A picture that fails leaves its cell black and its code in the result,
 * and the work goes on with the next.
 */
#include "tools/skypicture/Album.h"

#include <fmt/format.h>

#include <span>
#include <sstream>

#include "engine/runtime/Files.h"
#include "tools/skypicture/Shot.h"

using namespace Engine;
namespace fs = std::filesystem;

namespace {

// The name becomes the file NAME.png. Both lists write into the same folder, so a name has to be
// unique across the two, or the later picture overwrites the earlier one.
struct Page {
    const char* name;
    // Split at white space without any quoting, so a value can't contain a space. --size and --out
    // are added by RequestFor.
    const char* arguments;
};

/// What a person who knows the sky from books should recognise at a glance.
constexpr Page Pages[] = {
    {"earth-night", "Earth --date 2024-03-20T19:20 --over 15,35"},
    {"earth-day", "Earth --date 2024-06-21T13:00 --over 0,20"},
    {"earth-eclipse", "Earth --date 2024-04-08T18:17 --over -104,25"},
    {"earth-and-moon", "Earth --distance 900 --fov 8 --from-sun 60"},
    {"moon-full", "Moon --date 2024-02-24T12:30 --from Earth"},
    {"moon-eclipse-begins", "Moon --date 2025-09-07T16:55 --from Earth"},
    {"moon-eclipse", "Moon --date 2025-09-07T18:12 --from Earth"},
    {"mercury", "Mercury"},
    {"venus", "Venus --date 2025-03-10T00:00 --from Earth"},
    {"mars-syrtis", "Mars --date 2023-07-12T00:00 --over 70,10 --noon"},
    {"mars-valles", "Mars --date 2023-07-12T00:00 --over 295,-5 --noon"},
    {"phobos", "Phobos --over 300,0 --noon"},
    {"deimos", "Deimos"},
    {"jupiter", "Jupiter --over 350,-10 --noon"},
    {"io", "Io --over 100,0 --noon"},
    {"europa", "Europa --over 140,10 --noon"},
    {"ganymede", "Ganymede --over 222,20 --noon"},
    {"callisto", "Callisto --over 304,10 --noon"},
    {"saturn", "Saturn --date 2017-10-15T00:00 --from-sun 35,20 --fill 0.4"},
    {"saturn-edge-on", "Saturn --date 2025-03-23T12:00 --from Earth --fill 0.4"},
    {"saturn-unlit", "Saturn --date 2017-10-15T00:00 --from-sun 150,-20 --fill 0.4"},
    {"titan", "Titan"},
    {"rhea", "Rhea --over 90,0 --noon"},
    {"dione", "Dione --over 90,0 --noon"},
    {"tethys", "Tethys --date 2017-10-15 --over 235,25 --noon"},
    {"enceladus", "Enceladus --date 2004-01-01 --over 200,-55 --noon"},
    {"iapetus", "Iapetus --over 0,0 --noon"},
    {"mimas", "Mimas --over 248,0 --noon"},
    {"hyperion", "Hyperion"},
    {"uranus", "Uranus"},
    {"miranda", "Miranda --date 1986-01-24 --over 20,55 --noon"},
    {"ariel", "Ariel --date 1986-01-24 --over 10,40 --noon"},
    {"umbriel", "Umbriel --date 1986-01-24 --over 60,40 --noon"},
    {"titania", "Titania --date 1986-01-24 --over 30,40 --noon"},
    {"oberon", "Oberon --date 1986-01-24 --over 310,50 --noon"},
    {"neptune", "Neptune --over 30,-20 --noon"},
    {"triton", "Triton --over 30,30 --noon"},
    {"proteus", "Proteus"},
    {"pluto", "Pluto --over 180,20 --noon"},
    {"charon", "Charon --date 2015-07-14 --over 0,45 --noon"},
    {"eros", "Eros --fill 0.5 --from-sun 40,20"},
    {"vesta", "Vesta --over 190,-20 --noon"},
    {"comet-67p", "67P_Churyumov-Gerasimenko --date 2015-08-13 --fill 0.5 --from-sun 40,20"},
    {"halley", "1P_Halley --date 1986-02-09 --from-sun 90 --distance 6000000 --fov 60"},
    {"apollo-11", "196905903 --date 1969-07-21T12:00"},
    {"curiosity", "201107001 --date 2015-06-01T22:00"},
    {"cassini", "199706101 --date 2005-06-01"},
    {"voyager-2", "197707601"},
    {"station", "25544 --date 2026-03-01T12:00"},
    {"aurora", "Earth --date 2024-12-21T06:00 --over -100,58 --distance 2.6"},
    {"sun", "Sun --above 220,8 --distance 4.2"},
    {"sun-limb", "Sun --above 150,5 --distance 2.4 --fov 20 --aim 0.9,0"},
    {"sun-plain", "Sun --above 220,8 --distance 4.2 --quality 3"},
    {"spica", "Spica --distance 4.2"},
    {"orion", "Sky --look 5.6,0"},
    {"southern-cross", "Sky --look 12.5,-60"},
    {"sagittarius", "Sky --look 17.9,-28 --fov 50"},
    {"seeded-belt", "--template Templates/Demo/SeededBelt --distance 5"},
    {"sun-glow", "Sun --above 220,8 --distance 4.2 --effects"},
    {"sun-from-earth", "Sun --au 1 --aim 30,-22 --show stars,milkyway,flares --effects"},
    {"orbits", "Sun --au 14 --above 220,32 --show orbits,belt"},
    {"earth-orbit", "Earth --au 0.02 --above 260,25 --show orbits,stars"},
    {"earth-orbit-later", "Earth --au 0.02 --above 260,25 --show orbits --run 8,200"},
    {"cassini-orbit", "Cassini --date 2009-08-25 --au 0.04 --above 20,55 --show orbits,stars"},
    {"halley-orbit", "1P/Halley --date 1986-03-01 --au 4 --above 20,55 --show orbits,stars"},
};

/// Opened, from the Sun outwards; a planet stands before its moons.
constexpr Page Insides[] = {
    {"inside-sun", "Sun --interior 1"},
    {"inside-mercury", "Mercury --interior 1"},
    {"inside-venus", "Venus --interior 1"},
    {"inside-earth", "Earth --interior 1"},
    {"inside-moon", "Moon --interior 1"},
    {"inside-mars", "Mars --interior 1"},
    {"inside-jupiter", "Jupiter --interior 1"},
    {"inside-io", "Io --interior 1"},
    {"inside-europa", "Europa --interior 1"},
    {"inside-ganymede", "Ganymede --interior 1"},
    {"inside-callisto", "Callisto --interior 1"},
    {"inside-saturn", "Saturn --interior 1 --fill 0.55"},
    {"inside-titan", "Titan --interior 1"},
    {"inside-enceladus", "Enceladus --interior 1"},
    {"inside-uranus", "Uranus --interior 1"},
    {"inside-neptune", "Neptune --interior 1"},
    {"inside-triton", "Triton --interior 1"},
    {"inside-pluto", "Pluto --interior 1"},
};

// This is 16:9 while a cell is 4:3, so the sides are cut off on the sheet; the PNG keeps them.
constexpr const char* Size = "1920x1080";
// In pixels of the sheet. 1080 / 180 = 6, so a cell's pixel covers exactly 6 by 6 of the
// picture's.
constexpr int CellWidth = 240, CellHeight = 180;

// An entry is checked by the same parser as a typed command. A mistake in one throws UsageError
// out of MakeAlbum, and the sheet in progress isn't written.
Request RequestFor(const Page& page, const fs::path& file) {
    std::istringstream stream(page.arguments);
    // These stand first, so an entry with a --size of its own would win: a later option overwrites
    // an earlier one. The path is a word by itself here and may contain spaces.
    std::vector<std::string> words{"--size", Size, "--out", file.string()};
    for (std::string word; stream >> word;)
        words.push_back(word);
    return Request::Parse(words);
}

/// The mean of the pixels that fall into one of the sheet.
Color32 MeanOf(const std::vector<Color32>& pixels, int width, int x0, int x1, int y0, int y1) {
    // An int is ample: 36 pixels of at most 255 add up to 9180.
    int r = 0, g = 0, b = 0;
    for (int y = y0; y < y1; ++y) {
        for (int x = x0; x < x1; ++x) {
            const Color32& pixel = pixels[size_t(y) * width + x];
            r += pixel.r;
            g += pixel.g;
            b += pixel.b;
        }
    }
    // Must be above 0, so the picture needs at least as many pixels as the cell in both
    // directions. The divisions below round down.
    const int count = (x1 - x0) * (y1 - y0);
    return {uint8_t(r / count), uint8_t(g / count), uint8_t(b / count), 255};
}

// The index counts cells from the top left, row by row. A file that can't be decoded leaves its
// cell as it was.
void PutOnSheet(const fs::path& file, int index, std::vector<Color32>& sheet, int columns,
                int rows) {
    // The size of 1 by 1 is only a start: LoadImage brings the file's own, which is why width and
    // height are read after it.
    Texture2D picture(1, 1, TextureFormat::RGB24, false);
    if (!picture.LoadImage(Files::Read(file)))
        return;
    const std::vector<Color32> pixels = picture.GetPixels();
    const int width = picture.Width(), height = picture.Height();
    // For 1920x1080 this is 1080 * 240 / 180 = 1440, which leaves out 240 columns on either side.
    const int shown = height * CellWidth / CellHeight;  // Of the width: what lies in the middle
    // The first source column of the cell's column x, here 240 + 6 * x. Called with x + 1 it gives
    // the end, which is not included, so neighbours meet without gap or overlap; the last one ends
    // at 1680.
    const auto column = [&](int x) { return (width - shown) / 2 + x * shown / CellWidth; };
    const int left = index % columns * CellWidth;
    // Turns the count from the top into one from the bottom. The 18 insides, 6 to a row, make 3
    // rows, so index 0 starts at (3 - 1 - 0) * 180 = 360.
    const int bottom = (rows - 1 - index / columns) * CellHeight;
    for (int y = 0; y < CellHeight; ++y) {
        for (int x = 0; x < CellWidth; ++x)
            sheet[size_t(bottom + y) * columns * CellWidth + left + x] =
                MeanOf(pixels, width, column(x), column(x + 1), y * height / CellHeight,
                       (y + 1) * height / CellHeight);
    }
}

/// Takes all pictures, and puts them on a sheet "NAME.jpg" side by side.
int MakeSheet(std::span<const Page> pages, int columns, const fs::path& folder,
              const std::string& name) {
    // Rounds up, so a last row that isn't full gets its place: 18 pages in 6 columns give 23 / 6 =
    // 3, and 19 would give 24 / 6 = 4.
    const int rows = (int(pages.size()) + columns - 1) / columns;
    // Opaque black, which stays visible in cells that no picture fills.
    std::vector<Color32> sheet(size_t(rows) * CellHeight * columns * CellWidth, {0, 0, 0, 255});
    int result = 0, index = 0;
    for (const Page& page : pages) {
        const fs::path file = folder / (std::string(page.name) + ".png");
        fmt::print("\nskypicture {}\n", page.arguments);
        // A failed picture is kept off the sheet, since a PNG from an earlier run may still lie
        // under that name and would pass for the new one.
        if (const int code = TakePicture(RequestFor(page, file)))
            result = code;
        else
            PutOnSheet(file, index, sheet, columns, rows);
        // Counts failed pictures too, so a page keeps its cell whatever happens to the others.
        ++index;
    }
    Texture2D picture(columns * CellWidth, rows * CellHeight, TextureFormat::RGB24, false);
    picture.SetPixels(sheet);
    const fs::path file = folder / (name + ".jpg");
    Files::WriteAtomically(fs::absolute(file), picture.EncodeJpg(82));
    fmt::print("\nsheet: {}\n", file.string());
    return result;
}

}  // namespace

int MakeAlbum(const fs::path& folder) {
    // Comes before the first picture, which is to be written there. A folder that exists already
    // is fine.
    fs::create_directories(folder);
    const int worlds = MakeSheet(Pages, 7, folder, "sheet");
    const int insides = MakeSheet(Insides, 6, folder, "insides");
    // Both sheets are made in any case. When both have failures the first one's code wins: 2 and 3
    // give 2.
    return worlds ? worlds : insides;
}
