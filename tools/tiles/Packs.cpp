/*
 * Draws each wanted world that has files into an archive, stores it under its version and notes
 * its size in the catalogue. The product name in the tune file decides which preferences and
 * catalogue are read. The catalogue is changed in memory during the loop and written back last,
 * after the archives it describes.
 */
#include "tools/tiles/Packs.h"

#include <fmt/format.h>

#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "tools/tiles/Worlds.h"

namespace fs = std::filesystem;

namespace Corvane::Maps {

namespace {

// Each level doubles the width from 1,024, so level 2 is 4,096 wide, one level short of the
// default.
constexpr int FinestLevel = 2;  // Small enough to draw and load in a minute or two.

Json ReadJson(const fs::path& file) {
    return Engine::ParseJson(Engine::Files::Read(file));
}

/// One whose content is there has a file of this ending in it.
std::string ArchiveOf(const std::string& world) {
    TileEntries files = CutTiles(DrawnMaps(world, FinestLevel));
    files["Picture.bundle"] = files.at("zm/_MainTex/0_0_0.jpeg");
    return Engine::ZipArchive::Pack(files, false);
}

}  // namespace

void MakePacks(const fs::path& out, std::vector<std::string> names, const fs::path& store) {
    const Json tune = ReadJson(store / "TuneStore_android.json");
    const std::string product = tune.at("ProductName");
    const std::string prefs = product + "_StorePrefs_android.json";
    const fs::path catalogue = store / (product + "_Store_android.json");
    Json packs = ReadJson(catalogue);
    Engine::Files::WriteAtomically(out / "packs" / prefs, Engine::Files::Read(store / prefs));
    const bool isAll = names.empty();
    for (Json& pack : packs.at("StoreItems")) {
        const std::string id = pack.at("inappID");
        // erase also takes repeated names; what is left in names at the end matched no pack.
        const bool isWanted = isAll || std::erase(names, id) > 0;
        if (!isWanted || !pack.contains("files"))
            continue;
        const std::string archive = ArchiveOf(id);
        const fs::path file = out / "packs" / id / "Android" /
                              std::to_string(tune.at("versions").at(id).get<int>()) / (id + ".zip");
        Engine::Files::WriteAtomically(file, archive);
        pack["files"][0]["filesize"] = archive.size();
        fmt::print("{}: {:.1f} MB\n", file.string(), double(archive.size()) / 1e6);
    }
    // Names can be judged only after the loop has seen the whole catalogue; throwing here leaves
    // its file unwritten.
    if (!names.empty())
        throw Engine::ArgumentError("there is no pack called " + names.front());
    Engine::Files::WriteAtomically(catalogue, packs.dump(2) + "\n");
}

}  // namespace Corvane::Maps
