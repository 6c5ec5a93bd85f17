/*
 * Draws the star field in chunks and swaps single stars between these and two bodies of their own.
 * Each star takes four vertices in its chunk, and the second UV set of these holds its size; uv2s
 * keeps that set as loaded. A selection hides a star by zeroing its corners, and a later one
 * restores them from uv2s. In each frame the chunks follow the floating origin and are scaled by
 * the camera's distance from the Sun.
 */
#include "app/core/stars/KelvaraStarsScript.h"

#include <algorithm>
#include <cmath>

#include "app/core/stars/StarSceneObject.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/Star.h"

ENGINE_REGISTER(Corvane::Kelvara2::KelvaraStarsScript, "KelvaraStarsScript")

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Engine::Vector3;
using MathLib::Vector3D;
using Sky::Star;

namespace {

Vector3D PlaceFromSun(Sky::IViewer& viewer) {
    return viewer.Position() + viewer.ZeroPoint();
}

/// 0 among the planets, 1 where the Sun gets small among the stars, up to 3 far away from it.
double Remoteness(Sky::IViewer& viewer) {
    constexpr double Neptune = 704431.9762988542;  // 30 astronomical units
    constexpr double Far = 2e-4;
    const double m = Neptune / PlaceFromSun(viewer).magnitude() / viewer.UniversalTan();
    // The two branches meet at 1: with m = 2e-4 the first gives 0.7998 / 0.7998 and the second the
    // root of 1. From m = 0.8 up the result is 0, and the limit of 3 is reached at m = Far / 9.
    const double remoteness = m > Far ? (0.8 - m) / 0.7998 : std::sqrt(Far / m);
    return std::clamp(remoteness, 0.0, 3.0);
}

}  // namespace

void KelvaraStarsScript::Describe(Engine::ClassBuilder<KelvaraStarsScript>& c) {
    c.Field("selectedStar", &KelvaraStarsScript::selectedStar)
        .Field("prevSelectedStar", &KelvaraStarsScript::prevSelectedStar)
        .Field("starMeshObjects", &KelvaraStarsScript::starMeshObjects);
}

void KelvaraStarsScript::OnStart() {
    StarsScript::OnStart();
    for (const auto& mesh : starMeshes) {
        // A missing mesh still gets an empty entry, so that the index stays the chunk's number.
        uv2s.push_back(mesh ? mesh->Uv2() : Corners());
        uv2s.back().resize(mesh ? mesh->VertexCount() : 0);  // A damaged file may lack some.
    }
    SetStarParameters(1, 0);
    for (const auto& star : {selectedStar, prevSelectedStar}) {
        if (star)
            star->Init(nullptr);
    }
}

void KelvaraStarsScript::OnFrame() {
    Sky::IViewer& viewer = *Sky::SkyCoreBase::Viewer();
    // The vertices count from the Sun, so moving their parent shifts the whole field without
    // touching a mesh.
    starMeshObjects->SetLocalPosition(Vector3(-viewer.ZeroPoint()));
    for (const auto& star : {selectedStar, prevSelectedStar}) {
        if (star)
            star->UpdateVisibility();
    }
    // Maps the remoteness of 0 to 3 onto 0.5 to 2.
    SetStarParameters(float(Remoteness(viewer) * 0.5 + 0.5), 0);
    KeepSizesOfSelectedStars();
    BaseUpdate();
}

void KelvaraStarsScript::KeepSizesOfSelectedStars() {
    for (const auto& shown : {selectedStar, prevSelectedStar}) {
        const auto place = shown && shown->star ? PlaceOf(*shown->star) : std::nullopt;
        if (place && shown->point)
            shown->point->scale = stars[place->buffer]->scale;
    }
}

void KelvaraStarsScript::SetAdditionalParams(Sky::StarMesh& who) {
    const Vector3 place(PlaceFromSun(*Sky::SkyCoreBase::Viewer()));
    who.material->SetVector("_CameraPos", {place.x, place.y, place.z, 0});
}

// Picking

IStarField::StarBuffer KelvaraStarsScript::Buffer(int buffer) {
    const Sky::StarMesh& chunk = *stars[buffer];
    return {chunk.IsActiveAndEnabled(), chunk.scale, chunk.Alpha(), starCounts[buffer]};
}

Vector3 KelvaraStarsScript::GetStarPosition(int buffer, int index) {
    return starMeshes[buffer]->Vertices()[4 * index];
}

float KelvaraStarsScript::GetStarSize(int buffer, int index) const {
    // Reads the corners as loaded, so a star that is hidden in its mesh still reports its real
    // size.
    return uv2s[buffer][4 * index + 2].x;
}

float KelvaraStarsScript::GetStarRadius(int buffer, int index) {
    const Sky::StarMesh& chunk = *stars[buffer];
    // The stars in these chunks have no size looked up one by one; the chunk's scale and alpha
    // decide.
    if (buffer >= BrightChunks)
        return chunk.scale * chunk.Alpha();
    const float radius = chunk.scale * GetStarSize(buffer, index);
    return radius > MinRadius() ? FirstShaderRadius(radius) : radius;
}

// Selection

void KelvaraStarsScript::UpdateSelectedStar(Sky::SkyObject* object) {
    auto* star = dynamic_cast<Star*>(object);
    if (!selectedStar || !prevSelectedStar || selectedStar->star == star)
        return;
    // Collects the edits of both stars, so a chunk that holds both gets its corners set once.
    changed.clear();
    // Only the star before last goes back into its chunk. The one selected until now becomes the
    // previous star and stays hidden, as its body still shows it. If the new star is the one
    // restored here, HideStar below zeroes it again in the same copy.
    if (prevSelectedStar->star)
        UnhideStar(*prevSelectedStar->star);
    std::swap(selectedStar, prevSelectedStar);
    selectedStar->Init(star);
    if (star)
        HideStar(*star);
    for (auto& [buffer, corners] : changed)
        starMeshes[buffer]->SetUv2(std::move(corners));
    changed.clear();
}

KelvaraStarsScript::Corners& KelvaraStarsScript::ChangedCorners(int buffer) {
    // The first use copies the mesh's corners; later ones get the same copy with the edits made so
    // far.
    return changed.try_emplace(buffer, starMeshes[buffer]->Uv2()).first->second;
}

void KelvaraStarsScript::UnhideStar(Star& star) {
    const auto place = PlaceOf(star);
    if (!place)
        return;
    Engine::Log::Info(fmt::format("UnHide star {}, id = {}, unhideBuffer = {}, unhideIndex = {}",
                                  star.Title(), star.id, place->buffer, place->index));
    const auto from = uv2s[place->buffer].begin() + 4 * place->index;
    std::copy_n(from, 4, ChangedCorners(place->buffer).begin() + 4 * place->index);
}

void KelvaraStarsScript::HideStar(Star& star) {
    const auto place = PlaceOf(star);
    if (!place)
        return;
    Engine::Log::Info(fmt::format("Hide star {}, id = {}, hideBuffer = {}, hideIndex = {}",
                                  star.Title(), star.id, place->buffer, place->index));
    std::fill_n(ChangedCorners(place->buffer).begin() + 4 * place->index, 4, Vector2(0, 0));
}

void KelvaraStarsScript::UpdateStarsPositions(const Vector3D& zeroPoint) {
    // Only the stars with bodies need new positions here; the chunks are moved as a whole in
    // OnFrame.
    for (const auto& shown : {selectedStar, prevSelectedStar}) {
        if (shown && shown->star)
            shown->star->position = shown->star->realPosition - zeroPoint;
    }
}

}  // namespace Corvane::Kelvara2
