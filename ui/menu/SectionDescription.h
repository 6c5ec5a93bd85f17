#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/menu/IMenuItem.h"

namespace Corvane::Interface::Menu {

/// A section of a page that has been built.
struct SectionDescription {
    std::string Name;  // text key of its header; empty: none
    std::vector<std::shared_ptr<IMenuItem>> Items;
};

}  // namespace Corvane::Interface::Menu
