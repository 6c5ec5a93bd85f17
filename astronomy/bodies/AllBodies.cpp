#include "astronomy/bodies/AllBodies.h"

#include "astronomy/bodies/MoonSystems.h"
#include "astronomy/bodies/PrimaryPlanets.h"

namespace Corvane::Astronomy {

std::vector<ListedBody> MakeAllBodies() {
    const PrimaryPlanets::Models p = PrimaryPlanets::MakeModels();
    const MarsMoons::Models m = MarsMoons::MakeModels(p.mars);
    const JupiterMoons::Models j = JupiterMoons::MakeModels(p.jupiter);
    const SaturnMoons::Models s = SaturnMoons::MakeModels(p.saturn);
    const UranusMoons::Models u = UranusMoons::MakeModels(p.uranus);
    const NeptuneMoons::Models n = NeptuneMoons::MakeModels(p.neptune);
    const PlutoSystem::Models c = PlutoSystem::MakeModels();
    return {
        {"Sun", "", p.sun},
        {"Mercury", "", p.mercury},
        {"Venus", "", p.venus},
        {"Earth", "", p.earth},
        {"Moon", "Earth", p.moon},
        {"Mars", "", p.mars},
        {"Phobos", "Mars", m.phobos},
        {"Deimos", "Mars", m.deimos},
        {"Jupiter", "", p.jupiter},
        {"Io", "Jupiter", j.io},
        {"Europa", "Jupiter", j.europa},
        {"Ganymede", "Jupiter", j.ganymede},
        {"Callisto", "Jupiter", j.callisto},
        {"Saturn", "", p.saturn},
        {"Mimas", "Saturn", s.mimas},
        {"Enceladus", "Saturn", s.enceladus},
        {"Tethys", "Saturn", s.tethys},
        {"Dione", "Saturn", s.dione},
        {"Rhea", "Saturn", s.rhea},
        {"Titan", "Saturn", s.titan},
        {"Hyperion", "Saturn", s.hyperion},
        {"Iapetus", "Saturn", s.iapetus},
        {"Uranus", "", p.uranus},
        {"Miranda", "Uranus", u.miranda},
        {"Ariel", "Uranus", u.ariel},
        {"Umbriel", "Uranus", u.umbriel},
        {"Titania", "Uranus", u.titania},
        {"Oberon", "Uranus", u.oberon},
        {"Neptune", "", p.neptune},
        {"Triton", "Neptune", n.triton},
        {"Larissa", "Neptune", n.larissa},
        {"Proteus", "Neptune", n.proteus},
        {"Nereid", "Neptune", n.nereid},
        {"Pluto", "", p.pluto},
        {"Pluto in the pair", "Pluto", c.pluto},
        {"Charon", "Pluto", c.charon},
    };
}

}  // namespace Corvane::Astronomy
