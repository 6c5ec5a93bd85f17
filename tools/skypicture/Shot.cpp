/*
 * Turns one Request into a picture without a window. TakePicture starts the runtime, settles which
 * body the scene is built around, then the date, and only then builds the BodyPicture, aims its
 * camera and adds the surroundings. The scene steps until it is ready, and the facts, the timings
 * and the PNG are taken from that state. The catalogues live in the shared Objects instance and
 * are filled on demand, so a lookup can enlarge them. Wrong input leaves as a UsageError, a scene
 * that doesn't get ready as exit code 3. ListBodies stands apart and starts a runtime of its own.
 */
#include "tools/skypicture/Shot.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <map>
#include <numeric>

#include "app/core/camera/Flares.h"
#include "app/core/scene/SkyCore.h"
#include "app/demo/SceneEffects.h"
#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/DateText.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Text.h"
#include "engine/render/DrawCosts.h"
#include "engine/render/Graphics.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/FrameTimes.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "sky/studio/Backdrop.h"
#include "sky/studio/BodyPicture.h"
#include "tools/skypicture/DeepSkyShot.h"
#include "tools/skypicture/Facts.h"
#include "tools/skypicture/Lines.h"
#include "tools/skypicture/SkyFacts.h"
#include "tools/skypicture/StarNames.h"
#include "tools/skypicture/StarShot.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::Vector3D;

namespace {

// Limits the wait for a star in Look as well as the wait for the whole scene in TakePicture.
constexpr int MostFrames = 600;
constexpr int FlareFadeFrames = 16;
constexpr int DeepSkyFrames = 60;  // until it has loaded and faded in
constexpr int FigureFrames = 200;  // until the constellation in the middle has lit up

Engine::Options OptionsFor(const Request& request) {
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    options.size = {request.width, request.height};
    // With a fixed frame time, a count of frames stands for a fixed span: 16 frames come to about
    // 0.27 seconds, 200 to about 3.3 and 600 to 10.
    options.frameTime = 1.0 / 60;
    options.quality = request.quality;
    options.offline = options.silent = true;
    return options;
}

/// How many letters must change to turn one word into the other.
int Difference(const std::string& a, const std::string& b) {
    // One row of the edit distance table is enough: row[j] is the cost of turning the letters of a
    // read so far into the first j letters of b. For "Mar" and "Mars" it starts as 0 1 2 3 4 and
    // ends as 3 2 1 0 1, so the answer is 1.
    std::vector<int> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < a.size(); ++i) {
        // The value up and to the left would be lost when the row is overwritten in place, so
        // corner carries it along.
        int corner = std::exchange(row[0], int(i) + 1);
        for (size_t j = 0; j < b.size(); ++j) {
            // Letters that differ only in case cost nothing, so "mars" matches "Mars" with 0.
            const int replaced = corner + (std::tolower(a[i]) != std::tolower(b[j]));
            corner = row[j + 1];
            row[j + 1] = std::min({replaced, row[j] + 1, row[j + 1] + 1});
        }
    }
    return row.back();
}

constexpr const char* PackagedSatellites = "KLV2_v8";

/// Bodies, then spacecraft, then satellites: each kind is made only when the ones before lack it.
template <class Action>
void ForEachKind(const Action& search) {
    // The action answers true to stop the search. An exact match among the bodies therefore spares
    // the filling of missions and satellites, while a misspelt name goes through the three kinds.
    Objects& objects = Objects::Instance();
    if (search(objects.solarObjects))
        return;
    objects.FillMissionsFromProvider(MissionDataProvider::Instance());
    if (search(objects.missionObjects))
        return;
    SatellitesCollection::LoadCategoryForced(PackagedSatellites, false, false);
    search(objects.satellitesObj);
}

