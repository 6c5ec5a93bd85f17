/*
 * Draws one flight as square panels side by side and saves the picture. Chart goes through the
 * pieces of the flight to find how long it runs around the Sun and which other body holds the
 * longest piece, then SunPanel and StayPanel draw these. Both treat a way as a function of the
 * Julian date, choose the scale from sampled distances and pass kilometres to a Panel. Panel
 * paints lines and dots on an enlarged canvas and holds texts back until Finish, which shrinks the
 * canvas and writes them, so Finish comes last.
 */
#include "tools/missions/Chart.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/AstroDate.h"
#include "engine/core/Errors.h"
#include "engine/text/FontFiles.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/maps/Picture.h"
#include "tools/missions/Bodies.h"
#include "tools/missions/Flights.h"

namespace Corvane::Missions {

using namespace Sky;
using Engine::Vector3;
using Maps::Picture;

namespace {

constexpr int Side = 640;    // pixels of a panel
// Lines and dots go onto a canvas of 1920 × 1920 that Finish scales to 640 × 640. Widths and radii
// are given in final pixels and multiplied by this.
constexpr int Fine = 3;      // finer while drawing
constexpr int Letters = 15;  // pixels

const Vector3 Paper{0.05f, 0.06f, 0.1f}, Faint{0.28f, 0.32f, 0.42f}, Bright{1, 0.75f, 0.3f},
    White{0.9f, 0.92f, 0.95f};

std::string DayText(double jd) {
    const Astronomy::AstroDate date(jd, 0);
    return fmt::format("{}-{:02}-{:02}", date.year, date.month, date.day);
}

/// A square view from the north onto the ecliptic.
class Panel {
public:
    /// `reach` km from the middle to the border.
    explicit Panel(double reach)
        : reach_(reach), fine_(Side * Fine, Side * Fine), picture_(Side, Side) {
        for (int y = 0; y < Side * Fine; ++y)
            for (int x = 0; x < Side * Fine; ++x)
                fine_.At(x, y) = Paper;
    }

    // A piece with an end outside the panel is left out whole, not cut at the border, so long ways
    // have to come as many short pieces.
    void Line(const Vector3D& from, const Vector3D& to, const Vector3& colour, double width) {
        const Point a = At(from), b = At(to);
        const double length = std::hypot(b.x - a.x, b.y - a.y);
        if (length > Side * Fine || !IsInside(a) || !IsInside(b))
            return;
        // Half a fine pixel between blots leaves no gaps. A width of 1.5 gives blots of radius 1.5
        // * 3 / 2 = 2.25 fine pixels.
        for (double s = 0; s <= length; s += 0.5) {
            const double share = length > 0 ? s / length : 0;
            Blot({a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share}, colour, width * Fine / 2);
        }
    }
    void Dot(const Vector3D& place, const Vector3& colour, double radius) {
        if (IsInside(At(place)))
            Blot(At(place), colour, radius * Fine);
    }
    /// Beside a place, where no other text stands yet.
    void Text(const Vector3D& place, const std::string& text, const Vector3& colour) {
        const Point at = At(place);
        if (IsInside(at))
            labels_.push_back({{at.x / Fine, at.y / Fine}, text, colour});
    }

    // Call it once, after the drawing: later lines would miss the scaled picture. The reference
    // points into the panel, so callers return a copy before the panel goes.
    const Picture& Finish() {
        picture_ = fine_.Scaled(Side, Side);
        for (const Label& label : labels_)
            Place(label);
        return picture_;
    }

private:
    struct Point {
        double x, y;
    };
    struct Label {
        Point at;
        std::string text;
        Vector3 colour;
    };
    struct Box {
        double left, top, right, bottom;
    };

