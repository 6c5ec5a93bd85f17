/*
 * Adds a drifting texture and a colour of its own to the solid globe. Both overrides run
 * SolidSurface's part first, then write to OwnMaterial if there is one.
 */
#include "sky/render/surfaces/CloudsSurface.h"

#include <cmath>

#include "engine/runtime/Time.h"

ENGINE_REGISTER(Corvane::Sky::CloudsSurface, "Corvane.Sky.CloudsSurface")

namespace Corvane::Sky {

void CloudsSurface::Describe(Engine::ClassBuilder<CloudsSurface>&) {}

void CloudsSurface::SetCloudsColor(const Engine::Color& color) {
    _cloudsColor = {0.196f * color.r, 0.156f * color.g, 0.117f * color.b, color.a};
}

void CloudsSurface::UpdateMaterial() {
    SolidSurface::UpdateMaterial();
    const double turns = Engine::Time::SinceSceneLoad() / 20 * 0.07;
    // Whole turns drop out in double precision: 200 seconds make 0.7 of a turn, stored as -0.3.
    // This replaces any offset set from outside.
    _cloudsOffset = {static_cast<float>(std::remainder(turns, 1)), 0};
    if (auto* material = OwnMaterial())
        material->SetTextureOffset("_CloudsTex", _cloudsOffset);
}

void CloudsSurface::UpdateColors(const Engine::Color& color) {
    SolidSurface::UpdateColors(color);
    SetCloudsColor(color);
    if (auto* material = OwnMaterial())
        material->SetColor("_CloudsColor", _cloudsColor);
}

}  // namespace Corvane::Sky
