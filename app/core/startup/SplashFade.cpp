#include "app/core/startup/SplashFade.h"

#include <algorithm>

#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Kelvara2::LoadingScreen {

void StepSplashFade(float& alpha) {
    MathLib::MathEx::go_to(alpha, 0, 2 * std::clamp(Engine::Time::Delta(), 0.0f, 0.01f));
}

}  // namespace Corvane::Kelvara2::LoadingScreen
