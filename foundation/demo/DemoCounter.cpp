/*
 * Keeps a count going between two threads: CountOn adds one on the work queue, the dispatcher
 * brings the result back, and Show writes it to the label and starts the next round 0.1 seconds
 * later.
 */
#include "foundation/demo/DemoCounter.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/demo/DemoLabel.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane {

ENGINE_REGISTER(DemoCounter, "Corvane.DemoCounter")

void DemoCounter::Describe(Engine::ClassBuilder<DemoCounter>&) {}

void DemoCounter::OnStart() {
    Dispatcher::Instance()->Ensure();
    CountOn(0);
}

void DemoCounter::CountOn(int number) {
    queue_.EnqueueWork([self = Engine::Ref<DemoCounter>(this), number] {
        const int next = number + 1;
        // The label is touched only here, behind the dispatcher, and `self` is tested because the
        // component may be gone by then.
        Dispatcher::Add([self, next] {
            if (self)
                self->Show(next);
        });
    });
}

void DemoCounter::Show(int number) {
    GetNode()->Get<DemoLabel>()->Text = fmt::format("Counted on another thread: {}", number);
    if (number == 1)
        Engine::Log::Info("Counted on another thread, shown by the main one");
    CallLater(0.1f, [this, number] { CountOn(number); });
}

}  // namespace Corvane
