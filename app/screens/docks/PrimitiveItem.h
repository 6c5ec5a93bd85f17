#pragma once

#include <string>

#include "app/screens/docks/DockItem.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"

namespace Corvane::Kelvara2 {

/// A plain sphere in a colour of its own.
class PrimitiveItem : public DockItem {
    ENGINE_CLASS(PrimitiveItem)

public:
    /// In a random colour. Without a material it is drawn lit and white times that colour.
    static PrimitiveItem* CreateSphere(const std::string& name,
                                       const Engine::Ref<Engine::Material>& material);

    Engine::Color ownColor = Engine::Color::White;

    void OnCreate() override;
    void OnLayout() override;

private:
    Engine::Ref<Engine::MeshRenderer> renderer_;
};

}  // namespace Corvane::Kelvara2
