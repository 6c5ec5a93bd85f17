#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Ref.h"
#include "engine/math/Matrix4x4.h"
#include "engine/render/Texture.h"

namespace Engine {

enum class PropertyType { Float, Int, Vector, Color, Matrix, Texture, Cube };

/// The value of one shader property, as materials, global values and defaults hold it. A number is
/// kept as float and as integer, so callers may set one and read the other.
struct PropertyValue {
    bool set = false;
    int32_t integer = 0;
    std::array<float, 16> numbers{};  // Of a texture: scale x, y and offset x, y
    Ref<Texture> texture;

    static PropertyValue Number(float value);
    static PropertyValue Integer(int value);
    static PropertyValue Vector(const Vector4& value);
    static PropertyValue Matrix(const Matrix4x4& value);
    static PropertyValue Picture(Ref<Texture> texture);

    Vector4 AsVector() const { return {numbers[0], numbers[1], numbers[2], numbers[3]}; }
    Matrix4x4 AsMatrix() const;
};

/// What a shader declares in its head.
struct ShaderProperty {
    std::string name;
    PropertyType type = PropertyType::Float;
    PropertyValue value;                    // The default
    std::string defaultTexture;             // "white", "black", "grey", "clear" or "flat"
    const PropertyValue* global = nullptr;  // The global value of this name, set or not

    bool IsTexture() const { return type == PropertyType::Texture || type == PropertyType::Cube; }
};

/// Values that hold for all materials that have none of their own. The reference stays valid.
PropertyValue& GlobalValue(std::string_view name);

/// The texture of one pixel that a shader names as its default.
Texture& DefaultTexture(std::string_view name, bool cube);

}  // namespace Engine
