#pragma once

#include <memory>
#include <string>

#include "engine/core/JsonForward.h"

namespace Corvane::Interface::Menu {

/// The file that says what the menu has: pages by their names, each a list of sections with rows.
class JsonMenuDescription {
public:
    /// An error line when it can't be read.
    explicit JsonMenuDescription(const std::string& path);

    /// Null when there is no usable file.
    const Json* DJson() const { return json_.get(); }

private:
    std::shared_ptr<const Json> json_;
};

}  // namespace Corvane::Interface::Menu
