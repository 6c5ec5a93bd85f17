#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Ref.h"
#include "engine/math/Color.h"
#include "engine/render/ShaderFile.h"

namespace Engine {

class ShaderProgram;

/// How surfaces are drawn: content/shaders/NAME.glsl. Its head can be read without a context; the
/// programs are compiled when something is first drawn with them.
class Shader : public Asset {
public:
    /// "Engine/Sprite"; null when there is no such file. A broken one gives an error line once.
    static Shader* Find(std::string_view name);
    /// For tests: a shader out of a text, in place of a file of this name.
    static Shader* Add(const std::string& name, std::string_view text);

    explicit Shader(ShaderFile file);
    ~Shader() override;

    const ShaderFile& File() const { return file_; }
    int Queue() const { return file_.queue; }
    int PassCount() const { return static_cast<int>(file_.passes.size()); }
    const ShaderPass& Pass(int index) const { return file_.passes.at(index); }
    const std::vector<ShaderProperty>& Properties() const { return file_.properties; }
    const std::vector<std::string>& Keywords() const { return file_.keywords; }
    /// Its place in `Properties`, -1 when it isn't declared.
    int FindProperty(std::string_view name) const;

    // Values for all materials that have none of their own.
    static void SetGlobalFloat(std::string_view name, float value);
    static void SetGlobalInt(std::string_view name, int value);
    static void SetGlobalColor(std::string_view name, const Color& value);
    static void SetGlobalVector(std::string_view name, const Vector4& value);
    static void SetGlobalMatrix(std::string_view name, const Matrix4x4& value);
    static void SetGlobalTexture(std::string_view name, Ref<Texture> texture);
    static float GetGlobalFloat(std::string_view name);
    static int GetGlobalInt(std::string_view name);
    static Vector4 GetGlobalVector(std::string_view name);
    static Matrix4x4 GetGlobalMatrix(std::string_view name);
    static Ref<Texture> GetGlobalTexture(std::string_view name);
    /// Whether a renderer that is switched on has a material that reads it.
    static bool IsGlobalTextureInUse(std::string_view name);

    // Keywords that are on for all materials, besides their own.
    static void EnableGlobalKeyword(const std::string& keyword);
    static void DisableGlobalKeyword(const std::string& keyword);
    static bool IsGlobalKeywordEnabled(const std::string& keyword);
    /// Grows with each change of the global keywords.
    static int GlobalKeywordVersion();

    /// One bit for each of the shader's keywords that is in the set or on for all.
    template <class Set>
    uint64_t KeywordMask(const Set& keywords) const {
        uint64_t mask = 0;
        for (size_t i = 0; i < file_.keywords.size(); ++i) {
            const std::string& keyword = file_.keywords[i];
            if (keywords.contains(keyword) || IsGlobalKeywordEnabled(keyword))
                mask |= uint64_t{1} << i;
        }
        return mask;
    }

    /// The compiled program; null when it doesn't compile, which gives one error line. Needs a
    /// context.
    ShaderProgram* Program(uint64_t keywordMask, int pass);
    /// Compiles what the file lists as "warm".
    void WarmUp();

private:
    struct Variant {
        uint64_t context = 0;
        std::unique_ptr<ShaderProgram> program;
    };

    ShaderFile file_;
    std::map<std::string, int, std::less<>> places_;
    std::map<std::pair<uint64_t, int>, Variant> variants_;
};

/// Fields of files name a shader as `Shader::Find` does.
template <>
struct FieldType<Ref<Shader>> {
    static void Read(Ref<Shader>& field, const Json& value, FieldReader&);
    static void Copy(const Ref<Shader>& from, Ref<Shader>& to, const ObjectCopies&) { to = from; }
    static void Write(const Ref<Shader>& field, Json& out) {
        FieldValues::Set(out, std::string_view(field ? field->Name() : ""));
    }
};

}  // namespace Engine
