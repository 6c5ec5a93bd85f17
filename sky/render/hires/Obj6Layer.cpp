/*
 * Holds the faces of one layer with the managers for their tiles and textures, and turns them
 * together through their common node.
 */
#include "sky/render/hires/Obj6Layer.h"

#include <algorithm>

#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Sky::HiRes::Obj6Layer, "Corvane.Sky.HiRes.Obj6Layer")

namespace Corvane::Sky::HiRes {

void Obj6Layer::Describe(Engine::ClassBuilder<Obj6Layer>&) {}

// Needed before the layer is used, as faces and managers don't exist until then.
void Obj6Layer::Init() {
    for (Obj*& face : objArray)
        face = Engine::Node::Create("Face", GetNode())->Add<Obj>();
    tileManager = std::make_unique<ObjTileManager>();
    textureManager = std::make_unique<ObjTextureManager>();
}

void Obj6Layer::SetAngleRot(float degrees) {
    GetNode()->SetLocalRotation(Engine::Quaternion::AngleAxis(degrees, Engine::Vector3::Up));
}

bool Obj6Layer::IsLayerReady() const {
    return std::ranges::all_of(objArray, &Obj::ObjReady);
}

// Without `Init` there is no texture manager to shut down.
void Obj6Layer::OnDestroy() {
    if (textureManager)
        textureManager->Destroy();
}

}  // namespace Corvane::Sky::HiRes
