#pragma once

#include <array>

#include "engine/render/CardName.h"

namespace Engine {

/// Time that the card works for a frame. Its answers come some frames late: asking earlier would
/// wait for the card. Without a context it measures nothing.
class CardTimer {
public:
    void Begin();
    void End();
    /// Mean seconds of the frames that were answered since the last call.
    double Take();

private:
    std::array<CardName<CardKind::Query>, 4> queries_;
    size_t next_ = 0;
    bool running_ = false;
    double seconds_ = 0;
    int answers_ = 0;
};

}  // namespace Engine
