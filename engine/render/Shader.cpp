/*
 * Finds shaders by name, keeps the global keywords and compiles a program for each pair of keyword
 * mask and pass on first use. `Find` and `Add` fill one library, which a reset empties. Global
 * values are reached by name through `GlobalValue`, and each shader holds pointers to those of its
 * properties. `KeywordMask` joins a material's keywords with the global ones into the mask that
 * `Program` takes.
 */
#include "engine/render/Shader.h"

#include <algorithm>
#include <unordered_set>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/render/CardName.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RendererList.h"
#include "engine/render/ShaderProgram.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace {

struct Library {
    std::map<std::string, Ref<Shader>, std::less<>> shaders;  // Empty ones are known to be missing
    std::unordered_set<std::string> keywords;
    // A reset raises it too and doesn't set it back, so masks worked out earlier can be recognised
    // as stale.
    int keywordVersion = 0;
};

Library& TheLibrary() {
    static Library& library = *new Library;
    return library;
}

// Initialising this constant is what registers the reset; its value isn't needed.
[[maybe_unused]] const bool Registered = [] {
    Application::OnReset([] {
        TheLibrary().shaders.clear();
        TheLibrary().keywords.clear();
        ++TheLibrary().keywordVersion;
    });
    return true;
}();

Ref<Shader> Parse(const std::string& name, std::string_view text) {
    try {
        Ref<Shader> shader = Make<Shader>(ShaderFile::Parse(name + ".glsl", text));
        shader->SetName(name);
        return shader;
    } catch (const FormatError& error) {
        Log::Error(error.what());
        return nullptr;
    }
}

}  // namespace

Shader* Shader::Find(std::string_view name) {
    auto& shaders = TheLibrary().shaders;
    const auto found = shaders.find(name);
    // A null entry counts as found, so a missing or broken file is read and reported once until
    // the next reset.
    if (found != shaders.end())
        return found->second.Get();
    const std::string key(name);
    const auto text = Files::TryRead(Application::DataPath() / "shaders" / (key + ".glsl"));
    if (!text)
        Log::Warning("There is no shader " + key);
    return (shaders[key] = text ? Parse(key, *text) : nullptr).Get();
}

Shader* Shader::Add(const std::string& name, std::string_view text) {
    // Replaces an entry that is already there, even by null when the text is broken; `Find` then
    // gives null for that name.
    return (TheLibrary().shaders[name] = Parse(name, text)).Get();
}

Shader::Shader(ShaderFile file) : file_(std::move(file)) {
    for (size_t i = 0; i < file_.properties.size(); ++i) {
        places_[file_.properties[i].name] = static_cast<int>(i);
        // Keeping the address spares a search by name at each use. It relies on `GlobalValue`
        // giving places that don't move.
        file_.properties[i].global = &GlobalValue(file_.properties[i].name);
    }
}

// Defined here because destroying the `unique_ptr` in a variant needs the complete
// `ShaderProgram`, which the header only declares.
Shader::~Shader() = default;

int Shader::FindProperty(std::string_view name) const {
    const auto found = places_.find(name);
    return found == places_.end() ? -1 : found->second;
}

ShaderProgram* Shader::Program(uint64_t keywordMask, int pass) {
    Variant& variant = variants_[{keywordMask, pass}];
    // Programs belong to the context they were compiled in, so with another context the variant is
    // compiled anew.
    if (variant.context == CardContext())
        return variant.program.get();
    // Noted before compiling, so a variant that fails stays null and isn't tried again in this
    // context.
    variant.context = CardContext();
    std::vector<std::string> on;
    // Bit i stands for keyword i: with keywords A, B, C a mask of 5 (binary 101) turns on A and C.
    for (size_t i = 0; i < file_.keywords.size(); ++i) {
        if (keywordMask >> i & 1)
            on.push_back(file_.keywords[i]);
    }
    variant.program = ShaderProgram::Compile(Name(), file_, on, pass);
    return variant.program.get();
}

void Shader::WarmUp() {
    for (const auto& keywords : file_.warm) {
        // The mask also takes in keywords that are on globally at this moment, so what gets
        // compiled depends on when this is called.
        const std::unordered_set<std::string> on(keywords.begin(), keywords.end());
        for (int pass = 0; pass < PassCount(); ++pass)
            Program(KeywordMask(on), pass);
    }
}

void Shader::SetGlobalFloat(std::string_view name, float value) {
    GlobalValue(name) = PropertyValue::Number(value);
}

void Shader::SetGlobalInt(std::string_view name, int value) {
    GlobalValue(name) = PropertyValue::Integer(value);
}

void Shader::SetGlobalColor(std::string_view name, const Color& value) {
    GlobalValue(name) = PropertyValue::Vector(value.ToVector4());
}

void Shader::SetGlobalVector(std::string_view name, const Vector4& value) {
    GlobalValue(name) = PropertyValue::Vector(value);
}

void Shader::SetGlobalMatrix(std::string_view name, const Matrix4x4& value) {
    GlobalValue(name) = PropertyValue::Matrix(value);
}

void Shader::SetGlobalTexture(std::string_view name, Ref<Texture> texture) {
    GlobalValue(name) = PropertyValue::Picture(std::move(texture));
}

// Goes through the materials of all listed renderers and stops at the first that declares the
// property without a value of its own, since an own value hides the global one.
bool Shader::IsGlobalTextureInUse(std::string_view name) {
    const auto reads = [&](const Ref<Material>& material) {
        const Shader* shader = material ? material->GetShader() : nullptr;
        const int property = shader ? shader->FindProperty(name) : -1;
        return property >= 0 && !material->HasOwnValue(property);
    };
    return std::ranges::any_of(RendererList::InTreeOrder(), [&](const MeshRenderer* renderer) {
        return std::ranges::any_of(renderer->SharedMaterials(), reads);
    });
}

float Shader::GetGlobalFloat(std::string_view name) {
    return GlobalValue(name).numbers[0];
}

int Shader::GetGlobalInt(std::string_view name) {
    return GlobalValue(name).integer;
}

Vector4 Shader::GetGlobalVector(std::string_view name) {
    return GlobalValue(name).AsVector();
}

Matrix4x4 Shader::GetGlobalMatrix(std::string_view name) {
    return GlobalValue(name).AsMatrix();
}

Ref<Texture> Shader::GetGlobalTexture(std::string_view name) {
    return GlobalValue(name).texture;
}

void Shader::EnableGlobalKeyword(const std::string& keyword) {
    // The version rises only when the set really changes; enabling a keyword twice doesn't make
    // masks stale.
    if (TheLibrary().keywords.insert(keyword).second)
        ++TheLibrary().keywordVersion;
}

void Shader::DisableGlobalKeyword(const std::string& keyword) {
    if (TheLibrary().keywords.erase(keyword))
        ++TheLibrary().keywordVersion;
}

bool Shader::IsGlobalKeywordEnabled(const std::string& keyword) {
    return TheLibrary().keywords.contains(keyword);
}

int Shader::GlobalKeywordVersion() {
    return TheLibrary().keywordVersion;
}

void FieldType<Ref<Shader>>::Read(Ref<Shader>& field, const Json& value, FieldReader&) {
    const std::string name = FieldValues::ToText(value, "the name of a shader");
    // `Find` has already logged the cause; the exception adds the failure to the reading of the
    // field, which is null by then.
    field = Shader::Find(name);
    if (!field)
        throw FormatError("there is no shader \"" + name + '"');
}

}  // namespace Engine
