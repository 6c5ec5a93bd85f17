#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Counts in the preferences how often the demonstration was started, and shows it in the
/// `DemoText` of its node.
class DemoStarts : public Component {
    ENGINE_CLASS(DemoStarts)

protected:
    void OnStart() override;
};

}  // namespace Engine
