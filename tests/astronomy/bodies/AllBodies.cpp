/*
 * Builds a new set of body models and lists them by name. The planets come first, because the moon
 * systems from Mars to Neptune are made around the model of their planet, while the Pluto system
 * is made on its own.
 */
#include "tests/astronomy/bodies/AllBodies.h"

#include "astronomy/bodies/MoonSystems.h"
#include "astronomy/bodies/PrimaryPlanets.h"

using namespace Corvane::Astronomy;

std::map<std::string, std::shared_ptr<IBodyMath>> MakeAllBodies() {
    // The planet handed to a moon system is the same object that the map lists, so a planet and
    // its moons share state within one map but not with the map of another call.
    const PrimaryPlanets::Models p = PrimaryPlanets::MakeModels();
    const MarsMoons::Models m = MarsMoons::MakeModels(p.mars);
    const JupiterMoons::Models j = JupiterMoons::MakeModels(p.jupiter);
    const SaturnMoons::Models s = SaturnMoons::MakeModels(p.saturn);
    const UranusMoons::Models u = UranusMoons::MakeModels(p.uranus);
    const NeptuneMoons::Models n = NeptuneMoons::MakeModels(p.neptune);
    const PlutoSystem::Models c = PlutoSystem::MakeModels();
    // The map shares ownership of the models, so they outlive the local structs.
    return {{"sun", p.sun},           {"mercury", p.mercury},
            {"venus", p.venus},       {"earth", p.earth},
            {"moon", p.moon},         {"mars", p.mars},
            {"phobos", m.phobos},     {"deimos", m.deimos},
            {"jupiter", p.jupiter},   {"io", j.io},
            {"europa", j.europa},     {"ganymede", j.ganymede},
            {"callisto", j.callisto}, {"saturn", p.saturn},
            {"mimas", s.mimas},       {"enceladus", s.enceladus},
            {"tethys", s.tethys},     {"dione", s.dione},
            {"rhea", s.rhea},         {"titan", s.titan},
            {"hyperion", s.hyperion}, {"iapetus", s.iapetus},
            {"uranus", p.uranus},     {"miranda", u.miranda},
            {"ariel", u.ariel},       {"umbriel", u.umbriel},
            {"titania", u.titania},   {"oberon", u.oberon},
            {"neptune", p.neptune},   {"triton", n.triton},
            {"larissa", n.larissa},   {"proteus", n.proteus},
            {"nereid", n.nereid},     {"pluto", p.pluto},
            {"plutoInPair", c.pluto}, {"charon", c.charon}};
}
