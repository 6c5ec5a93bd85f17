#pragma once

#include <cstdint>
#include <memory>

#include "engine/core/Json.h"
#include "tools/planetmaps/Globe.h"

namespace Corvane::Maps {

/// One step of painting. A body's description lists them from the ground up; `README.md` here tells
/// what each kind takes.
class Layer {
public:
    virtual ~Layer() = default;
    virtual void Paint(Globe& globe) const = 0;

    /// Throws Engine::FormatError when the description has an unknown kind or a wrong value.
    static std::unique_ptr<Layer> Make(const Json& description, uint32_t seed);
};

/// A step that looks at one spot at a time.
class SpotLayer : public Layer {
public:
    void Paint(Globe& globe) const final;

protected:
    /// `radius` of the globe in km.
    virtual void Paint(Spot& spot, float radius) const = 0;
};

/// Colour and height that a layer lays over a spot with a weight from 0 to 1.
struct Paint {
    explicit Paint(const Json& description);
    void On(Spot& spot, float weight, float radius) const;

    bool coloured;
    Engine::Vector3 colour;
    float strength;
    float height;   // km
    float level;    // How much of the relief below disappears: young ground has no craters
    float lighten;  // How much brighter the ground becomes, −1 to 1, without a colour of its own
    float grain, grainScale;    // How much fine mottles thin the paint out, and how many there are
    float broken, brokenScale;  // How far islands and bays of all sizes break it up
    float whole;                // How much of that its middle is spared
    float blown, wind;          // km over which the wind draws these out; where it blows to

private:
    float CrumbsAt(const Engine::Vector3& place, float radius) const;
};

float Number(const Json& description, const char* name, float absent);
Engine::Vector3 Colour(const Json& value);  // Written as bytes
/// The place that "at" names, [latitude, east longitude].
Engine::Vector3 PlaceOf(const Json& description);

std::unique_ptr<Layer> MakeGrooves(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeRelief(const Json& description);
std::unique_ptr<Layer> MakeCraters(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeCrater(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeJets(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeArea(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeSpots(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeOvals(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeVolcanoes(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeLines(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeCorona(const Json& description, uint32_t seed);
std::unique_ptr<Layer> MakeInside(const Json& description, uint32_t seed);

}  // namespace Corvane::Maps
