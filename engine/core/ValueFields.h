#pragma once

#include <initializer_list>

#include "engine/core/Fields.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Color32.h"
#include "engine/math/FloatCurve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"

namespace Engine {

/// Value types in files. Vectors, rectangles and matrices are lists of numbers (matrices row by
/// row), a rotation three Euler angles in degrees or four quaternion numbers, colours three or four
/// numbers from 0 to 1. Objects: bounds and rays with their members, a gradient with "colors"
/// [time, r, g, b] and "alphas" [time, alpha]. A curve is a list of [time, value].
void ReadValue(Vector2& field, const Json& value);
void ReadValue(Vector3& field, const Json& value);
void ReadValue(Vector4& field, const Json& value);
void ReadValue(Quaternion& field, const Json& value);
void ReadValue(Matrix4x4& field, const Json& value);
void ReadValue(Color& field, const Json& value);
void ReadValue(Color32& field, const Json& value);
void ReadValue(Rect& field, const Json& value);
void ReadValue(Bounds& field, const Json& value);
void ReadValue(Ray& field, const Json& value);
void ReadValue(Gradient& field, const Json& value);
void ReadValue(FloatCurve& field, const Json& value);

void WriteValue(const Vector2& field, Json& out);
void WriteValue(const Vector3& field, Json& out);
void WriteValue(const Vector4& field, Json& out);
void WriteValue(const Quaternion& field, Json& out);
void WriteValue(const Matrix4x4& field, Json& out);
void WriteValue(const Color& field, Json& out);
void WriteValue(const Color32& field, Json& out);
void WriteValue(const Rect& field, Json& out);
void WriteValue(const Bounds& field, Json& out);
void WriteValue(const Ray& field, Json& out);
void WriteValue(const Gradient& field, Json& out);
void WriteValue(const FloatCurve& field, Json& out);

template <class V>
concept FileValue = requires(V& field, const Json& value, Json& out) {
    ReadValue(field, value);
    WriteValue(field, out);
};

template <FileValue V>
struct FieldType<V> {
    static void Read(V& field, const Json& value, FieldReader&) { ReadValue(field, value); }
    static void Copy(const V& from, V& to, const ObjectCopies&) { to = from; }
    static void Write(const V& field, Json& out) { WriteValue(field, out); }
};

}  // namespace Engine
