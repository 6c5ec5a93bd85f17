/*
 * Chooses for a small body whether mesh and maps are its own or the default ones, and whether they
 * are read from the packaged or the installed content. The two choices are independent: a body may
 * have its own maps on the default globe. While the high-quality projection is on, it also writes
 * a matrix of its own into the material.
 */
#include "sky/render/surfaces/SmallSurface.h"

#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/PathManager.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/model/database/ObjectsDB.h"

ENGINE_REGISTER(Corvane::Sky::SmallSurface, "Corvane.Sky.SmallSurface")

namespace Corvane::Sky {

using MathLib::Vector3D;
using Source = ResourceSourceType;

namespace {

// The file or bundle kind is kept, only the place changes; other sources pass through. Installed
// is the reverse.
Source Packaged(Source source) {
    return source == Source::LocalFile          ? Source::StreamingAssetsFile
           : source == Source::LocalAssetBundle ? Source::StreamingAssetsAssetBundle
                                                : source;
}

Source Installed(Source source) {
    return source == Source::StreamingAssetsFile          ? Source::LocalFile
           : source == Source::StreamingAssetsAssetBundle ? Source::LocalAssetBundle
                                                          : source;
}

}  // namespace

void SmallSurface::Describe(Engine::ClassBuilder<SmallSurface>&) {}

void SmallSurface::ConfigureLoader() {
    // Sets the loader's callbacks and synchronisation, which stay; the paths it writes are
    // replaced below.
    SolidSurface::ConfigureLoader();
    SolarObject& object = *solarObject();
    const auto record = ObjectsDB::GetElliptical(object.id);
    const bool custom = object.ObjectModelType == ModelType::Custom;
    // A body without a record counts as one without maps.
    const bool hasTexture = record && record->hasTexture;
    ChooseSources(custom, hasTexture);

    const auto& prefix = PathManager::Current().SmallSurfacePathPrefix;
    const std::string folder = prefix ? prefix() : "";
    // Prefix "P", type "Comet" and tag "Halley" give "P/Comet/Halley"; without a prefix there is
    // no leading slash.
    const std::string own = (folder.empty() ? "" : folder + "/") +
                            object.TypeIdentifier().value_or("") + "/" + object.tag();
    lodLoader()->meshPath = custom ? own : "Planets/Default";
    lodLoader()->texturesPath = hasTexture ? own : "Planets/Default";
}

void SmallSurface::ChooseSources(bool custom, bool hasTexture) {
    LodResourceLoaderObject& resources = *lodLoader();
    const bool packaged = PathManager::UseStreamingAssets();
    // The default globe is taken from the package even when installed content is in use.
    resources.meshType =
        packaged || !custom ? Source::StreamingAssetsAssetBundle : Source::LocalAssetBundle;
    resources.texturesType = packaged || !hasTexture ? Packaged(resources.texturesType)
                                                     : Installed(resources.texturesType);
}

void SmallSurface::UpdateTransformation() {
    if (!SkyCoreBase::ProjectionHighQuality())
        return;
    IBodyProvider& body = *baseBody->bodyObject;
    const auto [x, y, z] = GetNode()->PrecisePosition();
    const Vector3D viewer = SkyCoreBase::Viewer()->Position();
    const Vector3D d = body.Position() - Vector3D(x, y, z);
    const double radius = body.SurfaceRadius();
    // The viewer is shifted as far as the node is from the body's true place, so their distance
    // stays right: body at 1000, node at 990 and viewer at 1003 give 993, still 3 away. The depth
    // begins at the near side of the body and spans its diameter: distance 5 and radius 1 give 4
    // and 2.
    SkyCoreBase::UpdateMatrix(mvp1, viewer - d, GetNode()->LocalToWorld(),
                              Vector3D::Distance(body.Position(), viewer) - radius, 2 * radius);
    if (auto* material = OwnMaterial())
        material->SetMatrix("mvp1", mvp1);
}

}  // namespace Corvane::Sky
