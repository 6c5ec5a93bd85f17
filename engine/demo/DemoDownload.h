#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Shows the text behind the address in the setting "DemoAddress", or why there is none, in the
/// `DemoText` of its node.
class DemoDownload : public Component {
    ENGINE_CLASS(DemoDownload)

protected:
    void OnStart() override;

private:
    Routine Load(std::string address);
};

}  // namespace Engine
