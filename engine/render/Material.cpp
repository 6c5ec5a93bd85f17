/*
 * Keeps one value for each property of a shader, at the same place as in the shader's own list,
 * and finds it there by name. Getters by name give the material's value or the declared default;
 * drawing asks by place, and there a global value comes before the default. The bits for the
 * keywords are worked out when asked for and kept until the material's or the global keywords
 * change.
 */
#include "engine/render/Material.h"

#include "engine/render/Immediate.h"

namespace Engine {

// The list gets its size here and keeps it. Without a shader it is empty, and setting any property
// has no effect.
Material::Material(Shader* shader)
    : shader_(shader), values_(shader ? shader->Properties().size() : 0) {
    if (shader)
        SetName(shader->Name());
}

// `shared_` isn't taken over, so a copy of a shared material is its owner's to change. The keyword
// mask isn't either and is worked out at first use.
Material::Material(const Material& source)
    : Asset(source),
      shader_(source.shader_),
      values_(source.values_),
      queue_(source.queue_),
      keywords_(source.keywords_) {}

Material::~Material() = default;

bool Material::HasProperty(std::string_view name) const {
    return shader_ && shader_->FindProperty(name) >= 0;
}

// Null without a shader or for a name it doesn't declare; setters then do nothing.
PropertyValue* Material::Own(std::string_view name) {
    const int place = shader_ ? shader_->FindProperty(name) : -1;
    return place < 0 ? nullptr : &values_[place];
}

void Material::Set(std::string_view name, PropertyValue value) {
    if (PropertyValue* own = Own(name))
        *own = std::move(value);
}

// Leaves out the global value, unlike `ValueInUse`. An unknown name gives an empty value, never an
// error.
const PropertyValue& Material::Get(std::string_view name) const {
    static const PropertyValue nothing;
    const int place = shader_ ? shader_->FindProperty(name) : -1;
    if (place < 0)
        return nothing;
    return values_[place].set ? values_[place] : shader_->Properties()[place].value;
}

// Needs a shader and a place within its properties; neither is tested.
const PropertyValue& Material::ValueInUse(int property) const {
    const ShaderProperty& declared = shader_->Properties()[property];
    return values_[property].set  ? values_[property]
           : declared.global->set ? *declared.global
                                  : declared.value;
}

void Material::SetFloat(std::string_view name, float value) {
    Set(name, PropertyValue::Number(value));
}

void Material::SetInt(std::string_view name, int value) {
    Set(name, PropertyValue::Integer(value));
}

void Material::SetColor(std::string_view name, const Color& value) {
    Set(name, PropertyValue::Vector(value.ToVector4()));
}

void Material::SetVector(std::string_view name, const Vector4& value) {
    Set(name, PropertyValue::Vector(value));
}

void Material::SetMatrix(std::string_view name, const Matrix4x4& value) {
    Set(name, PropertyValue::Matrix(value));
}

// Changes only the texture of a value already set, because scale and offset are in the same value
// and `Set` would replace them.
void Material::SetTexture(std::string_view name, Ref<Texture> texture) {
    PropertyValue* own = Own(name);
    if (!own)
        return;
    if (!own->set)
        *own = PropertyValue::Picture(nullptr);
    own->texture = std::move(texture);
}

float Material::GetFloat(std::string_view name) const {
    return Get(name).numbers[0];
}

int Material::GetInt(std::string_view name) const {
    return Get(name).integer;
}

Color Material::GetColor(std::string_view name) const {
    return Color::FromVector4(GetVector(name));
}

Vector4 Material::GetVector(std::string_view name) const {
    return Get(name).AsVector();
}

Matrix4x4 Material::GetMatrix(std::string_view name) const {
    return Get(name).AsMatrix();
}

Ref<Texture> Material::GetTexture(std::string_view name) const {
    return Get(name).texture;
}

// Numbers 0 and 1 are the scale, 2 and 3 the offset. Scale (2, 2) and then offset (0.5, 0) leave
// 2, 2, 0.5, 0. May come before the texture, as the value is then made without one.
void Material::SetTextureScale(std::string_view name, const Vector2& scale) {
    PropertyValue* own = Own(name);
    if (!own)
        return;
    if (!own->set)
        *own = PropertyValue::Picture(nullptr);
    own->numbers[0] = scale.x;
    own->numbers[1] = scale.y;
}

void Material::SetTextureOffset(std::string_view name, const Vector2& offset) {
    PropertyValue* own = Own(name);
    if (!own)
        return;
    if (!own->set)
        *own = PropertyValue::Picture(nullptr);
    own->numbers[2] = offset.x;
    own->numbers[3] = offset.y;
}

Vector2 Material::GetTextureScale(std::string_view name) const {
    return {Get(name).numbers[0], Get(name).numbers[1]};
}

Vector2 Material::GetTextureOffset(std::string_view name) const {
    return {Get(name).numbers[2], Get(name).numbers[3]};
}

// Stays -1 if there is no shader to ask.
int Material::QueueInUse() const {
    return queue_ != -1 || !shader_ ? queue_ : shader_->Queue();
}

void Material::EnableKeyword(const std::string& keyword) {
    // A keyword that was already on changes nothing, so the mask is kept.
    if (keywords_.insert(keyword).second)
        maskVersion_ = -1;
}

void Material::DisableKeyword(const std::string& keyword) {
    if (keywords_.erase(keyword))
        maskVersion_ = -1;
}

void Material::SetKeywords(const std::vector<std::string>& keywords) {
    keywords_ = {keywords.begin(), keywords.end()};
    maskVersion_ = -1;
}

uint64_t Material::KeywordMask() const {
    // Setting the version to -1 elsewhere makes this differ, and so does any change of the global
    // keywords.
    if (maskVersion_ != Shader::GlobalKeywordVersion()) {
        maskVersion_ = Shader::GlobalKeywordVersion();
        mask_ = shader_ ? shader_->KeywordMask(keywords_) : 0;
    }
    return mask_;
}

bool Material::SetPass(int pass) {
    return Immediate::Use(*this, pass);
}

}  // namespace Engine
