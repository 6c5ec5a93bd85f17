/*
 * Describes a picture in text: date, body, viewer, Sun, layers and, for the Earth and the Moon,
 * the shadow that falls on them. PrintFacts takes what it prints from the BodyPicture and its
 * viewer. FindEclipse needs no picture, only two bodies and a date; PrintShadow puts its answer
 * into words. Lengths stay in Earth radii throughout and become kilometres only on output.
 */
#include "tools/skypicture/Facts.h"

#include <fmt/format.h>

#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/AstroDate.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/render/bodies/BaseSurface.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::Vector3D;
using Standpoint::LonLat;

namespace {

// Kilometres in one Earth radius.
constexpr double Km = Astronomy::AstroConstants::EarthRadiusKM;

// Latitude comes first, unlike in the options: -104,25 reads "25.0 N 104.0 W". Longitudes aren't
// wrapped, so 295 is printed as 295.0 E.
std::string PlaceText(const LonLat& place) {
    return fmt::format("{:.1f} {} {:.1f} {}", std::abs(place.latitude),
                       place.latitude < 0 ? "S" : "N", std::abs(place.longitude),
                       place.longitude < 0 ? "W" : "E");
}

std::string DateText(double JD) {
    // The seconds are cut off below, so half a second is added first to round them. 12:00:59.8
    // becomes 12:01:00.3 and prints as 12:01:00, with the carry done by AstroDate. The JD printed
    // is the one without this addition.
    const Astronomy::AstroDate date(JD + 0.5 / 86400, 0);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z, JD {:.6f}", date.year, date.month,
                       date.day, date.hour, date.minute, int(date.seconds), JD);
}

/// The maps that the loader put in, with their levels: "Main 3".
std::string MapsOf(const Engine::Material& material) {
    std::string text;
    for (const Engine::ShaderProperty& property : material.GetShader()->Properties()) {
        const std::string& name = property.name;
        const auto map = name.ends_with("Tex") ? material.GetTexture(name) : nullptr;
        // The level is the power of two above 128: a map 1024 wide has log2(8) = 3. Narrower ones
        // are left out, so no level falls below 0. The name loses its first character and the
        // "Tex": "_MainTex" has 8, and substr(1, 4) leaves "Main".
        if (map && map->Width() >= 128)
            text += fmt::format(", {} {}", name.substr(1, name.size() - 4),
                                std::lround(std::log2(map->Width() / 128.0)));
    }
    return text;
}

void PrintLayers(const BaseBody& body) {
    for (const auto& [name, surface] : body.surfaces) {
        // A surface may have no renderer or no material; it gets no line then.
        const auto material =
            surface->meshRenderer ? surface->meshRenderer->SharedMaterial() : nullptr;
        if (material)
            fmt::print("layer: {}, {}, queue {}{}\n", name, material->GetShader()->Name(),
                       material->QueueInUse(), MapsOf(*material));
    }
}

// Says nothing without a shadow. "beside it" means that the axis misses the body while the rim of
// the shadow still touches it.
void PrintShadow(SolarObject& caster, SolarObject& body, double JD) {
    const auto eclipse = FindEclipse(caster, body, JD);
    if (!eclipse)
        return;
    fmt::print("shadow: {} on {}, umbra {:.0f} km, penumbra {:.0f} km, axis {}\n", caster.name,
               body.name, eclipse->umbra * Km, eclipse->penumbra * Km,
               eclipse->axis ? "over " + PlaceText(*eclipse->axis) : "beside it");
}

}  // namespace

