#pragma once

#include <fmt/format.h>

#include <string>
#include <vector>

namespace Corvane::Infographics {

/// Points of a picture, from its upper left corner.
struct Point {
    double x = 0, y = 0;

    Point operator+(const Point& other) const { return {x + other.x, y + other.y}; }
    Point operator-(const Point& other) const { return {x - other.x, y - other.y}; }
    Point operator*(double factor) const { return {x * factor, y * factor}; }
};

// The program's colours
namespace Ink {
constexpr const char* Ground = "#0b1322";
constexpr const char* White = "#ebf0f8";
constexpr const char* Muted = "#9eabc0";
constexpr const char* Faint = "#46546e";
constexpr const char* Accent = "#6ebeff";
constexpr const char* Warm = "#ffc470";
}  // namespace Ink

/// A drawing of one picture. What is drawn later lies over the rest.
class Svg {
public:
    // All pictures are as wide as the widest cell. Narrow ones show the middle.
    static constexpr double Width = 299, Height = 130, Narrow = 165;
    static constexpr Point Middle{Width / 2, Height / 2};

    /// Any element, as the language writes it.
    template <class... Values>
    void Add(fmt::format_string<Values...> format, Values&&... values) {
        body_ += fmt::format(format, std::forward<Values>(values)...) + "\n";
    }
    void Disc(const Point& centre, double radius, const char* colour, double opacity = 1);
    void Ring(const Point& centre, double radius, const char* colour, double width);
    /// From the top, clockwise; `share` of a whole turn.
    void Arc(const Point& centre, double radius, double share, const char* colour, double width);
    void Line(const Point& from, const Point& to, const char* colour, double width,
              const char* dashes = "");
    void Path(const std::vector<Point>& points, const char* colour, double width,
              double opacity = 1);
    /// With its head at `to`.
    void Arrow(const Point& from, const Point& to, const char* colour, double width);
    /// A disc of this radius out of a square PNG file, of whose width it takes the share `fill`.
    struct Look {
        double fill = 1;
        double flatness = 1;  // its height by its width
        bool isCut = true;    // else the file's black shines through, and all that isn't is seen
        double turn = 0;      // degrees, clockwise
        bool isBall = true;   // darker towards its rim
    };
    void Picture(const std::string& png, const Point& centre, double radius, const Look& look);
    /// A PNG file, whole.
    void Image(const std::string& png, const Point& corner, const Point& size);
    /// Somebody of this height with the feet at that point; arms up in the air.
    void Person(const Point& feet, double height, const char* colour, bool isJumping);

    std::string Text() const;

private:
    std::string body_;
    int clips_ = 0;
};

}  // namespace Corvane::Infographics
