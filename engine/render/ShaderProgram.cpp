/*
 * Turns one pass of a shader variant into an OpenGL program and feeds it values. Compile has
 * ShaderSource write the text of both stages, compiles and links them, and only then lets the
 * constructor look up the built-in values and the file's properties. The public setters end in one
 * of the two Send methods, which share the record in each Uniform and leave out a call that would
 * repeat the last value. That record is right only while nothing else changes the program's
 * uniforms.
 */
#include "engine/render/ShaderProgram.h"

#include <algorithm>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/render/CardState.h"
#include "engine/render/Graphics.h"
#include "engine/render/ShaderSource.h"

namespace Engine {

namespace {

struct BuiltinName {
    const char* name;
    int size;
};

// The order is that of ShaderProgram::Builtin, since the constructor pairs both by index; a new
// value needs the same place in each. Size 0 marks a value that goes out as an integer, through
// SetInteger.
constexpr BuiltinName Builtins[ShaderProgram::BuiltinCount] = {{"engine_ObjectToClip", 16},
                                                               {"ObjectToWorld", 16},
                                                               {"WorldToObject", 16},
                                                               {"WorldToView", 16},
                                                               {"CameraPosition", 3},
                                                               {"CameraPositionInObject", 3},
                                                               {"TargetSize", 4},
                                                               {"_Time", 1},
                                                               {"SceneTime", 1},
                                                               {"LightDirection", 3},
                                                               {"LightColor", 4},
                                                               {"_ProjectionQuality", 0},
                                                               {"_Taps01", 4},
                                                               {"_Taps23", 4}};

// The place in this list becomes the attribute location, from 0 for inPosition to 5 for inUv2, so
// reordering it moves the inputs.
constexpr const char* Inputs[] = {"inPosition", "inNormal", "inTangent",
                                  "inColor",    "inUv",     "inUv2"};

// Serves stages and programs alike, because OpenGL's queries for both have the same shape. The
// length counts the closing zero, which is trimmed together with the last line breaks; length 0
// gives an empty string.
template <class Get, class GetLog>
std::string ReadLog(uint32_t name, Get&& get, GetLog&& getLog) {
    GLint length = 0;
    get(name, GL_INFO_LOG_LENGTH, &length);
    std::string log(std::max(0, length), '\0');
    getLog(name, length, nullptr, log.data());
    while (!log.empty() && (log.back() == '\0' || log.back() == '\n'))
        log.pop_back();
    return log;
}

// Throws a FormatError with the driver's messages.
void CompileStage(uint32_t program, GLenum kind, const std::string& text,
                  const ShaderSource& source) {
    const uint32_t stage = glCreateShader(kind);
    const char* data = text.c_str();
    glShaderSource(stage, 1, &data, nullptr);
    glCompileShader(stage);
    GLint compiled = 0;
    glGetShaderiv(stage, GL_COMPILE_STATUS, &compiled);
    glAttachShader(program, stage);
    // A deleted stage lives on while it is attached, so its log can still be read below. Deleting
    // it before attaching would lose the name.
    glDeleteShader(stage);  // With the program
    if (!compiled)
        throw FormatError(source.NameFiles(ReadLog(stage, glGetShaderiv, glGetShaderInfoLog)));
}

// Gives the number of floats for Uniform::size. Integers and both kinds of texture give 0, as a
// sampler is set by the number of its unit.
int SizeOf(PropertyType type) {
    switch (type) {
        case PropertyType::Float:
            return 1;
        case PropertyType::Matrix:
            return 16;
        case PropertyType::Vector:
        case PropertyType::Color:
            return 4;
        default:
            return 0;
    }
}

}  // namespace

std::unique_ptr<ShaderProgram> ShaderProgram::Compile(const std::string& name,
                                                      const ShaderFile& file,
                                                      const std::vector<std::string>& keywords,
                                                      int pass) {
    // Counts attempts, so a variant that fails to compile is in the number too.
    ++Graphics::FrameWork().variants;
    CardProgram program(glCreateProgram());
    try {
        const ShaderSource source(name, file, keywords, pass);
        CompileStage(program.Get(), GL_VERTEX_SHADER, source.Stage("VERTEX"), source);
        CompileStage(program.Get(), GL_FRAGMENT_SHADER, source.Stage("FRAGMENT"), source);
        // Bound locations take effect at the next link, so this has to come before glLinkProgram.
        for (uint32_t i = 0; i < std::size(Inputs); ++i)
            glBindAttribLocation(program.Get(), i, Inputs[i]);
        glLinkProgram(program.Get());
        GLint linked = 0;
        glGetProgramiv(program.Get(), GL_LINK_STATUS, &linked);
        if (!linked)
            throw FormatError(
                name + ".glsl: " + ReadLog(program.Get(), glGetProgramiv, glGetProgramInfoLog));
    } catch (const std::exception& error) {
        Log::Error("Shader " + name + " doesn't compile: " + error.what());
        return nullptr;
    }
    return std::unique_ptr<ShaderProgram>(new ShaderProgram(std::move(program), file));
}

ShaderProgram::ShaderProgram(CardProgram program, const ShaderFile& file)
    : name_(std::move(program)) {
    for (int i = 0; i < BuiltinCount; ++i)
        builtins_[i] = Find(Builtins[i].name, Builtins[i].size);
    int units = 0;
    // Every property gets an entry, used or not, so that an index into file.properties also fits
    // properties_, as Set expects. Units go only to samplers that the program uses: of three
    // textures with the second unused, the units are 0, -1 and 1.
    for (const ShaderProperty& property : file.properties) {
        PropertyUniforms uniforms;
        uniforms.value = Find(property.name, SizeOf(property.type));
        if (property.IsTexture()) {
            uniforms.scaleOffset = Find(property.name + "_ST", 4);
            uniforms.texelSize = Find(property.name + "_TexelSize", 4);
            if (uniforms.value.location >= 0) {
                uniforms.unit = units++;
                // The sampler keeps this unit; Set later changes only which texture is bound to
                // it.
                Send(uniforms.value, uniforms.unit);
            }
        }
        properties_.push_back(uniforms);
    }
}

// The location is -1 when the linked program has no active uniform of this name, for example
// because its code never reads it. Both Send methods then do nothing.
ShaderProgram::Uniform ShaderProgram::Find(const std::string& name, int size) const {
    Uniform uniform;
    uniform.location = glGetUniformLocation(name_.Get(), name.c_str());
    uniform.size = size;
    return uniform;
}

void ShaderProgram::Send(Uniform& uniform, const float* numbers) {
    if (uniform.location < 0)
        return;
    const size_t bytes = uniform.size * sizeof(float);
    // The record starts as zeros, so without the check of known a first value of zeros would pass
    // for one already sent.
    if (uniform.known && std::memcmp(uniform.last.data(), numbers, bytes) == 0)
        return;
    uniform.known = true;
    std::memcpy(uniform.last.data(), numbers, bytes);
    // Sets the uniform by the program's name, so the program needn't be the one in use. Sizes
    // other than 1, 3 and 4 go out as a matrix, column by column; a Uniform of size 0 belongs to
    // the integer overload.
    switch (uniform.size) {
        case 1:
            return glProgramUniform1fv(Name(), uniform.location, 1, numbers);
        case 3:
            return glProgramUniform3fv(Name(), uniform.location, 1, numbers);
        case 4:
            return glProgramUniform4fv(Name(), uniform.location, 1, numbers);
        default:
            return glProgramUniformMatrix4fv(Name(), uniform.location, 1, GL_FALSE, numbers);
    }
}

void ShaderProgram::Send(Uniform& uniform, int number) {
    if (uniform.location < 0 || (uniform.known && uniform.lastInteger == number))
        return;
    uniform.known = true;
    uniform.lastInteger = number;
    glProgramUniform1i(Name(), uniform.location, number);
}

void ShaderProgram::Set(Builtin value, const float* numbers) {
    Send(builtins_[value], numbers);
}

void ShaderProgram::SetInteger(Builtin value, int number) {
    Send(builtins_[value], number);
}

void ShaderProgram::Set(int property, const ShaderProperty& declared, const PropertyValue& value) {
    PropertyUniforms& uniforms = properties_[property];
    if (!declared.IsTexture()) {
        if (uniforms.value.size)
            Send(uniforms.value, value.numbers.data());
        else
            Send(uniforms.value, value.integer);
        return;
    }
    const bool cube = declared.type == PropertyType::Cube;
    Texture* texture = value.texture.Get();
    // A texture of the other kind, or one without content, draws as none.
    uint32_t name = texture && texture->IsCube() == cube ? texture->NativeHandle() : 0;
    // The default replaces the texture in the lines below too, so _TexelSize becomes 1, 1, 1, 1
    // for its single pixel. Scale and offset still come from the property's value.
    if (!name) {
        texture = &DefaultTexture(declared.defaultTexture, cube);
        name = texture->NativeHandle();
    }
    if (uniforms.unit >= 0)
        CardState::Current()->SetTexture(uniforms.unit, name);
    Send(uniforms.scaleOffset, value.numbers.data());
    if (uniforms.texelSize.location >= 0) {
        const Vector4 size = texture->TexelSize();
        Send(uniforms.texelSize, &size.x);
    }
}

}  // namespace Engine
