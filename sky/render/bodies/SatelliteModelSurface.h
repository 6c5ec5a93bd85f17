#pragma once

#include <optional>

#include "resources/loader/TemplateResourceLoaderObject.h"
#include "sky/model/database/Rows.h"
#include "sky/render/bodies/SatelliteSurface.h"

namespace Corvane::Sky {

/// A satellite from near: the model that the catalogue names, or one for all without their own.
class SatelliteModelSurface : public SatelliteSurface {
    ENGINE_CLASS(SatelliteModelSurface)
public:
    static constexpr double Radius = 1e-4;  // Earth radii

    Engine::Ref<TemplateResourceLoaderObject> templateLoader;
    std::optional<SatelliteObject> satelliteDBObject;
    Engine::Color color;

    void Init(SatelliteSolarObject& satellite, Engine::Node& parent) override;
    /// On the screen.
    float PixelSize() const;
    void Load();
    void Unload();

    bool IsReady() const override;
    void OnFrame() override;
    void UpdateColor(const Engine::Color& newColor) override;
    void UpdateTransformation() override;

private:
    void LoadingComplete(int lod);
    void UpdateMaterial();
};

}  // namespace Corvane::Sky
