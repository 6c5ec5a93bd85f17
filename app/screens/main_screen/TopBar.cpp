/*
 * Lays out the top row anew in each frame, from the sizes and visibility its parts have at that
 * time. Height comes first, then the buttons from the right edge inwards, then the title. The
 * title must come last, because its room is measured from where the buttons have just been put.
 */
#include "app/screens/main_screen/TopBar.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "foundation/device/SafeZones.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::Button;

ENGINE_REGISTER(Corvane::Kelvara2::TopBar, "TopBar")
void TopBar::Describe(Engine::ClassBuilder<TopBar>& c) {
    c.Field("_title", &TopBar::Title)
        .Field("_previous", &TopBar::Previous)
        .Field("_backButton", &TopBar::BackButton)
        .Field("_infoButton", &TopBar::InfoButton)
        .Field("_orreryButton", &TopBar::OrreryButton)
        .Field("_menuButton", &TopBar::MenuButton)
        .Field("_panoramaButton", &TopBar::PanoramaButton)
        .Field("_titleButton", &TopBar::TitleButton);
}

void TopBar::OnCreate() {
    Control::OnCreate();
    // Kept before FitHeight writes DesignSize.y; otherwise the notch would be added again in each
    // frame.
    barHeight_ = DesignSize.y;
    FitHeight();
}

const char* TopBar::MissingPart() const {
    return Interface::ControlExtensions::FirstMissing({{"_title", Title.Get()},
                                                       {"_previous", Previous.Get()},
                                                       {"_backButton", BackButton.Get()},
                                                       {"_infoButton", InfoButton.Get()},
                                                       {"_orreryButton", OrreryButton.Get()},
                                                       {"_menuButton", MenuButton.Get()},
                                                       {"_panoramaButton", PanoramaButton.Get()},
                                                       {"_titleButton", TitleButton.Get()}});
}

void TopBar::FitHeight() {
    DesignSize.y = barHeight_ + SafeZones::GetInterfaceSafeZoneInsets().top / PixelScale();
}

void TopBar::SetTitle(const std::string& title) {
    Title->SetText(title);
    titleWidth_ = Title->GetTextWidth(title);
}

void TopBar::TurnMenu(bool on) {
    if (MenuButton)
        isMenuOn_ = on;
}

void TopBar::UpdateColorTag(Button& button, const std::string& tag) {
    const auto color = [](const std::string& key) { return Styles::Instance().ColorByKey(key); };
    const Engine::Node& node = *button.GetNode();
    // A direct child without a Colored is passed over together with what lies below it.
    for (int i = 0; i < node.ChildCount(); ++i)
        if (auto* colored = node.Child(i)->Get<Interface::Colored>()) {
            colored->colorTag = tag;
            Interface::UIUtils::ColorizeRecursively(node.Child(i), color);
        }
}

void TopBar::OnFrame() {
    Control::OnFrame();
    FitHeight();
    PlaceButtons();
    PlaceTitle();
}

void TopBar::PlaceButtons() {
    constexpr float Edge = 8, Slot = 38;  // points
    if (MenuButton) {
        MenuButton->alpha = isMenuOn_ ? 1 : 0;
        MenuButton->BorderMax.x = Edge;
    }
    // Distances are from the right edge. With the menu the three buttons stand at 46, 84 and 122,
    // without it at 8, 46 and 84.
    float place = isMenuOn_ ? Edge + Slot : Edge;
    for (Control* button :
         {static_cast<Control*>(OrreryButton.Get()), static_cast<Control*>(InfoButton.Get()),
          static_cast<Control*>(PanoramaButton.Get())}) {
        button->BorderMax.x = place;
        place += Slot;
    }
}

void TopBar::PlaceTitle() {
    constexpr float Gap = 12;  // points
    const Control& last = PanoramaButton->IsActiveAndEnabled()
                              ? static_cast<const Control&>(*PanoramaButton)
                              : static_cast<const Control&>(*InfoButton);
    const float width = Title->parent()->Size(true).x;
    // How far the buttons reach in from the right, up to the far side of the innermost visible
    // one.
    const float right = last.BorderMax.x + last.DesignSize.x;
    const float arrow = BackButton->DesignSize.y;
    const float previous = std::min(Previous->RealTextWidth(), Previous->DesignSize.x);
    // Where people are comes before where they were: without room for both, the arrow stands alone.
    const bool isNamed = arrow + previous + titleWidth_ + Gap + right <= width;
    Previous->alpha = isNamed ? 1 : 0;
    BackButton->DesignSize.x = isNamed ? arrow + previous : arrow;
    // A long title may stand where there is no arrow.
    const bool needsAll = titleWidth_ + Gap + right + arrow > width;
    // The arrow's place is given up only if it is hidden and the title is short of room; otherwise
    // the title would shift whenever the arrow goes.
    const float left =
        needsAll && !BackButton->GetNode()->ActiveSelf() ? 0 : BackButton->DesignSize.x;
    const float inset = std::max(left, right);
    // In the middle of the bar if it fits there, else in the middle of its room.
    const bool fits = titleWidth_ + 2 * Gap <= width - 2 * inset;
    Title->BorderMin.x = TitleButton->BorderMin.x = fits ? inset : left;
    Title->BorderMax.x = TitleButton->BorderMax.x = fits ? inset : right;
    TitleButton->DesignSize.x = std::min(titleWidth_, Title->Size(true).x);
}

}  // namespace Corvane::Kelvara2
