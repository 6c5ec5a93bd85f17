#pragma once

#include "app/screens/galleries_widgets/ScrollView.h"

namespace Corvane::Interface {

/// Scrolls its child "Content".
class DemoScroll : public ScrollView {
    ENGINE_CLASS(DemoScroll)

public:
    Control* CreateItem(int section, int index) override;
};

}  // namespace Corvane::Interface
