/*
 * Works out how dense one part of a nebula is at a given place, from settings in JSON. The
 * constructor reads the settings once and derives the bounds from them. DensityAt first asks
 * IsFarFrom, then shifts the place by noise, takes the smooth shape from FigureAt and multiplies
 * finer noise onto it. A description with a path is measured by DistanceFromPath, and its middle,
 * size and skin then play no part in the shape.
 */
#include "tools/deepsky/Cloud.h"

#include <algorithm>
#include <cmath>

#include "tools/deepsky/Description.h"
#include "tools/maps/Noise.h"

namespace Corvane::DeepSky {

using Engine::Vector3;

Cloud::Cloud(const Json& json, uint32_t seed) : seed_(seed) {
    const Description d(json);
    colour = d.Vector("colour", Vector3::Zero);
    strength = d.Number("strength", 1);
    lit = d.Number("lit", 0);
    middle_ = d.Vector("at", Vector3::Zero);
    size_ = d.Vector("size", Vector3::One);
    // Inverted, because FigureAt turns the place into the cloud's own axes instead of turning the
    // cloud.
    turn_ = Engine::Quaternion::Euler(d.Vector("turn", Vector3::Zero)).Inverse();
    skin_ = d.Number("skin", 0);
    lining_ = d.Number("lining", skin_);
    soft_ = d.Number("soft", 0.5f);
    belt_ = d.Number("belt", 0);
    if (d.Has("open"))
        open_ = d.Vector("open", Vector3::Zero).Normalized();
    ragged_ = d.Number("ragged", 0.1f);
    raggedGrain_ = d.Number("raggedGrain", 2);
    contrast_ = d.Number("contrast", 1);
    grain_ = d.Number("grain", 4);
    threads_ = d.Number("threads", 0);
    threadGrain_ = d.Number("threadGrain", 4);
    for (const std::vector<float>& point : d.Lists("path", 4))
        path_.push_back({{point[0], point[1], point[2]}, point[3]});
    // At r = 1 + 2.5 * skin_ the skin has faded to exp(-6.25) = 0.0019, just below the 0.002 that
    // DensityAt drops. The last term leaves room for the shift by noise.
    reach_ = std::max({size_.x, size_.y, size_.z}) * (1 + 2.5f * skin_) + 1.2f * ragged_;
}

float Cloud::DensityAt(const Vector3& place) const {
    if (IsFarFrom(place))
        return 0;
    Vector3 torn = place;
    if (ragged_ > 0)
        torn += Maps::NoiseVector(place * raggedGrain_, 4, seed_ + 500) * ragged_;
    float density = FigureAt(torn);
    if (density < 0.002f)
        return 0;
    // Gas in turmoil: the logarithm of its density is what noise gives.
    if (contrast_ > 0)
        density *= std::exp(contrast_ * 2 * Maps::Layers(torn * grain_, octaves_, seed_));
    if (threads_ > 0)
        density *=
            2 * std::pow(Maps::Ridges(torn * threadGrain_, octaves_ - 1, seed_ + 50), threads_);
    return density;
}

bool Cloud::IsFarFrom(const Vector3& place) const {
    if (!path_.empty())
        return DistanceFromPath(place) > 1 + 1.2f * ragged_ / path_.front().width;
    return (place - middle_).SqrLength() > reach_ * reach_;
}

float Cloud::FigureAt(const Vector3& place) const {
    if (!path_.empty())
        return 1 - Maps::Smooth(1 - soft_, 1, DistanceFromPath(place));
    const Vector3 way = turn_ * (place - middle_);
    const float r = Vector3{way.x / size_.x, way.y / size_.y, way.z / size_.z}.Length();
    float figure;
    if (skin_ > 0) {
        const float off = (r - 1) / (r > 1 ? skin_ : lining_);
        figure = std::exp(-off * off);
    } else {
        figure = 1 - Maps::Smooth(1 - soft_, 1, r);
    }
    if (belt_ > 0)
        figure *= std::exp(-way.z * way.z / (belt_ * belt_));
    // Measured without turn_, so the opening keeps its direction in the picture however the cloud
    // is turned.
    if (open_)
        figure *=
            1 - Maps::Smooth(-0.2f, 0.7f, Vector3::Dot((place - middle_).Normalized(), *open_));
    return figure;
}

float Cloud::DistanceFromPath(const Vector3& place) const {
    float nearest = 1e9f;
    for (size_t i = 1; i < path_.size(); ++i) {
        const Vector3 from = path_[i - 1].place, way = path_[i].place - from;
        const float t = std::clamp(Vector3::Dot(place - from, way) / way.SqrLength(), 0.f, 1.f);
        const float width = std::lerp(path_[i - 1].width, path_[i].width, t);
        // Counted in local widths, so 1 is the edge of the path. A single point makes no segment:
        // 1e9 stays, and the density is 0 everywhere.
        nearest = std::min(nearest, (from + way * t - place).Length() / width);
    }
    return nearest;
}

}  // namespace Corvane::DeepSky
