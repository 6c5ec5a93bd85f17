/*
 * Turns the placemarks of the Moon's terrain file into a table with one line per name. ImportMoon
 * reads all places, asks KindOf and SizeOf about each, and collects the lines in memory before it
 * writes the file. KindOf goes by the role and the first word of a name, and SizeOf prefers the
 * sizes listed here to those of the file. Both compare names as the file spells them, before
 * WithApostrophes cleans them for the table.
 */
#include "tools/atlas/Import.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <string_view>

#include "engine/runtime/Files.h"
#include "tools/maps/Placemarks.h"

namespace Corvane::Maps {

namespace {

// Becomes the first line of the table, ahead of all names.
constexpr int SmallestSize = 1;  // km

/// Kinds and codes of the Gazetteer of Planetary Nomenclature.
struct Kind {
    // The first word is the key for the search in Kinds. Several words may share a name and a
    // code, as "Mons", "Mont" and "Montes" do. The kinds outside that array leave it empty,
    // because KindOf returns them without a search.
    std::string_view firstWord, name, code;
};

constexpr Kind Kinds[] = {{"Catena", "Catena, catenae", "CA"},
                          {"Dorsa", "Dorsum, dorsa", "DO"},
                          {"Dorsum", "Dorsum, dorsa", "DO"},
                          {"Lacus", "Lacus, lacus", "LC"},
                          {"Mare", "Mare, maria", "ME"},
                          {"Mons", "Mons, montes", "MO"},
                          {"Mont", "Mons, montes", "MO"},
                          {"Montes", "Mons, montes", "MO"},
                          {"Oceanus", "Oceanus, oceani", "OC"},
                          {"Palus", "Palus, paludes", "PA"},
                          {"Planitia", "Planitia, planitiae", "PL"},
                          {"Promontorium", "Promontorium, promontoria", "PR"},
                          {"Rima", "Rima, rimae", "RI"},
                          {"Rimae", "Rima, rimae", "RI"},
                          {"Rupes", "Rupes, rupes", "RU"},
                          {"Sinus", "Sinus, sinus", "SI"},
                          {"Statio", "Landing site, landing sites", "LF"},
                          {"Vallis", "Vallis, valles", "VA"}};

constexpr Kind Crater = {"", "Crater, craters", "AA"};
constexpr Kind Swirl = {"", "Albedo feature, albedo features", "AL"};
/// What astronauts gave a name to: mountains, slopes, small craters.
constexpr Kind AtLandingSite = {"", "Astronaut-named feature, astronaut-named features", "AF"};

// The name has to equal the whole name in the file, byte for byte: "Apollo" doesn't match a longer
// name that begins with it.
struct Size {
    std::string_view name;
    float size;  // km
};

/// As published today, where the file has older ones or none. Landing places have no size: theirs
/// lets them be found from near.
constexpr Size Sizes[] = {{"Mare Australe", 997},
                          {"Mare Cognitum", 350},
                          {"Mare Crisium", 556},
                          {"Mare Fecunditatis", 840},
                          {"Mare Frigoris", 1446},
                          {"Mare Humboldtianum", 231},
                          {"Mare Humorum", 420},
                          {"Mare Imbrium", 1146},
                          {"Mare Ingenii", 282},
                          {"Mare Marginis", 358},
                          {"Mare Nectaris", 339},
                          {"Mare Orientale", 294},
                          {"Mare Serenitatis", 674},
                          {"Mare Tranquillitatis", 876},
                          {"Oceanus Procellarum", 2592},
                          {"Sinus Iridum", 249},
                          {"Apollo", 524},
                          {"Bailly", 301},
                          {"Clavius", 231},
                          {"Copernicus", 96},
                          {"Gassendi", 111},
                          {"Hertzsprung", 536},
                          {"Korolev", 417},
                          {"Langrenus", 132},
                          {"Petavius", 184},
                          {"Plato", 101},
                          {"Ptolemaeus", 154},
                          {"Schrödinger", 316},
                          {"Theophilus", 99},
                          {"Tycho", 85},
                          {"Statio Tranquillitatis", 20},
                          {"Planitia Descensus", 20}};

// The result refers to constants of this file, so it stays valid after the place is gone.
const Kind& KindOf(const Placemark& place) {
    // The role comes first: a crater stays one even if its name begins with a word from Kinds.
    if (place.role == "c")
        return Crater;
    // A name without a space is taken whole, since substr cuts the missing position down to the
    // length. "Mare Imbrium" gives "Mare" and so the code ME.
    const std::string_view firstWord = std::string_view(place.name).substr(0, place.name.find(' '));
    const auto* known = std::ranges::find(Kinds, firstWord, &Kind::firstWord);
    if (known != std::end(Kinds))
        return *known;
    // What is left has no telling first word. Names that start with '[' end up here too, unless
    // they are craters, as the bracket is part of their first word.
    return place.name == "Reiner Gamma" ? Swirl : AtLandingSite;
}

// "Mare Imbrium" gets 1146 whatever the file says; a name that isn't listed keeps the size it came
// with.
float SizeOf(const Placemark& place) {
    const auto* known = std::ranges::find(Sizes, place.name, &Size::name);
    return known == std::end(Sizes) ? place.size : known->size;
}

/// "\&apos;" is an apostrophe.
std::string WithApostrophes(std::string name) {
    constexpr std::string_view Escaped = "\\&apos;";
    // Each round puts one character in the place of seven, so the loop ends. An apostrophe is no
    // part of the sought text, so a replacement can't create a new match, and starting again from
    // the front is enough.
    for (size_t at; (at = name.find(Escaped)) != name.npos;)
        name.replace(at, Escaped.size(), 1, '\'');
    return name;
}

}  // namespace

int ImportMoon(const std::filesystem::path& sources, const std::filesystem::path& table) {
    std::string text = fmt::format("{}\n", SmallestSize);
    // If reading fails with an exception, nothing has been written yet and an earlier table stays
    // as it was.
    const auto places = ReadPlacemarks(sources / "marble" / "moonterrain.kml");
    for (const Placemark& place : places) {
        // Names in brackets are kept in the table and marked, not left out.
        const bool isDropped = place.name.starts_with('[');
        const Kind& kind = KindOf(place);
        // Names and kinds stand in quotes because kinds contain commas: Mare Imbrium ends in
        // "Mare, maria",ME,"Approved","","", with two empty fields and a closing comma.
        text +=
            fmt::format("\"{}\",{},{},{},\"{}\",{},\"{}\",\"\",\"\",\n",
                        WithApostrophes(place.name), SizeOf(place), place.latitude, place.longitude,
                        kind.name, kind.code, isDropped ? "Dropped" : "Approved");
    }
    Engine::Files::WriteAtomically(table, text);
    // Dropped names are included, as they have lines too; the line with the smallest size is not.
    return int(places.size());
}

}  // namespace Corvane::Maps
