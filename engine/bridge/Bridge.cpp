/*
 * Fills each entry of the services' tuple with a default object, in the order of the list, so that
 * none is null before an `Install`.
 */
#include "engine/bridge/Bridge.h"

#include "engine/runtime/Application.h"

namespace Engine {

Bridge& Bridge::Current() {
    static auto& current = Application::PerRun<Bridge>();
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
