/*
 * Shows the pages of a menu file as tabs and slides between them. OpenItem builds a page on first
 * use, keeps it in tabs_ under its name and makes it the right tab, beside the page that leaves;
 * OnBackButton takes the top page off the stack and slides the other way. OnFrame moves both tabs
 * until the finish handler, EndOpening or EndReturn, hides the page that left and clears the pair.
 * Since both directions share these two tabs, neither starts during a slide. Init has to come
 * before OnStart, or no page is opened.
 */
#include "ui/menu/NewMenuView.h"

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "ui/menu/IMenuController.h"
#include "ui/menu/MenuUtils.h"
#include "ui/menu/NewMenuList.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface::Menu {

ENGINE_REGISTER(NewMenuView, "Corvane.Interface.Menu.NewMenuView")
void NewMenuView::Describe(Engine::ClassBuilder<NewMenuView>& c) {
    c.Field("safeZoneControl", &NewMenuView::safeZoneControl)
        .Field("listClippingPanel", &NewMenuView::listClippingPanel);
}

namespace {

constexpr const char* RootPage = "MENU";

}  // namespace

// --- Set-up ---

void NewMenuView::Init(IMenuController& controller, IMenuBuilder& builder,
                       const std::string& path) {
    // Kept as bare pointers, so both must outlive the view.
    controller_ = &controller;
    builder_ = &builder;
    description_.emplace(path);
}

void NewMenuView::OnCreate() {
    Panel::OnCreate();
    PlaceShadow();
}

/// Along the edge towards the sky.
void NewMenuView::PlaceShadow() {
    constexpr float Reach = -12;  // points outside the panel
    auto* shadow = ControlExtensions::GetChild<Control>(*this, "PanelShadow", true);
    if (!shadow)
        return;
    // A panel at the right side has its shadow along its left edge, reaching 12 points out, with
    // the picture mirrored to suit.
    const bool isRight = Anchor[0] == anchor::MAX_SIDE;
    shadow->Anchor[0] = isRight ? anchor::MIN_SIDE : anchor::MAX_SIDE;
    shadow->BorderMin.x = isRight ? Reach : 0;
    shadow->BorderMax.x = isRight ? 0 : Reach;
    shadow->GetNode()->SetLocalScale({isRight ? -1.0f : 1.0f, 1, 1});
}

void NewMenuView::OnStart() {
    Panel::OnStart();
    // Opened without a slide, because a page joins the stack only when its slide ends, and OnFrame
    // closes an open panel whose stack is empty.
    if (controller_)
        OpenItem(RootPage, std::nullopt, true, controller_->UseDefaultRootTitleBar());
}

// --- Pages ---

const Json& NewMenuView::SectionsOf(const std::string& itemName) const {
    const Json* pages = description_ ? description_->DJson() : nullptr;
    // The default iterator is a mere filler for a missing document. The test of pages below must
    // stay first, so that the filler is not compared.
    const auto page = pages ? pages->find(itemName) : Json::const_iterator();
    if (!pages || page == pages->end())
        throw Engine::ArgumentError("the menu has no page " + itemName);
    return *page;
}

void NewMenuView::BuildPage(const std::string& itemName, NavigationBar* titleBar,
                            bool createDefaultBar) {
    // Looked up before a node is made, so an unknown name leaves nothing behind.
    const Json& sections = SectionsOf(itemName);
    Engine::Node* node = Engine::Node::Create(itemName, GetNode());
    node->SetLayer(GetNode()->Layer());
    try {
        auto* list = node->Add<NewMenuList>();
        list->Init(itemName, sections, *controller_, *builder_);
        list->SetMouseControl(true);
        AddChild(itemName, *list, titleBar, createDefaultBar);
    } catch (...) {
        // The node is in the scene already, so a page that failed halfway is removed before the
        // error goes on to the caller.
        Engine::DestroyNow(node);
        throw;
    }
}

void NewMenuView::AddChild(const std::string& name, Control& content, NavigationBar* titleBar,
                           bool createDefaultBar) {
    Control& parent = safeZoneControl ? *safeZoneControl : *this;
    Engine::Node* node = Engine::Node::Create(name, parent.GetNode());
    node->SetLayer(GetNode()->Layer());
    auto* tab = node->Add<NewMenuTab>();
    tab->Init(content, titleBar, createDefaultBar);
    node->SetActive(false);
    tab->DesignSize.x = DesignSize.x;
    tab->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    tabs_[name] = tab;
    tab->SetBackAction([this] { OnBackButton(); });
    if (auto* list = dynamic_cast<ListControl*>(&content))
        list->clippingPanel = listClippingPanel ? listClippingPanel.Get()
                                                : ControlExtensions::GetChild<ClippingPanel>(
                                                      *this, "ListClippingPanel");
}

