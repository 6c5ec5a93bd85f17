#pragma once

namespace Engine {

enum class RuntimePlatform { Android };

namespace Application {

/// What the program takes itself for, everywhere: `Bridge` answers in the phone's place.
constexpr RuntimePlatform Platform() {
    return RuntimePlatform::Android;
}

}  // namespace Application

}  // namespace Engine