// Compares the name with tag, name and idString and takes the closest of the three. Only a
// difference of 0 counts as found; anything else ends in a UsageError with suggestions. The
// reference points to an object that the catalogue holds.
SolarObject& Find(const std::string& name) {
    std::vector<std::pair<int, SolarObject*>> nearest;
    ForEachKind([&](const auto& objects) {
        for (SolarObject* object : objects) {
            nearest.emplace_back(
                std::min({Difference(name, object->tag()), Difference(name, object->name),
                          Difference(name, object->idString)}),
                object);
        }
        // The list grows from kind to kind and is sorted again each time. The stable sort keeps
        // the earlier kind in front when two are equally close, so a body wins over a satellite.
        std::stable_sort(nearest.begin(), nearest.end(),
                         [](const auto& a, const auto& b) { return a.first < b.first; });
        return !nearest.empty() && nearest[0].first == 0;
    });
    if (nearest.empty())
        throw UsageError("the catalogue of bodies is empty");
    if (nearest[0].first == 0)
        return *nearest[0].second;
    std::vector<std::pair<int, std::string>> guesses;
    for (const auto& [letters, object] : nearest)
        guesses.emplace_back(letters, object->name);
    for (const auto& [tag, star] : StarNames())
        guesses.emplace_back(Difference(name, star), star);
    // A body with difference 0 has been returned above, so what is left with 0 is a star.
    // Suggesting it would repeat the very word that was refused.
    std::erase_if(guesses, [](const auto& guess) { return guess.first == 0; });  // A star itself
    std::stable_sort(guesses.begin(), guesses.end(),
                     [](const auto& a, const auto& b) { return a.first < b.first; });
    throw UsageError("no body is called " + name + "; did you mean " + guesses[0].second + ", " +
                     guesses[1].second + " or " + guesses[2].second + "?");
}

/// In the middle of a stay on the ground, or later on the same day, when the Sun stands high.
double BrightDate(SolarObject& craft, const SolarOrbit& stay, double stopJD) {
    constexpr double High = 25;  // degrees
    // A stay may be recorded beyond the end of the mission, so it is cut there. A stay from 100 to
    // 200 with a stop at 160 has its middle at 130.
    const double end = std::min(stay.finishJD, stopJD), middle = (stay.startJD + end) / 2;
    // The absolute value keeps the step positive for a body with a negative spin period; otherwise
    // the loop below would not run.
    const double day = std::abs(stay.parent->SpinPeriod(middle));
    // Tries 48 moments of one rotation, starting at the middle, and takes the first with the Sun
    // high enough. When none is, or the stay ends before, the middle itself has to do.
    for (double jd = middle; jd < std::min(end, middle + day); jd += day / 48)
        if (Standpoint::SunPlace(craft, jd).latitude > High)
            return jd;
    return middle;
}

/// Where the program's camera goes when it opens a planet.
constexpr Standpoint::LonLat BeforeOpening{-110, 30};

// A date from the user comes first, but for a spacecraft it must lie within the flight, both ends
// included. Without one, an opened body gets a lit moment, a landed craft a bright one, another
// craft the middle of its flight, and the rest a fixed date.
double DateFor(const Request& request, SolarObject& body) {
    const auto* craft =
        body.type() == SkyObjectType::Mission ? dynamic_cast<MissionSolarObject*>(&body) : nullptr;
    if (request.JD) {
        if (craft && (*request.JD < craft->LaunchJD() || *request.JD > craft->StopJD()))
            throw UsageError(fmt::format("--date: {} flies from {} to {}", body.name,
                                         Astronomy::DateText(craft->LaunchJD()),
                                         Astronomy::DateText(craft->StopJD())));
        return *request.JD;
    }
    // Noon is asked for at longitude -110 + 20 = -90, so the Sun stands 20 degrees east of the
    // camera that DirectionFor puts above -110. The opened side is then lit at a slant.
    if (request.interior && &body != Objects::sun())
        return Standpoint::NextNoon(body, 2451545, BeforeOpening.longitude + 20);
    if (!craft)
        return 2451545;
    if (body.IsStationaryMission())
        return BrightDate(body, *craft->StationaryOrbit, craft->StopJD());
    return (craft->LaunchJD() + craft->StopJD()) / 2;
}

