/*
 * Replaces a body's globe with finer tiles while it is large on the screen. `Init` finds the
 * globe, and `OnStart` builds the tiles and a sphere for the air according to its kind. `OnFrame`
 * then passes on colour, shadow, position and level, and decides which of the two is shown. Just
 * before a camera draws the tiles, the globe's event is raised in its place and its material's
 * values are published as global shader values.
 */
#include "sky/render/hires/HDSurface.h"

#include <algorithm>
#include <cctype>

#include "engine/render/Shader.h"
#include "engine/render/ShaderProperty.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "sky/model/SolarObject.h"
#include "sky/render/hires/Obj6.h"
#include "sky/render/hires/TileFiles.h"
#include "sky/render/surfaces/CameraView.h"

ENGINE_REGISTER(Corvane::Sky::HDSurface, "Corvane.Sky.HDSurface")

namespace Corvane::Sky {

using HiRes::Obj6;

namespace {

constexpr int MaxTexLevel = 4, MaxMeshLevel = 5;
constexpr float PixelsOfLevel = 512;  // each further level is wanted after so many more
constexpr float ShadowWithoutGlobe = 0.2f;
// Fine and high enough to lie above the tiles everywhere. The globe's own mesh bulges elsewhere.
constexpr float AirScale = 1.001f;
constexpr int AirSegments = 32;
constexpr const char* GroundShader = "Surface/PlanetBump";

// Properties and keywords of the tiles' shaders with these endings have the globe's values.
constexpr std::string_view OfGlobe = "OfGlobe", KeywordOfGlobe = "_OF_GLOBE";

// Empty also stands for "no such ending", and callers skip those names.
std::string WithoutEnding(const std::string& name, std::string_view ending) {
    return name.ends_with(ending) ? name.substr(0, name.size() - ending.size()) : "";
}

/// Which globe the tiles look like: "Sky/Earth" is "SKY_EARTH" among the keywords.
std::string KeywordOf(const Engine::Shader& shader) {
    std::string keyword = shader.Name();
    // `std::toupper` is undefined for negative values, hence the unsigned parameter.
    std::ranges::transform(keyword, keyword.begin(),
                           [](unsigned char c) { return c == '/' ? '_' : char(std::toupper(c)); });
    return keyword;
}

}  // namespace

void HDSurface::Describe(Engine::ClassBuilder<HDSurface>&) {}

void HDSurface::Init(BaseBody* body) {
    BaseSurface::Init(body);
    // A globe that was found once is kept when `Init` runs again. Without main surfaces there is
    // none, which the methods below allow for.
    if (owner || body->mainSurfaceNames.empty())
        return;
    owner = body->GetSurface(body->mainSurfaceNames.front());
    ownerSolidSurface = owner.As<SolidSurface>();
    ownerCloudsSurface = owner.As<CloudsSurface>();
}

// Changes the first letter only: "earth" becomes "Earth".
std::string HDSurface::FolderOf(const SolarObject& world) {
    std::string name = world.name;
    if (!name.empty())
        name.front() = char(std::toupper(static_cast<unsigned char>(name.front())));
    return name;
}

void HDSurface::OnStart() {
    Engine::Node* node = Engine::Node::Create("Obj6", GetNode());
    _hdSurfaceImpl = node->Add<Obj6>();
    Obj6& tiles = *_hdSurfaceImpl;
    tiles.Init(FolderOf(*solarObject()), MaxTexLevel, MaxMeshLevel);
    // Applies a limit that was set before the tiles existed; `SetDrawLevelLimit` could only store
    // it then.
    LimitTiles();
    tiles.AddLayer({"_MainTex", "_BumpTex"}, GroundShader, "MainSurface");
    // The layer's number is kept, because `OnFrame` turns the clouds apart from the ground.
    if (ownerCloudsSurface)
        _cloudsLayer = tiles.AddLayer({"_CloudsTex"}, "Surface/CloudsOnly", "CloudsSurface");
    tiles.WillRender = [this](const Engine::Camera& camera) { OnTilesWillRender(camera); };
    tiles.hasCamera = true;

    Engine::Node* air = Engine::Node::Create("Air", GetNode());
    air->SetLocalScale(Engine::Vector3::One * AirScale);
    air->Add<Engine::MeshFilter>()->SetOwnMesh(Engine::Mesh::Sphere(AirSegments));
    air_ = air->Add<Engine::MeshRenderer>();
    // Stays off until `ShowAir` has given it materials.
    air_->SetEnabled(false);
    // Comes after both child nodes are made, as it reaches only those that exist.
    Utils::SetLayerRecursively(GetNode(), GetNode()->Layer());
    tiles.SetShouldRender(false);
}

void HDSurface::SetDrawLevelLimit(int level) {
    if (level == drawLevelLimit_)
        return;
    drawLevelLimit_ = level;
    if (_hdSurfaceImpl)
        LimitTiles();
}

/// Nobody asks for finer tiles than there are.
void HDSurface::LimitTiles() {
    // With a limit of 4 and tiles up to level 3 the result is 3; without any tiles it is 0.
    const auto finest = HiRes::TileFiles::FinestLevel(FolderOf(*solarObject()));
    _hdSurfaceImpl->SetDrawLevelLimit(std::min(drawLevelLimit_, finest.value_or(0)));
}

bool HDSurface::IsSettled() const {
    // A small body or one without tiles has nothing to wait for. Otherwise the answer is no until
    // `OnStart` has made the tiles.
    if (!IsLarge() || !HiRes::TileFiles::FinestLevel(FolderOf(*solarObject())))
        return true;
    return _hdSurfaceImpl && _hdSurfaceImpl->IsReady() && _hdSurfaceImpl->IsSettled();
}

// The frame

void HDSurface::OnFrame() {
    BaseSurface::OnFrame();
    Obj6& tiles = *_hdSurfaceImpl;
    IBodyProvider& body = *baseBody->bodyObject;
    Engine::Color color = mainColor;
    color.a *= opacity;
    UpdateColors(color);
    tiles.SetShadow(ownerSolidSurface ? ownerSolidSurface->Shadow() : ShadowWithoutGlobe);
    // The offset counts whole turns, so 0.25 becomes 90 degrees.
    if (ownerCloudsSurface)
        tiles.SetAngleRotForLayer(ownerCloudsSurface->CloudsOffset().x * 360, _cloudsLayer);
    tiles.solarObjectPosition = body.Position();
    // The fraction is cut off: a size of 1300 gives 1300 / 512 = 2.54, so level 2.
    tiles.SetCommonDrawLayer(int(body.PixelSize() / PixelsOfLevel));
    UpdateQueue();
    // The globe stays visible until the tiles are ready, so that there is no gap between them.
    ShowTiles(IsLarge() && tiles.IsReady());
}

bool HDSurface::IsLarge() const {
    // On a screen of 1920 by 1080 the size has to exceed 540.
    return baseBody->bodyObject->PixelSize() >
           float(std::min(Engine::Screen::Width(), Engine::Screen::Height()) / 2);
}

void HDSurface::ShowTiles(bool on) {
    showsTiles_ = on;
    // The two are switched together and in opposite directions, so that they are never both on.
    if (owner && owner->meshRenderer)
        owner->meshRenderer->SetEnabled(!on);
    if (_hdSurfaceImpl) {
        _hdSurfaceImpl->SetShouldRender(on);
        ShowAir(on);
    }
}

/// Air lies on the globe as a further material of its renderer, which is off now.
void HDSurface::ShowAir(bool on) {
    if (on && owner && owner->meshRenderer) {
        Engine::MeshRenderer::Materials materials = owner->meshRenderer->SharedMaterials();
        // The first slot is the ground, which the tiles draw. It is emptied, not removed, so the
        // other materials keep their slots. The list is read anew in each frame with tiles and so
        // follows changes on the globe.
        if (!materials.empty())
            materials.front() = nullptr;
        air_->SetSharedMaterials(std::move(materials));
    }
    air_->SetEnabled(on);
}

void HDSurface::UpdateColors(const Engine::Color& color) {
    if (color == currentColor)
        return;
    currentColor = color;
    Engine::Shader::SetGlobalColor("_ColorHD", color);
}

/// The globe's own place among what is transparent.
void HDSurface::UpdateQueue() {
    // The sorting event can arrive before `OnStart` has made the tiles.
    if (!_hdSurfaceImpl)
        return;
    const auto globe =
        owner && owner->meshRenderer ? owner->meshRenderer->SharedMaterial() : nullptr;
    if (!globe || globe->QueueInUse() == queue_)
        return;
    queue_ = globe->QueueInUse();
    _hdSurfaceImpl->SetRenderQueue(queue_);
}

void HDSurface::OnEnable() {
    // `OnFrame` decides again whether they are shown.
    if (_hdSurfaceImpl)
        _hdSurfaceImpl->SetShouldRender(false);
    if (baseBody)
        sorted_ = baseBody->eventGlobeSorted.Add([this] { UpdateQueue(); });
}

void HDSurface::OnDisable() {
    // The callback holds `this`, so it mustn't stay subscribed.
    sorted_.Reset();
    // Brings the globe's renderer back, since no `OnFrame` will do so while this is disabled.
    ShowTiles(false);
}

// Before drawing

/// Air, lights and flares listen to the globe, which isn't drawn now. All six faces report.
void HDSurface::OnTilesWillRender(const Engine::Camera& camera) {
    const std::pair view(Engine::Time::FrameCount(), int(camera.InstanceId()));
    // Of six reports for one camera in a frame, the first goes on and the other five end here.
    // Another camera makes a new pair and goes through.
    if (view == std::exchange(lastView_, view) || !owner)
        return;
    BaseBody::WillRenderInfo info;
    FillRenderInfo(info, camera, *owner->GetNode());
    // Comes before publishing, so that whatever listeners change in the globe's material is
    // included in the copy.
    baseBody->RaiseMainSurfaceWillRender(info);
    PublishGlobe();
}

/// All that the globe's material knows of light, air and maps: once for all tiles.
void HDSurface::PublishGlobe() const {
    // Relies on the caller having checked `owner`.
    const auto globe = owner->meshRenderer ? owner->meshRenderer->SharedMaterial() : nullptr;
    const Engine::Shader* shader = Engine::Shader::Find(GroundShader);
    if (!globe || !shader)
        return;
    for (const Engine::ShaderProperty& property : shader->Properties()) {
        const std::string name = WithoutEnding(property.name, OfGlobe);
        if (name.empty())
            continue;
        const int place = globe->GetShader()->FindProperty(name);
        Engine::PropertyValue& value = Engine::GlobalValue(property.name);
        // A property that the globe's shader lacks gets the default of the tiles' shader.
        // Otherwise a global value written earlier would stay in force.
        value = place < 0 ? property.value : globe->ValueInUse(place);
        value.set = true;
    }
    const std::string look = KeywordOf(*globe->GetShader());
    for (const std::string& keyword : shader->Keywords()) {
        const std::string name = WithoutEnding(keyword, KeywordOfGlobe);
        if (name.empty())
            continue;
        // For the shader "Sky/Earth", "SKY_EARTH_OF_GLOBE" is turned on by name; others follow the
        // material's keywords. The rest are turned off explicitly, because global keywords last
        // until they are changed.
        if (name == look || globe->IsKeywordEnabled(name))
            Engine::Shader::EnableGlobalKeyword(keyword);
        else
            Engine::Shader::DisableGlobalKeyword(keyword);
    }
}

}  // namespace Corvane::Sky
