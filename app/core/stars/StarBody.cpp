/*
 * Shows a star as a near sun, and can be given another star at any time through Init. That picks
 * the spectral type, sets up the layers through the base class and colours the halo; from then on
 * each frame renews scale and rotation for the time shown.
 */
#include "app/core/stars/StarBody.h"

#include "app/core/viewer/SkyObjectExtensions.h"
#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/Star.h"
#include "sky/model/TimeManager.h"
#include "sky/render/stars/BaseStarSize.h"
#include "sky/render/stars/StarLevel.h"
#include "sky/render/surfaces/HaloSurface.h"

ENGINE_REGISTER(Corvane::Kelvara2::StarBody, "Corvane.Kelvara2.StarBody")

namespace Corvane::Kelvara2 {

void StarBody::Describe(Engine::ClassBuilder<StarBody>&) {}

namespace {

/// The class that people read. By its colour alone a red giant would look like the Sun.
Sky::SkyUtils::SpectralType TypeOf(const Sky::Star& star) {
    using enum Sky::SkyUtils::SpectralType;
    // Only the first letter counts, so "K2III" gives K. A class that begins with none of these,
    // such as "DA", falls through to the colour index.
    for (const auto& [letter, type] :
         {std::pair('O', O), {'B', B}, {'A', A}, {'F', F}, {'G', G}, {'K', K}, {'M', M}})
        if (star.spectralType.starts_with(letter))
            return type;
    return Sky::SkyUtils::SpectralTypeByBV(star.bv);
}

}  // namespace

void StarBody::Init(Sky::Star& star, Engine::Node* parent, Sky::TransparentSorter* sorter) {
    skyObject = &star;
    _mainColor = star.color();
    GetNode()->SetParent(parent, false);
    spectralType = TypeOf(star);
    BaseStarBody::Init(nullptr, nullptr, sorter);
    // A body without a halo layer is fine: the cast then gives null.
    if (auto* halo = dynamic_cast<Sky::HaloSurface*>(GetSurface("Halo")))
        halo->color = colorSettings.coronaColor;
    UpdateTransformation();
}

void StarBody::OnFrame() {
    BaseStarBody::OnFrame();
    // There is no star before the first Init, and the rotation needs one.
    if (skyObject)
        UpdateTransformation();
}

void StarBody::UpdateTransformation() {
    GetNode()->SetLocalScale(Engine::Vector3::One * Sky::BaseStarSize);
    const double JD = Sky::ShownJD();
    GetNode()->SetLocalRotation(
        static_cast<Engine::Quaternion>(SkyObjectExtensions::GetLocalRotation(skyObject, JD)));
}

int StarBody::LODNumber() {
    return Sky::StarLevelForScreen();
}

float StarBody::PixelSize() const {
    return Sky::SkyCoreBase::Viewer()->PixelSize(*skyObject);
}

}  // namespace Corvane::Kelvara2
