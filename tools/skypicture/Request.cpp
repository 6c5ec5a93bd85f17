/*
 * Turns the words of a command line into a Request, and holds the usage text. Parse goes through
 * the words once: it handles the switches and the body itself and looks up options with a value in
 * a table, whose setters convert and check them with the small parsers before it. Mistakes are
 * raised as UsageError, with the option's name put in front of what a setter complains about.
 * Rules between options are checked after the last word, so the order in which they are given
 * doesn't matter.
 */
#include "tools/skypicture/Request.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <functional>
#include <map>
#include <sstream>

#include "astronomy/time/DateText.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/core/Errors.h"

using Corvane::Sky::Standpoint::LonLat;

namespace {

// An empty answer means that the text is malformed; callers notice it because they ask for one or
// two numbers. "8,200" gives 8 and 200, while "8," gives nothing, since no number follows the
// separator. Too many numbers come back as they are and fail the caller's count.
std::vector<double> Numbers(const std::string& text, char separator) {
    std::vector<double> numbers;
    const char *at = text.data(), *end = text.data() + text.size();
    while (true) {
        double number;
        // The number has to start right here: from_chars skips no spaces and takes no plus sign.
        // The decimal sign is a point whatever the locale.
        const auto [next, error] = std::from_chars(at, end, number);
        if (error != std::errc())
            return {};
        numbers.push_back(number);
        if (next == end)
            return numbers;
        // There is a character to look at, because the end was ruled out just before.
        if (*next != separator)
            return {};
        at = next + 1;
    }
}

// Both limits are allowed. A decimal comma is refused and not half read: "1,5" makes two numbers.
double Number(const std::string& text, double least, double most) {
    const std::vector<double> numbers = Numbers(text, ',');
    // The range is tested as a negation so that "nan", which from_chars accepts, fails as well:
    // its comparisons are false.
    if (numbers.size() != 1 || !(numbers[0] >= least && numbers[0] <= most))
        throw UsageError(
            fmt::format("expected a number from {:g} to {:g}, got {}", least, most, text));
    return numbers[0];
}

// Longitude comes first. West can be written as -104 or as 256, and the value is kept as given,
// not brought into one range.
LonLat Place(const std::string& text) {
    const std::vector<double> numbers = Numbers(text, ',');
    if (numbers.size() != 2 || std::abs(numbers[0]) > 360 || std::abs(numbers[1]) > 90)
        throw UsageError("expected degrees east and north, as in -104,25, got " + text);
    return {numbers[0], numbers[1]};
}

// The first number stays in hours, it isn't turned into degrees here.
Request::RaDec RaDecOf(const std::string& text) {
    const std::vector<double> numbers = Numbers(text, ',');
    if (numbers.size() != 2 || std::abs(numbers[0]) > 24 || std::abs(numbers[1]) > 90)
        throw UsageError("expected hours and degrees, as in 5.6,-1.2, got " + text);
    return {numbers[0], numbers[1]};
}

// There are no limits, because the aim may lie far outside the disc, as 30,-22 does in the album.
Request::Point PointOf(const std::string& text) {
    const std::vector<double> numbers = Numbers(text, ',');
    if (numbers.size() != 2)
        throw UsageError("expected radii right and up, as in 0.9,0, got " + text);
    return {numbers[0], numbers[1]};
}

// The speed may be negative, the number of frames may not. The upper limit keeps the conversion to
// int in range, and a fraction is cut off: 200.9 gives 200 frames.
Request::Run RunOf(const std::string& text) {
    const std::vector<double> numbers = Numbers(text, ',');
    if (numbers.size() != 2 || numbers[1] < 0 || numbers[1] > 1e6)
        throw UsageError("expected days a second and frames, as in 8,200, got " + text);
    return {numbers[0], int(numbers[1])};
}

// The text is taken by value because its commas are overwritten. Empty pieces and repetitions
// vanish: "stars,,orbits,stars" gives orbits and stars. The word "all" counts only by itself;
// within a list it is refused like an unknown one.
std::set<std::string> Shown(std::string text) {
    const std::set<std::string> known{"stars", "milkyway", "figures", "deepsky",
                                      "belt",  "orbits",   "flares"};
    if (text == "all")
        return known;
    std::set<std::string> shown;
    std::replace(text.begin(), text.end(), ',', ' ');
    std::istringstream stream(text);
    // The word is inserted in the loop's last part, and so only after it has passed the check.
    for (std::string word; stream >> word; shown.insert(word)) {
        if (!known.contains(word))
            throw UsageError(
                "expected some of stars, milkyway, figures, deepsky, belt, orbits, flares, or "
                "all; got " +
                word);
    }
    return shown;
}

// A single number gets the latitude 0: "90" is read as "90,0".
LonLat FromSun(const std::string& text) {
    return Place(text.find(',') == std::string::npos ? text + ",0" : text);
}

double Date(const std::string& text) {
    if (text == "now")
        return Corvane::TimeUtils::GetNowJD();
    double JD;
    try {
        JD = Corvane::Astronomy::ParseDate(text);
    } catch (const Engine::FormatError& error) {
        // Parse catches only UsageError to add the option's name, so the date parser's error is
        // turned into one here.
        throw UsageError(error.what());
    }
    // Both end dates themselves are allowed.
    if (JD < Corvane::Astronomy::FirstDate || JD > Corvane::Astronomy::LastDate)
        throw UsageError("dates go from the year -998 to 6000, got " + text);
    return JD;
}

// Has the signature of a Setter and so stands in the table without a lambda. The separator is a
// lower-case x, and fractions are cut off: 100.7x50 gives 100 by 50.
void Size(Request& request, const std::string& text) {
    const std::vector<double> sides = Numbers(text, 'x');
    if (sides.size() != 2 || sides[0] < 16 || sides[1] < 16 || sides[0] > 8192 || sides[1] > 8192)
        throw UsageError("expected a size from 16x16 to 8192x8192, got " + text);
    request.width = int(sides[0]);
    request.height = int(sides[1]);
}

using Setter = std::function<void(Request&, const std::string&)>;

/// Options with a value. New ones need a line here and one in the help.
const std::map<std::string, Setter>& Options() {
    using R = Request;
    using S = std::string;
    // Built at the first call and shared from then on. Parse relies on it: it compares an iterator
    // from one call with the end from another, which is valid only within the same map. Setters
    // simply assign, so of a repeated option the last value stays.
    static const std::map<std::string, Setter> options{
        {"--out", [](R& r, const S& v) { r.out = v; }},
        {"--date", [](R& r, const S& v) { r.JD = Date(v); }},
        {"--over", [](R& r, const S& v) { r.over = Place(v); }},
        {"--from-sun", [](R& r, const S& v) { r.fromSun = FromSun(v); }},
        {"--from", [](R& r, const S& v) { r.from = v; }},
        {"--before", [](R& r, const S& v) { r.before = v; }},
        {"--within", [](R& r, const S& v) { r.within = Number(v, 0, 1e5); }},
        {"--distance", [](R& r, const S& v) { r.distance = Number(v, 1.0001, 1e9); }},
        {"--above", [](R& r, const S& v) { r.above = Place(v); }},
        {"--au", [](R& r, const S& v) { r.au = Number(v, 1e-9, 1e6); }},
        {"--aim", [](R& r, const S& v) { r.aim = PointOf(v); }},
        {"--template", [](R& r, const S& v) { r.templatePath = v; }},
        {"--look", [](R& r, const S& v) { r.look = RaDecOf(v); }},
        {"--show", [](R& r, const S& v) { r.shown = Shown(v); }},
        {"--run", [](R& r, const S& v) { r.run = RunOf(v); }},
        {"--orrery", [](R& r, const S& v) { r.orrery = Number(v, 0, 1); }},
        {"--interior", [](R& r, const S& v) { r.interior = Number(v, 0, 1); }},
        {"--fill", [](R& r, const S& v) { r.fill = Number(v, 1e-4, 100); }},
        {"--fov", [](R& r, const S& v) { r.fieldOfView = Number(v, 1e-3, 120); }},
        {"--size", Size},
        {"--roll", [](R& r, const S& v) { r.roll = Number(v, -360, 360); }},
        {"--quality", [](R& r, const S& v) { r.quality = int(Number(v, 0, 10)); }},
        {"--clock", [](R& r, const S& v) { r.clock = Number(v, 0, 1e6); }},
        {"--mark", [](R& r, const S& v) { r.mark = Place(v); }},
        {"--bench", [](R& r, const S& v) { r.benchFrames = int(Number(v, 1, 1e6)); }},
    };
    return options;
}

}  // namespace

