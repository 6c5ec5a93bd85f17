#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/render/Shader.h"

namespace Engine {

/// A shader with values for its properties. Plain data: nothing here needs a context. What is drawn
/// is read from it at the moment of drawing.
///
/// A name that the shader doesn't declare may be set and has no effect. A value that was never set
/// is the global one of this name, or else the declared default.
class Material : public Asset {
public:
    explicit Material(Shader* shader);
    /// Has the source's name, and belongs to whoever made it.
    Material(const Material& source);
    ~Material() override;

    Shader* GetShader() const { return shader_.Get(); }
    /// Whether the shader declares it.
    bool HasProperty(std::string_view name) const;

    void SetFloat(std::string_view name, float value);
    void SetInt(std::string_view name, int value);
    void SetColor(std::string_view name, const Color& value);
    void SetVector(std::string_view name, const Vector4& value);
    void SetMatrix(std::string_view name, const Matrix4x4& value);
    /// None is legal and draws as the declared default.
    void SetTexture(std::string_view name, Ref<Texture> texture);
    float GetFloat(std::string_view name) const;
    int GetInt(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Vector4 GetVector(std::string_view name) const;
    Matrix4x4 GetMatrix(std::string_view name) const;
    Ref<Texture> GetTexture(std::string_view name) const;

    /// Texture coordinates are multiplied by the scale, then the offset is added.
    void SetTextureScale(std::string_view name, const Vector2& scale);
    void SetTextureOffset(std::string_view name, const Vector2& offset);
    Vector2 GetTextureScale(std::string_view name) const;
    Vector2 GetTextureOffset(std::string_view name) const;

    /// The property "_MainTex".
    Ref<Texture> MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(Ref<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }
    /// The property "_Color".
    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(const Color& color) { SetColor("_Color", color); }

    /// Lower ones are drawn first, those up to 2500 in any order, those above from back to front.
    /// -1: the shader's own.
    int RenderQueue() const { return queue_; }
    void SetRenderQueue(int queue) { queue_ = queue; }
    /// The one that holds.
    int QueueInUse() const;

    void EnableKeyword(const std::string& keyword);
    void DisableKeyword(const std::string& keyword);
    bool IsKeywordEnabled(const std::string& keyword) const { return keywords_.contains(keyword); }
    std::vector<std::string> Keywords() const { return {keywords_.begin(), keywords_.end()}; }
    void SetKeywords(const std::vector<std::string>& keywords);

    /// Gets the card ready for immediate drawing with this pass; false: nothing would be drawn.
    bool SetPass(int pass);

    /// A material out of a file or template belongs to everybody who uses it. Renderers replace it
    /// by a copy when somebody asks for their own.
    bool IsShared() const { return shared_; }
    void SetShared(bool shared) { shared_ = shared; }

    /// What holds for one of the shader's properties now, by its place.
    const PropertyValue& ValueInUse(int property) const;
    /// Else it is the global value or the shader's default.
    bool HasOwnValue(int property) const { return values_[property].set; }
    /// One bit for each of the shader's keywords that is on now.
    uint64_t KeywordMask() const;

private:
    void Set(std::string_view name, PropertyValue value);
    const PropertyValue& Get(std::string_view name) const;
    PropertyValue* Own(std::string_view name);

    Ref<Shader> shader_;
    std::vector<PropertyValue> values_;  // One for each property of the shader
    int queue_ = -1;
    std::set<std::string> keywords_;
    bool shared_ = false;

    mutable uint64_t mask_ = 0;
    mutable int maskVersion_ = -1;  // Of the global keywords; -1: out of date
};

}  // namespace Engine
