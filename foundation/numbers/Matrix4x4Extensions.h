#pragma once

#include "engine/math/Matrix4x4.h"

/// Builds the engine's matrices and takes them apart.
namespace Corvane::MathLib::Matrix4x4Extensions {

Engine::Matrix4x4 Rotation(const Engine::Quaternion& q);
Engine::Matrix4x4 Translation(const Engine::Vector3& xyz);
Engine::Matrix4x4 Scaling(float xyz);
Engine::Matrix4x4 Scaling(const Engine::Vector3& xyz);
/// Moves z by x and y times the other two coordinates.
Engine::Matrix4x4 ShearingZ(float x, float y);
Engine::Matrix4x4 PerspectiveOffCenter(float left, float right, float bottom, float top, float near,
                                       float far);

Engine::Vector3 CalcPosition(const Engine::Matrix4x4& matrix);
/// Of a pure rotation by less than half a turn.
Engine::Quaternion CalcRotation(const Engine::Matrix4x4& matrix);
/// The lengths of the rows.
Engine::Vector3 CalcScale(const Engine::Matrix4x4& m);

}  // namespace Corvane::MathLib::Matrix4x4Extensions