// The defaults and limits in this text are written by hand. Nothing ties them to the values in the
// code, so a change there needs one here. Neighbouring literals are joined by the compiler, and
// only \n ends a line of the output.
const char* Request::Help() {
    return "usage: skypicture BODY --out FILE.png [options]\n"
           "       BODY is a planet, a moon, a comet, an asteroid, a spacecraft or a satellite, "
           "by\n"
           "       its name, tag or number; or a star with a name, such as Spica\n"
           "       skypicture Sky --look RA,DEC --out FILE.png    the sky without the Earth; hours "
           "and\n"
           "                                              degrees, north up\n"
           "       skypicture --template PATH --out FILE.png      a component template; --distance "
           "in units\n"
           "       skypicture BODY --bench N [options]    N frames, prints times\n"
           "       skypicture --album DIR                 many pictures, and a sheet of them\n"
           "       skypicture --deepsky FILE              all galaxies, clusters and nebulae on "
           "one "
           "sheet\n"
           "       skypicture --lines                     how far lines are off their bodies\n"
           "       skypicture --list                      bodies with their maps\n"
           "  --date T         UTC (2024-04-08T18:17), a Julian date or now; default "
           "2000-01-01T12:00 "
           "or,\n"
           "                   for spacecraft, the middle of their mission or of their stay on the "
           "ground\n"
           "  --over LON,LAT   above that point; with --noon the date moves on to the next noon "
           "there\n"
           "  --from-sun A[,LAT]  A degrees east of where the Sun stands overhead: 0 is a full "
           "disc,\n"
           "                   90 half of one, 140 a thin crescent\n"
           "  --above LON,LAT  in that direction of the ecliptic\n"
           "  --from OBJECT    in the direction of that object; default: Earth\n"
           "  --before OBJECT  that one stands behind, both in sunlight, at the best moment of the "
           "next\n"
           "                   day; --within D looks for it in the next D days\n"
           "  --distance R     radii from the centre, or\n"
           "  --au D           the same in astronomical units, or\n"
           "  --fill F         the disc takes this share of the picture's height; default 0.8\n"
           "  --show LIST      around the body: stars, milkyway, figures, deepsky, belt, orbits,\n"
           "                   flares or all\n"
           "  --interior P     opens a planet, from 0, closed, to 1; seen from before the opening "
           "by default\n"
           "  --ground         the body's ground in full detail, with names, as the program shows "
           "it "
           "from near\n"
           "  --effects        bright things glow, as in the program\n"
           "  --run S,N        first lets time run at S days a second for N frames\n"
           "  --orrery P       from 0, real sizes, to 1, the compact orrery\n"
           "  --fov D          vertical field of view, default 30\n"
           "  --aim X,Y        the picture's centre, in radii right and up of the body's\n"
           "  --size WxH       default 1280x720\n"
           "  --roll D         turns the picture; 0 has the body's north up\n"
           "  --quality 0..10  of the device, default 10\n"
           "  --clock S        second of moving clouds, default 0\n"
           "  --mark LON,LAT   draws a small cross there and prints its pixel\n";
}

