/*
 * Gives the gallery pictures below the node one shared provider, whose textures arrive a second
 * after the request, with a placeholder material for the meantime. The media id that each picture
 * receives here is itself the resource path that the provider loads later.
 */
#include "ui/demo/DemoPictures.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/alerts/GalleryPicture.h"

namespace Corvane::Interface {

using Engine::Material;
using Engine::Ref;

namespace {

/// Textures by their path, a second after they were asked for.
class LatePictures : public IPictureProvider {
public:
    explicit LatePictures(Engine::Component& owner) : owner_(&owner) {
        // A new material made from the loaded one, so that the texture set next doesn't land on
        // the loaded resource itself.
        placeholder_ =
            Engine::Make<Material>(*Engine::Resources::Load<Material>("Materials/SimpleColored"));
        placeholder_->SetMainTexture(
            Engine::Resources::Load<Engine::Texture>("Textures/Interface/picture@4"));
    }

    Ref<Material> DummyMaterial(bool /*isThumb*/) override { return placeholder_; }
    // Makes a new material at each call, so that pictures can carry different textures; the
    // placeholder is one object for all of them.
    Ref<Material> ImageMaterial() override {
        return Engine::Make<Material>(
            *Engine::Resources::Load<Material>("Materials/SimpleColoredAlpha"));
    }
    bool HasMedia(const std::string& mediaId) override { return !mediaId.empty(); }
    void GetTextureByMediaId(const std::string& mediaId, bool /*isThumb*/,
                             TextureUpdate textureUpdate) override {
        // The id is copied because the reference may be gone when the timer fires. It goes back
        // together with the texture, so the receiver can tell which request is answered.
        owner_->CallLater(1, [mediaId, update = std::move(textureUpdate)] {
            update(mediaId, Engine::Resources::Load<Engine::Texture>(mediaId));
        });
    }

private:
    Ref<Engine::Component> owner_;
    Ref<Material> placeholder_;
};

}  // namespace

ENGINE_REGISTER(Corvane::Interface::DemoPictures, "Corvane.Interface.DemoPictures")
void DemoPictures::Describe(Engine::ClassBuilder<DemoPictures>& c) {
    c.Field("picture", &DemoPictures::picture_).Field("smallPicture", &DemoPictures::smallPicture_);
}

void DemoPictures::OnCreate() {
    const auto provider = std::make_shared<LatePictures>(*this);
    for (auto* picture : GetNode()->GetAllInChildren<GalleryPicture>(true)) {
        picture->OnPictureClick = [picture](const std::string& id) {
            Engine::Log::Info(picture->Name() + ": " + id);
        };
        // Pictures in SCALE_FILL mode get the small texture, those in other modes the usual one.
        const bool isAsItIs = picture->ImageMode() == ScaleMode::SCALE_FILL;
        picture->Initialize(provider, isAsItIs ? smallPicture_ : picture_, false);
    }
}

}  // namespace Corvane::Interface