// The order of the tests is the order of precedence: a place above the body, the default for an
// opened body, an ecliptic place, the default for a landed craft, the Sun's direction, and last
// another object. The defaults step back as soon as the user names a viewpoint that comes later.
Vector3D DirectionFor(const Request& request, SolarObject& body, double JD) {
    if (request.over)
        return Standpoint::Above(body, JD, *request.over);
    if (request.interior && !request.above && !request.fromSun && request.from.empty())
        return Standpoint::Above(body, JD, BeforeOpening);
    if (request.above)
        return Standpoint::Ecliptic(*request.above);
    // People meet a landed craft face to face.
    if (body.IsStationaryMission() && !request.fromSun && request.from.empty())
        return Standpoint::Above(body, JD, {-90, 12});
    // Spacecraft are small: what they look like counts, not what the Earth sees of them.
    const bool fromSunlitSide =
        &body == Objects::earth() || dynamic_cast<MissionSolarObject*>(&body);
    // The Earth belongs here because the last resort below looks from the Earth, which can't be
    // done for the Earth itself.
    if (request.fromSun || (fromSunlitSide && request.from.empty())) {
        const auto [east, latitude] = request.fromSun.value_or(Standpoint::LonLat{30, 15});
        // The request counts longitude from the noon meridian, while Above wants it on the body.
        // With noon at 40 and the default of 30 east, the camera stands above 70. The Sun has no
        // noon, so there the count starts at 0.
        const double noon = &body == Objects::sun() ? 0 : Standpoint::SunPlace(body, JD).longitude;
        return Standpoint::Above(body, JD, {noon + east, latitude});
    }
    SolarObject& other = request.from.empty() ? *Objects::earth() : Find(request.from);
    if (&other == &body)
        throw UsageError("--from: " + body.tag() + " can't be seen from itself");
    return Standpoint::Towards(body, JD, other);
}

/// From above the ground, when what was asked for lies below it: mirrored at the horizon.
Vector3D OutOfGround(SolarObject& body, double JD, const Vector3D& direction, double distance) {
    // The parent is the body around which the craft moves or on which it stands at that date; it
    // can be null, and then there is no ground to avoid.
    const BaseSolarObject* parent = body.baseObject->Parent(JD);
    const Vector3D offset = body.baseObject->GetEclipticPosition(JD);
    // Tests the camera's own position, not the craft's: only a camera inside the parent's radius
    // is moved. Others keep their direction even when they look from below the horizon.
    if (!dynamic_cast<MissionSolarObject*>(&body) || !parent ||
        (offset + direction * distance).magnitude() > parent->Radius)
        return direction;
    const Vector3D zenith = offset.normalized();
    // Turns the vertical part around and keeps the horizontal one: a direction with -0.5 along the
    // zenith gets +0.5. Its length stays the same, so the distance to the craft does too.
    return direction - 2 * Vector3D::Dot(direction, zenith) * zenith;
}

void LookAtBody(BodyPicture& scene, const Request& request,
                const std::optional<Backdrop>& backdrop) {
    SolarObject& body = scene.Viewer().Body();
    // A distance in radii wins over one in astronomical units. Without either, the distance
    // follows from how much of the picture the body is to fill.
    const double distance = request.distance
                                ? *request.distance * scene.Viewer().SurfaceRadius(body)
                            : request.au ? *request.au * Astronomy::AstroConstants::AU
                                         : scene.DistanceToFill(request.fill);
    const Engine::Vector2 aim{float(request.aim.x), float(request.aim.y)};
    // With a backdrop the line of sight is fixed by the two bodies, so DirectionFor and the
    // mirroring at the horizon are passed over.
    if (backdrop) {
        const double roll = request.roll * MathLib::MathEx::Deg2Rad;
        const Vector3D right = Vector3D::Cross(backdrop->direction, backdrop->up);
        scene.LookFrom(backdrop->direction, distance,
                       std::cos(roll) * backdrop->up + std::sin(roll) * right, aim);
        return;
    }
    const Vector3D direction = DirectionFor(request, body, scene.JD());
    scene.LookFrom(OutOfGround(body, scene.JD(), direction, distance), distance, request.roll, aim);
}

void DrawCross(Engine::Texture2D& picture, const Engine::Vector2& at) {
    // Pixel places count from the top, the rows of the texture from the bottom. In a picture 720
    // high, y 0 is row 719.
    const int x = int(at.x), y = picture.Height() - 1 - int(at.y);
    for (int i = -6; i <= 6; ++i) {
        for (const auto& [px, py] : {std::pair(x + i, y), std::pair(x, y + i)}) {
            // A mark near the edge loses the part of its arms that would fall outside the picture.
            if (px >= 0 && py >= 0 && px < picture.Width() && py < picture.Height())
                picture.SetPixel(px, py, {1, 0.2f, 0.6f, 1});
        }
    }
}

