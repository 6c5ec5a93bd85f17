/*
 * Gives each listed moon of Mars, Jupiter, Saturn and Uranus a rotation model that differs from
 * the others in its row of elements. IAUMoonRotationModel overrides Pole and Meridian once for
 * them all and holds a reference to its row. IAUElementsRotationModel fixes that row at compile
 * time, so its models are built without arguments, and the aliases at the end name the instances
 * by planet. A new moon needs a row declared under Elements, its definition in the source and an
 * alias.
 */
#pragma once

#include "astronomy/rotation/IAURotationModel.h"

/// The IAU's models of the planets' moons, one class each, with the figures of its report of 2000
/// (P. K. Seidelmann et al., 2002).
namespace Corvane::Astronomy::Planets::Theories::Rotation {

// A declaration is enough here because the header just binds references to the struct; code that
// reads its fields needs the full definition.
struct MoonRotationElements;

/// What the classes below have in common: a row of elements.
class IAUMoonRotationModel : public IAURotationModel {
public:
    explicit IAUMoonRotationModel(const MoonRotationElements& elements);

protected:
    void Pole(double d, double& ra, double& dec) const override;
    double Meridian(double d) const override;

private:
    // A reference, not a copy, so the row must outlive the model. It also means that the class has
    // no default assignment operator.
    const MoonRotationElements& elements_;
};

/// Defined in the source, one row each.
namespace Elements {
// A const object at namespace scope has internal linkage unless it is declared extern. With one
// shared row, an alias names the same type in every translation unit.
extern const MoonRotationElements Phobos, Deimos;
extern const MoonRotationElements Amalthea, Thebe, Io, Europa, Ganymede, Callisto;
extern const MoonRotationElements Mimas, Enceladus, Tethys, Telesto, Calypso, Dione, Helene, Rhea,
    Titan, Iapetus, Phoebe;
extern const MoonRotationElements Miranda, Ariel, Umbriel, Titania, Oberon;
}  // namespace Elements

// The parameter is the row object itself, not its figures: two rows with equal numbers would still
// make two distinct types.
template <const MoonRotationElements& Row>
class IAUElementsRotationModel : public IAUMoonRotationModel {
public:
    IAUElementsRotationModel() : IAUMoonRotationModel(Row) {}
};

namespace MarsMoonsRotation {
using IAUPhobosRotationModel = IAUElementsRotationModel<Elements::Phobos>;
using IAUDeimosRotationModel = IAUElementsRotationModel<Elements::Deimos>;
}  // namespace MarsMoonsRotation

namespace JupiterMoonsRotation {
using IAUAmaltheaRotationModel = IAUElementsRotationModel<Elements::Amalthea>;
using IAUThebeRotationModel = IAUElementsRotationModel<Elements::Thebe>;
using IAUIoRotationModel = IAUElementsRotationModel<Elements::Io>;
using IAUEuropaRotationModel = IAUElementsRotationModel<Elements::Europa>;
using IAUGanymedeRotationModel = IAUElementsRotationModel<Elements::Ganymede>;
using IAUCallistoRotationModel = IAUElementsRotationModel<Elements::Callisto>;
}  // namespace JupiterMoonsRotation

namespace SaturnMoonsRotation {
using IAUMimasRotationModel = IAUElementsRotationModel<Elements::Mimas>;
using IAUEnceladusRotationModel = IAUElementsRotationModel<Elements::Enceladus>;
using IAUTethysRotationModel = IAUElementsRotationModel<Elements::Tethys>;
using IAUTelestoRotationModel = IAUElementsRotationModel<Elements::Telesto>;
using IAUCalypsoRotationModel = IAUElementsRotationModel<Elements::Calypso>;
using IAUDioneRotationModel = IAUElementsRotationModel<Elements::Dione>;
using IAUHeleneRotationModel = IAUElementsRotationModel<Elements::Helene>;
using IAURheaRotationModel = IAUElementsRotationModel<Elements::Rhea>;
using IAUTitanRotationModel = IAUElementsRotationModel<Elements::Titan>;
using IAUIapetusRotationModel = IAUElementsRotationModel<Elements::Iapetus>;
using IAUPhoebeRotationModel = IAUElementsRotationModel<Elements::Phoebe>;
}  // namespace SaturnMoonsRotation

namespace UranusMoonsRotation {
using IAUMirandaRotationModel = IAUElementsRotationModel<Elements::Miranda>;
using IAUArielRotationModel = IAUElementsRotationModel<Elements::Ariel>;
using IAUUmbrielRotationModel = IAUElementsRotationModel<Elements::Umbriel>;
using IAUTitaniaRotationModel = IAUElementsRotationModel<Elements::Titania>;
using IAUOberonRotationModel = IAUElementsRotationModel<Elements::Oberon>;
}  // namespace UranusMoonsRotation

}  // namespace Corvane::Astronomy::Planets::Theories::Rotation
