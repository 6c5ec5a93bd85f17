/*
 * Lists the demo's pages and opens the panel for the one that is clicked. One table gives both the
 * rows and the panels that OnCreate registers, so names match when a row opens its page. While a
 * panel with a full horizontal anchor comes or goes, the start page fades against it; once open,
 * it switches the page off, and a closing panel switches it on again before it goes.
 */
#include "ui/demo/DemoMenu.h"

#include <algorithm>
#include <iterator>

#include "engine/scene/Node.h"
#include "foundation/device/ApplicationExtensions.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface {

namespace {

struct Page {
    const char* name;
    const char* content;
};

constexpr Page Pages[] = {
    {"Buttons", "Buttons, switches, tabs, sliders"},
    {"Texts", "Fitting, wrapping, links, fields, languages"},
    {"List", "Thousands of rows, and a list on its side"},
    {"Pictures", "Cropped, masked, turning, from a gallery"},
    {"Slides", "Slides, scroll views, a curved picker"},
    {"Layout", "Anchors, portions, scaled and safe areas"},
    {"Panels", "Panels from all sides, and alerts"},
};

}  // namespace

ENGINE_REGISTER(Corvane::Interface::DemoMenu, "Corvane.Interface.DemoMenu")
void DemoMenu::Describe(Engine::ClassBuilder<DemoMenu>& c) {
    c.Field("panels", &DemoMenu::panels_)
        .Field("alerts", &DemoMenu::alerts_)
        .Field("page", &DemoMenu::page_);
}

void DemoMenu::OnCreate() {
    ListControl::OnCreate();
    for (const Page& page : Pages)
        panels_->RegisterPanel(page.name, std::string("Demo/") + page.name);
    const auto handle = [this](Engine::Subscription subscription) {
        // Kept in a member, so that they last longer than OnCreate.
        subscriptions_.push_back(std::move(subscription));
    };
    handle(HardwareInputManager::BackPressed().Add([this] { GoBack(); }));
    // Lists share a layer: below an open page, this one would show the rows of that one, too.
    handle(panels_->OnPanelDidOpen.Add([this](Panel* panel) {
        if (Covers(*panel))
            page_->SetActive(false);
    }));
    handle(panels_->OnPanelWillClose.Add([this](Panel*) { page_->SetActive(true); }));
}

/// An open alert or the panel that came last takes the key; on the start page it ends the program.
void DemoMenu::GoBack() {
    if (alerts_->OnBackButtonPressed())
        return;
    const std::vector<Panel*> panels = panels_->Panels();
    // Searched from the end, for the panel that came last. If none is open but something still
    // moves, the key does nothing, so the program can't end in the middle of an animation.
    const auto last = std::find_if(panels.rbegin(), panels.rend(),
                                   [](const Panel* panel) { return panel->IsOpened(); });
    if (last != panels.rend())
        (*last)->OnBackButtonPressed();
    else if (!panels_->IsAnyAnimating() && !alerts_->IsAnyAnimating())
        ApplicationExtensions::Quit();
}

bool DemoMenu::Covers(const Panel& panel) {
    return panel.PanelAnchorX() == PanelAnchorType::Full;
}

int DemoMenu::ItemCount(int) {
    return std::size(Pages);
}

Control* DemoMenu::CreateItem(int, int index) {
    auto* row = UIUtils::MakeStyled<ListItem>("Templates/Interface/ListItem");
    row->GetNode()->SetName(Pages[index].name);
    row->SetText(Pages[index].name);
    row->SetComment(Pages[index].content);
    // The index is enough, as Pages is constant and lasts as long as the program.
    row->OnButtonClick.Set([panels = panels_, index](Button&) { panels->Open(Pages[index].name); });
    return row;
}

float DemoMenu::GetItemSpace(int, int) {
    return ListItem::HEIGHT;
}

void DemoMenu::OnFrame() {
    ListControl::OnFrame();
    // The most opaque panel counts: with two at 0.3 and 0.8 the page gets 0.2, and with none it is
    // back at 1. Panels that don't cover the page leave it as it is.
    float covered = 0;
    for (const Panel* panel : panels_->Panels()) {
        if (!panel->IsClosed() && Covers(*panel))
            covered = std::max(covered, panel->alpha);
    }
    page_->alpha = 1 - covered;
}

}  // namespace Corvane::Interface
