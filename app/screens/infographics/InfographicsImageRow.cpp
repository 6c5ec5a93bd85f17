/*
 * Runs a row of two picture cells, left and right. In each cell the content, a wheel and an error
 * share one place, and the methods here replace the wheel by one of the other two. SetSpriteImage
 * fits a texture into its cell by cropping the sides, and UnloadAssets destroys the textures that
 * the two sprites got for themselves. Parts may be missing, so they are tested before use.
 */
#include "app/screens/infographics/InfographicsImageRow.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::InfographicsImageRow, "Corvane.Kelvara2.InfographicsImageRow")
void InfographicsImageRow::Describe(Engine::ClassBuilder<InfographicsImageRow>& c) {
    c.Field("leftKey", &InfographicsImageRow::leftKey_)
        .Field("leftValue", &InfographicsImageRow::leftValue_)
        .Field("leftImage", &InfographicsImageRow::leftImage_)
        .Field("leftWheel", &InfographicsImageRow::leftWheel_)
        .Field("leftContentContainer", &InfographicsImageRow::leftContentContainer_)
        .Field("leftError", &InfographicsImageRow::leftError_)
        .Field("rightKey", &InfographicsImageRow::rightKey_)
        .Field("rightValue", &InfographicsImageRow::rightValue_)
        .Field("rightImage", &InfographicsImageRow::rightImage_)
        .Field("rightWheel", &InfographicsImageRow::rightWheel_)
        .Field("rightContentContainer", &InfographicsImageRow::rightContentContainer_)
        .Field("rightError", &InfographicsImageRow::rightError_);
}

namespace {

/// Of the three that share a cell only one is in view.
void ShowOnly(const Interface::Control* shown, const Interface::Control* content,
              const Interface::Control* wheel, const Interface::Control* error) {
    if (!content)
        return;  // There is no such cell.
    // If the part to show is itself missing, the others still go off and the cell stays empty.
    for (const Interface::Control* part : {content, wheel, error})
        if (part)
            part->GetNode()->SetActive(part == shown);
}

}  // namespace

bool InfographicsImageRow::SetSpriteImage(Sprite* sprite,
                                          const Engine::Ref<Engine::Texture>& texture) {
    // On false the sprite is unchanged.
    if (!sprite || !texture)
        return false;
    sprite->SetTexture(texture);
    const auto width = static_cast<float>(texture->Width());
    const auto height = static_cast<float>(texture->Height());
    // The room that the cell has: an earlier picture may have made the sprite narrower.
    sprite->keepProportions = false;
    const Engine::Vector2 room =
        sprite->parent() ? sprite->expected_size(*sprite->parent(), true) : sprite->Size(true);
    // The full height always shows, and only the width is cut. A texture of 800 by 400 in a room
    // of 150 by 100 could be 200 wide, so 150 is visible; that is 600 texels, taken from 100 on.
    // In a room 300 wide all 800 show, on a sprite of 200. The heights of room and texture are
    // divisors and must be above zero.
    const float visible = std::min(room.x, width / height * room.y);
    const float used = visible / room.y * height;
    sprite->uv_size = {width, height};
    sprite->uv_left = std::trunc((width - used) / 2);
    sprite->uv_top = 0;
    sprite->uv_width = std::trunc(used);
    sprite->uv_height = height;
    sprite->DesignSize = {std::trunc(visible), std::trunc(room.y)};
    sprite->InitialSize = sprite->DesignSize;
    // Set only when the picture is narrower than its room; one that was cropped fills the room.
    sprite->keepProportions = visible < room.x;
    return true;
}

void InfographicsImageRow::SetLeftContentVisible() {
    ShowOnly(leftContentContainer_.Get(), leftContentContainer_.Get(), leftWheel_.Get(),
             leftError_.Get());
}

void InfographicsImageRow::SetLeftErrorVisible() {
    ShowOnly(leftError_.Get(), leftContentContainer_.Get(), leftWheel_.Get(), leftError_.Get());
}

void InfographicsImageRow::SetRightContentVisible() {
    ShowOnly(rightContentContainer_.Get(), rightContentContainer_.Get(), rightWheel_.Get(),
             rightError_.Get());
}

void InfographicsImageRow::SetRightErrorVisible() {
    ShowOnly(rightError_.Get(), rightContentContainer_.Get(), rightWheel_.Get(), rightError_.Get());
}

void InfographicsImageRow::UnloadAssets() {
    // Only the textures go; which part of a cell is in view stays as it was.
    UnloadTexture(leftImage_);
    UnloadTexture(rightImage_);
}

void InfographicsImageRow::UnloadTexture(const Engine::Ref<Sprite>& sprite) {
    const auto material = sprite ? sprite->ActualMaterial() : nullptr;
    const auto texture = material ? material->MainTexture() : nullptr;
    // The texture must be on the material and also be the sprite's own. After an unload neither
    // holds, so a second call does nothing.
    if (!texture || texture != sprite->optionalTexture)
        return;  // The placeholder belongs to all.
    // Both references are cleared before the texture is destroyed, so that the sprite does not
    // draw with it afterwards; the local one keeps it at hand for Destroy.
    material->SetMainTexture(nullptr);
    sprite->optionalTexture = nullptr;
    Engine::Destroy(texture.Get());
}

}  // namespace Corvane::Kelvara2