// Takes the bodies as spheres and the shadow as two cones around the line from the Sun's centre
// through the caster's. The body's centre is split into a part along that axis and one at right
// angles to it.
std::optional<EclipseFact> Corvane::Sky::FindEclipse(SolarObject& caster, SolarObject& body,
                                                     double JD) {
    const auto place = [&](SolarObject& object) {
        return object.baseObject->GetHeliocentricEclipticPosition(JD, false);
    };
    const Vector3D fromSun = place(caster) - place(*Objects::sun());
    const Vector3D toBody = place(body) - place(caster);
    const double distance = fromSun.magnitude();
    const Vector3D axis = fromSun / distance;
    // How far behind the caster the body lies; negative when it is on the sunny side.
    const double along = Vector3D::Dot(toBody, axis);
    const Vector3D off = toBody - axis * along;
    const double sun = Objects::sun()->baseObject->Radius, shade = caster.baseObject->Radius;
    const double ground = body.baseObject->Radius;

    EclipseFact fact;
    // The umbra narrows with distance. In rounded Earth radii, with the Sun 109, the Moon 0.27,
    // 23500 between them and the Earth 57 behind: 0.27 - 57 * 108.73 / 23500 is about 0.006. Past
    // the cone's tip the difference is negative, and abs gives the radius of the cone that widens
    // again, as in an annular eclipse.
    fact.umbra = std::abs(shade - along * (sun - shade) / distance);
    // This cone widens: with the same numbers, 0.27 + 57 * 109.27 / 23500 is about 0.54.
    fact.penumbra = shade + along * (sun + shade) / distance;
    // With that penumbra and a ground radius of 1, the axis may pass up to 1.54 from the Earth's
    // centre and still count.
    if (along <= 0 || off.magnitude() > ground + fact.penumbra)
        return std::nullopt;
    // By Pythagoras, the square of half the chord that the axis cuts through the sphere; negative
    // when it passes beside.
    const double depth = ground * ground - off.sqrMagnitude();
    if (depth >= 0) {
        // Seen from the body's centre, -off is the axis's nearest point. From there the step goes
        // back towards the Sun, to where the shadow lands; a plus sign would give the point on the
        // far side.
        const Vector3D hit = -off - axis * std::sqrt(depth);
        fact.axis = Standpoint::PlaceBelow(body, JD, hit.normalized());
    }
    return fact;
}

void PrintFacts(BodyPicture& picture) {
    BodyViewer& viewer = picture.Viewer();
    SolarObject& body = viewer.Body();
    const double JD = picture.JD(), radius = body.baseObject->Radius;
    const Vector3D eye = viewer.Position();
    fmt::print("date: {}\n", DateText(JD));
    fmt::print("body: {}, {:.0f} km, {:.0f} px, level {}", body.name, radius * Km,
               viewer.PixelSize(body), viewer.LODNumber(body));
    // The Sun has no phase and no direction to itself, so those facts are left out for it.
    const bool isSun = &body == Objects::sun();
    if (!isSun) {
        // The angle at the body between viewer and Sun, in radians until printed: 0 is a full
        // disc.
        const double phase = Vector3D::Angle(eye, Standpoint::Towards(body, JD, *Objects::sun()));
        fmt::print(", phase angle {:.1f}, lit {:.2f}", phase * MathLib::MathEx::Rad2Deg,
                   SkyObject::IlluminatedFraction(phase));
    }
    fmt::print("\nviewer: over {}, {:.0f} km away\n",
               PlaceText(Standpoint::PlaceBelow(body, JD, eye.normalized())), eye.magnitude() * Km);
    if (!isSun)
        fmt::print("sun: over {}\n", PlaceText(Standpoint::SunPlace(body, JD)));
    const SolarSceneObject& node = picture.BodyNode();
    // Without an active surface the layers of the point are printed, so pointBody has to exist
    // then.
    const bool isPoint = !node.surfaceBody || !node.surfaceBody->GetNode()->ActiveSelf();
    PrintLayers(*(isPoint ? node.pointBody : node.surfaceBody));
    if (&body == Objects::earth())
        PrintShadow(*Objects::moon(), body, JD);
    if (&body == Objects::moon())
        PrintShadow(*Objects::earth(), body, JD);
}
