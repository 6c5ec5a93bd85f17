/*
 * Draws one figure about a body or a craft as the text of an SVG picture. Draw finds the method
 * for a key in one of two tables and lets it fill a fresh canvas, whose text it returns. The
 * methods share the figures copied by the constructor and the photographs of a Portraits that the
 * caller keeps alive. Where things are compared, a method first finds a scale at which both fit,
 * then places them in picture units, with y downwards. What is drawn later covers what came
 * before.
 */
#include "tools/infographics/Pictures.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Errors.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Infographics {

namespace {

constexpr double Top = 8, Bottom = Svg::Height - 8;  // of what is drawn
constexpr double Room = Bottom - Top;
constexpr double Left = Svg::Middle.x - Svg::Narrow / 2, Right = Svg::Middle.x + Svg::Narrow / 2;
constexpr double PersonHeight = 1.75;  // metres
constexpr double EarthGravity = 9.8;
constexpr double Rings = 2.25;  // radii of Saturn

bool IsMoon(const std::string& tag) {
    return Sky::Objects::Instance().SolarObjectByTag(tag)->IsMoon;
}

}  // namespace

Pictures::Pictures(const std::vector<Figures::Body>& bodies,
                   const std::vector<Figures::Craft>& craft, Portraits& portraits)
    : portraits_(portraits) {
    for (const Figures::Body& body : bodies)
        bodies_[body.tag] = body;
    for (const Figures::Craft& each : craft)
        craft_[each.tag] = each;
}

std::string Pictures::Draw(const std::string& key, const std::string& tag) {
    using ForBody = void (Pictures::*)(Svg&, const Figures::Body&);
    using ForCraft = void (Pictures::*)(Svg&, const Figures::Craft&);
    static const std::map<std::string, ForBody> bodyPictures{
        {"RADIUS", &Pictures::DrawRadius},
        {"MASS", &Pictures::DrawMass},
        {"GRAVITY", &Pictures::DrawGravity},
        {"TEMPERATURE", &Pictures::DrawTemperature},
        {"ORBIT", &Pictures::DrawOrbit},
        {"AVG_DISTANCE_FROM_EARTH", &Pictures::DrawWayToEarth},
        {"DISTANCE_FROM_EARTH", &Pictures::DrawWayToEarth},
        {"DAY", &Pictures::DrawDay},
        {"AXIAL_TILT", &Pictures::DrawTilt}};
    static const std::map<std::string, ForCraft> craftPictures{{"SIZE", &Pictures::DrawSize},
                                                               {"FLIGHT", &Pictures::DrawFlight}};
    Svg svg;
    // Key and tag must fit the same table: RADIUS with a tag known only as a craft falls through
    // both branches and throws.
    if (const auto draw = bodyPictures.find(key);
        draw != bodyPictures.end() && bodies_.contains(tag))
        (this->*draw->second)(svg, bodies_.at(tag));
    else if (const auto fly = craftPictures.find(key);
             fly != craftPictures.end() && craft_.contains(tag))
        (this->*fly->second)(svg, craft_.at(tag));
    else
        throw Engine::ArgumentError("nobody has drawn " + key + " of " + tag);
    return svg.Text();
}

// Comparisons look up the Earth, the Moon and the Sun here, so these must be among the bodies even
// if only another one is drawn; at() throws std::out_of_range otherwise.
const Figures::Body& Pictures::Body(const std::string& tag) const {
    return bodies_.at(tag);
}

// The radius is that of the globe alone: Saturn's rings reach beyond it. The halo goes first so
// that the Sun's disc covers its middle.
void Pictures::Portrait(Svg& svg, const std::string& tag, const Point& centre, double radius,
                        double turn) {
    const Portraits::Body& portrait = portraits_.Of(tag);
    if (tag == "Sun")
        svg.Disc(centre, radius * 1.35, "url(#halo)");
    const bool isBall = tag != "Sun";
    const Svg::Look look{portrait.fill, portrait.flatness, portrait.isRound, turn, isBall};
    svg.Picture(portrait.png, centre, radius, look);
    // What lies behind it would shine through a ringed globe.
    if (tag == "Saturn")
        svg.Picture(portrait.png, centre, radius, {look.fill, look.flatness, true, turn, isBall});
}

