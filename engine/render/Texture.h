#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Vector4.h"
#include "engine/render/CardName.h"

namespace Engine {

enum class WrapMode { Repeat, Clamp };
enum class FilterMode { Point, Bilinear, Trilinear };

/// A picture that shaders read. Row 0 is the bottom row, texture coordinate (0, 0) the lower left.
class Texture : public Asset {
public:
    int Width() const { return width_; }
    int Height() const { return height_; }
    /// 1/width, 1/height, width, height, as shaders get it.
    Vector4 TexelSize() const;

    WrapMode Wrap() const { return wrap_; }
    void SetWrap(WrapMode wrap);
    FilterMode Filter() const { return filter_; }
    void SetFilter(FilterMode filter);
    /// How many samples are taken where a surface is seen at a low angle; 1 is none more.
    int Anisotropy() const { return anisotropy_; }
    void SetAnisotropy(int samples);

    virtual bool IsCube() const { return false; }

    /// Its name on the card, with the present content. 0 without a context or content.
    uint32_t NativeHandle();

protected:
    Texture(int width, int height) : width_(width), height_(height) {}

    void SetSize(int width, int height) {
        width_ = width;
        height_ = height;
    }

    /// Makes the texture on the card, or sends what has changed. Called with a context.
    virtual void Prepare(CardTexture& texture) = 0;
    /// The number of the smallest level that the card may use.
    virtual int LastLevel() const { return 0; }
    /// Call it when LastLevel has changed.
    void SampleAnew() { sampled_ = 0; }

private:
    void ApplySampling(uint32_t name);

    int width_;
    int height_;
    WrapMode wrap_ = WrapMode::Repeat;
    FilterMode filter_ = FilterMode::Bilinear;
    int anisotropy_ = 1;

    CardTexture card_;
    uint32_t sampled_ = 0;  // The name on the card that has the settings above
};

}  // namespace Engine
