#include "engine/bridge/Bridge.h"

#include "engine/runtime/Application.h"

namespace Engine {

Bridge& Bridge::Current() {
    static Bridge current;
    static const bool reset = (Application::OnReset([] { current = Bridge(); }), true);
    (void)reset;
    return current;
}

Bridge::Bridge() {
    std::apply(
        []<class... Services>(std::shared_ptr<Services>&... services) {
            ((services = std::make_shared<Services>()), ...);
        },
        services_);
}

}  // namespace Engine