// Saturn's globe shrinks so that its rings end at the radius: of 30, the globe gets 30 / 2.25 =
// 13.3.
void Pictures::WholePortrait(Svg& svg, const std::string& tag, const Point& centre, double radius) {
    Portrait(svg, tag, centre, tag == "Saturn" ? radius / Rings : radius);
}

// --- Size and mass ---

/// Beside the Earth; small ones beside the Moon, tiny ones beside a mountain.
void Pictures::DrawRadius(Svg& svg, const Figures::Body& body) {
    constexpr double Small = 2400, Tiny = 50;  // km
    if (body.tag == "Sun")
        return DrawSunBesideEarth(svg);
    if (body.radius < Tiny)
        return DrawBesideMountain(svg, body);
    // The Moon itself goes beside the Earth. Other moons get the Moon, even one above 2400 km; a
    // planet of 3390 km gets the Earth.
    const bool isSmall = body.tag != "Moon" && (body.radius < Small || IsMoon(body.tag));
    const std::string other = isSmall || body.tag == "Earth" ? "Moon" : "Earth";
    const double otherRadius = Body(other).radius;
    constexpr double Gap = 14;
    const double width = body.tag == "Saturn" ? Rings * body.radius : body.radius;
    // The first limit keeps the larger globe within the height, the second both widths and the gap
    // within Narrow, with 6 units free on either side.
    const double scale = std::min(Room / 2 / std::max(body.radius, otherRadius),
                                  (Svg::Narrow - Gap - 12) / 2 / (width + otherRadius));
    const double a = width * scale, b = otherRadius * scale;
    const double left = Svg::Middle.x - a - b - Gap / 2;
    Portrait(svg, body.tag, {left + a, Svg::Middle.y}, body.radius * scale);
    Portrait(svg, other, {left + 2 * a + Gap + b, Svg::Middle.y}, b);
}

/// The Earth is a speck at the Sun's edge, so a lens shows it.
void Pictures::DrawSunBesideEarth(Svg& svg) {
    constexpr double Radius = 170;
    // At the same scale as the Sun's disc: 170 * 6371 / 695700 gives a radius of about 1.6 units.
    const double earth = Radius * Body("Earth").radius / Body("Sun").radius;
    Portrait(svg, "Sun", {Left + 70 - Radius, Svg::Middle.y}, Radius);
    const Point speck{Left + 88, 92}, lens{Right - 34, 46};
    constexpr double Glass = 27;
    svg.Line(speck, lens, Ink::Muted, 1);
    svg.Disc(speck, earth, Ink::Accent);
    svg.Ring(speck, earth + 3, Ink::Muted, 1);
    svg.Disc(lens, Glass + 3, Ink::Ground);
    Portrait(svg, "Earth", lens, Glass - 4);
    svg.Ring(lens, Glass, Ink::Muted, 1.5);
}

void Pictures::DrawBesideMountain(Svg& svg, const Figures::Body& body) {
    constexpr double Everest = 8.85, Foot = 30;  // km; how wide it is
    const double scale =
        std::min(Room / 2 / body.radius, (Svg::Narrow - 16) / (2 * body.radius + Foot));
    const double radius = body.radius * scale, height = Everest * scale, foot = Foot * scale;
    const double left = Svg::Middle.x - radius - foot / 2 - 4;
    Portrait(svg, body.tag, {left + radius, Bottom - radius}, radius);
    const double x = left + 2 * radius + 8;
    // Takes shares of the mountain's width and height, from its left foot: (0.5, 1) is the summit,
    // above the middle of the foot.
    const auto at = [&](double along, double up) {
        return fmt::format("{:.2f} {:.2f}", x + along * foot, Bottom - up * height);
    };
    svg.Add(R"(<path d="M{}L{}L{}L{}L{}L{}L{}Z" fill="#5b6a85"/>)", at(0, 0), at(0.2, 0.38),
            at(0.3, 0.45), at(0.5, 1), at(0.66, 0.62), at(0.78, 0.5), at(1, 0));
    // The snow's outer points lie on the slopes above: halfway from (0.3, 0.45) to (0.5, 1) is
    // about (0.4, 0.72). Whoever moves the slopes must move these too.
    svg.Add(R"(<path d="M{}L{}L{}L{}L{}L{}Z" fill="#ebf0f8"/>)", at(0.5, 1), at(0.4, 0.72),
            at(0.46, 0.66), at(0.52, 0.74), at(0.57, 0.67), at(0.615, 0.73));
    svg.Line({Left, Bottom}, {Right, Bottom}, Ink::Faint, 1.5);
}

