/*
 * Fills a model with copies of one template as soon as the emitter is created. Each copy gets a
 * random rotation on its node, a random size worked into its mesh, and a delay and a duration in
 * each vertex. The copies take their material from the manager and enter its list, so the manager
 * must be set before CreateItems runs.
 */
#include "sky/render/effects/ProEmmiter.h"

#include "engine/math/Random.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "foundation/screen/SceneObjectExtensions.h"
#include "sky/render/effects/ProItem.h"
#include "sky/render/effects/ProManager.h"

ENGINE_REGISTER(Corvane::Sky::ProEmmiter, "Corvane.Sky.ProEmmiter")
ENGINE_REGISTER(Corvane::Sky::ProItem, "Corvane.Sky.ProItem")

namespace Corvane::Sky {

using Engine::Vector3;
using Engine::Random::Range;

namespace {

Vector3 RangeOf(const Vector3& from, const Vector3& to) {
    // One after the other: the order of arguments isn't fixed.
    Vector3 drawn;
    drawn.x = Range(from.x, to.x);
    drawn.y = Range(from.y, to.y);
    drawn.z = Range(from.z, to.z);
    return drawn;
}

}  // namespace

void ProItem::Describe(Engine::ClassBuilder<ProItem>&) {}

void ProEmmiter::Describe(Engine::ClassBuilder<ProEmmiter>& c) {
    using This = ProEmmiter;
    c.Field("count", &This::count)
        .Field("itemTemplate", &This::itemTemplate)
        .Field("durationMin", &This::durationMin)
        .Field("durationMax", &This::durationMax)
        .Field("rotationMin", &This::rotationMin)
        .Field("rotationMax", &This::rotationMax)
        .Field("scaleMin", &This::scaleMin)
        .Field("scaleMax", &This::scaleMax)
        .Field("delayMin", &This::delayMin)
        .Field("delayMax", &This::delayMax)
        .Field("lifeTimeMin", &This::lifeTimeMin)
        .Field("lifeTimeMax", &This::lifeTimeMax)
        .Field("manager", &This::manager);
}

float ProEmmiter::generateDuration() const {
    return Range(durationMin, durationMax);
}
Engine::Quaternion ProEmmiter::generateRotation() const {
    return Engine::Quaternion::Euler(RangeOf(rotationMin, rotationMax));
}
Vector3 ProEmmiter::generateScale() const {
    return RangeOf(scaleMin, scaleMax);
}
float ProEmmiter::delayTime() const {
    return Range(delayMin, delayMax);
}
float ProEmmiter::lifeTime() const {
    return Range(lifeTimeMin, lifeTimeMax);
}

void ProEmmiter::CreateItems() {
    for (int i = 0; i < count; ++i)
        CreateItem();
    currentLifeTime = lifeTime();
}

ProItem* ProEmmiter::CreateItem() {
    // Read before the copy joins the list, so it is the item's place there. All emitters of a
    // manager count on together: after one with three items the next starts at Flare3.
    const int index = static_cast<int>(manager->items.size());
    Engine::Node* copy = Engine::Instantiate(itemTemplate, GetNode());
    SceneObjectExtensions::SetLayerRecursively(copy, GetNode()->Layer());
    copy->SetLocalPosition({});
    copy->SetLocalScale(Vector3::One);
    // The copy keeps the material the manager holds at this moment. One made before the manager's
    // OnCreate would miss the colour that is written each frame.
    copy->Get<Engine::MeshRenderer>()->SetSharedMaterial(manager->material);

    auto* item = copy->Add<ProItem>();
    const Vector3 scale = generateScale();
    item->duration = generateDuration();
    PrepareMesh(*copy, scale, item->duration);
    item->em = this;
    item->index = index;
    item->currentDelayTime = delayTime();
    copy->SetLocalRotation(generateRotation());
    copy->SetName("Flare" + std::to_string(index));
    manager->items.emplace_back(item);
    return item;
}

void ProEmmiter::PrepareMesh(Engine::Node& copy, const Vector3& scale, float duration) {
    // The copy needs a mesh of its own, as the vertices are rewritten below and other copies must
    // not change with them.
    const auto mesh = copy.Get<Engine::MeshFilter>()->OwnMesh();
    std::vector<Vector3> positions = mesh->Vertices();
    std::vector<Engine::Vector2> times;
    times.reserve(positions.size());
    for (Vector3& position : positions) {
        // The delay is drawn again for each vertex while the duration is the same for all, for
        // example {7.2, 8} beside {9.1, 8}.
        times.push_back({delayTime(), duration});
        position = Vector3::Scale(position, scale);
    }
    mesh->SetUv2(std::move(times));
    mesh->SetVertices(std::move(positions));
    // Only after the new positions are in, or the bounds would be those of the unscaled mesh.
    mesh->RecalculateBounds();
}

}  // namespace Corvane::Sky
