#pragma once

#include "app/screens/infographics/InfographicsRow.h"
#include "engine/render/Texture.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Kelvara2 {

/// Two figures with their pictures, or one alone where the template has no right cell. A cell shows
/// a wheel until its picture is there or known to be missing.
class InfographicsImageRow : public InfographicsRow {
    ENGINE_CLASS(InfographicsImageRow)

public:
    using Sprite = Interface::Sprite;

    SpriteText* LeftKey() const { return leftKey_.Get(); }
    SpriteText* LeftValue() const { return leftValue_.Get(); }
    Sprite* LeftImage() const { return leftImage_.Get(); }
    SpriteText* RightKey() const { return rightKey_.Get(); }
    SpriteText* RightValue() const { return rightValue_.Get(); }
    Sprite* RightImage() const { return rightImage_.Get(); }

    /// Fills the sprite's height with a picture; of a wide one the middle is shown, a narrow one
    /// makes the sprite narrower. False when one of them is missing.
    static bool SetSpriteImage(Sprite* sprite, const Engine::Ref<Engine::Texture>& texture);

    void SetLeftContentVisible();
    void SetLeftErrorVisible();
    void SetRightContentVisible();
    void SetRightErrorVisible();

    void UnloadAssets() override;

private:
    static void UnloadTexture(const Engine::Ref<Sprite>& sprite);

    Engine::Ref<SpriteText> leftKey_, leftValue_;
    Engine::Ref<Sprite> leftImage_;
    Engine::Ref<Control> leftWheel_, leftContentContainer_;
    Engine::Ref<SpriteText> leftError_;
    Engine::Ref<SpriteText> rightKey_, rightValue_;
    Engine::Ref<Sprite> rightImage_;
    Engine::Ref<Control> rightWheel_, rightContentContainer_;
    Engine::Ref<SpriteText> rightError_;
};

}  // namespace Corvane::Kelvara2
