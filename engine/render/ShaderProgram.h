#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/CardName.h"
#include "engine/render/ShaderFile.h"

namespace Engine {

/// One pass of one shader variant on the card. It remembers what each of its values was last given
/// and skips equal ones.
class ShaderProgram {
public:
    /// What every shader can ask the layer for; Engine.glsl declares them.
    enum Builtin {
        ObjectToClip,
        ObjectToWorld,
        WorldToObject,
        WorldToView,
        CameraPosition,
        CameraPositionInObject,
        TargetSize,
        FrameTime,
        SceneTime,
        LightDirection,
        LightColor,
        ProjectionQuality,
        Taps01,
        Taps23,
        BuiltinCount
    };

    /// Null after an error line that names the file and line.
    static std::unique_ptr<ShaderProgram> Compile(const std::string& name, const ShaderFile& file,
                                                  const std::vector<std::string>& keywords,
                                                  int pass);

    uint32_t Name() const { return name_.Get(); }

    bool Uses(Builtin value) const { return builtins_[value].location >= 0; }
    void Set(Builtin value, const float* numbers);
    void SetInteger(Builtin value, int number);

    /// Gives the program a property's value; textures get a unit each.
    void Set(int property, const ShaderProperty& declared, const PropertyValue& value);

private:
    struct Uniform {
        int location = -1;
        int size = 0;  // Floats; 0: one integer
        bool known = false;
        std::array<float, 16> last{};
        int lastInteger = 0;
    };
    struct PropertyUniforms {
        Uniform value;
        Uniform scaleOffset;
        Uniform texelSize;
        int unit = -1;
    };

    ShaderProgram(CardProgram program, const ShaderFile& file);
    Uniform Find(const std::string& name, int size) const;
    void Send(Uniform& uniform, const float* numbers);
    void Send(Uniform& uniform, int number);

    CardProgram name_;
    std::array<Uniform, BuiltinCount> builtins_;
    std::vector<PropertyUniforms> properties_;
};

}  // namespace Engine
