#pragma once

#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "sky/studio/Standpoint.h"

/// What the user got wrong.
struct UsageError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A picture that somebody asks for.
struct Request {
    std::string body;          // or "Sky"
    std::string templatePath;  // in place of a body
    std::optional<double> JD;

    // The place: above one of the body, from the Sun's direction, or from that of another object
    std::optional<Corvane::Sky::Standpoint::LonLat> over;
    bool atNoon = false;
    std::optional<Corvane::Sky::Standpoint::LonLat> fromSun;  // longitude: east of the Sun's
    std::string from;
    std::optional<Corvane::Sky::Standpoint::LonLat> above;  // on the ecliptic
    std::string before;                                     // this body stands behind
    double within = 1;               // days from the date, to find that place
    std::optional<double> distance;  // in radii, from the centre
    std::optional<double> au;        // the same in astronomical units
    struct Point {
        double x = 0, y = 0;
    };
    Point aim;  // the picture's centre, in radii
    double fill = 0.8;

    struct RaDec {
        double ra = 0, dec = 0;  // hours and degrees
    };
    std::optional<RaDec> look;    // of "Sky"
    std::set<std::string> shown;  // what stands around the body
    struct Run {
        double speed = 0;  // days a second
        int frames = 0;
    };
    Run run;                         // before the picture is taken
    bool effects = false;            // glow and tone mapping of the live scene
    double orrery = 0;               // 0 real sizes, 1 the compact orrery
    std::optional<double> interior;  // how far the body is opened, 0 to 1

    bool ground = false;  // with the finest tiles and names

    double fieldOfView = 30;
    int width = 1280, height = 720;
    double roll = 0;
    int quality = 10;
    double clock = 0;
    std::optional<Corvane::Sky::Standpoint::LonLat> mark;
    std::string out;
    int benchFrames = 0;

    bool IsSky() const { return body == "Sky"; }

    /// The program's arguments from the body on. Throws a UsageError.
    static Request Parse(const std::vector<std::string>& words);
    /// The options, for people.
    static const char* Help();
};
