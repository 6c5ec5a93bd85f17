#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/render/Material.h"
#include "sky/render/hires/TextureWithCounter.h"

namespace Corvane::Sky::HiRes {

class Obj;

/// A square of a face with a material of its own. Its pictures are those of its nearest ancestor
/// until the own ones have come.
class ObjTile {
public:
    using FreeTexture = std::function<void(const Engine::Ref<Engine::Texture2D>&)>;

    // The address; -1 while the tile waits in its pool.
    int x = -1, y = -1;
    int tileIndex = 0;  // of (x, y) along the Morton curve
    int level = -1;
    bool active = false;  // wanted in the present pass
    Engine::Ref<Engine::Material> mat;
    ObjTile* parentTile = nullptr;
    std::array<ObjTile*, 4> childTileList{};  // by `SlotOf`
    Obj* parentObj = nullptr;
    std::vector<std::shared_ptr<TextureWithCounter>> texList;  // one for each kind of picture
    int ownTexturesCounter = 0;

    static int SlotOf(int x, int y) { return 2 * (x % 2) + y % 2; }

    /// Takes its place in the tree, shows what its parent shows and asks for its own pictures.
    void Init(int x, int y, int level, Obj& face, ObjTile* parent);
    /// Gives its pictures back and removes its descendants.
    void CleanData();
    /// Itself and its ancestors.
    void Activate();

    std::string GetTexturePath(int texType) const;
    /// False when the tile has another address by now.
    bool SetLoadedTextureIfNeeded(const std::string& path, int texType,
                                  const Engine::Ref<Engine::Texture2D>& texture,
                                  const FreeTexture& freeDelegate);

private:
    void SetOwnTexture(const Engine::Ref<Engine::Texture2D>& texture, int index,
                       const FreeTexture& freeDelegate);
    void UpdateTextureFromParentTile(int index);
    void UpdateChildrenTextures(int index);
};

}  // namespace Corvane::Sky::HiRes
