#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/JsonForward.h"
#include "engine/render/ShaderProperty.h"

namespace Engine {

/// A value of the drawing state: fixed, or read from a property of the material at each draw.
struct StateValue {
    int value = 0;
    int property = -1;
};

/// The numbers that a property may give for a comparison. "Less" is nearer to the camera.
enum class Comparison {
    Off,
    Never,
    Less,
    Equal,
    LessEqual,
    Greater,
    NotEqual,
    GreaterEqual,
    Always
};
/// The numbers for "cull", and those for a whole "blend".
enum class CullMode { Off, Front, Back };
enum class BlendMode { Off, Alpha, Premultiplied, Additive, Factors };

struct ShaderPass {
    StateValue blend;                   // BlendMode
    std::array<StateValue, 4> factors;  // BlendFactor: colour source, target, alpha source, target
    StateValue depthTest{static_cast<int>(Comparison::LessEqual)};
    StateValue depthWrite{1};
    StateValue cull{static_cast<int>(CullMode::Back)};

    bool stencil = false;
    StateValue stencilReference;
    StateValue stencilCompare{static_cast<int>(Comparison::Always)};
    StateValue stencilReadMask{255};
    StateValue stencilWriteMask{255};
    StateValue stencilPass;  // Places in the list of operations, see ShaderFile.cpp
    StateValue stencilFail;
    StateValue stencilDepthFail;
};

/// A shader as its file says it; the head is a JSON comment, the rest GLSL. README.md of this
/// folder shows the format.
struct ShaderFile {
    int queue = 2000;
    std::vector<ShaderProperty> properties;
    std::vector<std::string> keywords;
    std::vector<ShaderPass> passes;
    std::vector<std::vector<std::string>> warm;
    std::string code;
    int firstLine = 1;  // Of the code in the file

    /// Throws a FormatError with place and reason; `where` is the file's name in it.
    static ShaderFile Parse(const std::string& where, std::string_view text);

    /// -1 when there is none of this name.
    int FindProperty(std::string_view name) const;
};

/// OpenGL's number for a factor of a blend or a stencil operation, from its place in the file
/// format's lists. Numbers outside them count as the first.
uint32_t BlendFactor(int place);
uint32_t StencilOperation(int place);

}  // namespace Engine
