/*
 * Shows a star as a point or as a surface, and swaps the two by its size in pixels. Init binds a
 * star and makes the surface model when there is none yet; after that UpdateVisibility moves the
 * node and UpdateSurface decides what to load, unload or show. ChangeSurfaceState does the swap
 * itself, and the point stays in view until the model is ready.
 */
#include "app/core/stars/StarSceneObject.h"

#include "app/core/quality/FeatureAvailability.h"
#include "app/core/scene/SceneLinks.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/Star.h"

ENGINE_REGISTER(Corvane::Kelvara2::StarSceneObject, "Corvane.Kelvara2.StarSceneObject")

namespace Corvane::Kelvara2 {

using Sky::SkyCoreBase;

void StarSceneObject::Describe(Engine::ClassBuilder<StarSceneObject>& c) {
    c.Field("point", &StarSceneObject::point);
}

Sky::SkyObject* StarSceneObject::SkyObject() const {
    return star;
}

void StarSceneObject::Init(Sky::Star* newStar) {
    Engine::Node& node = *GetNode();
    star = newStar;
    node.SetActive(star != nullptr);
    if (!star) {
        node.SetName("empty");
        return;
    }
    node.SetName(star->Title());
    if (model) {
        model->Init(*star, &node, transparentSorter());
        // A model used again starts hidden; a later UpdateVisibility brings it up if the star is
        // large enough and the resources are there.
        model->GetNode()->SetActive(false);
    } else if ((model = CreateBody())) {
        // While CreateBody fails, model stays null, and the next Init with a star tries again.
        model->LoadResources();
        SceneLinks::Current().MakeSpaceSounds(*this, "Star");
    }
    if (point) {
        point->Init(*star, &node);
        point->GetNode()->SetActive(true);
    }
}

StarBody* StarSceneObject::CreateBody() {
    const std::string path =
        FeatureAvailability::SupportHIEarth() ? "Templates/Solar/Star" : "Templates/Solar/StarLow";
    Engine::Node* made =
        Engine::Instantiate(Engine::Resources::Load<Engine::Template>(path), GetNode());
    auto* body = made ? made->Get<StarBody>() : nullptr;
    if (!body) {
        Engine::Log::Warning(path + ": no template of a star, so stars stay points");
        Engine::Destroy(made);
        return nullptr;
    }
    body->Init(*star, GetNode(), transparentSorter());
    made->SetActive(false);
    return body;
}

void StarSceneObject::UpdateVisibility() {
    if (!star || !GetNode()->ActiveInHierarchy())
        return;
    GetNode()->SetLocalPosition(static_cast<Engine::Vector3>(star->position));
    UpdateSurface(SkyCoreBase::Viewer()->IsVisible(*star));
}

void StarSceneObject::UpdateSurface(bool isVisible) {
    constexpr float SmallestSurface = 16;  // pixels
    if (point)
        point->SetIsVisible(isVisible);
    if (model)
        model->SetIsVisible(isVisible);
    if (SkyCoreBase::Viewer()->PixelSize(*star) < SmallestSurface) {
        ChangeSurfaceState(false);
        // The surface is there before the star has grown.
        if (model && FeatureAvailability::SupportPreloadSelectedObject()) {
            // A busy star loads its surface while still below 16 pixels. If it stops being busy
            // during the load, nothing happens until the model is ready, and a later frame then
            // unloads it.
            const bool busy = SkyCoreBase::IsBusy(star);
            if (busy && !IsModelReady())
                model->LoadResources();
            else if (!busy && IsModelReady())
                model->UnloadResources();
        }
    } else if (isVisible && model) {
        // A large star that isn't visible gets here with no change: what was shown or loaded stays
        // as it was.
        if (IsModelReady())
            ChangeSurfaceState(true);
        else
            model->LoadResources();
    }
}

void StarSceneObject::ChangeSurfaceState(bool surface) {
    const bool isSurface = model && model->GetNode()->ActiveSelf();
    if (surface && model && !isSurface) {
        if (point)
            point->GetNode()->SetActive(false);
        // The transformation is brought up to date while the node is still hidden, so the surface
        // doesn't first appear in an old place.
        model->UpdateTransformation();
        model->GetNode()->SetActive(true);
    } else if (!surface) {
        if (point)
            point->GetNode()->SetActive(true);
        if (isSurface) {
            model->GetNode()->SetActive(false);
            // A busy star keeps its resources, so coming near again needs no new load.
            if (!SkyCoreBase::IsBusy(star))
                model->UnloadResources();
        }
    }
}

}  // namespace Corvane::Kelvara2