void Mark(BodyPicture& scene, Engine::Texture2D& picture, const Standpoint::LonLat& place) {
    const auto pixel = scene.PixelOf(place);
    if (!pixel) {
        fmt::print("mark: {} {} is on the far side\n", place.longitude, place.latitude);
        return;
    }
    fmt::print("mark: {} {} at {:.1f} {:.1f}\n", place.longitude, place.latitude, pixel->x,
               pixel->y);
    DrawCross(picture, *pixel);
}

// Also switches flares off when they weren't asked for, so it must run before the picture is
// saved. The printed values are those at the moment of the call, after the fade-in.
void ShowFlares(bool shown) {
    for (const auto* flares : Engine::Node::FindAll<Kelvara2::Flares>()) {
        auto& renderer = *flares->GetNode()->Get<Engine::MeshRenderer>();
        renderer.SetEnabled(shown);
        const auto material = renderer.SharedMaterial();
        if (shown && material)
            fmt::print("flare: opacity {:.2f}, size {:.2f}\n", material->GetFloat("_Opacity"),
                       material->GetFloat("_Size"));
    }
}

void MeasureFrames(int frames) {
    using Clock = std::chrono::steady_clock;
    // The first ones still compile shaders.
    for (int i = 0; i < 30; ++i)
        Engine::Runtime::Current()->Step();
    // Throws away what the warm-up frames have gathered, so that the second Take covers the
    // measured frames alone.
    Engine::FrameTimes::Take();
    double worst = 0;
    const std::clock_t busy = std::clock();
    const Clock::time_point begin = Clock::now();
    for (int i = 0; i < frames; ++i) {
        const Clock::time_point start = Clock::now();
        Engine::Runtime::Current()->Step();
        worst = std::max(worst, std::chrono::duration<double>(Clock::now() - start).count());
    }
    const double all = std::chrono::duration<double>(Clock::now() - begin).count();
    // Processor time is summed over the threads of the process, so on several cores it can exceed
    // the time that passed.
    const double processor = double(std::clock() - busy) / CLOCKS_PER_SEC;
    const auto parts = Engine::FrameTimes::Take();
    // From total seconds to milliseconds a frame: 1.5 seconds for 100 frames give 15. The count
    // must not be 0, which TakePicture sees to.
    const auto mean = [&](double seconds) { return 1000 * seconds / frames; };
    using namespace Engine::FrameTimes;
    fmt::print(
        "bench: {} frames, mean {:.2f} ms (steps {:.2f}, sorting and culling {:.2f}, drawing "
        "{:.2f}), worst {:.2f} ms, {:.2f} ms of all processors, {}\n",
        frames, mean(all), mean(parts[Steps] + parts[Routines]), mean(parts[Culling]),
        mean(parts[Drawing] + parts[Showing]), worst * 1000, mean(processor),
        Engine::Graphics::Facts().name);
    // The draw costs come from ten further frames, so that counting them doesn't weigh on the
    // times printed above.
    Engine::DrawCosts::Begin();
    for (int i = 0; i < 10; ++i)
        Engine::Runtime::Current()->Step();
    Engine::DrawCosts::End();
}

/// At the sky, a star, a template or a body.
void Look(BodyPicture& scene, const Request& request, Star* star,
          const std::optional<Backdrop>& backdrop) {
    // A star and a template share this viewpoint on the ecliptic; only the default latitude
    // differs, 10 for the star and 25 for the template.
    const auto from = [&](double latitude) {
        return Standpoint::Ecliptic(request.above.value_or(Standpoint::LonLat{0, latitude}));
    };
    if (request.IsSky()) {
        scene.LookAtSky(request.look->ra, request.look->dec);
    } else if (star) {
        if (!LookAtStar(scene, *star, from(10), request.distance.value_or(4.2), MostFrames))
            throw UsageError(request.body + " isn't ready");
    } else if (!request.templatePath.empty()) {
        scene.LookAtTemplate(request.templatePath, from(25), request.distance.value_or(5));
    } else {
        LookAtBody(scene, request, backdrop);
    }
}

