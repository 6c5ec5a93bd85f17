#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "foundation/motion/Animator.h"
#include "resources/packs/StoreEntry.h"
#include "ui/toolkit/widgets/TextButton.h"

namespace Corvane::Kelvara2 {

/// Shows what a person can do with a content pack now. The old caption fades out, the width glides
/// to the new one, then that fades in; meanwhile clicks are dropped.
class StoreActionButton : public Interface::TextButton {
    ENGINE_CLASS(StoreActionButton)
public:
    using ButtonState = StoreActionButtonState;

    /// With the name of the button's node.
    Engine::Event<std::string> Clicked;
    /// The pack was here before: it offers an update.
    bool prevInstalled = false;

    ButtonState State() const { return state_; }
    /// At once also where nobody sees it.
    void SetState(ButtonState state, bool immediately);
    /// 0 to 1. Changes the captions while files are loaded.
    void SetProgress(float progress);
    /// It is shown at once when the button is in that state.
    void SetText(ButtonState state, const std::string& text);
    std::string GetText(ButtonState state) const;
    /// The width that a state's caption needs.
    float GetDesiredWidth(ButtonState state) const;
    bool IsAnimating() const { return animator_ != nullptr; }

    void OnCreate() override;
    void OnFrame() override;

private:
    void OnClick();
    void Animate(ButtonState toState);
    void ShowCaption();

    ButtonState state_ = ButtonState::Undefined;
    std::shared_ptr<Animator> animator_;
    std::map<ButtonState, std::string> texts_;
};

}  // namespace Corvane::Kelvara2
