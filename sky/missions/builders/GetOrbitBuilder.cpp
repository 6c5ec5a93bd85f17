#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "sky/missions/SimpleOrbitBuilders.h"
#include "sky/missions/builders/AkatsukiOrbitBuilder.h"
#include "sky/missions/builders/ApolloOrbitBuilder.h"
#include "sky/missions/builders/ArtemisOrbitBuilder.h"
#include "sky/missions/builders/CassiniOrbitBuilder.h"
#include "sky/missions/builders/DawnOrbitBuilder.h"
#include "sky/missions/builders/GenesisOrbitBuilder.h"
#include "sky/missions/builders/HayabusaOrbitBuilder.h"
#include "sky/missions/builders/ICEOrbitBuilder.h"
#include "sky/missions/builders/LagrangeOrbitBuilder.h"
#include "sky/missions/builders/MangalyaanOrbitBuilder.h"
#include "sky/missions/builders/MarinerOrbitBuilder.h"
#include "sky/missions/builders/MarsLanderOrbitBuilder.h"
#include "sky/missions/builders/MarsOrbiterOrbitBuilder.h"
#include "sky/missions/builders/MoonLanderOrbitBuilder.h"
#include "sky/missions/builders/OsirisOrbitBuilder.h"
#include "sky/missions/builders/PathfinderOrbitBuilder.h"
#include "sky/missions/builders/PhilaeOrbitBuilder.h"
#include "sky/missions/builders/PlanetExpressOrbitBuilder.h"
#include "sky/missions/builders/PlanetLanderOrbitBuilder.h"
#include "sky/missions/builders/RosettaOrbitBuilder.h"
#include "sky/missions/builders/ShoemakerOrbitBuilder.h"
#include "sky/missions/builders/SplineLanderOrbitBuilder.h"
#include "sky/missions/builders/SputnikOrbitBuilder.h"
#include "sky/missions/builders/UlyssesOrbitBuilder.h"
#include "sky/missions/builders/VegaOrbitBuilder.h"
#include "sky/missions/builders/VenusExpressOrbitBuilder.h"
#include "sky/missions/builders/VenusOrbiterOrbitBuilder.h"
#include "sky/missions/builders/VenusPassingOrbitBuilder.h"
#include "sky/missions/builders/VikingOrbitBuilder.h"
#include "sky/missions/builders/VostokOrbitBuilder.h"
#include "sky/model/SkyCoreBase.h"

namespace Corvane::Sky {

namespace {

template <class Builder>
std::unique_ptr<OrbitBuilder> Make() {
    return std::make_unique<Builder>();
}

/// In the order of OrbitKind.
constexpr std::unique_ptr<OrbitBuilder> (*Makers[])() = {
    Make<SputnikOrbitBuilder>,       Make<VostokOrbitBuilder>,
    Make<GeocentricOrbitBuilder>,    Make<OrbitingOrbitBuilder>,
    Make<StationaryOrbitBuilder>,    Make<PassingOrbitBuilder>,
    Make<LroOrbitBuilder>,           Make<ApolloOrbitBuilder>,
    Make<MoonLanderOrbitBuilder>,    Make<ArtemisOrbitBuilder>,
    Make<VenusExpressOrbitBuilder>,  Make<VenusPassingOrbitBuilder>,
    Make<VenusOrbiterOrbitBuilder>,  Make<VegaOrbitBuilder>,
    Make<AkatsukiOrbitBuilder>,      Make<VikingOrbitBuilder>,
    Make<MarsLanderOrbitBuilder>,    Make<MarsOrbiterOrbitBuilder>,
    Make<MangalyaanOrbitBuilder>,    Make<PathfinderOrbitBuilder>,
    Make<ProbeOrbitBuilder>,         Make<PlanetExpressOrbitBuilder>,
    Make<PlanetOrbiterOrbitBuilder>, Make<PlanetLanderOrbitBuilder>,
    Make<SplineLanderOrbitBuilder>,  Make<FarOrbitBuilder>,
    Make<MarinerOrbitBuilder>,       Make<UlyssesOrbitBuilder>,
    Make<CassiniOrbitBuilder>,       Make<GalileoOrbitBuilder>,
    Make<HeliocentricOrbitBuilder>,  Make<LagrangeOrbitBuilder>,
    Make<ICEOrbitBuilder>,           Make<GenesisOrbitBuilder>,
    Make<DawnOrbitBuilder>,          Make<RosettaOrbitBuilder>,
    Make<PhilaeOrbitBuilder>,        Make<HayabusaOrbitBuilder>,
    Make<OsirisOrbitBuilder>,        Make<ShoemakerOrbitBuilder>,
    Make<SantaOrbitBuilder>,
};
static_assert(std::size(Makers) == static_cast<size_t>(OrbitKind::Santa) + 1);

std::unique_ptr<OrbitBuilder> GetOrbitBuilder(const MissionData& mission) {
    const auto kind = static_cast<size_t>(mission.OrbitData->Kind);
    if (kind < std::size(Makers))
        return Makers[kind]();
    Engine::Log::Error("No orbit builder for " + mission.name);
    return std::make_unique<DefaultOrbitBuilder>();
}

const bool installed = Engine::Runtime::AtStart(
    [](const Engine::Options&) { SkyCoreBase::Instance().GetOrbitBuilder = GetOrbitBuilder; });

}  // namespace

}  // namespace Corvane::Sky
