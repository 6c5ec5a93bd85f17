#pragma once

#include "app/screens/infographics/InfographicsItemInfo.h"
#include "ui/toolkit/controls/PortionsControl.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2 {

/// A line of the list "At a glance": two cells side by side.
class InfographicsRow : public PortionsControl {
    ENGINE_CLASS(InfographicsRow)

public:
    using Control = Interface::Control;
    using SpriteText = Interface::SpriteText;

    /// Frees what the row alone uses.
    virtual void UnloadAssets() {}

    /// Name and value of an item; the name gets as many lines as the value. Nothing happens when
    /// one of the texts is missing.
    static void SetKeyAndValue(SpriteText* name, SpriteText* value,
                               const InfographicsItemInfo& item);
    /// Spreads points that the cells don't need around them. Below 0 these lie as in the template.
    void SetBordersForExtraSpace(int space);

private:
    struct Sides {
        float left = 0, right = 0;
    };
    static void SetSides(const Engine::Ref<Control>& container, std::optional<Sides>& own,
                         std::optional<Sides> wanted);

    Engine::Ref<Control> leftBorderedContainer_, rightBorderedContainer_;
    std::optional<Sides> leftOwn_, rightOwn_;  // Those of the template, once they were changed
};

}  // namespace Corvane::Kelvara2
