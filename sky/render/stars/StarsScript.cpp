/*
 * Sizes the chunks of the star field, links catalogue ids with places in their meshes and keeps
 * the marker on the selected star. OnCreate counts the stars of each mesh and reads the index in
 * both directions; PlaceOf and GetStar then answer from these tables. SetStarParameters sets the
 * radii that drawing, StarVisualRadius and the marker share. OnFrame renews the matrix mvp1, which
 * chunks and marker pass to their shaders, and after it the trails and the marker.
 */
#include "sky/render/stars/StarsScript.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/render/MeshFilter.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "sky/model/IViewer.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/Star.h"
#include "sky/model/TimeManager.h"
#include "sky/model/VisualState.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/bodies/TextureProvider.h"
#include "sky/render/stars/StarSelectedSceneObject.h"
#include "sky/render/stars/StarTrails.h"

ENGINE_REGISTER(Corvane::Sky::StarsScript, "Corvane.Sky.StarsScript")

namespace Corvane::Sky {

using Engine::Ref;

namespace {

/// Stars that aren't in `Objects`, because they have no name, but were asked for.
std::map<int32_t, std::unique_ptr<Star>>& NamelessStars() {
    // The map owns these stars, and its growth moves none of them, so pointers from GetStar last
    // as long as the run's data.
    static auto& stars = Engine::Application::PerRun<std::map<int32_t, std::unique_ptr<Star>>>();
    return stars;
}

float Clamp01(float value) {
    return std::clamp(value, 0.f, 1.f);
}

}  // namespace

void StarsScript::Describe(Engine::ClassBuilder<StarsScript>& c) {
    using S = StarsScript;
    c.FrameOrder(-500)
        .Field("stars", &S::stars)
        .Field("trails", &S::trails)
        .Field("starSelectedScript", &S::starSelectedScript)
        .Field("scaleFactor", &S::scaleFactor)
        .Field("minMagnitude", &S::minMagnitude)
        .Field("maxMagnitude", &S::maxMagnitude)
        .Field("layerFactor", &S::layerFactor);
}

Engine::Matrix4x4& StarsScript::mvp1() {
    static auto& matrix = Engine::Application::PerRun<Engine::Matrix4x4>();
    return matrix;
}

float StarsScript::MinRadius() {
    return 4 * Utils::PixelScale();
}

float StarsScript::MaxRadius() {
    return 32 * Utils::PixelScale();
}

float StarsScript::FirstShaderRadius(float radius) {
    // Between 4 and 32 pixels at a pixel scale of 1; the upper limit equals MaxRadius.
    return std::clamp(radius, MinRadius(), 8 * MinRadius());
}

// Set-up

void StarsScript::OnCreate() {
    for (const Ref<StarMesh>& chunk : stars) {
        const auto* filter = chunk->GetNode()->Get<Engine::MeshFilter>();
        starMeshes.push_back(filter ? filter->SharedMesh() : nullptr);
        // A star owns four vertices. A chunk with no mesh counts 0 stars, so PlaceOf finds none in
        // it.
        starCounts.push_back(starMeshes.back() ? starMeshes.back()->VertexCount() / 4 : 0);
        chunk->SetAdditionalParams = [this](StarMesh& who) { SetAdditionalParams(who); };
    }
    try {
        LoadIndex();
    } catch (const std::exception& error) {
        // LoadIndex may have stopped halfway. Empty tables make PlaceOf and GetStar find nothing,
        // while the chunks can still be drawn.
        bufferMap.clear();
        indexMap.clear();
        Engine::Log::Error(std::string("StarsScript: stars can't be selected: ") + error.what());
    }
}

void StarsScript::LoadIndex() {
    const auto file = Engine::Application::PackagedDataPath() / "catalogs" / "StarsIndex";
    const std::string bytes = Engine::Files::Read(file);
    bufferMap.resize(bytes.size() / sizeof(int32_t));
    // The numbers are copied as they stand in the file, with no swapping of bytes.
    static_assert(std::endian::native == std::endian::little);
    std::memcpy(bufferMap.data(), bytes.data(), bufferMap.size() * sizeof(int32_t));
    indexMap.assign(MostStars, 0);
    for (size_t id = 0; id < bufferMap.size(); ++id) {
        const int32_t place = bufferMap[id];
        if (place < 0 || place >= MostStars)
            throw Engine::FormatError(fmt::format("{}: star {}: expected a place below {}, got {}",
                                                  file.string(), id, MostStars, place));
        // Where two ids share a place, the later one keeps it.
        indexMap[place] = int32_t(id);
    }
}

void StarsScript::OnStart() {
    // StarMesh::OnCreate swaps its material for a copy, so textures and keywords must be set after
    // that.
    LoadTextures();
    const bool twinkle = VisualState::Current().SupportStarTwinkle();
    for (size_t i = 0; i < stars.size() && i < BrightChunks; ++i) {
        stars[i]->material->EnableKeyword(twinkle ? "TWINKLE_ON" : "TWINKLE_OFF");
        stars[i]->material->DisableKeyword(twinkle ? "TWINKLE_OFF" : "TWINKLE_ON");
    }
}

void StarsScript::LoadTextures() {
    TextureProvider& provider = *TextureProvider::Instance();
    const auto bright = provider.GetMipMapedTexture("Textures/Stars/Main/");
    const auto faint = provider.GetMipMapedTexture("Textures/Stars/Second/");
    for (size_t i = 0; i < stars.size(); ++i)
        stars[i]->material->SetMainTexture(i < BrightChunks ? bright : faint);
}

// Sizes

float StarsScript::RadiusScale(int bufferIndex, float magnitude, float scale) const {
    const float zoom = Clamp01(scale);
    // Chunks 0 and 1 are layer 0, chunk 2 is layer 1 and later ones stay at 2.
    const int layer = bufferIndex < BrightChunks ? 0 : std::min(bufferIndex - 1, 2);
    const float base = std::lerp(minMagnitude, maxMagnitude, Clamp01(magnitude));
    const float radius = std::max(0.f, base + zoom * scaleFactor - float(layer * layerFactor));
    // With the default fields, chunk 3 and both parameters at 0.5: 3 + 32 - 12 = 23, times 1.25
    // twice, gives about 35.9 at a pixel scale of 1.
    return (magnitude * magnitude + 1) * (zoom * zoom + 1) * radius * Utils::PixelScale();
}

void StarsScript::SetStarParameters(float magnitude, float scale) {
    for (size_t i = 0; i < stars.size(); ++i) {
        const float radius = RadiusScale(int(i), magnitude, scale);
        StarMesh& chunk = *stars[i];
        if (i < BrightChunks) {
            chunk.scale = radius;
            continue;
        }
        // Faint stars don't get smaller but darker.
        chunk.SetAlpha(std::clamp(radius / MinRadius(), 0.f, 1.f));
        // At a pixel scale of 1, a radius of 1 is drawn as 4 with an alpha of 0.25.
        chunk.scale = std::max(MinRadius(), radius);
    }
}

// Single stars

std::optional<StarsScript::BufferPlace> StarsScript::PlaceOf(const Star& star) const {
    if (star.id < 0 || size_t(star.id) >= bufferMap.size())
        return std::nullopt;
    // Place 20000 is index 3616 of chunk 1.
    const BufferPlace place{bufferMap[star.id] / ChunkSize, bufferMap[star.id] % ChunkSize};
    const bool isDrawn =
        size_t(place.buffer) < starCounts.size() && place.index < starCounts[place.buffer];
    return isDrawn ? std::optional(place) : std::nullopt;
}

Star* StarsScript::GetStar(int buffer, int offset) const {
    // In 64 bits, as a large chunk number would overflow an int.
    const int64_t place = int64_t(buffer) * ChunkSize + offset;
    if (place < 0 || size_t(place) >= indexMap.size())
        return nullptr;
    const int32_t id = indexMap[place];
    if (Star* star = Objects::Instance().StarById(id))
        return star;
    auto& star = NamelessStars()[id];
    // A null from the database leaves an empty entry, and the next call asks again.
    if (!star)
        star = ObjectsDB::GetStarObject(id);
    return star.get();
}

float StarsScript::StarVisualRadius(const Star& star) const {
    const auto place = PlaceOf(star);
    if (!place)
        return 0;
    const float scale = stars[place->buffer]->scale;
    // MagnitudeIndex counts as a diameter here, so half of it multiplies the bright chunk's scale.
    return place->buffer < BrightChunks ? FirstShaderRadius(scale * star.MagnitudeIndex() * 0.5f)
                                        : scale;
}

// Frames

void StarsScript::OnFrame() {
    // From the origin: the stars count as infinitely far away.
    IViewer* viewer = SkyCoreBase::Viewer();
    SkyCoreBase::UpdateMatrix(mvp1(), MathLib::Vector3D::zero, {}, 0.5, 1);
    if (trails && VisualState::Current().SupportStarTrails()) {
        // Trails need a wide view: nothing at 30 degrees, half at 45, all from 60.
        const float wide = Clamp01(viewer->UniversalFieldOfView() / 30 - 1);
        // A step of one day is a full turn; 0.01 days at 45 degrees give 1.8.
        const double turn = TimeManager::Instance().JDstep() * 360 * wide;
        // While the camera follows something the target is 0, so the arcs shrink away instead of
        // vanishing at once.
        trails->SetTailAngle(viewer->TrackedObject() ? 0 : float(turn));
    }
    BaseUpdate();
}

void StarsScript::BaseUpdate() {
    if (!starSelectedScript)
        return;
    // Also null when the selected object is no star, which hides the marker.
    auto* star = dynamic_cast<Star*>(SkyCoreBase::SelectedObject());
    starSelectedScript->SetCurrentStar(star);
    if (!star)
        return;
    // Without a place the marker keeps its last scale.
    if (const auto place = PlaceOf(*star))
        starSelectedScript->scale = stars[place->buffer]->scale;
}

void StarsScript::SetAdditionalParams(StarMesh& who) {
    who.material->SetMatrix("mvp1", mvp1());
}

}  // namespace Corvane::Sky
