/*
 * Fills the two cells of a row and shares out surplus width as borders around them. The template's
 * own borders are remembered at the first change, so that a row can go back to them.
 */
#include "app/screens/infographics/InfographicsRow.h"

#include <algorithm>

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::InfographicsRow, "Corvane.Kelvara2.InfographicsRow")
void InfographicsRow::Describe(Engine::ClassBuilder<InfographicsRow>& c) {
    c.Field("leftBorderedContainer", &InfographicsRow::leftBorderedContainer_)
        .Field("rightBorderedContainer", &InfographicsRow::rightBorderedContainer_);
}

void InfographicsRow::SetKeyAndValue(SpriteText* name, SpriteText* value,
                                     const InfographicsItemInfo& item) {
    if (!name || !value)
        return;
    name->SetText(item.LocalizedName);
    value->SetText(item.LocalizedValue);
    const auto breaks = [](const SpriteText& text) {
        return std::ranges::count(text.DisplayString(), '\n');
    };
    // A displayed value of three lines beside a name of one appends two breaks to the name. A name
    // with more lines than the value stays as it is.
    if (const auto more = breaks(*value) - breaks(*name); more > 0)
        name->SetText(item.LocalizedName + std::string(more, '\n'));
}

void InfographicsRow::SetBordersForExtraSpace(int space) {
    if (space <= 0) {
        SetSides(leftBorderedContainer_, leftOwn_, {});
        SetSides(rightBorderedContainer_, rightOwn_, {});
        return;
    }
    // Outer borders get a third each, the inner ones halve the rest: 100 gives 33 + 17 and 17 +
    // 33. With 11 it is 3 + 2 twice, and one point is dropped.
    const int third = space / 3;
    const int half = (space - 2 * third) / 2;
    SetSides(leftBorderedContainer_, leftOwn_, Sides{float(third), float(half)});
    SetSides(rightBorderedContainer_, rightOwn_, Sides{float(half), float(third)});
}

void InfographicsRow::SetSides(const Engine::Ref<Control>& container, std::optional<Sides>& own,
                               std::optional<Sides> wanted) {
    if (!container || (!wanted && !own))
        return;
    // Saved only once, before the first write; a later save would keep widened borders.
    if (!own)
        own = Sides{container->BorderMin.x, container->BorderMax.x};
    const Sides sides = wanted.value_or(*own);
    container->BorderMin = {sides.left, 0};
    container->BorderMax = {sides.right, 0};
}

}  // namespace Corvane::Kelvara2
