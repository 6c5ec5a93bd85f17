#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/screens/widgets/ScrollView.h"
#include "engine/core/Event.h"

namespace Corvane::Kelvara2 {

/// The icons of the information panel, one for each section that the object has: a column at the
/// left edge, or in portrait a row below the top bar. The chosen one is lit, and its arrow shows
/// where a tap moves the slider. A section goes by the name of its icon, such as "MenuFigures".
/// Lengths are points.
class SectionMenu {
public:
    static constexpr float Width = 60;  // across the icons

    /// Gets the name of an icon.
    std::function<void(const std::string& name)> OnTap;

    /// `rows` scrolls the icons on the ground `panel`. The arrows of `fade`, which may be missing,
    /// tell that there are more than fit.
    void Init(Interface::Control& panel, Interface::ScrollView& rows, Interface::Control* fade);

    /// Identifiers, such as "Figures", in the order of their icons.
    void SetSections(const std::vector<std::string>& identifiers);
    /// Empty: none.
    const std::string& Chosen() const { return chosen_; }
    void Choose(const std::string& name) { chosen_ = name; }
    void ScrollToStart();
    void ScrollToChosen();

    /// After a change of size; `height` is that of the column.
    void Place(float height);
    /// In each frame. `reveal` is 0 out of view and 1 in its place; a row begins at `top`.
    void Layout(float reveal, float top);
    void Color(bool isSliderOpen);

private:
    std::vector<Interface::Control*> Icons() const;
    void PlaceFade();
    void PlaceIcons();

    Engine::Ref<Interface::Control> panel_, fade_;
    Engine::Ref<Interface::ScrollView> rows_;
    std::vector<Engine::Ref<Interface::Control>> shown_;  // icons, in their order
    std::string chosen_;
    std::vector<Engine::Subscription> taps_;
};

}  // namespace Corvane::Kelvara2
