/*
 * Sets up a small sky of its own, without the app's main scene, and plays an endless camera loop
 * in it. One number, Nearness(), is worked out from the elapsed seconds in each frame and steers
 * both the speed of time and the camera, so the two change together. OnStart has to fill the solar
 * objects before it makes the viewer, and load the satellites before it picks some of them.
 */
#include "app/demo/SatelliteDemo.h"

#include <algorithm>
#include <cmath>

#include "app/core/content/PathManagerTune.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/render/Light.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "sky/render/bodies/AutoLightDir.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "sky/render/bodies/TransparentSorter.h"

ENGINE_REGISTER(Corvane::Kelvara2::SatelliteDemo, "Corvane.Kelvara2.SatelliteDemo")

namespace Corvane::Kelvara2 {

using Engine::Node;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::Objects;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr const char* Category = "KLV2_v8";
constexpr size_t Most = 10;
// Times as fast as the clock: for trails that can be seen, and for somebody who flies along
constexpr double FastSpeed = 1500, SlowSpeed = 30;

// The camera looks at the whole Earth, then goes to the first satellite, and back.
constexpr double WholeEarth = 6, BesideSatellite = 0.0012;  // Earth radii
// A whole loop takes 2 * (8 + 4) = 24 seconds: stay, go, stay, return.
constexpr double Stay = 8, Way = 4;                         // seconds

}  // namespace

/// Satellites look as large as they are.
class SatelliteDemo::Viewer : public Sky::BodyViewer {
public:
    using BodyViewer::BodyViewer;
    double TargetFov(Sky::SkyObject&) override { return FieldOfView(); }
    // Names SkyStandIn's version outright, so an override in BodyViewer would be passed over.
    bool IsVisible(Sky::SkyObject& object) override { return SkyStandIn::IsVisible(object); }
};

void SatelliteDemo::Describe(Engine::ClassBuilder<SatelliteDemo>& c) {
    c.FrameOrder(-900);
}

void SatelliteDemo::OnStart() {
    Dispatcher::Instance();
    PathManagerTune::Init();
    Objects::Instance().FillSolarObjects();
    // The Earth is dereferenced here, so the objects have to be filled by now.
    viewer_ = std::make_unique<Viewer>(*Objects::earth());
    Objects::Instance().ResetGlobalMultiplier(true);
    viewer_->selected = nullptr;
    viewer_->fieldOfView = 30;
    Sky::SatellitesCollection::LoadCategoryForced(Category, false, false);

    camera_ = Node::Create("Main Camera", GetNode())->Add<Engine::Camera>();
    camera_->SetIsMain(true);
    camera_->SetBackground(Engine::Color::Black);
    // The same field of view as the viewer's, so that sizes worked out for the viewer fit the
    // picture.
    camera_->SetFieldOfView(viewer_->FieldOfView());
    auto* sorter = camera_->GetNode()->Add<Sky::TransparentSorter>();
    Sky::SkySceneObject::getSorter() = [sorter = Engine::Ref(sorter)] { return sorter.Get(); };
    // Runs one frame before anything is added, so that the clock, the viewer and the camera are
    // set when the Earth and the satellites are created. No satellite is in the list yet, so the
    // camera looks at the Earth's centre.
    OnFrame();
    AddEarth();
    AddSatellites();
}

void SatelliteDemo::AddEarth() {
    Node* sunlight = Node::Create("Sunlight", GetNode());
    sunlight->Add<Engine::Light>();
    sunlight->Add<Sky::AutoLightDir>();
    Node::Create("Earth", GetNode())->Add<Sky::SolarSceneObject>()->Create(Objects::earth());
}

void SatelliteDemo::AddSatellites() {
    // A copy, since it is sorted and cut below and the shared list has to stay whole.
    std::vector<Sky::SolarObject*> all = Objects::Instance().satellitesObj;
    // Shortest period first; the camera later flies to the first of them.
    std::ranges::sort(all, {}, [](Sky::SolarObject* satellite) {
        return satellite->baseObject->Period(Sky::ShownJD());
    });
    // With fewer than ten loaded, all are kept.
    all.resize(std::min(all.size(), Most));
    const auto original = Engine::Resources::Load<Engine::Template>("Templates/Sky/Satellite");
    for (Sky::SolarObject* satellite : all) {
        auto* node = Engine::Instantiate(original, GetNode())->Get<Sky::SatelliteSceneObject>();
        // The cast is to a reference, so an object of another kind throws instead of giving null.
        node->Create(dynamic_cast<Sky::SatelliteSolarObject&>(*satellite));
        satellites_.emplace_back(node);
    }
}

void SatelliteDemo::OnFrame() {
    seconds_ += Engine::Time::Delta();
    const double nearness = Nearness();
    Sky::TimeManager& clock = Sky::TimeManager::Instance();
    // Blends by factors, not by differences: 1500 times at nearness 0, about 212 at 0.5 and 30 at
    // 1. A straight blend would still be at 765 halfway.
    clock.SetJDspeed(FastSpeed * std::pow(SlowSpeed / FastSpeed, nearness) *
                     Sky::TimeManager::NowSpeed);
    viewer_->Show(clock.Update());
    MoveCamera(nearness);
    for (const auto& satellite : satellites_)
        satellite->UpdateVisibility();
}

// Phase 0 to 8 gives 0, 8 to 12 climbs, 12 to 20 gives 1 and 20 to 24 falls. At phase 10 it is (10
// - 8) / 4 = 0.5; at 22 it is 1 - (22 - 20) / 4 = 0.5 again.
double SatelliteDemo::Nearness() const {
    const double phase = std::fmod(seconds_, 2 * (Stay + Way));
    return phase < Stay + Way ? MathEx::clamp01((phase - Stay) / Way)
                              : 1 - MathEx::clamp01((phase - 2 * Stay - Way) / Way);
}

void SatelliteDemo::MoveCamera(double nearness) {
    const Vector3D sunlit = -Objects::earth()->realPosition.normalized();
    Vector3D target, direction = (sunlit + Vector3D::up * 0.4).normalized();
    if (!satellites_.empty()) {
        // It is above the satellite before it comes down, or the Earth would be in its way.
        const double turn = std::min(1.0, 3 * nearness);
        // The turn is complete at a nearness of 1/3, when the camera is still about 0.35 Earth
        // radii from its target; the rest of the way is a straight approach.
        const Vector3D place = satellites_.front()->satellite->position;
        const Vector3D above = (place.normalized() + sunlit * 0.3).normalized();
        target = place * turn;
        direction = (direction * (1 - turn) + above * turn).normalized();
    }
    // Shrinks by the same factor for equal steps of nearness: 6 at 0, about 0.085 at 0.5, 0.0012
    // at 1. A straight blend would rush through the last small distances.
    const double distance = WholeEarth * std::pow(BesideSatellite / WholeEarth, nearness);
    viewer_->Stand(target + direction * distance,
                   QuaternionD::LookRotation(-direction, Vector3D::up));
    camera_->GetNode()->SetPosition(Engine::Vector3(viewer_->Position()));
    camera_->GetNode()->SetRotation(Engine::Quaternion(viewer_->Rotation()));
    // The near plane follows the distance, from 0.3 for the whole Earth to 0.00006 beside the
    // satellite. Fixed at 0.3, it would cut the satellite away.
    camera_->SetNear(float(distance * 0.05));
    camera_->SetFar(1e6f);
}

void SatelliteDemo::OnDestroy() {
    viewer_.reset();
}

}  // namespace Corvane::Kelvara2
