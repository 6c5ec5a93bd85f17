/*
 * Joins a content control and a title bar into one menu page, and passes opening, closing,
 * resetting and scrolling on to the content. Init comes first: it puts both parts below the page's
 * node and looks up the title, back button and search field in the bar. Each of these may be
 * absent, so the later methods test for them and do without. What the content is able to do is
 * found by a cast at each call.
 */
#include "ui/menu/NewMenuTab.h"

#include <cmath>

#include "engine/scene/Node.h"
#include "ui/menu/NewMenuList.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface::Menu {

using ControlExtensions::GetChildRecursively;

ENGINE_REGISTER(NewMenuTab, "Corvane.Interface.Menu.NewMenuTab")
void NewMenuTab::Describe(Engine::ClassBuilder<NewMenuTab>&) {}

void NewMenuTab::Init(Control& content, NavigationBar* bar, bool createDefaultBar) {
    // Must be set before TakeBar, which keeps the bar's height free in the content.
    content_ = &content;
    content.GetNode()->SetName("Content");
    content.GetNode()->SetParent(GetNode(), false);
    content.Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    if (!bar && createDefaultBar)
        bar = CreateBar();
    if (bar)
        TakeBar(*bar);
    UIUtils::ApplyStyles(GetNode());
}

NavigationBar* NewMenuTab::CreateBar() {
    return UIUtils::MakeStyled<NavigationBar>("Templates/Interface/TitleBar");
}

void NewMenuTab::TakeBar(NavigationBar& bar) {
    bar_ = &bar;
    bar.ForceInit();  // Its own creation hook comes later.
    bar.GetNode()->SetParent(GetNode(), false);
    text_ = GetChildRecursively<SpriteText>(bar, "Title");
    backButton_ = GetChildRecursively<Button>(bar, "BackButton");
    auto* search = GetChildRecursively<Control>(bar, "SearchBar");
    if (search)
        editText_ = GetChildRecursively<EditText>(*search, "EditField");
    content_->BorderMax.y = bar.DesignSize.y;
    // Without a safe zone in the bar, its parts stay where the template has them.
    const auto* safeZone = GetChildRecursively<Control>(bar, "SafeZone");
    for (Control* part :
         {search, static_cast<Control*>(text_.Get()), static_cast<Control*>(backButton_.Get())})
        if (part && safeZone)
            part->GetNode()->SetParent(safeZone->GetNode(), false);
}

void NewMenuTab::SetTitle(const std::string& title) {
    if (text_)
        text_->SetText(title);
}

void NewMenuTab::SetShift(float points, float width) {
    // Equal and opposite borders move the page and keep its width. The bar is a child of the page,
    // so it gets the reverse to stand still.
    BorderMin.x = points;
    BorderMax.x = -points;
    if (!bar_)
        return;
    bar_->BorderMin.x = -points;
    bar_->BorderMax.x = points;
    // Two titles at once can't be read: the old one goes first.
    const float way = width > 0 ? std::abs(points) / width : 0;
    // At a shift of 100 in a width of 400 the bar has alpha 0.5, and from 200 on it has 0. Sliding
    // pages lie one width apart, so at most one bar shows.
    bar_->alpha = std::max(0.0f, 1 - 2 * way);
}

void NewMenuTab::SetBackAction(const std::function<void()>& action) {
    if (!backButton_)
        return;
    backButton_->GetNode()->SetActive(action != nullptr);
    if (action)
        backButton_->OnButtonClick.Set([action](Button&) { action(); });
}

void NewMenuTab::SetEditTextVisibility(bool isVisible) {
    if (editText_)
        editText_->SetVisibility(isVisible);
}

void NewMenuTab::Open() {
    SetEditTextVisibility(true);
    ResetContent();
    if (!editText_)
        return;
    editText_->SetText("");
    editText_->SetReturnKey(ReturnKeyType::Search);
}

void NewMenuTab::Close() {
    SetEditTextVisibility(false);
    if (auto* list = dynamic_cast<NewMenuList*>(content_.Get()))
        list->Close();
}

// Open() goes through here too, which is how a NewMenuList gets opened.
void NewMenuTab::ResetContent() {
    if (auto* list = dynamic_cast<ListControl*>(content_.Get()))
        list->ResetContent();
    if (auto* list = dynamic_cast<NewMenuList*>(content_.Get()))
        list->Open();
}

void NewMenuTab::ScrollToRow(int row) {
    if (auto* list = dynamic_cast<ListControl*>(content_.Get()))
        list->ScrollToItem(0, row, true);
}

}  // namespace Corvane::Interface::Menu
