#pragma once

#include "engine/math/Vector3.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
class Star;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// The drawn stars, in buffers from bright to faint. A component implements it.
class IStarField {
public:
    struct StarBuffer {
        bool active = false;
        float scale = 0;
        float alpha = 0;
        int count = 0;
    };

    virtual ~IStarField() = default;

    /// Enabled, on an active node.
    virtual bool IsActive() = 0;
    /// Null when no star is selected.
    virtual void UpdateSelectedStar(Sky::SkyObject* star) = 0;
    /// The scene's floating origin has moved.
    virtual void UpdateStarsPositions(const MathLib::Vector3D& zeroPoint) = 0;

    virtual int BufferCount() = 0;
    virtual StarBuffer Buffer(int buffer) = 0;
    /// From the Sun, in Earth radii.
    virtual Engine::Vector3 GetStarPosition(int buffer, int index) = 0;
    /// On the screen, in pixels.
    virtual float GetStarRadius(int buffer, int index) = 0;
    virtual Sky::Star* GetStar(int buffer, int index) = 0;
    /// Of the smallest star that is drawn, in pixels.
    virtual float MinRadius() = 0;
};

}  // namespace Corvane::Kelvara2