/// Figures of constellations, galaxies, clusters and nebulae.
void ShowFarSky(BodyPicture& scene, const Request& request) {
    const bool figures = request.shown.contains("figures");
    const bool deepSky = request.shown.contains("deepsky");
    if (figures)
        Objects::Instance().FillConstellations();
    // FindDeepSky or an earlier step may have filled the list already; it is filled only while
    // empty.
    if (deepSky && Objects::Instance().deepSpaceObjects.empty())
        Objects::Instance().FillDeepSpaceObjects();
    if (!figures && !deepSky)
        return;
    scene.AddGalaxyCamera();
    scene.ShowTemplate("Templates/Sky/FarSky");
}

void ShowSurroundings(BodyPicture& scene, const Request& request) {
    if (request.shown.contains("stars"))
        scene.ShowStars();
    if (request.shown.contains("belt"))
        scene.ShowBelt();
    if (request.shown.contains("orbits"))
        scene.ShowOrbits();
    if (request.shown.contains("milkyway"))
        scene.ShowMilkyWay(Kelvara2::SkyCore::GalaRotation());
    ShowFarSky(scene, request);
    // Comes last because it takes the galaxy camera, which ShowFarSky may just have added.
    if (request.effects)
        Kelvara2::AddSceneEffects({&scene.Camera(), scene.GalaxyCamera()});
}

void Save(BodyPicture& scene, const Request& request) {
    const auto picture = scene.Take(request.clock);
    // The cross is drawn into the pixels before they are encoded, so it becomes part of the file.
    if (request.mark)
        Mark(scene, *picture, *request.mark);
    Engine::Files::WriteAtomically(std::filesystem::absolute(request.out), picture->EncodePng());
    fmt::print("written: {} {}x{}\n", request.out, picture->Width(), picture->Height());
}

}  // namespace

namespace {

std::optional<Backdrop> FindBackdrop(const Request& request, SolarObject& body, double JD) {
    if (request.before.empty())
        return std::nullopt;
    SolarObject& behind = Find(request.before);
    if (&behind == &body)
        throw UsageError("--before: " + body.tag() + " can't stand behind itself");
    return Backdrop::Find(body, behind, JD, request.within, request.fieldOfView);
}

}  // namespace

