#include "tools/texts/FigureTexts.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "astronomy/time/AstroDate.h"
#include "tools/figures/Figures.h"
#include "tools/texts/FigureWriter.h"

namespace Corvane::Texts {

using Figures::Body;
using Figures::Craft;

namespace {

constexpr const char* Source = "content/catalog/figures.tsv";
constexpr double Mile = 1.609344, Foot = 0.3048, Pound = 0.45359237;

/// Those that the plain tables show in the person's units.
const std::set<std::string> InBothUnits{"RADIUS", "MASS", "DENSITY",    "GRAVITY",
                                        "ORBIT",  "SIZE", "LAUNCH_MASS"};

/// Of a figure that is written with `most` at the utmost; no fewer than two.
int SignificantDigits(double value, int most) {
    for (int digits = 2; digits < most; ++digits) {
        const double step = std::pow(10, std::floor(std::log10(value)) + 1 - digits);
        if (std::abs(std::round(value / step) * step - value) < 1e-6 * value)
            return digits;
    }
    return most;
}

class Describer {
public:
    explicit Describer(const std::filesystem::path& content) {
        const auto table = ReadEntries(content / "texts/figure-words.tsv");
        for (size_t i = 0; i < Languages().size(); ++i) {
            std::map<std::string, std::string> words;
            for (const Entry& entry : table)
                words[entry.key] = entry.texts[i];
            writers_.emplace_back(Languages()[i], std::move(words));
        }
    }

    /// What is written from now on is about this object.
    void Begin(const std::string& tag, bool hasPlainTable) {
        tag_ = tag;
        hasPlainTable_ = hasPlainTable;
    }
    void Describe(const Body& body);
    void Describe(const Craft& craft);
    void DescribeNinth();

    std::vector<Entry> entries;

private:
    using Text = std::function<std::string(const FigureWriter&)>;

    void Add(const std::string& key, const Text& text) {
        Entry entry{key + "_TAG_VALUE_" + tag_, {}, Source};
        for (const FigureWriter& writer : writers_)
            entry.texts.push_back(text(writer));
        entries.push_back(std::move(entry));
    }

    void AddInUnits(const std::string& key, const Text& metric, const Text& imperial) {
        if (hasPlainTable_) {
            Add(key + "_METRIC", metric);
            Add(key + "_IMPERIAL", imperial);
        } else {
            Add(key, metric);
            Add(key + "_IMP", imperial);
        }
    }
    struct Unit {
        const char* name;
        double size = 1;  // of one, in that of the figure
    };
    void AddQuantity(const std::string& key, const Body::Figure& value, const Unit& metric,
                     const Unit& imperial, int digits) {
        const auto write = [&](const Unit& unit, int figures) -> Text {
            return [=](const FigureWriter& w) {
                return w.Quantity(*value / unit.size, unit.name, figures);
            };
        };
        // A comet of 3 km has 1.9 miles: "1.864" would say more than anybody knows.
        if (value)
            AddInUnits(key, write(metric, digits),
                       write(imperial, SignificantDigits(*value, std::min(digits, 4))));
    }
    void AddLargeQuantity(const std::string& key, const Body::Figure& value, const Unit& metric,
                          const Unit& imperial) {
        const auto write = [&](const Unit& unit) -> Text {
            return [=](const FigureWriter& w) {
                return w.LargeQuantity(*value / unit.size, unit.name);
            };
        };
        if (value)
            AddInUnits(key, write(metric), write(imperial));
    }
    void AddDate(const std::string& key, const std::optional<double>& jd) {
        if (jd)
            Add(key, [&](const FigureWriter& w) { return w.Date(*jd); });
    }

    void DescribeTemperature(const Body& body);
    void DescribeDiscovery(const Body& body);
    void DescribeFlight(const Craft& craft);

