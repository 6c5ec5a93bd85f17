#pragma once

namespace Corvane::Kelvara2::LoadingScreen {

/// Brings the splash's opacity a step nearer to 0. A fade takes 50 frames or more: the first frames
/// of the main scene are long ones, and must not swallow it.
void StepSplashFade(float& alpha);

}  // namespace Corvane::Kelvara2::LoadingScreen
