#pragma once

#include <string>

#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Interface {

/// A page of the demonstration. Its title bar ("SafeZone/TitleBar") shows the title and leads back.
class DemoPage : public Panel {
    ENGINE_CLASS(DemoPage)

public:
    void OnCreate() override;

private:
    std::string title_;
};

}  // namespace Corvane::Interface
