/*
 * Turns downloaded catalogue packages into the program's own tables of stars, constellations and
 * deep-sky objects, with JSON files for translated names. The stars are read once, sorted, and
 * handed to two of the three import steps: one writes them out, the other needs them to turn the
 * end points of figure lines back into star numbers. Gaps in the main source are filled from other
 * places: constellations from a table of zones, distances from a list of parallaxes or from
 * constants below. The deep-sky step also reads its own previous output, because some columns
 * there are typed in by hand and have to survive. Errors are thrown, so a run that fails leaves
 * the tables it has already written in place.
 */
#include "tools/catalog/Import.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <numbers>
#include <optional>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "foundation/texts/StringExtensions.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Catalog {

namespace {

namespace fs = std::filesystem;

// Radians in one degree: multiply before calling a trigonometric function, divide after an inverse
// one.
constexpr double Degree = std::numbers::pi / 180;
constexpr const char* CelestialSource =
    "Source: npm package d3-celestial 0.7.35 (BSD-3-Clause, O. Frohn)";

// An unopenable file gives an error with its path; malformed JSON gives the parser's own exception
// from the last line.
Json ReadJson(const fs::path& file) {
    std::ifstream stream(file);
    if (!stream)
        throw Engine::IoError(fmt::format("{}: can't be read", file.string()));
    return Json::parse(stream);
}

/// By value: a loop over a part of a temporary would outlive it.
Json ReadFeatures(const fs::path& file) {
    return ReadJson(file).at("features");
}

/// With ordinary blanks in place of narrow ones, which nobody types into a search.
std::string TextOf(const Json& object, const char* key) {
    // A missing key and a value that isn't text both give "", so callers can ask for optional
    // fields without checking first.
    const auto found = object.find(key);
    std::string text = found != object.end() && found->is_string() ? found->get<std::string>() : "";
    StringExtensions::ReplaceAll(text, "\u2005", " ");
    return text;
}

/// The digits of "HD 48915", whatever kind of space stands between.
int NumberIn(const std::string& text) {
    // All digits are joined, wherever they stand, so the text should hold a single number. Without
    // digits the result is 0, which ImportStars writes as an empty cell; a number too large for
    // int makes stoi throw.
    std::string digits;
    std::copy_if(text.begin(), text.end(), std::back_inserter(digits),
                 [](char c) { return c >= '0' && c <= '9'; });
    return digits.empty() ? 0 : std::stoi(digits);
}

/// A place on the sphere: J2000, degrees.
struct Place {
    // ra may be negative, as a longitude west of zero; HoursOf folds it when hours are needed.
    double ra, dec;
};

// Adds at most one turn: -90° becomes 270° and so 18 h. The angle must therefore lie between -360
// and 360 degrees.
double HoursOf(const Place& place) {
    return (place.ra < 0 ? place.ra + 360 : place.ra) / 15;
}

// Uses the haversine formula, which stays exact for the tiny angles that DistanceOf compares,
// where the arc cosine would lose digits. The squared sine also makes wrapping needless: 359° and
// 1° differ by 358° here, but give the same result as a difference of 2°.
double AngleBetween(const Place& a, const Place& b) {
    const double half = std::pow(std::sin((a.dec - b.dec) * Degree / 2), 2) +
                        std::cos(a.dec * Degree) * std::cos(b.dec * Degree) *
                            std::pow(std::sin((a.ra - b.ra) * Degree / 2), 2);
    return 2 * std::asin(std::sqrt(half)) / Degree;
}

// Source coordinates are pairs in degrees, right ascension first. They are kept exactly as read,
// since ImportConstellations finds stars by equal values.
Place PlaceOf(const Json& coordinates) {
    return {coordinates.at(0).get<double>(), coordinates.at(1).get<double>()};
}

/// The constellations' zones, bounded by circles of the year 1875.
class Zones {
public:
    // Keeps the zones in the order of the file, on which At depends. A file that can't be opened
    // yields no lines and ends in the same error as one without zones.
    explicit Zones(const fs::path& file) {
        std::ifstream stream(file);
        for (std::string line; std::getline(stream, line);) {
            if (line.empty() || line[0] == '#')
                continue;
            Zone zone;
            std::istringstream(line) >> zone.from >> zone.to >> zone.lowest >> zone.code;
            zones_.push_back(zone);
        }
        if (zones_.empty())
            throw Engine::IoError(fmt::format("{}: no zones", file.string()));
    }

