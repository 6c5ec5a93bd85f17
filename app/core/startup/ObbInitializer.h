#pragma once

#include "app/core/startup/ExpansionFileAccess.h"
#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Initializer {

/// Says when the archive with large content can be read, and does what is needed for that.
class ObbInitializer : public Engine::Component {
    ENGINE_CLASS(ObbInitializer)
public:
    bool IsReady() const { return isReady_; }

    void OnStart() override { StartRoutine(access_.Obtain()); }
    void OnFrame() override { isReady_ = access_.Update(); }

private:
    ExpansionFileAccess access_;
    bool isReady_ = false;
};

}  // namespace Corvane::Initializer
