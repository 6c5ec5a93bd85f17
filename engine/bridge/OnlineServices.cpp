#include "engine/bridge/OnlineServices.h"

#include "engine/core/ThreadPool.h"

namespace Engine::Android {

void CloudBackend::CheckDependencies(Checked checked) {
    ThreadPool::Run([checked = std::move(checked)] { checked(NotOffered); });
}

}  // namespace Engine::Android