// Either answers a request that keeps the rules below or throws UsageError. --album, --deepsky,
// --lines and --list from the help aren't known here and would be refused, so they have to be
// dealt with before this is called.
Request Request::Parse(const std::vector<std::string>& words) {
    Request request;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (word == "--noon") {
            request.atNoon = true;
        } else if (word == "--effects") {
            request.effects = true;
        } else if (word == "--ground") {
            request.ground = true;
        } else if (!word.starts_with("--")) {
            // A name with a space has to arrive as a single word, or its second part is taken for
            // another body.
            if (!request.body.empty())
                throw UsageError("one body at a time, got " + request.body + " and " + word);
            request.body = word;
        } else {
            const auto option = Options().find(word);
            if (option == Options().end())
                throw UsageError("no such option: " + word);
            // Checked before the index moves on, as the value is read without a further test.
            if (i + 1 == words.size())
                throw UsageError(word + " needs a value");
            try {
                // Takes the next word whatever it looks like, and the loop goes on behind it. That
                // lets values begin with a minus, as in "--over -104,25"; it also means that
                // "--out --noon" names a file "--noon".
                option->second(request, words[++i]);
            } catch (const UsageError& error) {
                // The message then reads, for instance, "--fov: expected a number from 0.001 to
                // 120, got 200".
                throw UsageError(word + ": " + error.what());
            }
        }
    }
    // The two are equal when both are given or neither is, so this asks for exactly one of them.
    if (request.body.empty() == request.templatePath.empty())
        throw UsageError("expected a body or a template");
    // Works in both directions: Sky without --look is refused, and so is --look with a body or a
    // template.
    if (request.IsSky() != request.look.has_value())
        throw UsageError("--look and the body Sky go together");
    // Only when nothing was asked for: "--show figures" is left as it is, without stars.
    if (request.IsSky() && request.shown.empty())
        request.shown = {"stars", "milkyway"};
    // Noon is that of a place, so one is needed. --over without --noon is fine and leaves the date
    // alone.
    if (request.atNoon && !request.over)
        throw UsageError("--noon goes with --over");
    return request;
}
