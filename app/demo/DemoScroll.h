#pragma once

#include "app/screens/widgets/ScrollView.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// Scrolls its child "Content", a text. When vertical, it is as long as the text needs.
class DemoScroll : public ScrollView {
    ENGINE_CLASS(DemoScroll)

public:
    void OnCreate() override;
    Control* CreateItem(int section, int index) override;
    void OnLayout() override;

private:
    Engine::Ref<SpriteText> text_;
};

}  // namespace Corvane::Interface
