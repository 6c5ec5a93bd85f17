/*
 * Keeps a tree of tiles in which each tile shows, for every kind of picture, its own texture or
 * one borrowed from above. Init joins a tile to its parent, borrows what the parent shows and asks
 * the face for the tile's own pictures. When one arrives, SetLoadedTextureIfNeeded installs it and
 * hands it down the tree. Tiles that show the same picture share one counted record, and CleanData
 * gives these references back.
 */
#include "sky/render/hires/ObjTile.h"

#include <fmt/format.h>

#include <utility>

#include "sky/render/hires/Obj.h"
#include "sky/render/hires/ObjUtils.h"

namespace Corvane::Sky::HiRes {

using Engine::Ref;
using Engine::Texture2D;

void ObjTile::Init(int x, int y, int level, Obj& face, ObjTile* parent) {
    ownTexturesCounter = 0;
    texList.assign(face.texTypeList.size(), nullptr);
    this->x = x;
    this->y = y;
    this->level = level;
    tileIndex = ObjUtils::XYToIndex(x, y);
    parentObj = &face;
    parentTile = parent;
    if (parent)
        parent->childTileList[SlotOf(x, y)] = this;
    Activate();
    for (int i = 0; i < int(texList.size()); ++i) {
        if (parent)
            UpdateTextureFromParentTile(i);
        face.RequestTexture(*this, i);
    }
}

void ObjTile::Activate() {
    active = true;
    // The walk ends at the first ancestor that is already active and relies on those above it
    // being active, too.
    for (ObjTile* above = parentTile; above && !above->active; above = above->parentTile)
        above->active = true;
}

void ObjTile::CleanData() {
    for (size_t i = 0; i < texList.size(); ++i) {
        if (texList[i])
            texList[i]->RemoveReference();
        mat->SetTexture(parentObj->texTypeList[i], nullptr);
    }
    if (parentTile)
        parentTile->childTileList[SlotOf(x, y)] = nullptr;
    // The slot is emptied before the call, so this tile no longer refers to the child while it is
    // being removed.
    for (ObjTile*& child : childTileList) {
        if (ObjTile* removed = std::exchange(child, nullptr))
            parentObj->RemoveTileImmediately(*removed);
    }
    texList.clear();
    parentTile = nullptr;
    // This comes last because SlotOf above still needs the old x and y. From here on
    // GetTexturePath returns an empty path, so a picture that arrives late for the old address is
    // refused.
    x = y = level = -1;
}

std::string ObjTile::GetTexturePath(int texType) const {
    if (!parentObj || level < 0)
        return {};
    return fmt::format("{}/{}/{}_{}_{}.jpeg", parentObj->FolderOfTiles(),
                       parentObj->texTypeList[texType], level, x, y);
}

// On false the texture still belongs to the caller, who has to free it.
bool ObjTile::SetLoadedTextureIfNeeded(const std::string& path, int texType,
                                       const Ref<Texture2D>& texture,
                                       const FreeTexture& freeDelegate) {
    if (!texture || GetTexturePath(texType) != path)
        return false;
    SetOwnTexture(texture, texType, freeDelegate);
    return true;
}

void ObjTile::SetOwnTexture(const Ref<Texture2D>& texture, int index,
                            const FreeTexture& freeDelegate) {
    texture->SetWrap(Engine::WrapMode::Clamp);
    texture->SetAnisotropy(1);
    if (texList[index])
        texList[index]->RemoveReference();
    texList[index] =
        std::make_shared<TextureWithCounter>(TextureWithCounter{texture, 1, level, freeDelegate});

    const std::string& name = parentObj->texTypeList[index];
    // Stretches the tile's part of the face over the whole picture: at level 2 with x = 3 the
    // scale is 4 and the offset -3, so 0.75 to 1 becomes 0 to 1.
    const float tiles = float(1 << level);
    mat->SetTexture(name, texture);
    mat->SetTextureScale(name, {tiles, tiles});
    mat->SetTextureOffset(name, {float(-x), float(-y)});
    ++ownTexturesCounter;
    UpdateChildrenTextures(index);
}

void ObjTile::UpdateTextureFromParentTile(int index) {
    const auto& above = parentTile->texList[index];
    auto& shown = texList[index];
    // A finer one is never replaced by a coarser one.
    if (shown && above && above->level < shown->level)
        return;
    // If the tile already shows the parent's record, the count goes down and up again; the
    // parent's own reference keeps it above zero meanwhile.
    if (shown)
        shown->RemoveReference();
    shown = above;
    if (!shown)
        return;
    ++shown->counter;
    const std::string& name = parentObj->texTypeList[index];
    mat->SetTexture(name, shown->tex);
    // Scale and offset belong to the tile that loaded the picture: a level 3 tile showing a level
    // 1 picture needs a scale of 2, not 8.
    mat->SetTextureScale(name, parentTile->mat->GetTextureScale(name));
    mat->SetTextureOffset(name, parentTile->mat->GetTextureOffset(name));
    UpdateChildrenTextures(index);
}

void ObjTile::UpdateChildrenTextures(int index) {
    for (ObjTile* child : childTileList) {
        if (child)
            child->UpdateTextureFromParentTile(index);
    }
}

}  // namespace Corvane::Sky::HiRes
