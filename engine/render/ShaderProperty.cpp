/*
 * Builds property values and keeps two tables by name: the global values and the default textures.
 * The factories of PropertyValue fill the float and integer forms together where both make sense.
 * GlobalValue and DefaultTexture create an entry at its first request, and a reset of the
 * application empties the values but keeps their slots, while it drops the default textures.
 */
#include "engine/render/ShaderProperty.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/render/Cubemap.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"

namespace Engine {

namespace {

// Slots are never removed: shaders keep pointers to them.
std::map<std::string, PropertyValue, std::less<>>& Globals() {
    // Allocated and never freed, so the slots outlast the destruction of other static objects at
    // exit.
    static auto& globals = *new std::map<std::string, PropertyValue, std::less<>>;
    return globals;
}

std::map<std::string, Ref<Texture>, std::less<>>& Defaults() {
    static auto& defaults = *new std::map<std::string, Ref<Texture>, std::less<>>;
    return defaults;
}

[[maybe_unused]] const bool Registered = [] {
    Application::OnReset([] {
        // Assigns in place instead of clearing the map, which would leave the pointers in
        // ShaderProperty::global dangling.
        for (auto& [name, value] : Globals())
            value = {};
        Defaults().clear();
    });
    return true;
}();

Color32 DefaultColor(std::string_view name) {
    if (name == "black")
        return {0, 0, 0, 255};
    if (name == "grey")
        return {128, 128, 128, 128};
    if (name == "clear")
        return {0, 0, 0, 0};
    if (name == "flat")
        return {128, 128, 255, 255};
    // Any name not listed above, "white" included, ends here.
    return {255, 255, 255, 255};
}

}  // namespace

PropertyValue PropertyValue::Number(float value) {
    PropertyValue result;
    result.set = true;
    result.numbers[0] = value;
    // Halves round away from zero, so 2.5 gives 3. The limit keeps the cast within int; larger
    // values and NaN give 0.
    result.integer = std::abs(value) < 2e9f ? static_cast<int>(std::lround(value)) : 0;
    return result;
}

PropertyValue PropertyValue::Integer(int value) {
    PropertyValue result;
    result.set = true;
    // A float holds integers exactly only up to 16777216; larger ones may be rounded here, while
    // integer stays exact.
    result.numbers[0] = static_cast<float>(value);
    result.integer = value;
    return result;
}

PropertyValue PropertyValue::Vector(const Vector4& value) {
    PropertyValue result = Number(value.x);
    result.numbers[1] = value.y;
    result.numbers[2] = value.z;
    result.numbers[3] = value.w;
    return result;
}

PropertyValue PropertyValue::Matrix(const Matrix4x4& value) {
    PropertyValue result;
    result.set = true;
    std::copy_n(value.Data(), 16, result.numbers.begin());
    return result;
}

PropertyValue PropertyValue::Picture(Ref<Texture> texture) {
    // Scale 1 and offset 0 show the picture unchanged. A null texture still counts as set.
    PropertyValue result = Vector({1, 1, 0, 0});
    result.texture = std::move(texture);
    return result;
}

Matrix4x4 PropertyValue::AsMatrix() const {
    Matrix4x4 matrix;
    std::copy_n(numbers.begin(), 16, matrix.Data());
    return matrix;
}

PropertyValue& GlobalValue(std::string_view name) {
    const auto found = Globals().find(name);
    return found != Globals().end() ? found->second : Globals()[std::string(name)];
}

Texture& DefaultTexture(std::string_view name, bool cube) {
    // The prefix keeps a cube map and a flat picture of the same name apart.
    const std::string key = (cube ? "cube " : "") + std::string(name);
    Ref<Texture>& texture = Defaults()[key];
    if (!texture && cube) {
        // What a cube map shows before anybody draws into it: black.
        texture = Make<Cubemap>(1, TextureFormat::RGBA32, false);
    } else if (!texture) {
        const auto pixel = Make<Texture2D>(1, 1, TextureFormat::RGBA32, false);
        pixel->SetPixels(std::array{DefaultColor(name)});
        pixel->Apply(false);
        texture = pixel;
    }
    return *texture;
}

}  // namespace Engine
