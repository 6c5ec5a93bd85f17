/*
 * Makes a sphere that stands in a dock with a random colour. CreateSphere chooses the colour once,
 * and OnLayout derives the drawn colour from it again each time, so dimming never accumulates.
 */
#include "app/screens/docks/PrimitiveItem.h"

#include "engine/math/Random.h"
#include "engine/render/Primitives.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

using Engine::Color;

ENGINE_REGISTER(Corvane::Kelvara2::PrimitiveItem, "PrimitiveItem")
void PrimitiveItem::Describe(Engine::ClassBuilder<PrimitiveItem>&) {}

PrimitiveItem* PrimitiveItem::CreateSphere(const std::string& name,
                                           const Engine::Ref<Engine::Material>& material) {
    Engine::Node* node = Engine::Primitives::Sphere();
    node->SetName(name);
    node->SetLayer(Engine::Layers::Number("Interface"));
    // Relies on OnCreate having run when Add returns, since renderer_ is used right after.
    auto* item = node->Add<PrimitiveItem>();
    if (material)  // A copy: each sphere has its colour.
        item->renderer_->SetOwnMaterial(Engine::Make<Engine::Material>(*material));
    const Engine::Vector3 color(Engine::Random::Value(), Engine::Random::Value(),
                                Engine::Random::Value());
    // Scaled to length 1, so that no sphere comes out nearly black: (0.2, 0.4, 0.4) becomes about
    // (0.33, 0.67, 0.67).
    const Engine::Vector3 bright = color.Normalized();
    item->ownColor = {bright.x, bright.y, bright.z, 1};
    item->renderer_->OwnMaterial()->SetMainColor(item->ownColor);
    return item;
}

void PrimitiveItem::OnCreate() {
    DockItem::OnCreate();
    renderer_ = GetNode()->Get<Engine::MeshRenderer>();
}

void PrimitiveItem::OnLayout() {
    DockItem::OnLayout();
    const float radius = size.x / 2;
    // The scale is half the item's width, so a mesh of radius 1 fills it.
    GetNode()->SetLocalScale({radius, radius, radius});
    const Color color = ownColor * lightColorComponent;
    // Alpha is replaced after the dimming, so the light factor has no part in it.
    renderer_->OwnMaterial()->SetMainColor(color.WithAlpha(finalAlpha));
}

}  // namespace Corvane::Kelvara2
