#pragma once

#include <functional>
#include <string>

#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"
#include "ui/toolkit/widgets/EditText.h"

namespace Corvane::Interface::Menu {

/// One page of the menu: a title bar with a back button, and what it is about below.
class NewMenuTab : public Control {
    ENGINE_CLASS(NewMenuTab)

public:
    /// Takes over content and bar. Without a bar it makes the usual one, if it shall.
    void Init(Control& content, NavigationBar* bar, bool createDefaultBar);

    void SetTitle(const std::string& title);
    /// Points to the right of its place in the panel, which is as wide as `width`. Only the content
    /// moves: the bar lies above everything, so it stays where it is and fades.
    void SetShift(float points, float width);
    /// None: there is no way back.
    void SetBackAction(const std::function<void()>& action);

    void Open();
    void Close();
    void ResetContent();
    void ScrollToRow(int row);

private:
    static NavigationBar* CreateBar();
    void TakeBar(NavigationBar& bar);
    void SetEditTextVisibility(bool isVisible);

    Engine::Ref<Control> content_;
    Engine::Ref<NavigationBar> bar_;
    Engine::Ref<SpriteText> text_;
    Engine::Ref<EditText> editText_;
    Engine::Ref<Button> backButton_;
};

}  // namespace Corvane::Interface::Menu
