/*
 * Builds an SVG picture as text. The drawing methods format elements and append them to one shared
 * body, so the order of calls is the order of layers. Arrow and Person are put together from the
 * simpler shapes, and PNG files are embedded as base64 text. Text wraps the body into a document,
 * with the ground beneath it and the gradients that fills such as url(#glow) name by their id.
 */
#include "tools/infographics/Svg.h"

#include <cmath>
#include <numbers>

namespace Corvane::Infographics {

namespace {

constexpr double Turn = 2 * std::numbers::pi;

std::string Base64(const std::string& bytes) {
    constexpr const char* Letters =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t i = 0; i < bytes.size(); i += 3) {
        // Three bytes become 24 bits, which are read as four letters of 6 bits. Bytes past the end
        // count as zero.
        unsigned bits = 0;
        for (size_t k = 0; k < 3; ++k)
            bits = bits << 8 | (i + k < bytes.size() ? uint8_t(bytes[i + k]) : 0);
        // With n bytes left, n + 1 letters carry data and the rest is padding: the single byte 77
        // gives 19 and 16, thus "TQ==".
        for (size_t k = 0; k < 4; ++k)
            text += i + k <= bytes.size() ? Letters[bits >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

}  // namespace

void Svg::Disc(const Point& centre, double radius, const char* colour, double opacity) {
    Add(R"(<circle cx="{:.2f}" cy="{:.2f}" r="{:.2f}" fill="{}" opacity="{}"/>)", centre.x,
        centre.y, radius, colour, opacity);
}

void Svg::Ring(const Point& centre, double radius, const char* colour, double width) {
    Add(R"(<circle cx="{:.2f}" cy="{:.2f}" r="{:.2f}" fill="none" stroke="{}" stroke-width="{}"/>)",
        centre.x, centre.y, radius, colour, width);
}

void Svg::Arc(const Point& centre, double radius, double share, const char* colour, double width) {
    // An SVG arc whose two ends coincide draws nothing, so a whole turn has to be a circle.
    if (share >= 0.999)
        return Ring(centre, radius, colour, width);
    // As y grows downwards, sine for x and minus cosine for y begin at the top and run clockwise:
    // a share of 0.25 ends to the right of the centre.
    const Point end{centre.x + radius * std::sin(share * Turn),
                    centre.y - radius * std::cos(share * Turn)};
    // The flag before the 1 asks for the longer arc. Without it a share of 0.75 would come out as
    // a quarter turn about another centre.
    Add(R"(<path d="M{:.2f} {:.2f}A{:.2f} {:.2f} 0 {} 1 {:.2f} {:.2f}" fill="none" stroke="{}" stroke-width="{}" stroke-linecap="round"/>)",
        centre.x, centre.y - radius, radius, radius, share > 0.5 ? 1 : 0, end.x, end.y, colour,
        width);
}

void Svg::Line(const Point& from, const Point& to, const char* colour, double width,
               const char* dashes) {
    // `dashes` is read here, so it must not be null.
    Add(R"(<path d="M{:.2f} {:.2f}L{:.2f} {:.2f}" stroke="{}" stroke-width="{}" stroke-linecap="round" stroke-dasharray="{}"/>)",
        from.x, from.y, to.x, to.y, colour, width, *dashes ? dashes : "none");
}

void Svg::Path(const std::vector<Point>& points, const char* colour, double width, double opacity) {
    std::string way;
    for (const Point& point : points)
        way += fmt::format("{}{:.2f} {:.2f}", way.empty() ? "M" : "L", point.x, point.y);
    Add(R"(<path d="{}" fill="none" stroke="{}" stroke-width="{}" stroke-linejoin="round" stroke-linecap="round" opacity="{}"/>)",
        way, colour, width, opacity);
}

void Svg::Arrow(const Point& from, const Point& to, const char* colour, double width) {
    const Point way = to - from;
    const double length = std::hypot(way.x, way.y);
    // The direction is found by dividing by the length.
    if (length == 0)
        return;
    const Point along = way * (1 / length), aside{-along.y, along.x};
    // The head is never longer than the arrow: at width 2 it measures 6.4 points, but 5 on an
    // arrow of 5.
    const double head = std::min(3.2 * width, length);
    const Point neck = to - along * head;
    // The shaft stops at the neck, so that its round end doesn't blunt the tip.
    Line(from, neck, colour, width);
    const Point left = neck + aside * (head * 0.6), right = neck - aside * (head * 0.6);
    Add(R"(<path d="M{:.2f} {:.2f}L{:.2f} {:.2f}L{:.2f} {:.2f}Z" fill="{}"/>)", to.x, to.y, left.x,
        left.y, right.x, right.y, colour);
}

void Svg::Picture(const std::string& png, const Point& centre, double radius, const Look& look) {
    // The file is drawn larger than the disc it holds: radius 20 at a fill of 0.8 gives an image
    // 50 points wide around a disc of 40.
    const double half = radius / look.fill;
    const std::string turn =
        fmt::format("rotate({:.2f} {:.2f} {:.2f})", look.turn, centre.x, centre.y);
    std::string style = "style=\"mix-blend-mode:screen\"";
    if (look.isCut) {
        // The counter moves on after each cut, as an id must occur once in the document.
        Add(R"(<clipPath id="c{}"><ellipse cx="{:.2f}" cy="{:.2f}" rx="{:.2f}" ry="{:.2f}" transform="{}"/></clipPath>)",
            clips_, centre.x, centre.y, radius, radius * look.flatness, turn);
        style = fmt::format("clip-path=\"url(#c{})\"", clips_++);
    }
    // The style sits on a group around the image. On the image itself the clip would be turned a
    // second time, by the image's own transform.
    Add(R"(<g {}><image x="{:.2f}" y="{:.2f}" width="{:.2f}" height="{:.2f}" transform="{}" href="data:image/png;base64,{}"/></g>)",
        style, centre.x - half, centre.y - half, 2 * half, 2 * half, turn, Base64(png));
    // The shade reaches 0.1 beyond the cut to cover its edge. The raw string needs a delimiter of
    // its own because the text contains a bracket followed by a quote.
    if (look.isCut && look.isBall)
        Add(R"svg(<ellipse cx="{:.2f}" cy="{:.2f}" rx="{:.2f}" ry="{:.2f}" transform="{}" fill="url(#ball)"/>)svg",
            centre.x, centre.y, radius + 0.1, radius * look.flatness + 0.1, turn);
}

void Svg::Image(const std::string& png, const Point& corner, const Point& size) {
    Add(R"(<image x="{:.2f}" y="{:.2f}" width="{:.2f}" height="{:.2f}" href="data:image/png;base64,{}"/>)",
        corner.x, corner.y, size.x, size.y, Base64(png));
}

void Svg::Person(const Point& feet, double height, const char* colour, bool isJumping) {
    // Takes shares of the height, counted upwards from the feet: for a height of 50 with the feet
    // at y = 120, a share of 0.92 lies at y = 74.
    const auto at = [&](double x, double y) {
        return Point{feet.x + x * height, feet.y - y * height};
    };
    const double limb = 0.085 * height;
    Disc(at(0, 0.92), 0.085 * height, colour);
    Line(at(0, 0.52), at(0, 0.72), colour, 0.17 * height);
    if (isJumping) {
        Path({at(-0.05, 0.48), at(-0.16, 0.28), at(-0.06, 0.06)}, colour, limb);
        Path({at(0.05, 0.48), at(0.17, 0.3), at(0.2, 0.05)}, colour, limb);
        Path({at(-0.07, 0.76), at(-0.24, 0.86), at(-0.28, 1.08)}, colour, 0.8 * limb);
        Path({at(0.07, 0.76), at(0.24, 0.86), at(0.28, 1.08)}, colour, 0.8 * limb);
    } else {
        Line(at(-0.05, 0.48), at(-0.06, 0.04), colour, limb);
        Line(at(0.05, 0.48), at(0.06, 0.04), colour, limb);
        Path({at(-0.08, 0.76), at(-0.15, 0.58), at(-0.14, 0.42)}, colour, 0.8 * limb);
        Path({at(0.08, 0.76), at(0.15, 0.58), at(0.14, 0.42)}, colour, 0.8 * limb);
    }
}

std::string Svg::Text() const {
    // The arguments are numbered since width and height occur more than once. The heat gradient is
    // fixed to heights in the picture, while the others stretch with the shape they fill.
    return fmt::format(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{1}" viewBox="0 0 {0} {1}">
<defs>
<radialGradient id="glow"><stop offset="0" stop-color="#fff3d0"/><stop offset="0.35" stop-color="#ffc470"/><stop offset="1" stop-color="#ffc470" stop-opacity="0"/></radialGradient>
<radialGradient id="halo"><stop offset="0.72" stop-color="#ff8a3c" stop-opacity="0.55"/><stop offset="1" stop-color="#ff8a3c" stop-opacity="0"/></radialGradient>
<radialGradient id="ball" fx="0.4" fy="0.36"><stop offset="0.55" stop-color="#0b1322" stop-opacity="0"/><stop offset="0.85" stop-color="#0b1322" stop-opacity="0.22"/><stop offset="1" stop-color="#0b1322" stop-opacity="0.62"/></radialGradient>
<linearGradient id="heat" gradientUnits="userSpaceOnUse" x1="0" y1="120" x2="0" y2="10"><stop offset="0" stop-color="#4a7dff"/><stop offset="0.35" stop-color="#9fd4ff"/><stop offset="0.45" stop-color="#ffe9b0"/><stop offset="0.7" stop-color="#ff9a4a"/><stop offset="1" stop-color="#ff5a3c"/></linearGradient>
</defs>
<rect width="{0}" height="{1}" fill="{2}"/>
{3}</svg>
)",
        Width, Height, Ink::Ground, body_);
}

}  // namespace Corvane::Infographics
