#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Corvane::Figures {

/// What is known of a body: its row of figures.tsv, its size and orbit in the catalogue, and what
/// follows from them. None is a figure that nobody knows, or that such a body doesn't have.
struct Body {
    using Figure = std::optional<double>;

    std::string tag;
    bool isSmall = false;           // no planet or moon, nor the Sun
    double radius = 0;              // km, mean
    Figure mass;                    // kg
    Figure day;                     // hours of one turn; below 0: backwards
    Figure tilt;                    // degrees
    Figure coldest, mean, hottest;  // °C
    Figure pressure;                // Pa
    Figure equator;                 // km, where it differs from the mean radius
    Figure orbit;                   // km, mean distance from what it goes round
    std::optional<int> moons, counted, discovered;
    std::vector<std::string> discoverers;

    Figure Volume() const;          // km³
    Figure Surface() const;         // km²
    Figure Density() const;         // g/cm³
    Figure Gravity() const;         // m/s², at the equator
    Figure EscapeVelocity() const;  // km/s, from there
};

/// Dates are Julian.
struct Craft {
    std::string tag;
    std::string model;           // "Missions/Voyager", below content/models
    std::optional<double> mass;  // kg, at launch
    std::optional<double> size;  // metres, its longest side
    std::string site;            // where it was launched
    bool hasGround = true;       // below it; not so between the planets
    bool isLander = false;
    std::optional<double> launch, arrival, landing, end;
};

/// All rows of content/catalog/figures.tsv that are about bodies. Needs a running layer.
std::vector<Body> ReadBodies(const std::filesystem::path& content);
/// All spacecraft and satellites of the catalogue.
std::vector<Craft> ReadCraft(const std::filesystem::path& content);

}  // namespace Corvane::Figures
