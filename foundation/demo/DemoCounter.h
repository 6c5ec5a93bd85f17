#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"
#include "foundation/threads/BackgroundWorkQueue.h"

namespace Corvane {

/// Counts on another thread and shows each number on the page. It sits beside a `DemoLabel`.
class DemoCounter : public Engine::Component {
    ENGINE_CLASS(DemoCounter)

protected:
    void OnStart() override;

private:
    void CountOn(int number);
    void Show(int number);

    BackgroundWorkQueue queue_;
};

}  // namespace Corvane