    Point At(const Vector3D& place) const {
        // The middle is at 960 fine pixels. With a reach of 100 km, x = 50 lands at 960 * 1.5 =
        // 1440 and y = 50 at 960 * 0.5 = 480, since rows count downwards. z is dropped.
        const double scale = Side * Fine / 2.0;
        return {scale * (1 + place.x / reach_), scale * (1 - place.y / reach_)};
    }
    static bool IsInside(const Point& p) {
        return p.x >= 0 && p.y >= 0 && p.x < Side * Fine && p.y < Side * Fine;
    }
    void Blot(const Point& centre, const Vector3& colour, double radius) {
        for (int y = int(centre.y - radius); y <= int(centre.y + radius); ++y)
            for (int x = int(centre.x - radius); x <= int(centre.x + radius); ++x)
                if (x >= 0 && y >= 0 && x < Side * Fine && y < Side * Fine &&
                    std::hypot(x - centre.x, y - centre.y) <= radius)
                    fine_.At(x, y) = colour;
    }

    static double WidthOf(const std::string& text) {
        double width = 0;
        for (const char c : text)
            width += Face().Advance(Face().GlyphOf(c)) * Letters;
        return width;
    }
    static const Engine::FontFace& Face() {
        // Opened at the first use and shared by the panels. If opening throws, the static stays
        // unset and the next call tries again.
        static const auto face = [] {
            const auto file = Engine::FontFiles::Find("NotoSans-Regular.ttf");
            if (!file)
                throw Engine::IoError("the package fonts-noto-core is missing");
            return Engine::FontFiles::Open(*file, "");
        }();
        return *face;
    }

    void Place(const Label& label) {
        const double width = WidthOf(label.text);
        // Offsets of the text's start and baseline, in order of preference: right, left, above,
        // below, then higher or lower at the sides.
        const Point steps[] = {{8, 5},   {-8 - width, 5},   {-width / 2, -9}, {-width / 2, 20},
                               {8, -11}, {-8 - width, -11}, {8, 22},          {-8 - width, 22}};
        for (const Point& step : steps) {
            const double x = label.at.x + step.x, y = label.at.y + step.y;
            const Box box{x - 2, y - Letters + 1, x + width + 2, y + 4};
            // Boxes may touch but not overlap. Earlier labels choose first, and one that fits in
            // none of the eight spots is dropped silently.
            if (box.left < 0 || box.top < 0 || box.right > Side || box.bottom > Side ||
                std::any_of(taken_.begin(), taken_.end(), [&](const Box& other) {
                    return box.left < other.right && other.left < box.right &&
                           box.top < other.bottom && other.top < box.bottom;
                }))
                continue;
            taken_.push_back(box);
            Write(x, y, label);
            return;
        }
    }
    void Write(double x, double y, const Label& label) {
        for (const char c : label.text) {
            const uint32_t glyph = Face().GlyphOf(c);
            const Engine::GlyphPicture drawn = Face().Draw(glyph, Letters, {});
            for (int row = 0; row < drawn.height; ++row)
                for (int column = 0; column < drawn.width; ++column) {
                    const int px = int(std::lround(x)) + drawn.left + column;
                    const int py = int(std::lround(y)) - drawn.top + row;
                    if (px < 0 || py < 0 || px >= Side || py >= Side)
                        continue;
                    const float cover = drawn.coverage[size_t(row) * drawn.width + column] / 255.f;
                    Vector3& pixel = picture_.At(px, py);
                    pixel = pixel * (1 - cover) + label.colour * cover;
                }
            // x keeps its fraction and is rounded afresh for each glyph, so rounding errors don't
            // add up along the text.
            x += Face().Advance(glyph) * Letters;
        }
    }

