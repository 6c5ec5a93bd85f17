/*
 * Names a star's two detail textures for a level of detail and slides them against each other. The
 * slots DetailL and DetailR belong to the material's _DetailLTex and _DetailRTex.
 */
#include "sky/render/surfaces/DetailMaps.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/runtime/Time.h"
#include "resources/loader/LodResourceLoaderHelper.h"
#include "resources/loader/ResourceKind.h"

namespace Corvane::Sky {

LodResourceLoaderObject::TextureParams StarDetailMaps(int lod) {
    constexpr int LargestLevel = 2;
    LodResourceLoaderObject::TextureParams maps;
    for (const char* slot : {"DetailL", "DetailR"}) {
        auto map = std::make_shared<LodMaterialTextureLoadParams>();
        // Levels above 2 share the last file: level 0 gives StarDetailL00, level 5 gives
        // StarDetailL02.
        map->CustomFullName = LodResourceLoaderHelper::GetAssetBundleStreamingAssetsPath(
            fmt::format("Stars/Detail/Star{}{:02}", slot, std::min(LargestLevel, lod)),
            ResourceKind::Texture);
        maps[slot] = std::move(map);
    }
    return maps;
}

void DriftDetailMaps(Engine::Material& material, float speed) {
    const double turns = Engine::Time::SinceSceneLoad() / 20 * speed;
    // Keeps only the part of a turn: at speed 0.5, 50 seconds make 1.25 turns, so the offsets are
    // 0.25 and -0.25.
    const float offset = static_cast<float>(std::remainder(turns, 1));
    material.SetTextureOffset("_DetailLTex", {offset, 0});
    material.SetTextureOffset("_DetailRTex", {-offset, 0});
}

}  // namespace Corvane::Sky