    // Returns the first zone whose lower edge is at or below the place and whose hours include it.
    // This works only if the file lists zones from north to south, as a zone has no upper edge of
    // its own. The reference is valid as long as this object lives.
    const std::string& At(const Place& place) const {
        const Place old = To1875(place);
        const double hours = HoursOf(old);
        // The upper hour is excluded, so a place on the border of two neighbours belongs to the
        // one that begins there.
        for (const Zone& zone : zones_)
            if (old.dec >= zone.lowest && hours >= zone.from && hours < zone.to)
                return zone.code;
        return zones_.back().code;
    }

private:
    struct Zone {
        double from, to, lowest;
        std::string code;
    };

    /// Precession from J2000 (Lieske 1979).
    static Place To1875(const Place& place) {
        // Julian centuries from J2000 back to the beginning of 1875, about -1.25. Being negative,
        // it makes the three angles below negative too: zeta is about -0.8 degrees.
        constexpr double T = (2405889.258550475 - 2451545) / 36525;
        constexpr double Arcsecond = Degree / 3600;
        const double zeta = (2306.2181 * T + 0.30188 * T * T + 0.017998 * T * T * T) * Arcsecond;
        const double z = (2306.2181 * T + 1.09468 * T * T + 0.018203 * T * T * T) * Arcsecond;
        const double theta = (2004.3109 * T - 0.42665 * T * T - 0.041833 * T * T * T) * Arcsecond;
        const double ra = place.ra * Degree + zeta, dec = place.dec * Degree;
        // a, b and c are the direction as a unit vector, turned by zeta and then theta; z is added
        // to the angle at the end.
        const double a = std::cos(dec) * std::sin(ra);
        const double b =
            std::cos(theta) * std::cos(dec) * std::cos(ra) - std::sin(theta) * std::sin(dec);
        const double c =
            std::sin(theta) * std::cos(dec) * std::cos(ra) + std::cos(theta) * std::sin(dec);
        // atan2 finds the right quadrant from both signs. The remainder brings the angle into -180
        // to 180 degrees, 350 becoming -10, a range that HoursOf can fold with one added turn.
        return {std::remainder((std::atan2(a, b) + z) / Degree, 360), std::asin(c) / Degree};
    }

