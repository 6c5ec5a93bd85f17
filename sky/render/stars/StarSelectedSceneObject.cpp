/*
 * Builds a square whose four vertices all lie at the star's position, for the shader to spread by
 * the corner vectors in the second uv set. UpdateMesh fills it when the star changes and picks the
 * faint or the bright look by size. OnFrame then writes just the material: colour, scale, age of
 * the selection and the shared matrix. StarsScript hands in the star and the scale of its chunk.
 */
#include "sky/render/stars/StarSelectedSceneObject.h"

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/Star.h"
#include "sky/model/VisualState.h"
#include "sky/render/bodies/TextureProvider.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/stars/StarsScript.h"

ENGINE_REGISTER(Corvane::Sky::StarSelectedSceneObject, "Corvane.Sky.StarSelectedSceneObject")

namespace Corvane::Sky {

using Engine::Ref;
using Engine::Texture2D;
using Engine::Vector2;

namespace {

constexpr float SmallestBrightSize = 3.35f;

// Both tables list the corners in one order, which the triangles in UpdateMesh rely on.
constexpr Vector2 uvTemplate[] = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
constexpr Vector2 normalsTemplate[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};

// Fills the given member at first use, so the texture of the other kind isn't asked for until such
// a star is shown.
const Ref<Texture2D>& LoadedOnce(Ref<Texture2D>& texture, const char* prefix) {
    if (!texture)
        texture = TextureProvider::Instance()->GetMipMapedTexture(prefix);
    return texture;
}

}  // namespace

void StarSelectedSceneObject::Describe(Engine::ClassBuilder<StarSelectedSceneObject>& c) {
    c.FrameOrder(-480).Field("material", &StarSelectedSceneObject::material);
}

void StarSelectedSceneObject::OnCreate() {
    meshRenderer = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    meshFilter = Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    const auto mesh = Engine::Make<Engine::Mesh>();
    mesh->MarkDynamic();
    meshFilter->SetOwnMesh(mesh);
    // Others that show a star at the same time use the same file.
    material = Engine::Make<Engine::Material>(*material);
    UpdateMesh();
}

void StarSelectedSceneObject::OnStart() {
    GetNode()->SetLocalPosition({0, 0, 0});
}

void StarSelectedSceneObject::SetCurrentStar(Star* star) {
    // Two objects with one id count as the same star, so the clock of the animation runs on.
    const bool isSame = star && currentStar && star->id == currentStar->id;
    if (star == currentStar || isSame)
        return;
    currentStar = star;
    if (meshFilter)  // else its creation does it
        UpdateMesh();
    selectionTime = Engine::Time::RealSinceStart();
}

Engine::Vector3 StarSelectedSceneObject::GetStarPositionForMesh(const Star& star) const {
    return Engine::Vector3(SkyUtils::RaDecToWorld(star.ra(), star.dec()));
}

void StarSelectedSceneObject::UpdateMesh() {
    // Without a star the old mesh stays as it is, behind a disabled renderer.
    meshRenderer->SetEnabled(currentStar != nullptr);
    if (!currentStar)
        return;
    meshRenderer->SetSharedMaterial(material);
    const auto mesh = meshFilter->OwnMesh();
    mesh->Clear();
    mesh->SetVertices(std::vector(4, GetStarPositionForMesh(*currentStar)));
    const float size = currentStar->MagnitudeIndex();
    if (size < SmallestBrightSize)
        ShowFaint();
    else
        ShowBright(size);
    // Two triangles that share the edge from corner 1 to corner 2.
    mesh->SetTriangles({0, 1, 2, 2, 1, 3});
}

void StarSelectedSceneObject::ShowFaint() {
    material->SetMainTexture(LoadedOnce(secondStarTexture, "Textures/Stars/Second/"));
    const auto mesh = meshFilter->OwnMesh();
    mesh->SetUv({std::begin(uvTemplate), std::end(uvTemplate)});
    // Corners of plain 1 and -1 leave the size to _Scale, as the faint stars of a chunk share one.
    mesh->SetUv2({std::begin(normalsTemplate), std::end(normalsTemplate)});
}

void StarSelectedSceneObject::ShowBright(float size) {
    material->SetMainTexture(LoadedOnce(firstStarTexture, "Textures/Stars/Main/"));
    // The pictures of all colours stand in 2 columns and 4 rows.
    const int color = SkyUtils::ColorIndexFromBV(currentStar->bv);
    // An index of 96 gives column 1 and row 2.
    const int column = color >> 6 & 3, row = color >> 4 & 3;
    std::vector<Vector2> uv, corners;
    for (int k = 0; k < 4; ++k) {
        // Row 0 has the highest v, hence 3 - row: column 1 and row 2 cover u from 0.5 to 1 and v
        // from 0.25 to 0.5.
        uv.push_back(
            {(uvTemplate[k].x + float(column)) * 0.5f, (uvTemplate[k].y + float(3 - row)) * 0.25f});
        // Half the size serves as the radius, as in StarsScript::StarVisualRadius.
        corners.push_back(normalsTemplate[k] * (size * 0.5f));
    }
    const auto mesh = meshFilter->OwnMesh();
    mesh->SetUv(std::move(uv));
    mesh->SetUv2(std::move(corners));
}

void StarSelectedSceneObject::OnFrame() {
    if (!currentStar)
        return;
    const double age = Engine::Time::RealSinceStart() - selectionTime;
    Engine::Color color = VisualState::Current().GetColorByKey("object", "");
    const float fade = InfoState::Current().infoFade;
    color = {color.r * fade, color.g * fade, color.b * fade, color.a * fade};
    material->SetFloat("_Alpha", 1);
    // A fifth larger than the chunk's own scale.
    material->SetFloat("_Scale", scale * 1.2f);
    material->SetColor("_Color", color);
    material->SetFloat("_AnimationTime", float(age));
    material->SetFloat("_MaxRadius", StarsScript::MaxRadius());
    material->SetMatrix("mvp1", StarsScript::mvp1());
}

}  // namespace Corvane::Sky
