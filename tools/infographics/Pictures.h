#pragma once

#include <map>
#include <string>

#include "tools/figures/Figures.h"
#include "tools/infographics/Portraits.h"
#include "tools/infographics/Svg.h"

namespace Corvane::Infographics {

/// Draws figures so that somebody grasps them within three seconds and without a word. Bodies and
/// spacecraft are the program's own; sizes and ways are to scale. Needs a running layer with the
/// catalogue and its flights.
class Pictures {
public:
    Pictures(const std::vector<Figures::Body>& bodies, const std::vector<Figures::Craft>& craft,
             Portraits& portraits);

    /// Throws an ArgumentError for a key that can't be drawn, or not for this object.
    std::string Draw(const std::string& key, const std::string& tag);

private:
    const Figures::Body& Body(const std::string& tag) const;
    void Portrait(Svg& svg, const std::string& tag, const Point& centre, double radius,
                  double turn = 0);
    /// With rings and all inside that radius.
    void WholePortrait(Svg& svg, const std::string& tag, const Point& centre, double radius);

    void DrawRadius(Svg& svg, const Figures::Body& body);
    void DrawSunBesideEarth(Svg& svg);
    void DrawBesideMountain(Svg& svg, const Figures::Body& body);
    void DrawMass(Svg& svg, const Figures::Body& body);
    void DrawGravity(Svg& svg, const Figures::Body& body);
    void DrawTemperature(Svg& svg, const Figures::Body& body);
    void DrawOrbit(Svg& svg, const Figures::Body& body);
    void DrawWayToEarth(Svg& svg, const Figures::Body& body);
    void DrawDay(Svg& svg, const Figures::Body& body);
    void DrawTilt(Svg& svg, const Figures::Body& body);
    void DrawSize(Svg& svg, const Figures::Craft& craft);
    void DrawFlight(Svg& svg, const Figures::Craft& craft);

    std::map<std::string, Figures::Body> bodies_;
    std::map<std::string, Figures::Craft> craft_;
    Portraits& portraits_;
};

}  // namespace Corvane::Infographics
