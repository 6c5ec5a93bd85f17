/*
 * Builds a material for a request and fills its texture slots with separate texture loads.
 * EnqueueMaterial goes straight to LoadMaterial when the textures are cached and otherwise puts
 * that call into the queue. LoadMaterial hands over to a MaterialLoad, which starts one load for
 * each slot and finishes the work with a LodMaterial when its count reaches zero. If that happens
 * before Run returns, the callback isn't set yet and the result must be read from the returned
 * work.
 */
#include <utility>
#include <vector>

#include "engine/render/Shader.h"
#include "resources/loader/LoadSteps.h"
#include "resources/loader/LodHandles.h"
#include "resources/loader/LodResourceCache.h"
#include "resources/loader/LodResourceLoader.h"

namespace Corvane::LoadSteps {

namespace {

using Helper = LodResourceLoaderHelper;
using Engine::Material;
using Engine::Ref;

const Helper& Names() {
    return LodResourceLoader::MainLoader().Helper;
}

/// The caller's own or a new one; null when no shader has the name.
Ref<Material> MaterialFor(const LodMaterialLoadParams& parameters) {
    if (parameters.MaterialToFill)
        return parameters.MaterialToFill;
    Engine::Shader* shader =
        parameters.ShaderName.empty() ? nullptr : Engine::Shader::Find(parameters.ShaderName);
    return shader ? Engine::Make<Material>(shader) : nullptr;
}

/// Those that the shader has, in order.
std::vector<std::string> SlotsOf(const Material& material,
                                 const LodMaterialLoadParams& parameters) {
    // Names in the request replace the default list, even when they are an empty list, which means
    // no textures.
    std::vector<std::string> slots =
        parameters.MaterialTextureNames.value_or(Names().MaterialTextureNames);
    std::erase_if(slots, [&](const std::string& slot) {
        return !material.HasProperty(Helper::GetShaderTextureName(slot));
    });
    return slots;
}

std::shared_ptr<LodMaterialTextureLoadParams> RecordOf(const LodMaterialLoadParams& parameters,
                                                       const std::string& slot) {
    const auto record = parameters.MaterialTextureNameToParams.find(slot);
    return record == parameters.MaterialTextureNameToParams.end() ? nullptr : record->second;
}

/// Fills one material.
class MaterialLoad : public std::enable_shared_from_this<MaterialLoad> {
public:
    MaterialLoad(MaterialParams parameters, Ref<Material> material)
        : parameters_(std::move(parameters)),
          material_(std::move(material)),
          slots_(SlotsOf(*material_, *parameters_)) {}

    Work Run(const Done& done) {
        // A weak pointer, since the load owns the work and a strong one would close a ring that
        // keeps both alive. After Run only the texture callbacks hold the load.
        work_->AddDependency(std::make_shared<CallActionCancelable>([load = weak_from_this()] {
            if (const auto self = load.lock())
                self->GiveUp();
        }));
        // All at once: each takes several frames, which slow computers feel.
        for (const std::string& slot : slots_)
            Load(slot);
        // Gives up the share of Run. With no slots this is the only count, from 1 to 0, and
        // without it the work would not finish. Two slots that complete at once go 3, 2, 1 and
        // reach 0 here.
        CountDown();
        done_ = done;
        return work_;
    }

private:
    void Load(const std::string& slot) {
        const TextureWork texture = LodResourceLoader::MainLoader().LoadTextureAsync(
            Helper::CombineMaterialTextureName(parameters_->Name, slot), parameters_->Lod,
            [self = shared_from_this(), slot](const TextureHandle& handle) {
                self->Take(slot, handle);
                self->CountDown();
            },
            parameters_->SourceType, RecordOf(*parameters_, slot));
        // A texture still loading is counted by its callback, a completed one below; counting a
        // slot both ways would finish the material too early.
        if (!texture->IsCompleted()) {
            work_->AddDependency(texture);
            return;
        }
        Take(slot, texture->LoadedResource());
        CountDown();
    }

    void CountDown() {
        if (--missing_ > 0)
            return;
        const bool isCallers = parameters_->MaterialToFill == material_;
        Finish(work_,
               std::make_shared<LodMaterial>(material_, parameters_->Name, parameters_->Lod,
                                             std::move(textures_), isCallers),
               done_);
    }

    // A missing texture doesn't fail the material: the slot keeps what it had, and the caller
    // still counts it down.
    void Take(const std::string& slot, const TextureHandle& handle) {
        if (!handle)
            return;
        textures_.push_back(handle);
        const std::string property = Helper::GetShaderTextureName(slot);
        material_->SetTexture(property, handle->Asset());
        const auto record = RecordOf(*parameters_, slot);
        // The record's value goes before the default, for offset and scale apart; with neither,
        // the material keeps its own. A record with just a scale thus takes the default offset.
        const auto offset = record && record->TextureOffset ? record->TextureOffset
                                                            : Names().DefaultMaterialTextureOffset;
        const auto scale = record && record->TextureScale ? record->TextureScale
                                                          : Names().DefaultMaterialTextureScale;
        if (offset)
            material_->SetTextureOffset(property, *offset);
        if (scale)
            material_->SetTextureScale(property, *scale);
    }

    // Runs on cancel while the load still exists. The list is emptied before the first Dispose, so
    // a repeated call finds nothing to release twice.
    void GiveUp() {
        for (const TextureHandle& texture : std::exchange(textures_, {}))
            texture->Dispose();
        material_ = nullptr;
    }

    MaterialParams parameters_;
    Ref<Material> material_;
    // The order of declaration matters: the slots are computed from the two members above, and the
    // count below from the slots.
    std::vector<std::string> slots_;
    size_t missing_ = slots_.size() + 1;  // The last is `Run` itself.
    std::vector<TextureHandle> textures_;
    Work work_ = CreateLoadWork(ResourceKind::Material);
    Done done_;  // Empty until the operation has returned.
};

// True for a material without slots as well. A record's own name goes before the one combined from
// material and slot.
bool TexturesAreCached(const Material& material, const LodMaterialLoadParams& parameters) {
    for (const std::string& slot : SlotsOf(material, parameters)) {
        const auto record = RecordOf(parameters, slot);
        const std::string name = record && !record->Name.empty()
                                     ? record->Name
                                     : Helper::CombineMaterialTextureName(parameters.Name, slot);
        if (!LodResourceCache::HasResource({name, parameters.Lod, ResourceKind::Texture}))
            return false;
    }
    return true;
}

}  // namespace

Work LoadMaterial(const MaterialParams& parameters, const Done& done) {
    const Ref<Material> material = MaterialFor(*parameters);
    // Without a material the work is completed with no result, and done is not called.
    if (!material)
        return Completed(ResourceKind::Material);
    return std::make_shared<MaterialLoad>(parameters, material)->Run(done);
}

Work EnqueueMaterial(AsyncWorkQueue& queue, const MaterialParams& parameters, const Done& done) {
    const Ref<Material> material = MaterialFor(*parameters);
    if (!material)
        return Completed(ResourceKind::Material);
    if (TexturesAreCached(*material, *parameters))
        return LoadMaterial(parameters, done);
    return Enqueue(
        queue, ResourceKind::Material,
        [=](const Done& loaded) { return LoadMaterial(parameters, loaded); }, done);
}

}  // namespace Corvane::LoadSteps
