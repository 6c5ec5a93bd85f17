/*
 * Keeps textures in a queue and, at the Loads step, sends them to the card from the front until
 * the frame's bytes are used up, calling each one's `done` when it is complete.
 */
#include "engine/render/TextureUploads.h"

#include <deque>
#include <utility>

#include "engine/render/Graphics.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"

namespace Engine::TextureUploads {

namespace {

constexpr int64_t BytesInAFrame = 16 << 20;

struct Waiting {
    Ref<Texture2D> texture;
    std::function<void()> done;
};

std::deque<Waiting>& Queue() {
    static std::deque<Waiting>& queue = *new std::deque<Waiting>;
    return queue;
}

void Run() {
    int64_t bytes = BytesInAFrame;
    while (!Queue().empty()) {
        const Ref<Texture2D> texture = Queue().front().texture;
        // The entry stays in front, so the next run goes on with it.
        if (texture && !texture->SendPart(bytes))
            return;
        // Taken out of the queue first, so `done` may itself call Add.
        const auto done = std::move(Queue().front().done);
        Queue().pop_front();
        done();
    }
}

[[maybe_unused]] const bool Joined = [] {
    Runtime::AtStep(FrameStep::Loads, Run);
    Application::OnReset([] { Queue().clear(); });
    return true;
}();

}  // namespace

void Add(Ref<Texture2D> texture, std::function<void()> done) {
    const bool atOnce = !Graphics::HasContext() || Runtime::Current()->GetOptions().frameTime;
    // While others wait, a new one goes behind them, which keeps the order.
    if (atOnce && Queue().empty())
        return done();
    Queue().push_back({std::move(texture), std::move(done)});
}

}  // namespace Engine::TextureUploads
