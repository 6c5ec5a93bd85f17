#pragma once

#include <string>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Frees what nobody uses when the device runs short of memory.
class MemoryWarningListener : public Engine::Component {
    ENGINE_CLASS(MemoryWarningListener)
public:
    void OnCreate() override;
    void WarningCallback(const std::string& message);

private:
    Engine::Subscription lowMemory_;
};

}  // namespace Corvane::Kelvara2