/// The Sun on a balance with all planets.
void Pictures::DrawMass(Svg& svg, const Figures::Body&) {
    // The larger y is the lower end, so the Sun's side sinks. 84 is halfway between 104 and 64,
    // which puts the beam on the pivot.
    const Point pivot{Svg::Middle.x, 84}, low{pivot.x - 56, 104}, high{pivot.x + 56, 64};
    svg.Add(R"(<path d="M{} {}L{} {}L{} {}Z" fill="{}"/>)", pivot.x, pivot.y, pivot.x - 15, Bottom,
            pivot.x + 15, Bottom, Ink::Faint);
    svg.Line(low, high, Ink::Muted, 4);
    constexpr double Sun = 30;
    Portrait(svg, "Sun", {low.x + 2, low.y - Sun - 4}, Sun);
    struct Ball {
        const char* tag;
        double x, y, radius;
    };
    // Offsets from the beam's high end, then radii, in picture units and not to scale; negative y
    // is up. Saturn's 7.5 is its globe, the rings reach 16.9.
    const Ball planets[] = {{"Jupiter", -6, -15, 11},  {"Saturn", 17, -17, 7.5},
                            {"Neptune", -24, -1, 5.5}, {"Uranus", 10, -32, 5.5},
                            {"Earth", 30, -22, 3.5},   {"Venus", -18, -13, 3.5},
                            {"Mars", 22, -31, 2.5},    {"Mercury", -8, -30, 2.2}};
    for (const Ball& ball : planets)
        Portrait(svg, ball.tag, high + Point{ball.x, ball.y}, ball.radius);
}

// --- On the ground ---

/// How high somebody jumps there who makes half a metre on the Earth.
void Pictures::DrawGravity(Svg& svg, const Figures::Body& body) {
    constexpr double Jump = 0.5, Ground = 106, Globe = 52, Reach = 1.12;  // of the arms
    // The same take-off reaches a height inverse to gravity: at 1.62 m/s² that is 0.5 * 9.8 / 1.62
    // = 3.02 m. The body's gravity must be known.
    const double there = Jump * EarthGravity / *body.Gravity();
    // The higher jump and 1.96 m up to the hands must fit above the ground. With 3.02 m, 98 units
    // hold 4.98 m, so a metre is 19.7 units.
    const double scale = (Ground - Top) / (std::max(there, Jump) + Reach * PersonHeight);
    const auto draw = [&](const std::string& tag, double x, double height, const char* colour) {
        const Portraits::Body& globe = portraits_.Of(tag);  // Rings would be in the way.
        // The centre lies below the ground by the flattened half-height, so that the globe's top
        // just touches it whatever the flatness.
        svg.Picture(globe.png, {x, Ground + Globe * globe.flatness}, Globe,
                    {globe.fill, globe.flatness, true, 0, tag != "Sun"});
        const double feet = Ground - height * scale;
        svg.Person({x, feet}, PersonHeight * scale, colour, true);
        const double beside = x + 0.34 * PersonHeight * scale + 4;
        if (height * scale > 5)
            svg.Arrow({beside, Ground}, {beside, feet}, colour, 2);
    };
    constexpr double Aside = 41;
    if (body.tag == "Earth")
        return draw("Earth", Svg::Middle.x, Jump, Ink::Accent);
    draw("Earth", Svg::Middle.x - Aside, Jump, Ink::Muted);
    draw(body.tag, Svg::Middle.x + Aside, there, Ink::Accent);
}