    std::vector<FigureWriter> writers_;
    std::string tag_;
    bool hasPlainTable_ = false;
};

void Describer::Describe(const Body& body) {
    AddQuantity("RADIUS", body.radius, {"km"}, {"mi", Mile}, 5);
    // The program would show its own line beside those.
    if (hasPlainTable_)
        Add("RADIUS", [](const FigureWriter&) { return "-"; });
    AddLargeQuantity("MASS", body.mass, {"kg"}, {"lb", Pound});
    if (!hasPlainTable_) {
        AddLargeQuantity("VOLUME", body.Volume(), {"km³"}, {"mi³", Mile * Mile * Mile});
        AddQuantity("SURFACE", body.Surface(), {"km²"}, {"mi²", Mile * Mile}, 3);
    }
    constexpr double PoundPerFoot = 0.016018463;  // g/cm³
    AddQuantity("DENSITY", body.Density(), {"g/cm³"}, {"lb/ft³", PoundPerFoot}, 3);
    AddQuantity("GRAVITY", body.Gravity(), {"m/s²"}, {"ft/s²", Foot}, 3);
    if (const auto speed = body.EscapeVelocity(); speed && !hasPlainTable_) {
        Add("ESCAPE_VELOCITY",
            [=](const FigureWriter& w) { return w.Quantity(*speed, "km/s", 3); });
        Add("ESCAPE_VELOCITY_IMPERIAL",
            [=](const FigureWriter& w) { return w.Quantity(*speed / Mile, "mi/s", 3); });
    }
    if (body.day)
        Add("DAY", [&](const FigureWriter& w) { return w.Hours(std::abs(*body.day)); });
    if (body.tilt)
        Add("AXIAL_TILT", [&](const FigureWriter& w) {
            return w.Number(std::round(*body.tilt * 10) / 10, 4) + "°";
        });
    DescribeTemperature(body);
    constexpr double Bar = 1e5, Thin = 1000;  // Pa
    if (const auto pressure = body.pressure)
        Add("PRESSURE", [&](const FigureWriter& w) {
            return *pressure < Thin ? w.Quantity(*pressure, "Pa", 3)
                                    : w.Quantity(*pressure / Bar, "bar", 3);
        });
    AddQuantity(body.tag == "Moon" ? "AVG_DISTANCE_FROM_EARTH" : "ORBIT", body.orbit, {"km"},
                {"mi", Mile}, 4);
    if (body.moons)
        Add("SATELLITES", [&](const FigureWriter& w) {
            const std::string year =
                body.counted ? " (" + std::to_string(*body.counted) + ")" : std::string();
            return w.Number(*body.moons, 3) + year;
        });
    DescribeDiscovery(body);
}

void Describer::DescribeTemperature(const Body& body) {
    const auto text = [&](bool isFahrenheit) -> Text {
        return [&body, isFahrenheit](const FigureWriter& w) {
            return body.coldest && body.hottest
                       ? w.Temperatures(*body.coldest, *body.hottest, isFahrenheit)
                       : w.Temperature(*body.mean, isFahrenheit);
        };
    };
    if (!body.mean && !(body.coldest && body.hottest))
        return;
    if (hasPlainTable_)
        return Add("TEMPERATURE", [&](const FigureWriter& w) {
            return text(false)(w) + " (" + text(true)(w) + ")";
        });
    Add("TEMPERATURE_C", text(false));
    Add("TEMPERATURE_F", text(true));
}

void Describer::DescribeDiscovery(const Body& body) {
    if (body.discovered)
        Add("DISCOVERED", [&](const FigureWriter&) { return std::to_string(*body.discovered); });
    if (!body.discoverers.empty())
        Add("DISCOVERER", [&](const FigureWriter& w) { return w.Names(body.discoverers); });
}

void Describer::Describe(const Craft& craft) {
    AddDate("LAUNCH_DATE", craft.launch);
    AddDate("ARRIVAL_DATE", craft.arrival);
    AddDate("LANDING_DATE", craft.landing);
    AddDate("END_DATE", craft.end);
    if (!craft.site.empty())
        Add("LAUNCH_SITE", [&](const FigureWriter& w) { return w.Word(craft.site); });
    AddQuantity("LAUNCH_MASS", craft.mass, {"kg"}, {"lb", Pound}, 5);
    AddQuantity("SIZE", craft.size, {"m"}, {"ft", Foot}, 2);
    // Lists with pictures know only one unit for these.
    if (craft.mass)
        Add("LAUNCH_MASS", [&](const FigureWriter& w) { return w.Quantity(*craft.mass, "kg", 5); });
    if (craft.size)
        Add("SIZE", [&](const FigureWriter& w) { return w.Quantity(*craft.size, "m", 2); });
    // The program would measure the height from the Sun, and take a day of the ground for the orbit
    // of what stands there.
    const auto hide = [this](const char* key) {
        Add(key, [](const FigureWriter&) { return "-"; });
    };
    if (!craft.hasGround || craft.isLander)
        hide("ELEV");
    if (craft.isLander)
        hide("PERIOD");
    if (craft.launch)
        DescribeFlight(craft);
}

/// "1997–2017", "since 1977"
void Describer::DescribeFlight(const Craft& craft) {
    const auto yearOf = [](double jd) { return std::to_string(Astronomy::AstroDate(jd, 0).year); };
    const auto end = craft.landing ? craft.landing : craft.end;
    const std::string from = yearOf(*craft.launch), to = end ? yearOf(*end) : "";
    Add("FLIGHT", [&](const FigureWriter& w) {
        return to.empty()   ? fmt::format(fmt::runtime(w.Word("since")), from)
               : to == from ? from
                            : from + "–" + to;
    });
}

/// What those who look for it expect.
void Describer::DescribeNinth() {
    Begin("Ninth", true);
    Add("MASS", [](const FigureWriter& w) {
        return fmt::format(fmt::runtime(w.Word("Earth masses")), "5–10");
    });
    Add("ORBIT", [](const FigureWriter& w) { return "400–800 " + w.Word("au"); });
}

}  // namespace

std::vector<Entry> DescribeFigures(const std::filesystem::path& content) {
    Describer describer(content);
    for (const Body& body : Figures::ReadBodies(content)) {
        describer.Begin(body.tag, body.isSmall);
        describer.Describe(body);
    }
    describer.DescribeNinth();
    for (const Craft& craft : Figures::ReadCraft(content)) {
        describer.Begin(craft.tag, true);
        describer.Describe(craft);
    }
    return std::move(describer.entries);
}

std::vector<Entry> TitlesOfUnits(const std::vector<Entry>& titles) {
    constexpr std::string_view End = "_TAG_NAME";
    std::vector<Entry> more;
    for (const Entry& title : titles) {
        const std::string key = title.key.substr(0, title.key.size() - End.size());
        if (!InBothUnits.contains(key))
            continue;
        for (const char* unit : {"_METRIC", "_IMPERIAL"}) {
            more.push_back(title);
            more.back().key = key + unit + std::string(End);
        }
    }
    return more;
}

}  // namespace Corvane::Texts