void NewMenuView::OpenItem(const std::string& itemName, const std::optional<std::string>& title,
                           bool immediately, bool createDefaultBar, NavigationBar* titleBar,
                           bool isTitleUpper) {
    if (IsListAnimating())
        return;  // A second tap, meant for the page that is leaving
    // Comes before any change to the stack or the sliding tabs, so an error here leaves them
    // alone. The bar arguments count only now: a page that was built earlier keeps the bar it has.
    if (!tabs_.contains(itemName))
        BuildPage(itemName, titleBar, createDefaultBar);
    const Engine::Ref<NewMenuTab>& tab = tabs_.at(itemName);
    if (tab == CurrentTab())
        return;
    // The old page stays on the stack. One from further down can be opened again and is then in it
    // twice: from MENU, A, MENU the way back leads to A, then to MENU.
    leftTab_ = CurrentTab();
    if (leftTab_)
        leftTab_->Close();
    rightTab_ = tab;
    const std::string shown = MenuUtils::Text(title.value_or(itemName));
    tab->SetTitle(isTitleUpper ? Localization::RegionCultureInfo().ToUpper(shown) : shown);
    tab->SetShift(Width(), Width());
    tab->Control::SetActive(true);
    tab->Open();
    if (immediately)
        return EndOpening();
    shiftAnimation_.OnFinish = [this] { EndOpening(); };
    StartSlide(0, -1);
}

void NewMenuView::EndOpening() {
    if (leftTab_)
        leftTab_->Control::SetActive(false);
    leftTab_ = nullptr;
    // Up to this point CurrentTab() is still the page that leaves.
    stack_.push_back(rightTab_);
    rightTab_->SetShift(0, Width());
    rightTab_ = nullptr;
}

void NewMenuView::OnBackButton() {
    if (IsListAnimating())
        return;
    Audio::PlayClick();
    if (stack_.size() < 2)
        return Close();
    // Taken off before the slide, so CurrentTab() is the returning page at once. The size test
    // above makes sure that one is left.
    rightTab_ = stack_.back();
    stack_.pop_back();
    rightTab_->Close();
    leftTab_ = stack_.back();
    leftTab_->SetShift(-Width(), Width());
    leftTab_->Control::SetActive(true);
    leftTab_->Open();
    shiftAnimation_.OnFinish = [this] { EndReturn(); };
    StartSlide(-1, 0);
}

void NewMenuView::EndReturn() {
    leftTab_->SetShift(0, Width());
    rightTab_->Control::SetActive(false);
    leftTab_ = rightTab_ = nullptr;
}

void NewMenuView::StartSlide(float from, float to) {
    // The target goes first in this call, the reverse of the order used here.
    shiftAnimation_.StartAnimation(to, from, animationCurve, openingTime_);
}

void NewMenuView::SetShift(float value) {
    // The tabs lie side by side: at -0.25 and a width of 400 the left one is at -100, the right
    // one at 300.
    if (leftTab_)
        leftTab_->SetShift(Width() * value, Width());
    if (rightTab_)
        rightTab_->SetShift(Width() * (value + 1), Width());
}

void NewMenuView::ScrollToRow(int row) {
    if (NewMenuTab* tab = CurrentTab())
        tab->ScrollToRow(row);
}

void NewMenuView::ResetContent() {
    if (NewMenuTab* tab = CurrentTab())
        tab->ResetContent();
}

// --- The panel ---

void NewMenuView::OnFrame() {
    Panel::OnFrame();
    if (IsListAnimating())
        SetShift(shiftAnimation_.Update(Engine::Time::Delta()));
    // Its file is damaged, which the log tells.
    if (IsOpened() && stack_.empty())
        Close();
}

void NewMenuView::WillOpen() {
    Panel::WillOpen();
    // Closing leaves the stack as it is, so the menu comes back at the page where it was left.
    if (NewMenuTab* tab = CurrentTab())
        tab->Open();
}

void NewMenuView::DidClose() {
    if (NewMenuTab* tab = CurrentTab())
        tab->Close();
    Panel::DidClose();
}

}  // namespace Corvane::Interface::Menu