/// A column from the coldest to the hottest place, with marks where water freezes and boils.
void Pictures::DrawTemperature(Svg& svg, const Figures::Body& body) {
    constexpr double Zero = -273, Usual = 500, Sunny = 6000;
    const double coldest = body.coldest.value_or(*body.mean);
    const double hottest = body.hottest.value_or(*body.mean);
    const double most = hottest > Usual ? Sunny : Usual;
    // Gives a y, so hotter is smaller: -273 lies 4 units above Bottom, the scale's hottest 4 below
    // Top. Freezing on the usual scale is 273 / 773, about 35%, of the way up.
    const auto heightOf = [&](double degrees) {
        return Bottom - 4 - (degrees - Zero) / (most - Zero) * (Room - 8);
    };
    constexpr double X = Svg::Middle.x + 14, Half = 9;
    WholePortrait(svg, body.tag, {Left + 37, Svg::Middle.y}, 30);
    svg.Add(R"(<rect x="{}" y="{}" width="{}" height="{}" rx="{}" fill="#1b2740"/>)", X - Half, Top,
            2 * Half, Room, Half);
    // A single temperature is a mark as high as wide.
    const double middle = (heightOf(coldest) + heightOf(hottest)) / 2;
    const double length = std::max(heightOf(coldest) - heightOf(hottest), 2 * Half);
    // Near absolute zero, the minimum length would push the bar's lower end out of the column; the
    // clamp moves it back inside.
    const double top = std::clamp(middle - length / 2, Top, Bottom - length);
    svg.Add(
        R"svg(<rect x="{}" y="{:.2f}" width="{}" height="{:.2f}" rx="{}" fill="url(#heat)"/>)svg",
        X - Half, top, 2 * Half, length, Half);
    const double boils = heightOf(100), freezes = heightOf(0);
    constexpr double Icon = X + 40;
    // The line crosses the column at the true height and only then bends to its icon, which is
    // moved aside to keep both icons apart.
    const auto mark = [&](double height, double iconHeight) {
        svg.Path({{X - Half, height}, {X + Half + 5, height}, {Icon - 12, iconHeight}}, Ink::White,
                 1.2);
    };
    // Bubbles and steam over a pot
    const double pot = std::min(boils - 12, Bottom - 12);
    mark(boils, pot);
    svg.Add(R"(<path d="M{0} {1}h18v6a4 4 0 0 1 -4 4h-10a4 4 0 0 1 -4 -4z" fill="{2}"/>)", Icon - 9,
            pot - 2, Ink::Warm);
    for (const double x : {-5.0, 0.0, 5.0})
        svg.Add(
            R"(<path d="M{:.1f} {:.1f}q2.5 -2.5 0 -5t0 -5" fill="none" stroke="{}" stroke-width="1.4" stroke-linecap="round"/>)",
            Icon + x, pot - 4.5, Ink::Warm);
    // On the scale up to 6000 degrees, boiling and freezing are 100 / 6273, or 1.6%, apart, too
    // close for two marks.
    if (most == Sunny)
        return;
    const Point flake{Icon, freezes + 12};
    mark(freezes, flake.y);
    for (int i = 0; i < 6; ++i) {
        const double angle = i * std::numbers::pi / 3;
        const Point way{std::sin(angle), std::cos(angle)}, aside{way.y, -way.x};
        svg.Line(flake, flake + way * 9, Ink::Accent, 1.5);
        svg.Line(flake + way * 5.5, flake + way * 8 + aside * 2.6, Ink::Accent, 1.2);
        svg.Line(flake + way * 5.5, flake + way * 8 - aside * 2.6, Ink::Accent, 1.2);
    }
}

// --- Turning ---

/// Its day as a ring beside the Earth's 24 hours; a long one as so many days of the Earth.
void Pictures::DrawDay(Svg& svg, const Figures::Body& body) {
    constexpr double EarthDay = 24, Long = 36;  // hours
    // A negative day, of a body that turns backwards, counts by its length.
    const double day = std::abs(*body.day);
    constexpr double Globe = 22, Dial = 31;
    const auto dial = [&](const std::string& tag, double x, double hours, const char* colour) {
        const Point centre{x, Svg::Middle.y};
        WholePortrait(svg, tag, centre, Globe);
        svg.Ring(centre, Dial, "#1b2740", 6);
        // What exceeds 24 hours goes on in an outer ring: 30 hours fill the inner one and a
        // quarter of the outer one.
        svg.Arc(centre, Dial, std::min(hours / EarthDay, 1.0), colour, 6);
        if (hours > EarthDay)
            svg.Arc(centre, Dial + 6, hours / EarthDay - 1, colour, 4);
    };
    constexpr double Aside = 41;
    if (body.tag == "Earth")
        return dial("Earth", Svg::Middle.x, day, Ink::Accent);
    if (day < Long) {
        dial(body.tag, Svg::Middle.x - Aside, day, Ink::Accent);
        dial("Earth", Svg::Middle.x + Aside, EarthDay, Ink::Muted);
        return;
    }
    Portrait(svg, body.tag, {Left + 34, Svg::Middle.y}, 27);
    // From 36 hours on, this is at least 2. A day of 1408 hours makes 59 discs: the square root of
    // 59 * 88 / 104 is 7.07, so there are 8 columns, 8 rows and a step of min(11, 13, 17) = 11.
    const int count = static_cast<int>(std::lround(day / EarthDay));
    constexpr double Wide = 88, High = 104;
    const int columns = static_cast<int>(std::ceil(std::sqrt(count * Wide / High)));
    const int rows = (count + columns - 1) / columns;
    const double step = std::min({Wide / columns, High / rows, 17.0});
    const Point first{Right - 4 - columns * step + step / 2, Svg::Middle.y - (rows - 1) * step / 2};
    for (int i = 0; i < count; ++i) {
        // Each has its bright half and its night.
        const Point centre = first + Point{(i % columns) * step, (i / columns) * step};
        const double r = step * 0.4;
        svg.Disc(centre, r, "#24406b");
        // Half a circle from top to bottom, clockwise, so the right half is the bright one.
        svg.Add(R"(<path d="M{0:.2f} {1:.2f}a{2:.2f} {2:.2f} 0 0 1 0 {3:.2f}z" fill="{4}"/>)",
                centre.x, centre.y - r, r, 2 * r, Ink::Accent);
    }
}

/// The globe with its axis, upright on its path.
void Pictures::DrawTilt(Svg& svg, const Figures::Body& body) {
    const double tilt = *body.tilt * std::numbers::pi / 180;
    const Point centre = Svg::Middle;
    constexpr double Globe = 30, Axis = 56;
    svg.Line({Left + 6, centre.y}, {Right - 6, centre.y}, Ink::Faint, 2);
    svg.Line({centre.x, Top}, {centre.x, Bottom}, Ink::Muted, 1.5, "1 5");
    // Upwards at 0 degrees, to the right at 90 and downwards at 180, so a tilt above 90 puts the
    // arrow's tip below the path.
    const Point way{std::sin(tilt), -std::cos(tilt)};
    svg.Line(centre - way * Axis, centre, Ink::Accent, 3);
    svg.Arrow(centre, centre + way * Axis, Ink::Accent, 3);
    // Comes after the axis, so the globe hides its middle and 26 units stick out at either end.
    Portrait(svg, body.tag, centre, Globe, *body.tilt);
    svg.Arc(centre, 44, *body.tilt / 360, Ink::Warm, 3);
}

// --- Craft ---

void Pictures::DrawSize(Svg& svg, const Figures::Craft& craft) {
    const Portraits::Craft& model = portraits_.OfCraft(craft.tag);
    constexpr double PersonWidth = 0.5, Gap = 0.35;  // metres, and of the person's height
    const double gap = Gap * PersonHeight;
    // Person, gap and model share one scale: a model 3 m wide needs 3 + 0.5 + 0.61 = 4.11 m
    // across. The taller of the two decides the limit by height.
    const double scale = std::min(Room / std::max(model.height, PersonHeight),
                                  (Svg::Narrow - 14) / (model.width + PersonWidth + gap));
    const double width = (model.width + PersonWidth + gap) * scale;
    const double left = Svg::Middle.x - width / 2;
    const double high = std::max(model.height, PersonHeight) * scale;
    const double ground = Svg::Middle.y + high / 2;
    svg.Line({Left, ground}, {Right, ground}, Ink::Faint, 1.5);
    svg.Person({left + PersonWidth / 2 * scale, ground}, PersonHeight * scale, Ink::Accent, false);
    // Placed by its upper left corner. The image was cut to the model, so its lower edge stands on
    // the ground.
    svg.Image(model.png, {left + (PersonWidth + gap) * scale, ground - model.height * scale},
              {model.width * scale, model.height * scale});
}

}  // namespace Corvane::Infographics
