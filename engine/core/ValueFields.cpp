/*
 * Reads math value types from JSON and writes them back in the same layout. Most readers hand
 * pointers to their members to ReadNumbers, which checks the whole list before it stores a number.
 * Composite types build on the simpler ones: bounds and rays read vectors by member name, Color32
 * goes through Color. Gradients and curves are collected in a local object and moved into the
 * field at the end. A wrong shape ends in ThrowUnexpected with a text of what was expected.
 */
#include "engine/core/ValueFields.h"

#include "engine/core/Json.h"

namespace Engine {

namespace {

/// A list of as many numbers as there are targets.
void ReadNumbers(const Json& value, std::string_view expected,
                 std::initializer_list<float*> targets) {
    // Type and count are tested before the first store, so a bad list such as [1, "a"] changes
    // none of the targets.
    const auto isNumber = [](const Json& item) { return item.is_number(); };
    if (!value.is_array() || value.size() != targets.size() ||
        !std::all_of(value.begin(), value.end(), isNumber))
        ThrowUnexpected(expected, value);
    size_t i = 0;
    for (float* target : targets)
        *target = value[i++].get<float>();
}

/// Member `name` of an object; missing ones keep what they have.
template <class V>
void ReadMember(V& field, const Json& value, const char* name) {
    // Absent members are fine, but a value that is no object is refused rather than read as one
    // with nothing in it.
    if (!value.is_object())
        ThrowUnexpected("an object", value);
    if (const auto member = value.find(name); member != value.end())
        ReadValue(field, *member);
}

// Returns the list by value, so that a loop over the result of a temporary keeps it alive until
// its last round.
Json List(Json value) {
    if (!value.is_array())
        ThrowUnexpected("a list", value);
    return value;
}

}  // namespace

void ReadValue(Vector2& field, const Json& value) {
    ReadNumbers(value, "[x, y]", {&field.x, &field.y});
}

void ReadValue(Vector3& field, const Json& value) {
    ReadNumbers(value, "[x, y, z]", {&field.x, &field.y, &field.z});
}

void ReadValue(Vector4& field, const Json& value) {
    ReadNumbers(value, "[x, y, z, w]", {&field.x, &field.y, &field.z, &field.w});
}

void ReadValue(Quaternion& field, const Json& value) {
    constexpr std::string_view Expected = "three angles or four quaternion numbers";
    // The count picks the form: four numbers are a quaternion, all else is read as three angles,
    // and a wrong count fails there with the text that names both forms.
    if (value.size() == 4) {
        ReadNumbers(value, Expected, {&field.x, &field.y, &field.z, &field.w});
        // Numbers in a file may be rounded or typed by hand; scaling to length 1 makes them a
        // rotation again.
        field = field.Normalized();
        return;
    }
    Vector3 degrees;
    ReadNumbers(value, Expected, {&degrees.x, &degrees.y, &degrees.z});
    field = Quaternion::Euler(degrees);
}

void ReadValue(Matrix4x4& field, const Json& value) {
    Matrix4x4& m = field;
    ReadNumbers(value, "16 numbers, row by row",
                {&m.m00, &m.m01, &m.m02, &m.m03, &m.m10, &m.m11, &m.m12, &m.m13, &m.m20, &m.m21,
                 &m.m22, &m.m23, &m.m30, &m.m31, &m.m32, &m.m33});
}

void ReadValue(Color& field, const Json& value) {
    constexpr std::string_view Expected = "[r, g, b] or [r, g, b, a]";
    // Three numbers mean an opaque colour. This is set first because the shorter list has no
    // target for alpha, which would otherwise keep its old value.
    field.a = 1;
    if (value.size() == 4)
        ReadNumbers(value, Expected, {&field.r, &field.g, &field.b, &field.a});
    else
        ReadNumbers(value, Expected, {&field.r, &field.g, &field.b});
}

void ReadValue(Color32& field, const Json& value) {
    // Takes both colour forms and the range from 0 to 1 from the Color reader, then converts.
    Color color;
    ReadValue(color, value);
    field = Color32::FromColor(color);
}

void ReadValue(Rect& field, const Json& value) {
    ReadNumbers(value, "[x, y, width, height]", {&field.x, &field.y, &field.width, &field.height});
}

void ReadValue(Bounds& field, const Json& value) {
    ReadMember(field.center, value, "center");
    ReadMember(field.extents, value, "extents");
}

void ReadValue(Ray& field, const Json& value) {
    ReadMember(field.origin, value, "origin");
    ReadMember(field.direction, value, "direction");
}

void ReadValue(Gradient& field, const Json& value) {
    if (!value.is_object())
        ThrowUnexpected("an object with colors and alphas", value);
    // Filled apart from the field: when a later key is malformed, the exception leaves the old
    // gradient whole. A missing "colors" or "alphas" counts as an empty list.
    Gradient gradient;
    for (const Json& key : List(value.value("colors", Json::array()))) {
        Gradient::ColorKey& read = gradient.colorKeys.emplace_back();
        ReadNumbers(key, "[time, r, g, b]",
                    {&read.time, &read.color.r, &read.color.g, &read.color.b});
    }
    for (const Json& key : List(value.value("alphas", Json::array()))) {
        Gradient::AlphaKey& read = gradient.alphaKeys.emplace_back();
        ReadNumbers(key, "[time, alpha]", {&read.time, &read.alpha});
    }
    field = std::move(gradient);
}

void ReadValue(FloatCurve& field, const Json& value) {
    // As with gradients, the field changes only after every key has been read. Keys stay in the
    // order of the file; nothing sorts them here.
    FloatCurve curve;
    for (const Json& key : List(value)) {
        FloatCurve::Key& read = curve.keys.emplace_back();
        ReadNumbers(key, "[time, value]", {&read.time, &read.value});
    }
    field = std::move(curve);
}

void WriteValue(const Vector2& field, Json& out) {
    out = {field.x, field.y};
}

void WriteValue(const Vector3& field, Json& out) {
    out = {field.x, field.y, field.z};
}

void WriteValue(const Vector4& field, Json& out) {
    out = {field.x, field.y, field.z, field.w};
}

void WriteValue(const Quaternion& field, Json& out) {
    // Rotations are written as four numbers, never as angles, so reading takes the quaternion
    // branch.
    out = {field.x, field.y, field.z, field.w};
}

void WriteValue(const Matrix4x4& m, Json& out) {
    // The order must match the target list in ReadValue, or a matrix would come back with its
    // elements swapped.
    out = {m.m00, m.m01, m.m02, m.m03, m.m10, m.m11, m.m12, m.m13,
           m.m20, m.m21, m.m22, m.m23, m.m30, m.m31, m.m32, m.m33};
}

void WriteValue(const Color& field, Json& out) {
    out = {field.r, field.g, field.b, field.a};
}

void WriteValue(const Color32& field, Json& out) {
    WriteValue(field.ToColor(), out);
}

void WriteValue(const Rect& field, Json& out) {
    out = {field.x, field.y, field.width, field.height};
}

void WriteValue(const Bounds& field, Json& out) {
    // Indexing creates the member when it isn't there, and turns a null value into an object.
    WriteValue(field.center, out["center"]);
    WriteValue(field.extents, out["extents"]);
}

void WriteValue(const Ray& field, Json& out) {
    WriteValue(field.origin, out["origin"]);
    WriteValue(field.direction, out["direction"]);
}

void WriteValue(const Gradient& field, Json& out) {
    Json colors = Json::array();
    // The bindings follow the order of the key's members, colour before time, while the file has
    // time first.
    for (const auto& [color, time] : field.colorKeys)
        colors.push_back({time, color.r, color.g, color.b});
    Json alphas = Json::array();
    for (const auto& [alpha, time] : field.alphaKeys)
        alphas.push_back({time, alpha});
    out = {{"colors", colors}, {"alphas", alphas}};
}

void WriteValue(const FloatCurve& field, Json& out) {
    // Starts as an array and not as null, so a curve without keys is written as [] and can be read
    // again.
    Json keys = Json::array();
    for (const auto& [time, value] : field.keys)
        keys.push_back({time, value});
    out = keys;
}

}  // namespace Engine