    // In file order, and not empty once the constructor has returned, so At can fall back on the
    // last one.
    std::vector<Zone> zones_;
};

struct Parallax {
    Place place;
    double magnitude, distance;  // parsecs
};

// Takes columns by position, counted from 0: 3 to 5 are hours, minutes and seconds of right
// ascension, 6 to 8 degrees, minutes and seconds of declination, 12 the parallax, 13 the
// magnitude.
std::vector<Parallax> ReadParallaxes(const fs::path& file) {
    constexpr double Measurable = 0.3;  // milliarcseconds; smaller ones say nothing
    std::ifstream stream(file);
    std::vector<Parallax> stars;
    for (std::string line; std::getline(stream, line);) {
        if (line.empty() || line[0] == '#')
            continue;
        std::vector<std::string> fields;
        std::istringstream columns(line);
        for (std::string field; std::getline(columns, field, ',');)
            fields.push_back(field);
        // Text that isn't a number reads as 0 and is dropped here with negative and tiny
        // parallaxes. That also keeps the division below away from zero and limits distances to
        // 1000 / 0.3, about 3333 parsecs.
        if (fields.size() < 14 || std::atof(fields[12].c_str()) < Measurable)
            continue;
        const auto number = [&](int i) { return std::atof(fields[i].c_str()); };
        // The sign is taken from the text because the number loses it just south of the equator:
        // "-00", 30 minutes, 0 seconds must become -0.5, but adding minutes to -0 would give +0.5.
        const double sign = fields[6].find('-') != std::string::npos ? -1 : 1;
        const double ra = 15 * (number(3) + number(4) / 60 + number(5) / 3600);
        const double dec = sign * (std::abs(number(6)) + number(7) / 60 + number(8) / 3600);
        // A parallax in milliarcseconds gives parsecs as 1000 / parallax: 100 means 10 parsecs.
        stars.push_back({{ra, dec}, number(13), 1000 / number(12)});
    }
    // DistanceOf searches by halves and needs this order.
    std::sort(stars.begin(), stars.end(),
              [](const Parallax& a, const Parallax& b) { return a.place.dec < b.place.dec; });
    return stars;
}

// Finds the closest star of similar brightness within one arcminute, or nothing. The list must be
// sorted by declination, as ReadParallaxes leaves it: then only a narrow strip around the place
// has to be measured.
std::optional<double> DistanceOf(const Place& place, double magnitude,
                                 const std::vector<Parallax>& parallaxes) {
    constexpr double Nearest = 60.0 / 3600, MagnitudeTolerance = 1.5;
    const auto from =
        std::lower_bound(parallaxes.begin(), parallaxes.end(), place.dec - Nearest,
                         [](const Parallax& star, double dec) { return star.place.dec < dec; });
    std::optional<double> distance;
    // Starting at the limit lets one comparison check both that a star is close enough and that it
    // beats the previous best.
    double best = Nearest;
    // Two places are never closer than their declinations differ, so no star outside the strip
    // could qualify.
    for (auto star = from; star != parallaxes.end() && star->place.dec < place.dec + Nearest;
         ++star) {
        const double angle = AngleBetween(place, star->place);
        // Only a star that passes both tests narrows the search, so a faint neighbour can't
        // displace the right star by being closer.
        if (angle < best && std::abs(star->magnitude - magnitude) < MagnitudeTolerance) {
            best = angle;
            distance = star->distance;
        }
    }
    return distance;
}

/// "κ1" becomes "κ¹"; a star without a letter has its Flamsteed number.
std::string DesignationOf(const Json& names) {
    // Indexed by the value of the digit.
    static const char* const Raised[] = {"⁰", "¹", "²", "³", "⁴", "⁵", "⁶", "⁷", "⁸", "⁹"};
    std::string letter = TextOf(names, "bayer");
    if (letter.starts_with("undefined"))  // A slip of the source.
        letter.clear();
    std::string result;
    // Going byte by byte doesn't harm Greek letters: in UTF-8 their bytes are all above the range
    // of ASCII digits and are copied unchanged.
    for (const char c : letter)
        result += c >= '0' && c <= '9' ? std::string(Raised[c - '0']) : std::string(1, c);
    return result.empty() ? TextOf(names, "flam") : result;
}

/// Names in the languages of the program, without the marks of writing direction.
Json NamesOf(const Json& source, const char* english) {
    // The key in the source, then the key in the written file; they differ only for Chinese.
    static const std::pair<const char*, const char*> Languages[] = {
        {"de", "de"}, {"es", "es"}, {"fr", "fr"}, {"it", "it"},
        {"ja", "ja"}, {"ko", "ko"}, {"ru", "ru"}, {"zh", "zh_CN"}};
    Json names{{"en", TextOf(source, english)}};
    // A language without a name is left out instead of written empty. The English entry is there
    // in any case.
    for (const auto& [from, to] : Languages)
        if (const std::string name = TextOf(source, from); !name.empty())
            names[to] = name;
    return names;
}

void WriteJson(const fs::path& file, const Json& content) {
    std::ofstream(file) << content.dump(1) << '\n';
}

// The colour stays text, as it goes into the table unchanged. The place must keep the source's
// exact values for the figures' lines.
struct Star {
    int hipparcos;
    double magnitude;
    std::string colour;
    Place place;
};

std::vector<Star> ReadStars(const fs::path& file) {
    constexpr int Betelgeuse = 27989;  // The source has it paler than Aldebaran.
    std::vector<Star> stars;
    for (const Json& feature : ReadFeatures(file)) {
        const Json& properties = feature.at("properties");
        const int hipparcos = feature.at("id").get<int>();
        stars.push_back({hipparcos, properties.at("mag").get<double>(),
                         hipparcos == Betelgeuse ? "1.850" : TextOf(properties, "bv"),
                         PlaceOf(feature.at("geometry").at("coordinates"))});
    }
    // The number decides between equal magnitudes, so the order of the table doesn't depend on the
    // order of the source.
    std::sort(stars.begin(), stars.end(), [](const Star& a, const Star& b) {
        return std::pair(a.magnitude, a.hipparcos) < std::pair(b.magnitude, b.hipparcos);
    });
    return stars;
}

void ImportStars(const fs::path& sources, const fs::path& tables, const std::vector<Star>& stars) {
    const Zones zones(sources /
                      "python3-astropy/usr/lib/python3/dist-packages/astropy/coordinates/"
                      "data/constellation_data_roman87.dat");
    const auto parallaxes =
        ReadParallaxes(sources / "swe-basic-data/usr/share/libswe/ephe/sefstars.txt");
    const Json allNames = ReadJson(sources / "package/data/starnames.json");

    TextTable table({"hip", "hd", "magnitude", "bv", "ra", "dec", "distance", "constellation",
                     "designation", "named"});
    Json properNames = Json::object();
    for (const Star& star : stars) {
        // A star without an entry gets an empty object, from which each TextOf gives "", so the
        // rest needs no special case.
        const auto found = allNames.find(std::to_string(star.hipparcos));
        const Json names = found == allNames.end() ? Json::object() : *found;
        const std::string properName = TextOf(names, "name");
        const std::string designation = DesignationOf(names);
        const bool named = !properName.empty() || !designation.empty();
        std::string constellation = TextOf(names, "c");
        if (constellation.empty() || std::isdigit(constellation[0]))  // Seven hold a number.
            constellation = zones.At(star.place);
        const auto distance = DistanceOf(star.place, star.magnitude, parallaxes);
        const int hd = NumberIn(TextOf(names, "hd"));
        // Values must follow the order of the headings above. Unknown ones become empty cells: no
        // HD number, no distance, no name.
        table.Add({std::to_string(star.hipparcos), hd ? std::to_string(hd) : "",
                   Rounded(star.magnitude, 5), star.colour, Rounded(HoursOf(star.place), 9),
                   Rounded(star.place.dec, 8), distance ? Rounded(*distance, 5) : "", constellation,
                   designation, named ? "1" : ""});
        // Only stars with a proper name get translations, not those with just a letter or number.
        // The key holds the Hipparcos number plus 100000: 32349 becomes "name_hr132349".
        if (!properName.empty())
            properNames[fmt::format("name_hr{}", 100000 + star.hipparcos)] = NamesOf(names, "name");
    }
    table.Write(
        tables / "stars.tsv",
        fmt::format("Stars by magnitude, then Hipparcos number. ra in hours, dec in "
                    "degrees (J2000), distance in parsecs.\n{}; distances from Debian's "
                    "swe-basic-data (CC0);\nconstellations of unnamed stars by the zones in "
                    "Debian's python3-astropy (BSD-3-Clause).\nMade by: catalog import",
                    CelestialSource));
    WriteJson(tables / "star-names.json", properNames);
}

/// The package writes Latin as in ancient times, astronomers don't.
std::string OfficialName(const std::string& latinName) {
    // Compares the whole name as the source spells it; names not listed pass unchanged.
    static const std::map<std::string, std::string> names{
        {"Bootes", "Boötes"}, {"Canis Maior", "Canis Major"}, {"Ursa Maior", "Ursa Major"}};
    const auto name = names.find(latinName);
    return name == names.end() ? latinName : name->second;
}

/// Each line of a figure as a pair of Hipparcos numbers: its ends are places of stars.
void ImportConstellations(const fs::path& sources, const fs::path& tables,
                          const std::vector<Star>& stars) {
    // Looked up by exact equality of both coordinates, without tolerance, so neither side may be
    // rounded or folded. If two stars share a place, emplace keeps the first, which is the
    // brighter one because the stars come sorted.
    std::map<std::pair<double, double>, int> starAt;
    for (const Star& star : stars)
        starAt.emplace(std::pair(star.place.ra, star.place.dec), star.hipparcos);

    // The map puts the table in order of code and gives a repeated code a single row, with the
    // name read last.
    std::map<std::string, std::string> latinNames;
    Json names = Json::object();
    for (const Json& feature : ReadFeatures(sources / "package/data/constellations.json")) {
        const std::string code = feature.at("id");
        const Json& properties = feature.at("properties");
        latinNames[code] = OfficialName(TextOf(properties, "la"));
        names["name_" + code] = NamesOf(properties, "la");
    }
    TextTable table({"code", "latinName"});
    for (const auto& [code, name] : latinNames)
        table.Add({code, name});
    table.Write(
        tables / "constellations.tsv",
        fmt::format("The 88 constellations.\n{}\nMade by: catalog import", CelestialSource));
    WriteJson(tables / "constellation-names.json", names);

    TextTable lines({"constellation", "hip1", "hip2"});
    for (const Json& feature : ReadFeatures(sources / "package/data/constellations.lines.json")) {
        const auto starOf = [&](const Json& point) {
            const Place place = PlaceOf(point);
            const auto found = starAt.find({place.ra, place.dec});
            // A point without a star stops the import instead of leaving a gap in the figure.
            if (found == starAt.end())
                throw Engine::FormatError(fmt::format("{}: no star at {}, {}",
                                                      feature.at("id").get<std::string>(), place.ra,
                                                      place.dec));
            return std::to_string(found->second);
        };
        // A figure is a list of paths, and each path joins neighbouring points: A, B, C, D give
        // the lines AB, BC and CD. A path with fewer than two points gives none.
        for (const Json& path : feature.at("geometry").at("coordinates"))
            for (size_t i = 1; i < path.size(); ++i)
                lines.Add({feature.at("id"), starOf(path[i - 1]), starOf(path[i])});
    }
    lines.Write(tables / "constellation-lines.tsv",
                fmt::format("Lines of the constellations' figures, from star to star (Hipparcos "
                            "numbers).\n{}\nMade by: catalog import",
                            CelestialSource));
}

/// "SAB(rs)bc" → "SBb", "SA(s)0+" → "S0", "E5 pec" → "E5"; what comes after c counts as c.
std::string GalaxyClass(const std::string& type, std::string hubble) {
    // The catalogue's type decides first; the detailed class text is used only for elliptical and
    // spiral galaxies.
    if (type == "i")
        return "Irr";
    // Of several classes separated by commas, the first counts.
    if (const size_t end = hubble.find(','); end != std::string::npos)
        hubble.resize(end);
    std::string plain;  // Without what stands in brackets: rings.
    int depth = 0;
    for (const char c : hubble) {
        // Depth rises before the test and falls after it, so both brackets vanish with their
        // content: "SAB(rs)bc" becomes "SABbc".
        depth += c == '(';
        if (depth == 0)
            plain += c;
        depth -= c == ')';
    }
    if (type == "e") {
        // The digit is sought from the E onwards. Without an E or a digit the galaxy counts as
        // round, E0.
        const size_t at = plain.find_first_of("01234567", plain.find('E'));
        return fmt::format("E{}", at == std::string::npos ? '0' : plain[at]);
    }
    const bool barred = plain.starts_with("SB") || plain.starts_with("SAB");
    // Starts behind the S. Capital A and B aren't in the set, so in "SABbc" the first hit is the
    // small b.
    const size_t stage = plain.find_first_of("0abcdm", 1);
    // With no stage given, or no text at all, the middle class b is assumed.
    if (stage == std::string::npos)
        return barred ? "SBb" : "Sb";
    if (plain[stage] == '0')
        return "S0";
    // Letters compare by their order, so d and m are cut to c: "SAdm" becomes "Sc".
    return (barred ? "SB" : "S") + std::string(1, std::min(plain[stage], 'c'));
}

// Of a range only the part before the hyphen counts; without one the whole text is used. "IV"
// stands at index 3 and gives 4. Anything else, empty text included, throws, so a globular cluster
// without a class stops the import.
int RomanNumber(const std::string& text) {
    static const char* const Numbers[] = {"I",   "II",   "III", "IV", "V",  "VI",
                                          "VII", "VIII", "IX",  "X",  "XI", "XII"};
    const std::string first = text.substr(0, text.find('-'));
    const auto found = std::find(std::begin(Numbers), std::end(Numbers), first);
    if (found == std::end(Numbers))
        throw Engine::FormatError(fmt::format("no concentration class: \"{}\"", text));
    return static_cast<int>(found - std::begin(Numbers)) + 1;
}

/// Columns that are typed in from published figures. An import keeps what is there.
class TypedColumns {
public:
    // Must match the last four headings of the deep-sky table in name and order, since AddTo
    // appends the values in this sequence.
    static constexpr const char* Names[] = {"positionAngle", "inclination", "nearEdge", "winding"};

