#pragma once

#include <string>

#include "app/screens/docks/DockItem.h"
#include "app/screens/docks/InterfaceBodyProvider.h"
#include "sky/render/bodies/BaseBody.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2 {

/// A body of the solar system or a spacecraft in a dock, with its title below: the one that the sky
/// draws, turning slowly in light from the front. What can't be selected stays an empty place.
class InterfaceSolarSceneObject : public DockItem {
    ENGINE_CLASS(InterfaceSolarSceneObject)

public:
    /// The title lies on `interfaceLayer`, the body on `solarLayer`, which a camera of its own
    /// draws; `sorter` is that camera's.
    static InterfaceSolarSceneObject* Create(Sky::SolarObject& solarObject,
                                             Sky::TransparentSorter* sorter, int interfaceLayer,
                                             int solarLayer);

    Sky::SolarObject* solarObject = nullptr;
    Engine::Ref<InterfaceBodyProvider> bodyProvider;
    Engine::Ref<Sky::BaseBody> surfaceBody;
    Engine::Ref<Interface::SpriteText> label;

    void OnFrame() override;
    void OnLayout() override;

private:
    static Sky::BaseBody* LoadSurface(InterfaceSolarSceneObject& item);
    static Sky::BaseBody* CreateBody(const std::string& name, InterfaceSolarSceneObject& item);

    void TakePose();
    void MakeLabel();
    void SwitchSantaParticlesOff();

    Engine::Ref<Sky::TransparentSorter> transparentSorter_;
    float rotationSpeed_ = -10;  // degrees a second
    float radiusKoef_ = 1;
    bool rotationOrder_ = true;  // it turns about its own axis, else about the interface's
    bool isSantaParticlesDisabled_ = false;
};

}  // namespace Corvane::Kelvara2
