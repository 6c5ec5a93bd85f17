#pragma once

#include <functional>
#include <vector>

#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

enum class ItemDetailsType { None, Group, SelectableGroup };

/// The right part of a row: shows one of several controls, by what stands behind the row.
class ListItemDetails : public Control {
    ENGINE_CLASS(ListItemDetails)

public:
    /// By type; entries may be empty.
    std::vector<Engine::Ref<Control>> detailsControls;

    ItemDetailsType CurrentType() const { return currentType_; }
    /// Takes the size of the control that it shows. `None` hides it.
    void SetCurrentType(ItemDetailsType type);
    /// Replaces the handler of the button that is shown.
    void SetOnDetailClick(std::function<void(Button&)> handler);

private:
    /// Null where there is none.
    Control* CurrentControl() const;

    ItemDetailsType currentType_ = ItemDetailsType::None;
};

}  // namespace Corvane::Interface
