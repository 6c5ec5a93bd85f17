/*
 * Arranges a strip of icons as a column or a row, after the orientation of the device. Init has to
 * come first, because the other methods use the panel and the scroll view without a test.
 * SetSections decides which icons are on, Place sizes the panel, and Layout then moves it by that
 * size and places the icons again. Choose only stores a name: Color and ScrollToChosen read it, so
 * they have to be called afterwards for the choice to be seen.
 */
#include "app/screens/info/SectionMenu.h"

#include <algorithm>

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Audio.h"
#include "foundation/device/Device.h"
#include "foundation/device/SafeZones.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/SpriteBase.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Button;
using Interface::Control;
using Interface::ControlExtensions::GetChild;

namespace {

constexpr const char* Prefix = "Menu";
constexpr const char* GroundOfColumn = "BackViewLandscape";
constexpr const char* GroundOfRow = "BackViewPortrait";
// From the start of one icon to the start of the next: 52 points.
constexpr float Gap = 2, Step = 50 + Gap;

void Show(const Control& panel, const char* ground, bool isShown) {
    if (auto* control = GetChild<Control>(panel, ground))
        control->SetActive(isShown);
}

}  // namespace

void SectionMenu::Init(Control& panel, Interface::ScrollView& rows, Control* fade) {
    panel_ = &panel;
    rows_ = &rows;
    fade_ = fade;
    // Each ground gets its own shadow once, here; a ground that the panel lacks is passed over.
    for (const auto& [ground, shadow] :
         {std::pair(GroundOfColumn, "Templates/Interface/PanelShadow"),
          {GroundOfRow, "Templates/Interface/PanelShadowVertical"}})
        if (Engine::Node* node = panel.GetNode()->Find(ground))
            Interface::UIUtils::AddStyled(*node, shadow)->SetLocalPosition({0, 0, 100});
    // The handlers hold `this`, so the menu must stay at its address after Init. OnTap is read at
    // the tap and may be set later than Init, but before the first tap: calling an empty
    // std::function throws.
    for (Control* icon : Icons())
        if (auto* button = dynamic_cast<Button*>(icon))
            taps_.push_back(button->OnButtonClick.Add([this](Button& sender) {
                Audio::PlayClick();
                OnTap(sender.GetNode()->Name());
            }));
}

std::vector<Control*> SectionMenu::Icons() const {
    std::vector<Control*> icons;
    const Engine::Node& rows = *rows_->GetNode();
    // Only direct children that are controls and whose names start with "Menu" count. Whether an
    // icon is active is not asked, so SetSections can turn a hidden one on again.
    for (int i = 0; i < rows.ChildCount(); ++i)
        if (auto* icon = rows.Child(i)->Get<Control>();
            icon && rows.Child(i)->Name().starts_with(Prefix))
            icons.push_back(icon);
    return icons;
}

void SectionMenu::SetSections(const std::vector<std::string>& identifiers) {
    // The order comes from the identifiers, not from the nodes. "Figures" looks for the child
    // "MenuFigures"; an identifier without an icon is left out and takes no place.
    shown_.clear();
    for (const std::string& identifier : identifiers)
        if (auto* icon = GetChild<Control>(*rows_, Prefix + identifier))
            shown_.emplace_back(icon);
    // Goes through all icons, not just the new ones, so that those of the previous object go off.
    for (Control* icon : Icons())
        icon->SetActive(std::ranges::find(shown_, icon) != shown_.end());
    rows_->ResetContent();
    PlaceIcons();
}

void SectionMenu::ScrollToStart() {
    rows_->ScrollToItem(0, 0, false);
}

void SectionMenu::ScrollToChosen() {
    // The borders read below must fit the present orientation and displacement, so the icons are
    // placed first.
    PlaceIcons();
    for (const auto& icon : shown_)
        if (icon->GetNode()->Name() == chosen_) {
            // PlaceIcons has added the displacement to the border, and it is taken off again to
            // get the place within the content. In a column with a displacement of -30 the third
            // icon is at -30 + 104 = 74, and the target is 74 + 30 = 104.
            const float at = rows_->Dimension == 0 ? icon->BorderMin.x : icon->BorderMax.y;
            rows_->ScrollToPos(at - rows_->Displacement(), false, false);
        }
}

// --- Layout ---

void SectionMenu::Place(float height) {
    const bool isPortrait = Device::IsPortrait();
    const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
    const float scale = panel_->PixelScale();
    panel_->BorderMax.x = 0;
    if (isPortrait) {
        panel_->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
        // In landscape Layout slides the panel by this border; a row that kept the old value would
        // be shifted sideways.
        panel_->BorderMin.x = 0;
        panel_->DesignSize.y = Width;
        rows_->BorderMin.x = rows_->maxInset = 0;
    } else {
        panel_->Anchor = {anchor::MIN_SIDE, anchor::MIN_SIDE};
        // The column grows by the left inset and the icons start after it, which leaves them the
        // full Width. An inset of 88 pixels at scale 2 gives a panel of 104 points with icons from
        // 44 on.
        panel_->DesignSize = {Width + insets.left / scale, height};
        rows_->BorderMin.x = insets.left / scale;
        rows_->maxInset = insets.bottom / scale;
    }
    for (Control* icon : Icons())
        if (auto* arrow = GetChild<Control>(*icon, "arrow"))
            arrow->Anchor = isPortrait ? std::array{anchor::CENTER, anchor::MIN_SIDE}
                                       : std::array{anchor::MAX_SIDE, anchor::CENTER};
    // Comes last, since it copies the anchor and size of the panel and the left border of the
    // rows.
    PlaceFade();
}

