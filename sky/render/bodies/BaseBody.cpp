/*
 * Builds a body out of named surfaces below its node and keeps their matrix, opacity and colour in
 * step with its own. Init adds the main surfaces; from then on the frame step advances the fade,
 * computes the matrix and hands it down. A change of mode takes several steps: SetSurfaceMode
 * queues closings and openings, OnFrame launches the queue once the surfaces are ready, and
 * SurfaceActionFinished announces each end and, in the empty mode, destroys what was closed. The
 * map finds a surface by name, while surfacesList serves the loops that pass state on.
 */
#include "sky/render/bodies/BaseBody.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/model/VisualState.h"
#include "sky/render/bodies/BaseSurface.h"
#include "sky/render/bodies/SurfaceActionQueue.h"
#include "sky/render/bodies/SurfaceLoader.h"

ENGINE_REGISTER(Corvane::Sky::BaseBody, "Corvane.Sky.BaseBody")

namespace Corvane::Sky {

using Engine::Log::Info;

namespace {

constexpr float FadeTime = 0.5f;           // seconds
constexpr float FadeTimeInFlight = 0.05f;  // while the camera flies to the information view
constexpr int LoadsBeforeComplaint = 600;  // ten seconds of frames

bool Contains(const std::vector<std::string>& names, std::string_view name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

}  // namespace

void BaseBody::Describe(Engine::ClassBuilder<BaseBody>& c) {
    c.FrameOrder(-680);
    c.Field("surfaceNames", &BaseBody::surfaceNames)
        .Field("mainSurfaceNames", &BaseBody::mainSurfaceNames)
        .Field("transparentSort", &BaseBody::transparentSort);
}

// Constructor and destructor stand here because the header only declares SurfaceActionQueue, and
// the unique_ptr needs the complete type to delete it.
BaseBody::BaseBody() = default;
BaseBody::~BaseBody() = default;

Engine::Event<BaseBody*, const std::string&>& BaseBody::OnSurfaceChanged() {
    static auto& event =
        Engine::Application::PerRun<Engine::Event<BaseBody*, const std::string&>>();
    return event;
}

void BaseBody::Init(SolarObject* object, std::shared_ptr<IBodyProvider> provider,
                    TransparentSorter* sorter) {
    solarObject = object;
    bodyObject = std::move(provider);
    transparentSorter = sorter;
    // Below an inactive node the creation hook is still to come.
    if (mainSurfaceNames.empty())
        mainSurfaceNames = surfaceNames;
    // The colour comes after the object, whose name or type gives its key, and before the
    // surfaces, since AddSurface copies _mainColor into each.
    ColorModeChanged();
    if (!actionQueue)
        actionQueue = std::make_unique<SurfaceActionQueue>(this);
    for (const std::string& name : mainSurfaceNames)
        AddSurface(name, true);
    SetOpacity(1);
}

// --- Hooks ---

void BaseBody::OnCreate() {
    if (mainSurfaceNames.empty())
        mainSurfaceNames = surfaceNames;
    styleChanged_ = VisualState::Current().OnStyleChanged.Add([this] { ColorModeChanged(); });
}

void BaseBody::OnDestroy() {
    styleChanged_.Reset();
}

void BaseBody::OnEnable() {
    // Places the body at once, so that it doesn't show an old matrix until its next frame step.
    // Before Init there is no provider to place it with.
    if (bodyObject)
        UpdateTransformation();
    if (transparentSort && transparentSorter)
        transparentSorter->AddObject(this, "OnTransparentSorted");
}

void BaseBody::OnDisable() {
    if (transparentSorter)
        transparentSorter->RemoveObject(this);
    // A fade that nobody sees is over: the next one begins where the opacity stands.
    animatedOpacity.time = 0;
}

void BaseBody::OnFrame() {
    if (animatedOpacity.Processing())
        SetOpacity(animatedOpacity.Update(Engine::Time::Delta()));
    if (bodyObject)
        UpdateTransformation();
    if (queueWaitsToLaunch && IsReady()) {
        // Cleared before the launch: should an action end within Launch, SurfaceActionFinished may
        // set the flag again, and clearing it afterwards would lose that request.
        queueWaitsToLaunch = false;
        actionQueue->Launch();
    }
}

// The order matters: the matrix is computed from the node and so needs its new scale, and the
// surfaces take over the finished matrix. The provider must be set, which both hooks check before
// they call this.
void BaseBody::UpdateTransformation() {
    UpdateScale();
    bodyObject->CalculateMatrix(mvp1, *GetNode());
    for (const auto& surface : surfacesList)
        surface->UpdateTransformation(mvp1);
}

void BaseBody::CalculateMatrix(Engine::Matrix4x4& m1, SolarObject& obj, Engine::Node& transform,
                               const Engine::Vector3& shift, bool withNeighbors) {
    if (!SkyCoreBase::ProjectionHighQuality())
        return;
    IViewer& viewer = *SkyCoreBase::Viewer();
    const auto [x, y, z] = transform.PrecisePosition();
    // The viewer is moved by the offset between the object's true place and the node that draws
    // it. With the object at 1000, the node at 10 and the viewer at 1001 on one axis, d is 990 and
    // the viewer moves to 11, again one unit away.
    const MathLib::Vector3D d = obj.position - MathLib::Vector3D(x, y, z);
    double near = 0, farmnear = 0;
    obj.GetLocalNearFar(ShownJD(), viewer, near, farmnear, withNeighbors);
    SkyCoreBase::UpdateMatrix(m1, viewer.Position() - d + shift, transform.LocalToWorld(), near,
                              farmnear);
}

// --- Surfaces ---

BaseSurface* BaseBody::GetSurface(const std::string& name) const {
    const auto found = surfaces.find(name);
    return found == surfaces.end() ? nullptr : found->second.Get();
}

bool BaseBody::SurfaceEnabled(const std::string& name) const {
    // The name must be in the map, since at() throws for an unknown one.
    return surfaces.at(name)->GetNode()->ActiveSelf();
}

bool BaseBody::IsMainSurface(const std::string& name) const {
    return name == "Interior" || Contains(mainSurfaceNames, name);
}

// A surface that exists already is not made a second time: its node goes back to the neutral pose,
// and it is initialised again and gets the requested active state.
bool BaseBody::AddSurface(const std::string& name, bool active) {
    BaseSurface* surface = GetSurface(name);
    if (!surface) {
        Engine::Node* node =
            Engine::Instantiate(SurfaceLoader::Instance().GetSurfaceTemplate(name), GetNode());
        surface = node ? node->Get<BaseSurface>() : nullptr;
        // Without an instance, or with one that lacks a BaseSurface, the map and the list stay as
        // they were.
        if (!surface) {
            Engine::Destroy(node);
            return false;
        }
        RemoveSurface(name);  // a destroyed one may have left its name
        surfaces[name] = surface;
        surfacesList.emplace_back(surface);
    }
    // It comes to life again after `Init`: its enable hook then knows the body.
    Engine::Node* node = surface->GetNode();
    node->SetActive(false);
    node->SetLocalPosition({});
    node->SetLocalScale(Engine::Vector3::One);
    node->SetLocalRotation({});
    surface->Init(this);
    // SetOpacity and ColorModeChanged pass on values when they run, so a surface added later has
    // to fetch the present ones here. Otherwise one that joins at opacity 0.4 would start at 1.
    surface->mainColor = _mainColor;
    surface->opacity = _opacity;
    node->SetActive(active);
    return true;
}

void BaseBody::RemoveSurface(const std::string& name) {
    const auto found = surfaces.find(name);
    if (found == surfaces.end())
        return;
    // Read before the erase, which invalidates the iterator.
    BaseSurface* surface = found->second.Get();
    surfaces.erase(found);
    // Entries of surfaces destroyed elsewhere go too, because the loops over this list use each
    // entry directly.
    std::erase_if(surfacesList, [&](const auto& other) { return !other || other == surface; });
    if (surface)
        Engine::Destroy(surface->GetNode());
}

void BaseBody::EnableSurface(const std::string& name, bool immediate) {
    // A missing surface is added inactive, so that it is its launch, now or from the queue, that
    // shows it.
    if (!GetSurface(name) && !AddSurface(name, false))
        return;
    if (immediate)
        GetSurface(name)->Launch(true);
    else
        actionQueue->Enqueue({name, true});
}

void BaseBody::DisableSurface(const std::string& name, bool immediate) {
    BaseSurface* surface = GetSurface(name);
    if (!surface)
        return;
    if (immediate)
        surface->Launch(false);
    else
        actionQueue->Enqueue({name, false});
}

void BaseBody::SetSurfaceMode(const std::string& value) {
    Info("Turn Mode " + value + " for " + (solarObject ? solarObject->name : Name()));
    actionQueue->UpdatePriority();
    surfaceMode_ = value;

    // Closings are queued before openings. If A and B exist and the mode wants B and C, A is
    // queued to close, then B and C to open, with C created inactive on the way. The first loop
    // can walk the map itself because a queued closing doesn't change it; additions come in the
    // second loop, which walks the names. The launch is left to OnFrame, as new surfaces may still
    // wait for their resources.
    const std::vector<std::string> wanted = SurfacesOfMode(value);
    for (const auto& [name, surface] : surfaces) {
        if (!Contains(wanted, name))
            DisableSurface(name, false);
    }
    for (const std::string& name : wanted)
        EnableSurface(name, false);
    actionQueue->Optimize(0);
    queueWaitsToLaunch = true;
    if (value.empty())
        RemoveUnopened(wanted);
}

/// Surfaces whose opening was taken back before it began: nobody closes them.
void BaseBody::RemoveUnopened(const std::vector<std::string>& wanted) {
    // The names are collected first because RemoveSurface erases from the map that is being
    // walked. Surfaces that are still active are left alone: their closing is queued, and
    // SurfaceActionFinished removes them when it ends.
    std::vector<std::string> unopened;
    for (const auto& [name, surface] : surfaces) {
        if (!Contains(wanted, name) && !(surface && surface->GetNode()->ActiveSelf()))
            unopened.push_back(name);
    }
    for (const std::string& name : unopened)
        RemoveSurface(name);
}

// A mode without an entry of its own gets the list of "BaseMode", which therefore must exist.
// "Main" is replaced in place by the main surfaces, so the order of the list is kept. If
// "InteriorMode" lists Interior and Main, and the main surfaces are Globe, Clouds and Atmosphere,
// the result is Interior, Globe, Atmosphere.
std::vector<std::string> BaseBody::SurfacesOfMode(const std::string& mode) const {
    const auto& modes = SurfaceLoader::Instance().surfaceModes;
    const auto found = modes.find(mode);
    std::vector<std::string> names;
    for (const std::string& entry : found == modes.end() ? modes.at("BaseMode") : found->second) {
        if (entry != "Main") {
            names.push_back(entry);
            continue;
        }
        // The cut-away view keeps the globe and what surrounds it.
        for (const std::string& main : mainSurfaceNames) {
            if (mode != "InteriorMode" || main == mainSurfaceNames.front() ||
                main.find("Atmo") != std::string::npos || main.find("Ring") != std::string::npos)
                names.push_back(main);
        }
    }
    return names;
}

void BaseBody::SurfaceActionFinished(const SurfaceAction* action) {
    if (!action) {
        Engine::Log::Error("SurfaceActionFinished ERROR: surface action is NULL");
        return;
    }
    // Raised before the removal, so that listeners can still find the surface that was closed.
    OnSurfaceChanged().Raise(this, action->SurfaceName);
    if (surfaceMode_.empty() && !action->Open)
        RemoveSurface(action->SurfaceName);
    // The queue stops while resources are missing. It goes on as soon as they are back.
    if (!IsReady() && actionQueue->Count() > 0)
        queueWaitsToLaunch = true;
}

// --- State ---

void BaseBody::SetOpacity(float value) {
    if (value == _opacity)
        return;
    _opacity = value;
    for (const auto& surface : surfacesList)
        surface->opacity = value;
}

bool BaseBody::OpacityState() const {
    return animatedOpacity.Current() != 0;
}

// A fade that is still running only gets a new target. Otherwise a new one starts from the present
// opacity, so there is no jump.
void BaseBody::SetOpacityState(bool on) {
    const float target = on ? 1 : 0;
    if (animatedOpacity.Processing() && animatedOpacity.PartLeft() > 0)
        animatedOpacity.target = target;
    else
        animatedOpacity.StartAnimation(
            target, _opacity, MathLib::Curve::NonLinear,
            InfoState::Current().IsAnimating ? FadeTimeInFlight : FadeTime);
}

// A body without surfaces counts as ready, since all_of is true for an empty list.
bool BaseBody::IsReady() const {
    return std::all_of(surfacesList.begin(), surfacesList.end(),
                       [](const auto& surface) { return surface->IsReady(); });
}

int BaseBody::LODNumber() {
    return bodyObject->LODNumber();
}

void BaseBody::LoadResources() {
    for (const auto& surface : surfacesList)
        surface->LoadResources();
    // Counts calls in a row that leave something missing. The comparison with == gives one warning
    // for each wait, at the 600th call, and a ready body sets the count back to 0 so that a later
    // wait can be reported again.
    if (IsReady())
        loadsWithoutResult_ = 0;
    else if (++loadsWithoutResult_ == LoadsBeforeComplaint)
        Engine::Log::Warning(Name() + " is not shown: it still waits for " + WhatIsMissing());
}

std::string BaseBody::WhatIsMissing() const {
    std::string names;
    for (const auto& [name, surface] : surfaces) {
        if (!surface->IsReady())
            names += (names.empty() ? "" : ", ") + name;
    }
    return names;
}

void BaseBody::UnloadResources() {
    for (const auto& surface : surfacesList)
        surface->UnloadResources();
}

bool BaseBody::EnabledFadeColor() const {
    return std::all_of(surfacesList.begin(), surfacesList.end(),
                       [](const auto& surface) { return surface->EnabledFadeColor(); });
}

void BaseBody::SetEnabledFadeColor(bool on) {
    for (const auto& surface : surfacesList)
        surface->SetEnabledFadeColor(on);
}

void BaseBody::UpdateFadeColor(const Engine::Color& color) {
    for (const auto& surface : surfacesList)
        surface->UpdateFadeColor(color);
}

void BaseBody::ColorModeChanged() {
    // A change of style can arrive before Init has set the object. The old colour then stays, and
    // Init calls this again.
    const auto& colors = VisualState::Current().GetColorByKey;
    if (!colors || !solarObject)
        return;
    _mainColor = colors(GetColorName(), "objectColorDefault");
    for (const auto& surface : surfacesList)
        surface->mainColor = _mainColor;
}

// All satellites share one key, while another object has its own: one named Mars gives
// "objectColorMars". The object must be set, which ColorModeChanged checks first.
std::string BaseBody::GetColorName() const {
    return solarObject->type() == SkyObjectType::Satellite ? "objectSatelliteSprite"
                                                           : "objectColor" + solarObject->name;
}

}  // namespace Corvane::Sky
