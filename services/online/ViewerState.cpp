#include "services/online/ViewerState.h"

#include "engine/math/Random.h"
#include "foundation/device/PlayerPrefsEx.h"

namespace Corvane::Service::ViewerState {

std::string Id() {
    constexpr const char* IdKey = "ViewerState.Id";
    std::string id = PlayerPrefsEx::GetString(IdKey);
    if (id.empty()) {
        id = Engine::Random::Guid();
        PlayerPrefsEx::SetString(IdKey, id);
        PlayerPrefsEx::Save();
    }
    return id;
}

}  // namespace Corvane::Service::ViewerState