int TakePicture(const Request& wanted) {
    // A copy, because a deep sky object adds its own surroundings to what is shown.
    Request request = wanted;
    // Must come before the catalogues and the scene, and as the first local of these it is
    // destroyed after them.
    Engine::Runtime runtime(OptionsFor(request));
    Objects::Instance().FillSolarObjects();
    // A body's tag goes before a deep sky object, and that before a star. What is none of these
    // reaches Find below, which also accepts names and throws when nothing fits.
    const bool isBody = Objects::Instance().SolarObjectByTag(request.body);
    DeepSpaceObject* deepSky = isBody ? nullptr : FindDeepSky(request.body);
    if (deepSky)
        request.shown.insert({"stars", "milkyway", "deepsky"});
    const std::unique_ptr<Star> star = isBody || deepSky ? nullptr : FindStar(request.body);
    // The scene needs a body even when the subject isn't one: the Sun stands in for a template or
    // a star, the Earth for the sky or a deep sky object.
    SolarObject& body = !request.templatePath.empty() || star ? *Objects::sun()
                        : request.IsSky() || deepSky          ? *Objects::earth()
                                                              : Find(request.body);
    // This also refuses noon for stars and templates, as their scene is built around the Sun.
    if (request.atNoon && &body == Objects::sun())
        throw UsageError("--noon: there is no noon on the Sun");
    const double date = DateFor(request, body);
    const std::optional<Backdrop> backdrop = FindBackdrop(request, body, date);
    // The date of the backdrop wins over noon, since the two bodies line up only then.
    const double JD = backdrop         ? backdrop->JD
                      : request.atNoon ? Standpoint::NextNoon(body, date, request.over->longitude)
                                       : date;

    if (!request.templatePath.empty() &&
        !Engine::Resources::Load<Engine::Template>(request.templatePath))
        throw UsageError("there is no template " + request.templatePath);

    if (!request.benchFrames)
        Engine::SeenFrames::SkipOthers();
    BodyPicture scene(body, JD);
    Objects::Instance().ResetGlobalMultiplier(true);
    Objects::Instance().SetFakeSizeProgress(float(request.orrery));
    // Sizes, date and field of view are set before the camera is aimed, because LookAtBody works
    // out its distance from the scene as it stands.
    scene.Viewer().Show(JD);
    scene.Viewer().fieldOfView = float(request.fieldOfView);
    if (deepSky)
        LookAtDeepSky(scene, *deepSky, request.over, request.fill);
    else
        Look(scene, request, star.get(), backdrop);
    ShowSurroundings(scene, request);
    if (backdrop)
        scene.AddBody(Find(request.before));
    // The flares belong to the Sun, so it joins the scene unless it is the subject already.
    if (request.shown.contains("flares") && &body != Objects::sun())
        scene.AddBody(*Objects::sun());

    // Empty when the limit was reached. The facts are still printed before that is answered with
    // 3.
    const std::optional<int> frames = scene.Prepare(MostFrames);
    if (!request.body.empty() && !request.IsSky() && !star && !deepSky)
        PrintFacts(scene);
    if (scene.Stars())
        PrintStars(scene);
    if (!frames) {
        fmt::print(stderr, "skypicture: after {} frames still not ready: {}\n", MostFrames,
                   scene.WhatIsMissing());
        return 3;
    }
    fmt::print("ready after {} frames\n", *frames);
    if (request.ground && !scene.ShowGround()) {
        fmt::print(stderr, "skypicture: tiles are still missing\n");
        return 3;
    }
    if (request.interior && !scene.Open(*request.interior))
        throw UsageError("--interior: " + request.body + " has no model of its inside");
    if (request.shown.contains("flares"))
        scene.LetTimeRun(0, FlareFadeFrames);
    // The wait for the figures is longer than the one for deep sky objects, so it covers both.
    if (request.shown.contains("figures"))
        scene.LetTimeRun(0, FigureFrames);
    else if (deepSky)
        scene.LetTimeRun(0, DeepSkyFrames);
    // Runs after the waits, which pass at speed 0. A speed of 2 days a second over 30 frames of
    // 1/60 second comes to one day.
    scene.LetTimeRun(request.run.speed, request.run.frames);
    PrintLines(scene);
    ShowFlares(request.shown.contains("flares"));
    if (request.benchFrames)
        MeasureFrames(request.benchFrames);
    if (!request.out.empty())
        Save(scene, request);
    return 0;
}

void ListBodies() {
    Engine::Runtime runtime;
    Objects::Instance().FillSolarObjects();
    // Files are called "Main/Earth05.bundle".
    std::map<std::string, std::map<std::string, int>> maps;
    for (const char* folder : {"Planets", "Moons"}) {
        const auto path = Engine::Application::PackagedDataPath() / folder;
        for (const auto& file : std::filesystem::recursive_directory_iterator(path)) {
            const std::string name = file.path().stem().string();
            // Cuts the two digits of the level off the name and counts files for each body and
            // folder. Six files from Earth00 to Earth05 in Main are printed as "Main 0-5", which
            // takes the levels to be numbered from 0 without gaps.
            if (file.path().extension() == ".bundle")
                ++maps[name.substr(0, name.size() - 2)]
                      [file.path().parent_path().filename().string()];
        }
    }
    for (const SolarObject* object : Objects::Instance().solarObjects) {
        const auto found = maps.find(const_cast<SolarObject*>(object)->tag());
        // Bodies without map files are left out of the list.
        if (found == maps.end())
            continue;
        fmt::print("{:<12}", found->first);
        for (const auto& [map, levels] : found->second)
            fmt::print(" {} 0-{}", map, levels - 1);
        fmt::print("\n");
    }
    fmt::print("\nSpacecraft and satellites:\n");
    for (const MissionData& mission : MissionDataProvider::Instance().AllMissions())
        fmt::print("{:<12} {}\n", mission.RealID(), mission.name);
}