    // Reads the table of the previous import, which therefore has to exist.
    explicit TypedColumns(const fs::path& file) : table_(TextTable::Read(file)) {
        for (size_t i = 0; i < table_.Size(); ++i)
            rows_[table_[i].Text("name")] = i;
    }

    // The row must already begin with the object's name, by which the old row is found. An object
    // that is new to the table gets empty cells.
    void AddTo(std::vector<std::string>& row) const {
        const auto old = rows_.find(row.front());
        for (const char* column : Names)
            row.push_back(old == rows_.end() ? "" : table_[old->second].Text(column));
    }

private:
    TextTable table_;
    std::map<std::string, size_t> rows_;
};

void ImportDeepSky(const fs::path& sources, const fs::path& tables) {
    // Thousand parsecs from M1 to M110: published figures, rounded.
    static const double Distances[] = {
        2,     11.5, 10.4, 2.2,   7.5,   0.49,  0.3,   1.25,  7.9,   4.4,   1.9,   4.9,   6.8,
        9.3,   10.3, 1.75, 1.7,   1.5,   8.8,   1.6,   1.2,   3.2,   0.65,  3,     0.62,  1.6,
        0.42,  5.5,  1.2,  8.1,   778,   763,   860,   0.47,  0.85,  1.3,   1.4,   1.1,   0.3,
        0.16,  0.7,  0.41, 0.41,  0.18,  0.136, 1.6,   0.49,  0.77,  17100, 0.9,   8600,  1.4,
        17.9,  26.5, 5.4,  10.1,  0.79,  21000, 18000, 17000, 16100, 6.8,   9000,  5300,  12600,
        11000, 0.85, 10.3, 9.1,   9,     4,     17,    0.77,  9800,  20.9,  0.78,  14400, 0.49,
        12.9,  10,   3630, 3530,  4600,  18400, 18400, 16800, 16400, 19000, 15300, 18000, 19000,
        8.2,   1.1,  4900, 10100, 9600,  0.62,  13600, 17000, 17100, 6400,  15300, 2.5,   9550,
        11100, 7300, 6.4,  14100, 25600, 820};
    // The numbers go into the table as the type. A type that isn't listed makes the lookup throw.
    static const std::map<std::string, int> Types{{"s", 1},   {"e", 2},   {"i", 3},  {"gc", 4},
                                                  {"oc", 5},  {"sfr", 6}, {"pn", 7}, {"rn", 8},
                                                  {"snr", 9}, {"pos", 10}};
    // What the package lacks or has otherwise than later catalogues; places in hours and degrees
    static const std::map<std::string, std::pair<double, double>> Places{
        {"M40", {12.37103, 58.0847}},
        {"M41", {6.767, -20.757}},
        {"M44", {8.6733, 19.67}},
        {"M67", {8.855, 11.8}},
        {"M103", {1.5564, 60.65}}};
    // In degrees, unlike the package's arcminutes.
    static const std::map<std::string, double> Sizes{{"M16", 0.35},   {"M17", 0.33}, {"M40", 0.02},
                                                     {"M57", 0.0233}, {"M73", 0.05}, {"M76", 0.045},
                                                     {"M97", 0.0567}};
    static const std::map<std::string, std::string> GalaxyTypes{{"M51", "Sc"}, {"M102", "S0"}};
    // Has to be read before the new table is written to the same file at the end, or the typed
    // values would be lost.
    const TypedColumns typed(tables / "deep-sky.tsv");
    // Keyed by the designation in the larger catalogue, under which the Messier list names the
    // same object.
    std::map<std::string, std::string> hubbleTypes;
    for (const Json& feature : ReadFeatures(sources / "package/data/dsos.14.json"))
        hubbleTypes[feature.at("id")] = TextOf(feature.at("properties"), "morph");
    const Zones zones(sources /
                      "python3-astropy/usr/lib/python3/dist-packages/astropy/coordinates/"
                      "data/constellation_data_roman87.dat");

    TextTable table({"name", "type", "magnitude", "ra", "dec", "distance", "dimension",
                     "constellation", "galaxyType", "concentrationClass", "positionAngle",
                     "inclination", "nearEdge", "winding"});
    for (const Json& feature : ReadFeatures(sources / "package/data/messier.json")) {
        const Json& properties = feature.at("properties");
        const std::string name = feature.at("id"), type = properties.at("type");
        Place place = PlaceOf(feature.at("geometry").at("coordinates"));
        // The table above has hours, Place has degrees: 6.767 h becomes 101.505°.
        if (const auto better = Places.find(name); better != Places.end())
            place = {better->second.first * 15, better->second.second};
        const std::string sides = TextOf(properties, "dim");
        // Takes the longer side: for "8x11", atof stops at the x and gives 8, the rest gives 11.
        // Without an x, find returns npos, and npos + 1 is 0, so the whole text is simply read
        // twice.
        const double arcminutes = std::max(std::atof(sides.c_str()),
                                           std::atof(sides.substr(sides.find('x') + 1).c_str()));
        const bool galaxy = type == "s" || type == "e" || type == "i";
        const std::string designation = TextOf(properties, "desig");
        const auto size = Sizes.find(name);
        const auto galaxyType = GalaxyTypes.find(name);
        // Ten values in the order of the headings; the remaining four come from AddTo. Corrections
        // from the maps above take precedence over the package's values.
        std::vector<std::string> row{
            name,
            std::to_string(Types.at(type)),
            Rounded(properties.at("mag").get<double>(), 4),
            Rounded(HoursOf(place), 7),
            Rounded(place.dec, 7),
            Rounded(1000 * Distances[std::stoi(name.substr(1)) - 1], 6),
            Rounded(size == Sizes.end() ? arcminutes / 60 : size->second, 5),
            zones.At(place),
            galaxyType != GalaxyTypes.end() ? galaxyType->second
            : galaxy                        ? GalaxyClass(type, hubbleTypes[designation])
                                            : "",
            type == "gc" ? std::to_string(RomanNumber(TextOf(properties, "cl"))) : ""};
        typed.AddTo(row);
        table.Add(std::move(row));
    }
    table.Write(
        tables / "deep-sky.tsv",
        fmt::format("Messier's objects. ra in hours, dec and dimension in degrees, distance "
                    "in parsecs.\n"
                    "How galaxies stand, typed in from published values: positionAngle of the long "
                    "axis, from north to east;\n"
                    "inclination 0 seen from above, 90 from the edge; nearEdge is nearer to us, "
                    "where that is known;\n"
                    "winding is how photographs show the arms turning on their way outwards, "
                    "clockwise or anticlockwise, if they show it.\n"
                    "{}\nMade by: catalog import",
                    CelestialSource));
}

}  // namespace

// Both folders must be there beforehand, the second with a deep-sky table from an earlier run. The
// same sorted stars serve two steps, so that the numbers in the figures' lines are those in the
// star table.
void Import(const fs::path& sources, const fs::path& tables) {
    const std::vector<Star> stars = ReadStars(sources / "package/data/stars.14.json");
    ImportStars(sources, tables, stars);
    ImportConstellations(sources, tables, stars);
    ImportDeepSky(sources, tables);
}

}  // namespace Corvane::Catalog
