#pragma once

#include "engine/math/Matrix4x4.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Engine {
class Node;
}

namespace Corvane::Sky {

/// What a body asks about the object that it draws. Positions are those of the scene (Earth radii
/// from the floating origin).
class IBodyProvider {
public:
    virtual ~IBodyProvider() = default;

    /// The level of detail that is wanted now.
    virtual int LODNumber() = 0;
    /// Writes the matrix that shaders get as "mvp1". One that has nothing to say leaves it alone.
    virtual void CalculateMatrix(Engine::Matrix4x4& mvp1, Engine::Node& transform) = 0;
    virtual MathLib::Vector3D Position() = 0;
    /// Now, from the body's own frame to the scene's.
    virtual MathLib::QuaternionD Rotation() = 0;
    virtual MathLib::Vector3D LightPosition() = 0;
    /// A unit vector towards the light; the zero vector on the light itself.
    virtual MathLib::Vector3D LightDirection() = 0;
    /// On the screen.
    virtual float PixelSize() = 0;
    /// As it is drawn, which may be larger than the true one.
    virtual double SurfaceRadius() = 0;
    virtual double Radius() = 0;
    virtual float CurrentRadiusScale() = 0;
    /// Whether layers may pretend to be nearer while the object is tiny.
    virtual bool UseFakeDistance() = 0;
    /// Whether the object stands in the sky. Else it is shown for itself: the scene's camera, the
    /// shadows of neighbours and the fades of the information view don't concern it.
    virtual bool IsInScene() { return true; }
};

}  // namespace Corvane::Sky