    double reach_;
    Picture fine_, picture_;
    std::vector<Label> labels_;
    std::vector<Box> taken_;
};

struct Span {
    double from, to;
};

/// The craft's way against a body, finely where it turns quickly.
void DrawWay(Panel& panel, const Path& way, const Span& span) {
    // Steps are equal in time: a span of 600 days gives 600 * 86400 / 60000 = 864 seconds each.
    constexpr int Samples = 60000;
    Vector3D last = way(span.from);
    for (int i = 1; i <= Samples; ++i) {
        const Vector3D next = way(span.from + (span.to - span.from) * i / Samples);
        panel.Line(last, next, Bright, 1.5);
        last = next;
    }
}

void DrawOrbit(Panel& panel, SolarObject& body, double jd) {
    const Body shown(std::to_string(body.id));
    const double period = body.baseObject->Period(jd);
    constexpr int Samples = 360;
    for (int i = 0; i < Samples; ++i)
        panel.Line(shown.At(jd + period * i / Samples), shown.At(jd + period * (i + 1) / Samples),
                   Faint, 1);
}

/// Around the Sun, as far out as the craft meets something.
Picture SunPanel(const MissionSolarObject& flight, const MissionData& mission, const Span& span) {
    const Path way = [&](double jd) {
        return FromScene(flight.baseObject->GetHeliocentricEclipticPosition(jd, false));
    };
    struct Meeting {
        SolarObject* body;
        double jd;
    };
    std::vector<Meeting> meetings{{Objects::earth(), span.from}};
    // A link shorter than a day is dated at its middle, a longer one at its start: 100.0 to 100.5
    // gives 100.25, 100 to 300 gives 100.
    for (const ObjectLink& link : mission.tagLinks)
        for (SolarObject* body : Objects::Instance().solarObjects)
            if (body->objString == link.objID && body != Objects::sun() && !body->IsMoon)
                meetings.push_back({body, link.endJD - link.startJD < 1
                                              ? (link.startJD + link.endJD) / 2
                                              : link.startJD});
    // Wide enough for the way up to the last meeting
    double lastJD = span.from + 1, reach = 0;
    for (const Meeting& meeting : meetings)
        lastJD = std::max(lastJD, meeting.jd);
    // Samples stop at the last meeting or the span's end, whichever is earlier. What the craft
    // does after that may leave the panel.
    for (int i = 0; i <= 1000; ++i)
        reach = std::max(
            reach, way(std::lerp(span.from, std::min(lastJD, span.to), i / 1000.0)).magnitude());
    reach *= 1.12;

    Panel panel(reach);
    panel.Dot({}, {1, 0.95f, 0.6f}, 4);
    // Orbits first, then the way, then the dots, because later paint covers earlier.
    for (const Meeting& meeting : meetings)
        DrawOrbit(panel, *meeting.body, meeting.jd);
    DrawWay(panel, way, span);
    // The dot shows where the craft is on that date, taken from its own way and not from the
    // body's orbit.
    for (const Meeting& meeting : meetings) {
        panel.Dot(way(meeting.jd), White, 3);
        panel.Text(way(meeting.jd), meeting.body->name + " " + DayText(meeting.jd), White);
    }
    return panel.Finish();
}

/// Of one body against another one.
Path Against(BaseSolarObject& centre, BaseSolarObject& body) {
    // The Path holds references to both objects, so they have to outlive it.
    return [&](double jd) {
        return FromScene(body.GetHeliocentricEclipticPosition(jd, false) -
                         centre.GetHeliocentricEclipticPosition(jd, false));
    };
}

/// The pieces around a body and around its moons, which are added to `moons` with their dates.
Span StayAt(BaseSolarObject& body, const MissionSolarObject& flight, double endJD,
            std::map<BaseSolarObject*, double>& moons) {
    // Starts inside out so that matching pieces pull both ends into place. Starting at endJD also
    // keeps `from` from lying after it.
    Span stay{endJD, 0};
    for (const auto& piece : flight.baseObject->orbits()) {
        // A piece around a moon belongs to the stay if that moon circles the body when the piece
        // starts.
        const bool isAtMoon = piece->parent->Parent(piece->startJD) == &body;
        if (piece->parent != &body && !isAtMoon)
            continue;
        if (isAtMoon)
            moons.emplace(piece->parent, piece->startJD);
        stay = {std::min(stay.from, piece->startJD),
                std::max(stay.to, std::min(piece->finishJD, endJD))};
    }
    return stay;
}

/// Around the body where it stays longest.
Picture StayPanel(const MissionSolarObject& flight, BaseSolarObject& body, double endJD) {
    std::map<BaseSolarObject*, double> moons;
    const Span span = StayAt(body, flight, endJD, moons);
    const Path way = Against(body, *flight.baseObject);
    std::vector<double> distances;
    for (int i = 0; i < 4000; ++i)
        distances.push_back(way(span.from + (span.to - span.from) * i / 4000).magnitude());
    // Once sorted, the element at 4000 * 97 / 100 = 3880 is a distance that only about 3% of the
    // samples exceed. A short far stretch thus doesn't shrink the rest, but may run off the panel.
    std::sort(distances.begin(), distances.end());

    Panel panel(distances[distances.size() * 97 / 100] * 1.1);
    for (const auto& [moon, jd] : moons) {
        const Path orbit = Against(body, *moon);
        const double period = moon->Period(jd);
        for (int i = 0; i < 360; ++i)
            panel.Line(orbit(jd + period * i / 360), orbit(jd + period * (i + 1) / 360), Faint, 1);
        panel.Text(orbit(jd), moon->Name + " " + DayText(jd), White);
    }
    DrawWay(panel, way, span);
    const double radius = body.Radius * Astronomy::AstroConstants::EarthRadiusKM;
    // To scale, but at least 3 pixels: a radius of 2200 km with a reach of 11000 km gives 2200 /
    // 11000 * 320 = 64. Drawn after the way, the disc covers what passes before or behind the
    // body.
    panel.Dot({}, {0.85f, 0.8f, 0.65f},
              std::max(3.0, radius / distances[distances.size() * 97 / 100] / 1.1 * Side / 2));
    panel.Text({}, body.Name, White);
    panel.Text(way(span.from), DayText(span.from), White);
    panel.Text(way(span.to), DayText(span.to), White);
    return panel.Finish();
}

}  // namespace

int Chart(const std::string& name, const std::filesystem::path& file) {
    const Flights flights;
    MissionSolarObject& flight = Flights::Find(name);
    const auto& missions = MissionDataProvider::Instance().AllMissions();
    const auto mission = std::find_if(missions.begin(), missions.end(),
                                      [&](const MissionData& m) { return m.name == name; });
    constexpr double Today = 2461394;  // 20 December 2026
    const double endJD = std::min(flight.StopJD(), Today);

    // Pieces around the Sun, and those around the body where it stays longest
    std::vector<Picture> panels;
    Span around{0, 0};
    BaseSolarObject* body = nullptr;
    double sunEnd = 0;
    // Pieces are cut at endJD and compared singly, not summed for a body: 10 and 15 days at one
    // lose to 20 days at another. Stationary pieces don't count.
    for (const auto& piece : flight.baseObject->orbits()) {
        const Span span{piece->startJD, std::min(piece->finishJD, endJD)};
        if (piece->parent == Objects::sun()->baseObject.get())
            sunEnd = std::max(sunEnd, span.to);
        else if (piece->orbitType != SolarOrbit::Stationary &&
                 span.to - span.from > around.to - around.from) {
            around = span;
            body = piece->parent;
        }
    }
    if (sunEnd > 0)
        panels.push_back(SunPanel(flight, *mission, {flight.LaunchJD(), sunEnd}));
    // Beside a Sun panel, a stay needs a piece of more than 3 days, so a pass of 2 days gets no
    // panel of its own. Without a way around the Sun, a shorter one is drawn too.
    if (body && (sunEnd == 0 || around.to - around.from > 3))
        panels.push_back(StayPanel(flight, *body, endJD));

    Picture sheet(Side * int(panels.size()), Side);
    for (size_t i = 0; i < panels.size(); ++i)
        for (int y = 0; y < Side; ++y)
            for (int x = 0; x < Side; ++x)
                sheet.At(int(i) * Side + x, y) = panels[i].At(x, y);
    sheet.Save(file);
    fmt::print("written: {}\n", file.string());
    return 0;
}

}  // namespace Corvane::Missions