/// Its arrows are beside a row of icons, or above and below a column.
void SectionMenu::PlaceFade() {
    if (!fade_)
        return;
    fade_->Anchor = panel_->Anchor;
    fade_->DesignSize = panel_->DesignSize;
    for (const auto& [name, isBeside] :
         {std::pair("Left", true), {"Right", true}, {"Top", false}, {"Bottom", false}})
        if (auto* arrow = GetChild<Control>(*fade_, name)) {
            arrow->SetActive(isBeside == Device::IsPortrait());
            // Above and below a column the arrows start where the icons do, past the inset.
            if (!isBeside)
                arrow->BorderMin.x = rows_->BorderMin.x;
        }
}

void SectionMenu::Layout(float reveal, float top) {
    const bool isPortrait = Device::IsPortrait();
    Show(*panel_, GroundOfColumn, !isPortrait);
    Show(*panel_, GroundOfRow, isPortrait);
    panel_->alpha = isPortrait ? reveal : 1;
    // A column out of view is switched off, while a row stays active and only becomes transparent.
    panel_->SetActive(isPortrait || reveal != 0);
    if (isPortrait)
        panel_->BorderMax.y = top;
    else
        panel_->BorderMin.x = (reveal - 1) * panel_->DesignSize.x;
    if (fade_) {
        fade_->BorderMin = panel_->BorderMin;
        fade_->BorderMax = panel_->BorderMax;
        fade_->alpha = panel_->alpha;
    }
    // Needed in each frame, because the places contain the displacement, which changes as the
    // icons scroll.
    PlaceIcons();
}

void SectionMenu::PlaceIcons() {
    const bool isPortrait = Device::IsPortrait();
    // The last icon has no gap after it: four take 4 * 52 - 2 = 206 points. Without icons the sum
    // would be -2, hence the lower limit.
    const float length = std::max(0.0f, Step * static_cast<float>(shown_.size()) - Gap);
    rows_->SetContentSize(length);
    rows_->Dimension = isPortrait ? 0 : 1;
    // A row of 206 points on a screen of 750 pixels at scale 2, which is 375 points, starts 84.5
    // points further in. A row longer than the screen gets no such offset.
    float place = rows_->Displacement();
    if (isPortrait)  // In the middle, when there is room.
        place += std::max(
            (static_cast<float>(Engine::Screen::Width()) / panel_->PixelScale() - length) / 2,
            0.0f);
    place = panel_->WholePixel(place);
    for (const auto& icon : shown_) {
        if (isPortrait) {
            icon->Anchor = {anchor::MIN_SIDE, anchor::CENTER};
            icon->BorderMin.x = place;
            icon->BorderMax.y = 0;
        } else {
            icon->Anchor = {anchor::CENTER, anchor::MAX_SIDE};
            icon->BorderMax.y = place;
            icon->BorderMin.x = 0;
        }
        // The test spares a walk through all the nodes of an icon in every frame.
        if (icon->GetNode()->Layer() != rows_->ItemLayer())
            Utils::SetLayerRecursively(icon->GetNode(), rows_->ItemLayer());
        place += Step;
    }
}

void SectionMenu::Color(bool isSliderOpen) {
    const bool isPortrait = Device::IsPortrait();
    // In both orientations the arrow makes a half turn when the slider opens or closes.
    const float angle = isPortrait ? (isSliderOpen ? 90 : 270) : (isSliderOpen ? 180 : 0);
    for (Control* icon : Icons()) {
        const bool isChosen = icon->GetNode()->Name() == chosen_;
        for (int i = 0; i < icon->GetNode()->ChildCount(); ++i) {
            Engine::Node* part = icon->GetNode()->Child(i);
            auto* sprite = part->Get<Interface::SpriteBase>();
            if (!sprite)
                continue;
            sprite->colorTag =
                isChosen ? "infoSelectedSectionTextColor" : "infoUnselectedSectionTextColor";
            sprite->color = Styles::Instance().ColorByKey(sprite->colorTag);
            if (part->Name() != "arrow")
                continue;
            // The other arrows stay active but transparent, and keep their old rotation until
            // their icon is chosen.
            sprite->alpha = isChosen ? 1 : 0;
            if (isChosen)
                part->SetLocalRotation(Engine::Quaternion::Euler(0, 0, angle));
        }
    }
}

}  // namespace Corvane::Kelvara2
