#pragma once

#include <cstdint>
#include <utility>

namespace Engine {

enum class CardKind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program, Query };

/// Different for each context, 0 without one.
uint64_t CardContext();
void DeleteOnCard(CardKind kind, uint32_t name);

/// Owns the name of an object on the graphics card. The name is void once its context has ended,
/// so textures and meshes may outlive that: they are sent again when a new context needs them.
template <CardKind Kind>
class CardName {
public:
    CardName() = default;
    explicit CardName(uint32_t name) : name_(name), context_(CardContext()) {}
    CardName(CardName&& other) noexcept
        : name_(std::exchange(other.name_, 0)), context_(other.context_) {}
    CardName& operator=(CardName&& other) noexcept {
        std::swap(name_, other.name_);
        std::swap(context_, other.context_);
        return *this;
    }
    ~CardName() {
        if (const uint32_t name = Get())
            DeleteOnCard(Kind, name);
    }

    /// 0 when there is none in the present context.
    uint32_t Get() const { return name_ && context_ == CardContext() ? name_ : 0; }
    explicit operator bool() const { return Get() != 0; }

private:
    uint32_t name_ = 0;
    uint64_t context_ = 0;
};

using CardTexture = CardName<CardKind::Texture>;
using CardBuffer = CardName<CardKind::Buffer>;
using CardVertices = CardName<CardKind::VertexArray>;
using CardFramebuffer = CardName<CardKind::Framebuffer>;
using CardProgram = CardName<CardKind::Program>;

}  // namespace Engine
